#include "rules/cities.h"
#include "ui/entry_tile.h"

namespace game {
namespace {

// The way to the world war among the ways into battle. It rests until the server has told of the cities.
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
