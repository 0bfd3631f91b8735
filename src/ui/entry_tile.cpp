#include "ui/entry_tile.h"

#include "data/database.h"
#include "data/times.h"
#include "engine/button.h"
#include "engine/text.h"
#include "ui/amount.h"
#include "ui/cover.h"

namespace game {

COMPONENT(EntryTile);

void EntryTile::open(int64_t gems) {
  cover->lift();
  offerReset(gems);
  get<Button>()->setUsable(true);
}

void EntryTile::shut() {
  reset->hide();
  get<Button>()->setUsable(false);
}

void EntryTile::close(std::string_view why) {
  cover->lock(why);
  shut();
}

void EntryTile::waitForPalace(int64_t level) {
  cover->waitForPalace(level);
  shut();
}

bool EntryTile::unlock(std::string_view level) {
  const auto needed = i->d->db["gameSettings"]["pvpControl"][level].n();
  if (i->d->db["buildings"]["palaceLv"].n() >= needed) return true;
  waitForPalace(needed);
  return false;
}

void EntryTile::rest(std::string_view why) {
  cover->rest(why);
  shut();
}

void EntryTile::rest(int64_t left, int64_t gems) {
  cover->rest(text("CampaignCD", {getCountdownText(left)}));
  get<Button>()->setUsable(false);
  offerReset(gems);
}

void EntryTile::offerReset(int64_t gems) {
  price->set(gems);
  reset->show(gems > 0);
}

}  // namespace game
