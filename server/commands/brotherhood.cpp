#include <algorithm>
#include <cctype>

#include "battle/army.h"
#include "data/inventory_kinds.h"
#include "data/scroll_power.h"
#include "data/typed_text.h"
#include "server/brotherhoods/brotherhood_wars.h"
#include "server/brotherhoods/brotherhoods.h"
#include "server/brotherhoods/presidents.h"
#include "server/commands.h"
#include "server/sample/cities.h"
#include "server/sample/tables.h"

namespace game::server {
namespace {

constexpr int64_t mostPieces = 10'000;  // of one thing in a gift
constexpr size_t mostLetters = 1000;    // of a description

XSONObject own(const Request& r) {
  const auto brotherhood = r.world.brotherhoods->of(r.account().ubid());
  if (!brotherhood.exists()) throw Refused("notInBrotherhood");
  return brotherhood;
}

XSONObject member(const XSONObject& brotherhood, const std::string& uuid) {
  const auto member = brotherhood["members"][uuid];
  if (!member.exists()) throw Refused("notAMember");
  return member;
}

// The sender's brotherhood; refused unless the sender has at least this rank, "officer" or "president".
XSONObject requireRank(const Request& r, const char* rank) {
  const auto brotherhood = own(r), sender = member(brotherhood, r.account().uuid());
  if (sender["president"].n() != 1 && sender[rank].n() != 1) throw Refused("rankLost");
  return brotherhood;
}

XSONObject withBrotherhood(const Request& r) {
  return success({{"brotherhood", r.world.brotherhoods->whole(r.account().ubid())}});
}

std::string description(const Request& r, const char* name) {
  return std::string(firstLetters(r.body[name].str(), mostLetters));
}

XSONObject create(Request& r) {
  if (!r.account().ubid().empty()) throw Refused("inBrotherhood");
  auto badge = obj({{"brotherhoodName", r.typed("brotherhoodName")},
                    {"brotherhoodIcon", r.text("brotherhoodIcon", 16)},
                    {"brotherhoodNation", r.text("brotherhoodNation", 8)}});
  const auto icons = numbered("bro", 1, 22);
  if (!isNation(badge["brotherhoodNation"].str()) ||
      std::ranges::find(icons, badge["brotherhoodIcon"].str()) == icons.end())
    throw Refused("invalidData");
  for (const auto& [ubid, other] : r.world.brotherhoods->all())
    if (other["brotherhoodName"].str() == badge["brotherhoodName"].str()) throw Refused("nameTaken");
  const auto made = r.world.brotherhoods->found(badge, description(r, "brotherhoodDesc"), r.account().uuid());
  return success({{"brotherhoodData", r.world.brotherhoods->whole(made["ubid"].str())}});
}

template <class Wanted>
XSONObject listOf(const Request& r, Wanted wanted) {
  auto list = arr();
  for (const auto& [ubid, brotherhood] : r.world.brotherhoods->all()) {
    if (!wanted(brotherhood)) continue;
    auto row = obj({{"ubid", ubid}});
    add(row, Brotherhoods::badge(brotherhood));
    add(row, {{"president", brotherhood["president"].str()},
              {"gloryMedals", r.world.brotherhoods->gloryMedals(brotherhood)},
              {"currentMember", brotherhood["currentMember"].n()},
              {"maxMember", brotherhood["maxMember"].n()}});
    list.Add(row);
  }
  return list;
}

XSONObject list(Request& r) {
  const auto nation = r.text("nation", 8);
  auto rows = listOf(r, [&](const XSONObject& b) { return b["brotherhoodNation"].str() == nation; });
  for (const auto& [none, row] :
       listOf(r, [&](const XSONObject& b) { return b["brotherhoodNation"].str() != nation; }))
    rows.Add(row.clone());
  return success({{"brotherhoodData", rows}});
}

XSONObject search(Request& r) {
  const auto lower = [](std::string text) {
    for (char& c : text) c = char(std::tolower(static_cast<unsigned char>(c)));
    return text;
  };
  const auto part = lower(r.text("brotherhoodName", 64));
  return success({{"brotherhoodData", listOf(r, [&](const XSONObject& b) {
                     return lower(b["brotherhoodName"].str()).find(part) != std::string::npos;
                   })}});
}

XSONObject apply(Request& r) {
  const auto ubid = r.text("ubid"), uuid = r.account().uuid();
  const auto brotherhood = r.world.brotherhoods->of(ubid);
  if (!r.account().ubid().empty()) throw Refused("inBrotherhood");
  if (!brotherhood.exists()) throw Refused();
  r.world.brotherhoods->apply(brotherhood, uuid);
  r.world.presidents->scheduleAnswer(ubid);
  return success();
}

XSONObject acceptApplicant(Request& r) {
  r.world.brotherhoods->accept(requireRank(r, "officer"), r.text("applicantID"));
  return success();
}

XSONObject declineApplicant(Request& r) {
  const auto brotherhood = requireRank(r, "officer");
  const auto uuid = r.text("applicantID");
  if (brotherhood["members"].HasField(uuid)) throw Refused("memberAlready");
  brotherhood["applicants"].RemoveField(uuid);
  return success();
}

XSONObject kick(Request& r) {
  const auto uuid = r.text("memberID");
  const auto brotherhood = requireRank(r, "officer"), target = member(brotherhood, uuid);
  if (target["president"].n() == 1 || uuid == r.account().uuid()) throw Refused("notAllowed");
  if (target["officer"].n() == 1) requireRank(r, "president");
  r.world.brotherhoods->leave(uuid);
  return success();
}

// Succeeds even if the player has been removed from the brotherhood in the meantime.
XSONObject quit(Request& r) {
  r.account().lastSentUBID.clear();  // the client knows that it has left
  r.world.brotherhoods->leave(r.account().uuid());
  return success();
}

// A member becomes officer, an officer president in place of the old one.
XSONObject promote(Request& r) {
  const auto brotherhood = requireRank(r, "president");
  const auto uuid = r.text("promoteID");
  auto chosen = member(brotherhood, uuid);
  const bool wasOfficer = chosen["officer"].n() == 1;
  chosen.SetField("officer", 1);
  if (wasOfficer) r.world.brotherhoods->lead(brotherhood, uuid);
  if (auto* account = r.world.accounts.byId(uuid))
    r.world.mail(*account, obj({{"msgType", wasOfficer ? "PromoteToLeader" : "PromoteToOfficer"},
                                {"content", brotherhood["brotherhoodName"].str()}}));
  return success();
}

XSONObject demote(Request& r) {
  const auto brotherhood = requireRank(r, "president");
  auto chosen = member(brotherhood, r.text("demoteID"));
  if (chosen["president"].n() == 1) throw Refused("notAllowed");
  chosen.SetField("officer", 0);
  return success();
}

XSONObject announce(Request& r) {
  requireRank(r, "president").SetField("brotherhoodDesc", description(r, "announcement"));
  return success();
}

XSONObject upgradeInventory(Request& r) {
  requireRank(r, "president").SetField("inventoryV2", true);
  return success();
}

XSONObject want(Request& r) {
  auto report = r.account().defenseReport(r.body["wantedItem"]["urid"].str());
  if (!report.exists()) throw Refused();
  r.world.brotherhoods->want(own(r), report, r.account().username());
  report.SetField("broRevengeRequested", true);  // the player's other devices no longer offer it
  return success();
}

XSONObject borrow(Request& r) {
  const auto brotherhood = own(r);
  const auto type = r.text("unitType", 32);
  const auto amount = r.body["amount"].n();
  pay({{brotherhood["units"][type]["own"], amount}});
  Brotherhoods::countPopulation(brotherhood);
  // If a heartbeat has reported the order, it has reported the borrowed units, too, and some of these may
  // have fallen since.
  if (const auto open = r.account().info()["openOrders"];
      !open.exists() || !open.HasField(r.body["syncKey"].str(""))) {
    auto units = r.account().player()["units"];
    units.SetField("broArmy", brotherhood["units"][type].clone());
    add(units["broArmy"], {{"unitType", type}, {"own", amount}});
  }
  r.world.brotherhoods->noteLoan(brotherhood, r.account().username(), type, amount);
  return success();
}

XSONObject donate(Request& r) {
  const auto brotherhood = own(r), gift = r.body["donationInfo"], rates = r.world.settings["broControl"];
  std::vector<std::pair<XSONObject, int64_t>> gains;
  int64_t points = 0;
  // The client books a gift before it sends it, so the player's stores may hold less here than is given. The
  // limit is ten times what they can hold.
  const auto take = [&](const XSONObject& stock, int64_t amount, int64_t most, int64_t worth) {
    if (!stock.exists() || amount < 0 || amount > most) throw Refused("invalidData");
    gains.emplace_back(stock, amount);
    points += amount * worth;
  };
  if (gift["resource"].exists())
    for (const auto& [name, amount] : gift["resource"])
      take(brotherhood[name], amount.n(), 10 * r.account().info()[name]["maxPoints"].n(),
           rates[(name == "civilizationRes" ? "civRes" : name) + "Multi"].n());
  for (const auto& kind : inventoryKinds)
    if (gift[kind.name].exists())
      for (const auto& [id, amount] : gift[kind.name])
        take(brotherhood[kind.section][id][kind.count], amount.n(), mostPieces,
             rates[kind.table.empty() ? "itemMulti" : "scrollMulti"].n());
  for (auto& [stock, amount] : gains) stock.IncNumber(amount);
  r.world.brotherhoods->contribute(brotherhood, r.account().uuid(), points);
  return withBrotherhood(r);
}

XSONObject train(Request& r) {
  const auto order = r.body["trainCostData"];
  r.world.presidents->train(requireRank(r, "president"), each(unitTypes, [&](int n) {
                              return order[unitTypes[size_t(n - 1)] + "Amount"].clone();
                            }));
  return withBrotherhood(r);
}

XSONObject upgradeBarrack(Request& r) {
  const auto brotherhood = requireRank(r, "president");
  if (r.body["upgradeData"]["newLv"].n() != brotherhood["barrackLv"].n() + 1) throw Refused("notAllowed");
  r.world.presidents->enlargeBarrack(brotherhood);
  return success();
}

XSONObject activateScroll(Request& r) {
  const auto brotherhood = requireRank(r, "officer"), data = r.body["scrollActivateData"];
  const bool isCompound = data["type"].str() == "compoundScroll";
  const auto& kind = *inventoryKind(isCompound ? "compoundScroll" : "scroll");
  const auto id = data[std::string(kind.name) + "Index"].str();
  const auto row = r.world.tables[kind.table][id], unit = r.world.tables["Units"][row["unlockUnit"].str()];
  auto power = brotherhood[kind.section][id]["power"];
  const auto type = brotherhood["units"][unit["unitType"].str()];
  if (power.n() >= completeScrollPower || type["unitPhase"].n() < unit["unitPhase"].n())
    throw Refused("notAllowed");
  const int quality = scrollPowerToQuality(power.n());
  const auto needs = broScrollNeeds(quality);

  const auto item = [&](const char* part) {
    for (const auto& [name, stock] : brotherhood["items"])
      if (stock["itemName"].str() == row[part].str()) return stock["count"];
    throw Refused("invalidData");
  };
  const auto copies = [&](const std::string& scrollName) {
    for (const auto& [name, scroll] : r.world.tables["Scrolls"])
      if (scroll["scrollName"].str() == scrollName) return brotherhood["scrolls"][name]["lv1Count"];
    throw Refused("invalidData");
  };
  const auto first = copies(row[isCompound ? "com1" : "scrollName"].str());
  pay({{first, needs.copies},
       {isCompound ? copies(row["com2"].str()) : XSONObject(0), isCompound ? needs.copies : 0},
       {item("part1"), needs.materials},
       {item("part2"), needs.materials},
       {brotherhood["money"], row["money"].n() * needs.costs},
       {brotherhood["timeSand"], row["timeSand"].n() * needs.costs}});
  for (const auto& name : attributes) type[name].IncNumber(quality * row[name].n());
  const auto more = getScrollPowerInc(power.n());
  power.IncNumber(more);
  type["power"].IncNumber(more);
  if (type["unitPhase"].n() == unit["unitPhase"].n())
    type["star"].SetNumber(
        getUnitStarByPercent(unitPower(r.world.tables, brotherhood, row["unlockUnit"].str()).fraction()));
  return success();
}

XSONObject sell(Request& r) {
  const auto brotherhood = requireRank(r, "president"), sale = r.body["sellInventoryItem"];
  const auto kind = inventoryKind(sale["itemType"].str());
  const auto id = sale["itemIndex"].str();
  const auto amount = sale["sellAmount"].n(), level = std::clamp<int64_t>(sale["itemLv"].n(1), 1, 5);
  if (!kind || amount < 0 || amount > 1'000'000) throw Refused("invalidData");
  if (kind->table.empty()) {
    pay({{brotherhood["items"][id]["count"], amount}});
    brotherhood["money"].IncNumber(amount * r.world.settings["itemSellBase"].n());
  } else {
    const auto worth =
        r.world.tables[kind->table][id]["money"].n() * r.world.settings["scrollSellRatio"].n() / 100;
    pay({{brotherhood[kind->section][id]["lv" + std::to_string(level) + "Count"], amount}});
    brotherhood["money"].IncNumber((int64_t(1) << (level - 1)) * amount * worth);
  }
  return success();
}

XSONObject upgradeBuff(Request& r) {
  r.world.presidents->bless(requireRank(r, "president"), r.body["upgradeBuff"]["buffIndex"].str());
  return success();
}

XSONObject declareWar(Request& r) {
  requireRank(r, "president");
  r.world.wars->declare(r.account().ubid());
  return withBrotherhood(r);
}

XSONObject warOpponents(Request& r) {
  return success({{"oppPlayers", r.world.wars->opponents(r.account().uuid())}});
}

XSONObject settleWar(Request& r) {
  own(r);
  r.world.wars->settle(r.account().ubid());
  return success();
}

// The server fights the wars itself, so what a client tells of a battle changes nothing.
XSONObject uploadWarBattle(Request& r) {
  own(r);
  return success();
}

constexpr Command rows[] = {{"BrotherhoodRegister", "", create},
                            {"BrotherhoodGetList", "", list},
                            {"BrotherhoodSearch", "", search},
                            {"BrotherhoodApply", "", apply},
                            {"BrotherhoodOperation", "accept", acceptApplicant},
                            {"BrotherhoodOperation", "decline", declineApplicant},
                            {"BrotherhoodOperation", "kick", kick},
                            {"BrotherhoodOperation", "quit", quit},
                            {"BrotherhoodOperation", "promote", promote},
                            {"BrotherhoodOperation", "demote", demote},
                            {"BrotherhoodOperation", "wanted", want},
                            {"BrotherhoodOperation", "borrowUnits", borrow},
                            {"BrotherhoodAnnounce", "", announce},
                            {"BrotherhoodUpgradeInventory", "", upgradeInventory},
                            {"BrotherhoodDonation2", "", donate},
                            {"BrotherhoodTrain", "", train},
                            {"BrotherhoodBarrackUpgrade", "", upgradeBarrack},
                            {"BrotherhoodActivateScroll2", "", activateScroll},
                            {"BrotherhoodSellItem", "", sell},
                            {"BrotherhoodUpgradeBuff", "", upgradeBuff},
                            {"BrotherhoodRandomMatch", "", declareWar},
                            {"BrotherhoodRandomMemberMatch", "", warOpponents},
                            {"BrotherhoodWarStatusCheck", "", settleWar},
                            {"UploadBrotherhoodBattleFinale", "", uploadWarBattle},
                            {"BrotherhoodBattleResult", "", uploadWarBattle}};

}  // namespace

std::span<const Command> brotherhoodCommands() { return rows; }

}  // namespace game::server
