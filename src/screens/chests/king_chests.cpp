#include <algorithm>

#include "data/database.h"
#include "data/times.h"
#include "engine/animation.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/hubs.h"
#include "rules/chests.h"
#include "rules/gem_offers.h"
#include "rules/rewards.h"
#include "ui/amount.h"
#include "ui/rows.h"

namespace game {
namespace {

// A slot on the shelf of the king's chests: with a chest, empty, or locked.
struct ChestPlace {
  int number;  // index of the chest; -1 without one
  std::string picture = "noChest";
  std::string time = {}, hint = {}, deed = {};  // text above the chest; below it; on a button there
  int64_t gems = 0;                             // price to open the chest at once
  const char* animationName = "closed";
  bool isLocked = false, isWaiting = false;  // until a higher level; while another chest opens
};

class CtlKingChestSlot : public GameComponent {
 public:
  SCENE(Image, slotBG, icon, vipIcon);
  SCENE(Text, countdown, hint, deed);
  SCENE(Object, openNow);
  SCENE(Amount, price);
  ACTIONS(open);

  void fill(const ChestPlace& place);
  void open();

 private:
  int number_ = 0;
};
COMPONENT(CtlKingChestSlot);

void CtlKingChestSlot::fill(const ChestPlace& place) {
  number_ = place.number;
  icon->setSprite(place.picture);
  for (const auto& image : {slotBG, icon}) image->setAvailable(!place.isLocked);
  icon->setTint({1, 1, 1, place.isWaiting ? 0.45f : 1.0f});
  icon->get<engine::Animation>()->play(place.animationName);
  vipIcon->show(place.picture == "vipChest");
  slotBG->setSprite(place.picture == "specialChest" ? "itemOrangeBG" : "itemPurpleBG");
  countdown->setText(place.time);
  hint->setText(place.hint);
  deed->setText(place.deed);
  deed->show(!place.deed.empty());
  openNow->show(place.gems > 0);
  price->set(place.gems);
}

// Only one chest opens at a time; the others wait for it.
void CtlKingChestSlot::open() {
  auto& chests = *i->chests;
  if (!chests[number_].exists()) return;
  if (chests.isChestOpening(number_)) return chests.gemRequestOpenChest(number_);
  if (chests.isAnyChestOpening()) return;
  if (!chests.isChestReadyToActivate(number_)) return chests.prepareChest(number_);
  chests.activateChest(number_);
}

// The king's chests on their shelf.
class CtlKingChestUI : public GameComponent {
 public:
  SCENE(Object, slotList);

  void eachFrame() override;

 private:
  ChestPlace held(int number) const;
  std::string getAddConditionDesc(std::string_view source) const;
};
COMPONENT(CtlKingChestUI);

void CtlKingChestUI::eachFrame() {
  const auto& chests = *i->chests;
  // The content of a chest shows over the city, not over this screen.
  if (!i->rewards->onShow().empty() || !chests.specialChestRewards().empty()) return u->close("kingChestUI");

  const auto unlocked = chests.getChestUnlockCount();
  const auto sources = chests.getChestAddConditions();
  std::vector<ChestPlace> places;
  for (int k = 0; k < chests.getOccupiedChestCount(); ++k) places.push_back(held(k));
  for (size_t k = 0; int64_t(places.size()) < unlocked; ++k)
    places.push_back({.number = -1, .hint = k < sources.size() ? getAddConditionDesc(sources[k]) : ""});
  for (const auto& [type, level] : chests.getChestSlotUnlockConditions())
    places.push_back({.number = -1,
                      .hint = (type == King::UnlockCondition::Type::vipLv ? "VIP" : text("Palace")) + "\n" +
                              text("Lv", {std::to_string(level)}),
                      .isLocked = true});
  showRows<CtlKingChestSlot>(slotList, "KingChestSlot", places);
}

ChestPlace CtlKingChestUI::held(int number) const {
  const auto& chests = *i->chests;
  ChestPlace place{.number = number, .picture = chests[number]["type"].str()};
  if (!chests.isAnyChestOpening()) {
    const bool isReady = chests.isChestReadyToActivate(number);
    place.deed = text(isReady ? "Open" : "Prepare");
    if (isReady) place.animationName = "ready";
    return place;
  }
  const auto left = chests.getChestOpenCountdown();
  place.time = getCountdownText(left);
  place.isWaiting = !chests.isChestOpening(number);
  if (place.isWaiting) return place;
  place.gems = i->gemOffers->calcTimeToGem(left);
  place.animationName = "preparing";
  return place;
}

std::string CtlKingChestUI::getAddConditionDesc(std::string_view source) const {
  constexpr std::pair<std::string_view, std::string_view> keys[] = {{"campaign", "ChestCampaignUnlock"},
                                                                    {"match", "ChestMatchUnlock"},
                                                                    {"worldWar", "ChestWWUnlock"},
                                                                    {"share", "ChestShareUnlock"},
                                                                    {"special", "ChestSpecialUnlock"}};
  const auto* found = std::ranges::find(keys, source, &std::pair<std::string_view, std::string_view>::first);
  return found == std::end(keys) ? "" : text(found->second);
}

}  // namespace
}  // namespace game
