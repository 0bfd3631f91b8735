#include "data/database.h"
#include "engine/button.h"
#include "rules/cities.h"
#include "ui/cover.h"
#include "ui/entry_tile.h"
#include "ui/marks.h"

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
  const auto level = i->d->db["gameSettings"]["pvpControl"]["wwUnlockPalaceLv"].n();
  if (i->d->db["buildings"]["palaceLv"].n() < level) return tile->waitForPalace(level);
  tile->open();
  if (i->cities->initCitiesDataReceieved()) return;
  tile->cover->rest(text("DownloadingData"));
  setUsable(*get<Button>(), false);
}

}  // namespace
}  // namespace game
