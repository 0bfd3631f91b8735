#include "rules/chests.h"

#include <algorithm>

#include "data/database.h"
#include "data/durations.h"
#include "data/level_keys.h"
#include "data/name_lists.h"
#include "data/numbers.h"
#include "engine/log.h"
#include "engine/random.h"
#include "rules/gem_offers.h"
#include "rules/rewards.h"
#include "rules/sync.h"
#include "rules/vip.h"
#include "ui/badges.h"

namespace game {
namespace {

// The sources of chests that the player is told of. Sharing the game brings one, too, but is switched off by
// default (see `Prompts`).
const Names sources = {"campaign", "match", "worldWar", "special"},
            battles = {"campaign", "match", "worldWar"};

std::string sourceOf(std::string_view chestType) {
  return std::string(chestType.substr(0, chestType.find("Chest")));
}

}  // namespace

XSONObject Chests::chest() const { return i->d->db["playerInfo"]["king"]["chest"]; }
XSONObject Chests::settings() const { return i->d->db["gameSettings"]["dailyChestControl"]; }

void Chests::checkChestSlotUnlock() {
  chest().SetField("unlockedSlot",
                   sumForLevels(settings()["slotUnlockCondition"], i->d->db["buildings"]["palaceLv"].n(),
                                i->vip->getVIPLevel()));
  if (i->d->isNewDay(chest(), "nextChestReset")) startDay();
  i->sync->setKingData();
}

// VIP chests that find no free slot are lost.
void Chests::startDay() {
  auto all = chest();
  all.SetField("nextChestReset", i->d->serverTime + gameDayMs);
  fill(all, joined(together(sources, {"share"}), {"ChestGot"}), false);
  fill(all, joined(sources, {"ChestOpened"}), false);
  const auto gifts = settings()["slotUnlockCondition"][vipKey(i->vip->getVIPLevel())].n();
  for (int k = 0; k < gifts; ++k) addChest("vipChest");
}

std::vector<King::UnlockCondition> Chests::getChestSlotUnlockConditions() const {
  return King::unlockLevels(settings()["slotUnlockCondition"], i->d->db["buildings"]["palaceLv"].n(),
                            i->vip->getVIPLevel());
}

std::vector<std::string> Chests::getChestAddConditions() const {
  std::vector<std::string> open;
  for (const auto& source : sources)
    if (!chest()[source + "ChestGot"].b()) open.push_back(source);
  return open;
}

void Chests::addChest(std::string_view chestType) {
  if (getOccupiedChestCount() < getChestUnlockCount() && takeSource(chestType)) {
    const auto kind = settings()[chestType];
    auto record =
        XSONObject::obj({{"openTime", kind["openTime"].n()}, {"type", chestType}, {"canActivate", false}});
    for (const auto& [name, value] : kind) record.AddField(name, value.clone());
    slots().Add(record);
    u->badges->newChestAdded = true;
    i->sync->setKingData();
  }
  if (isOneOf(battles, sourceOf(chestType))) addChest("specialChest");
}

// False when the source has given its chest today.
bool Chests::takeSource(std::string_view chestType) {
  if (chestType == "vipChest") return true;
  const auto got = [this](const std::string& source) { return chest()[source + "ChestGot"]; };
  const auto source = sourceOf(chestType);
  if (got(source).b()) return false;
  if (source == "special" && !std::ranges::all_of(battles, [&](auto& name) { return got(name).b(); }))
    return false;
  got(source).SetBool(true);
  return true;
}

void Chests::prepareChest(int chestID) {
  auto all = chest();
  if (isAnyChestOpening() || isChestReadyToActivate(chestID)) return;
  const auto until = i->d->serverTime + getChestPrepareTime(chestID) * secondMs;
  all.SetField("openingChest", true);
  all.SetField("openingChestID", chestID);
  all.SetField("openingChestUntil", until);
  i->sync->setKingData();
}

bool Chests::isAnyChestOpening() const { return chest()["openingChest"].b(); }

bool Chests::isChestOpening(int chestID) const {
  return isAnyChestOpening() && chest()["openingChestID"].n() == chestID;
}

int64_t Chests::getChestOpenCountdown() const {
  return std::max<int64_t>(0, chest()["openingChestUntil"].n() - i->d->serverTime);
}

void Chests::gemRequestOpenChest(int chestID) {
  i->gemOffers->offer({.event = "gemOpenChest",
                       .text = text("OpenChestConfirm"),
                       .price = i->gemOffers->calcTimeToGem(getChestOpenCountdown()),
                       .isWanted = [this, chestID] { return isChestOpening(chestID); },
                       .grant =
                           [this, chestID] {
                             endOpening();
                             activateChest(chestID);
                           },
                       .subject = std::to_string(chestID)});
}

void Chests::checkChestOpenProcess() {
  if (i->d->isNewDay(chest(), "nextChestReset")) checkChestSlotUnlock();
  if (!isAnyChestOpening() || getChestOpenCountdown() > 0) return;
  endOpening();
  u->badges->isChestReadyToOpen = true;
}

void Chests::endOpening() {
  auto all = chest();
  if (auto opened = slots()[all["openingChestID"].n()]; opened.exists())
    opened.SetField("canActivate", true);
  else
    engine::log().error("chests: the one that was being opened is gone");
  all.SetField("openingChest", false);
  all.SetField("openingChestID", 0);
  all.SetField("openingChestUntil", 0);
  i->sync->setKingData();
}

bool Chests::isChestReadyToActivate(int chestID) const {
  const auto record = slots()[chestID];
  return record.exists() && record["canActivate"].b();
}

bool Chests::anyChestReadyToActivate() const {
  bool any = false;
  for (int k = 0; k < getOccupiedChestCount(); ++k) any |= isChestReadyToActivate(k);
  if (any) u->badges->isChestReadyToOpen = true;
  return any;
}

void Chests::activateChest(int chestID) {
  if (!isChestReadyToActivate(chestID)) return;
  const auto type = slots()[chestID]["type"].str();
  if (type == "specialChest") {
    specialRewards_ = generateSpecialChestRewards();
    keepsSlot_ = true;
    return;
  }
  const bool isVIP = type == "vipChest";
  const auto level = Rewards::getBoxLevel(isVIP);
  const auto content = isVIP ? i->rewards->getKingAdvantageItem(level) : i->rewards->getChestContent(level);
  removeChest(chestID);
  i->rewards->claimRewards(content);
}

void Chests::removeChest(int chestID) {
  slots().RemoveAt(chestID);
  if (auto opening = chest()["openingChestID"]; isAnyChestOpening() && opening.n() > chestID)
    opening.IncNumber(-1);
  i->sync->setKingData();
}

void Chests::removeSpecialChest() {
  if (!std::exchange(keepsSlot_, false)) return;
  for (int k = 0; k < getOccupiedChestCount(); ++k)
    if (isChestReadyToActivate(k) && slots()[k]["type"].str() == "specialChest") return removeChest(k);
}

int64_t Chests::getSpecialChestSeconds() const { return settings()["specialChest"]["lastSeconds"].n(); }

// At least as many prizes as the player can claim with fast taps.
Prizes Chests::generateSpecialChestRewards() const {
  const auto rules = settings()["specialChest"];
  Prizes prizes;
  const auto add = [&](const Prizes& more) { prizes.insert(prizes.end(), more.begin(), more.end()); };
  for (int k = 0; k < rules["maxKingAdvantageRound"].n(); ++k)
    add(i->rewards->getKingAdvantageItem(Rewards::getBoxLevel()));
  for (int k = 0; k < rules["maxItemRound"].n(); ++k) add(i->rewards->getScrollItems());

  const auto palaceLv = std::max<int64_t>(1, i->d->db["buildings"]["palaceLv"].n());
  const auto stake = i->d->db["gameSettings"]["betControl"]["goldControl"][std::to_string(palaceLv)].n();
  const auto most = size_t(getSpecialChestSeconds() * rules["maxClickPerSecond"].n());
  while (prizes.size() < most) prizes.push_back(i->rewards->getRewardResource(rounded(float(stake) * 0.33f)));
  for (auto& prize : prizes)
    std::swap(prize, prizes[size_t(engine::chance().whole(0, int64_t(prizes.size())))]);
  return prizes;
}

void Chests::resetSpecialChestRewards() {
  removeSpecialChest();
  specialRewards_.clear();
}

void Chests::claimSpecialChestRewards() {
  if (specialRewards_.empty()) return;
  removeSpecialChest();
  const auto reward = specialRewards_.front();
  specialRewards_.erase(specialRewards_.begin());
  i->rewards->claimReward(reward);
  i->d->syncLocalDB();
}

}  // namespace game
