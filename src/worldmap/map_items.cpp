#include "worldmap/map_items.h"

#include <algorithm>

#include "data/analysis.h"
#include "data/database.h"
#include "data/durations.h"
#include "data/name_lists.h"
#include "data/numbers.h"
#include "net/remote_database_x.h"
#include "rules/gem_offers.h"
#include "rules/ledger.h"
#include "rules/sync.h"
#include "rules/vip.h"
#include "ui/wait.h"
#include "worldmap/battlefields.h"
#include "worldmap/marches.h"

namespace game {
namespace {

constexpr std::string_view levels = "12345";

std::string pathOf(std::string_view item, std::string_view member) {
  return "playerInfo.rts.items." + std::string(item) + "." + std::string(member);
}

}  // namespace

MapItems::MapItems() {
  i->r->answers.onSuccess("rtsActivateWeaponCallback", this, &MapItems::rtsActivateWeaponCallback);
}

// An item may be named without its level, as in a notification about another player: that is level 1.
std::string MapItems::kindOf(std::string_view item) {
  return std::string(item.substr(0, item.find_last_not_of(levels) + 1));
}
int MapItems::levelOf(std::string_view item) {
  return item.empty() || levels.find(item.back()) == levels.npos ? 1 : item.back() - '0';
}

std::string MapItems::prerequisiteOf(std::string_view item) {
  const auto kind = kindOf(item);
  if (const auto level = levelOf(item); level > 1) return kind + std::to_string(level - 1);
  const auto weapon = std::ranges::find(mapWeapons, kind);
  if (weapon == std::begin(mapWeapons) || weapon == std::end(mapWeapons)) return "";
  return std::string(weapon[-1]) + levels.back();
}

XSONObject MapItems::rules(std::string_view item) const {
  return i->d->db["gameSettings"]["RTSControl"][item];
}
XSONObject MapItems::record(std::string_view item) const {
  return i->d->db["playerInfo"]["rts"]["items"][item];
}

MapItems::State MapItems::stateOf(std::string_view item) const {
  if (record(item)["unlocked"].n() == 0) {
    if (i->vip->getVIPLevel() < rules(item)["unlockVIP"].n()) return State::needsVIP;
    const auto below = prerequisiteOf(item);
    return below.empty() || record(below)["unlocked"].n() != 0 ? State::locked : State::needsPrerequisite;
  }
  if (cooldownLeft(item) > 0) return State::resting;
  return record(item)["own"].n() < 1 ? State::empty : State::ready;
}

// Reported to the server at once: on another device the player would have to pay again.
bool MapItems::unlock(std::string_view item) {
  if (stateOf(item) != State::locked ||
      !i->ledger->spend({{"playerInfo.gem", -rules(item)["unlockPrice"].n()}, {pathOf(item, "unlocked"), 1}}))
    return false;
  i->sync->heartbeat();
  return true;
}

int64_t MapItems::cooldownLeft(std::string_view item) const {
  return std::max<int64_t>(0, record(item)["cd"].n(0) - i->d->serverTime);
}

int64_t MapItems::cooldownPrice(std::string_view item) const {
  const auto gemsPerSecond = float(i->d->db["gameSettings"]["RTSControl"]["cdSecToGem"].n()) / 100;
  return std::max<int64_t>(1, rounded(gemsPerSecond * float(cooldownLeft(item) / secondMs)));
}

void MapItems::gemRequestClearRTSItemCD(const std::string& item) {
  // The ledger tells the server before the next strike.
  const auto end = [this, item] {
    i->analysis->analysisEvent("clearRTSItemCD", item, "price", cooldownPrice(item));
    i->ledger->spend({{pathOf(item, "cd"), -record(item)["cd"].n()}});
  };
  i->gemOffers->offer([this, item, end]() -> GemOffer {
    return {.text = text("GemRequestGeneral"),
            .price = cooldownPrice(item),
            .isWanted = [this, item] { return cooldownLeft(item) > 0; },
            .grant = end};
  });
}

bool MapItems::canStrike(std::string_view place) const {
  return !place.empty() &&
         i->battlefields->holderOf(i->battlefields->place(place)) == Battlefields::Holder::other;
}

bool MapItems::use(std::string_view item) {
  if (stateOf(item) != State::ready || !i->sync->hasSentAll()) return false;
  if (!isAccelerator(item)) return strike(item, i->battlefields->chosen.place);
  const auto march = i->marches->chosen();
  return march && i->marches->speedUp(*march, rules(item)["minute"].n() * minuteMs / secondMs,
                                      {{pathOf(item, "own"), -1}});
}

bool MapItems::strike(std::string_view item, const std::string& place) {
  const auto rested = i->d->serverTime + rules(item)["cd"].n() * secondMs;
  const auto target =
      BSONObject::obj({{"uaid", i->battlefields->activeUAID()}, {"cityKey", place}, {"weaponID", item}});
  const Entries price = {{pathOf(item, "own"), -1}, {pathOf(item, "cd"), rested - record(item)["cd"].n(0)}};
  if (!canStrike(place) || !i->ledger->order({.command = "rtsActivateWeapon",
                                              .parameter = target,
                                              .entries = price,
                                              .refusedText = "WeaponRefused"}))
    return false;
  u->wait->until("rtsActivateWeapon");
  return true;
}

}  // namespace game
