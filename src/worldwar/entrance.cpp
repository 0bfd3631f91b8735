#include "rules/cities.h"
#include "ui/entry_tile.h"

namespace game {
namespace {

// The world war's tile on the screen with all kinds of battle. It can't be used until the cities have
// arrived.
class CtlWWOpenUI : public GameComponent {
 public:
  void shown() override {
    if (!i->cities->initCitiesDataReceieved()) i->cities->queryTargetCities();
  }
  void eachFrame() override;
};
COMPONENT(CtlWWOpenUI);

void CtlWWOpenUI::eachFrame() {
  const auto tile = get<EntryTile>();
  if (!tile->unlock("wwUnlockPalaceLv")) return;
  i->cities->initCitiesDataReceieved() ? tile->open() : tile->rest(text("DownloadingData"));
}

}  // namespace
}  // namespace game
