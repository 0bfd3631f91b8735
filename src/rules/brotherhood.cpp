#include "rules/brotherhood.h"

#include <algorithm>

#include "data/analysis.h"
#include "data/blessing_price.h"
#include "data/database.h"
#include "data/inventory_kinds.h"
#include "data/name_lists.h"
#include "data/numbers.h"
#include "data/sorting.h"
#include "data/typed_text.h"
#include "engine/random.h"
#include "net/remote_database_x.h"
#include "rules/ledger.h"
#include "rules/missions.h"
#include "rules/resources.h"
#include "rules/sync.h"
#include "rules/tasks.h"
#include "rules/units.h"
#include "ui/badges.h"
#include "ui/wait.h"

namespace game {
namespace {

// Tables that never change. Heartbeats bring them only with the first section after joining.
constexpr std::string_view tables[] = {"BrotherhoodLv", "Barrack", "Units"};

template <class Comparer>
std::vector<XSONObject> sorted(const XSONObject& members) {
  std::vector<XSONObject> all;
  if (members.exists())
    for (const auto& [id, member] : members) all.push_back(member);
  std::ranges::stable_sort(all, Comparer());
  return all;
}

// Path of the player's stock of something that can be given.
std::string stockOf(const std::string& kind, const std::string& id) {
  if (kind == "resource") return "playerInfo." + id + ".curPoints";
  const auto* things = inventoryKind(kind);
  if (!things) throw std::invalid_argument("nobody gives " + kind);
  return std::string(things->section) + "." + id + "." + std::string(things->count);
}

}  // namespace

Brotherhood::Brotherhood() {
  auto& answers = i->r->answers;
  answers.onSuccess("brotherhoodCreateSucceeded", this, &Brotherhood::created);
  answers.onSuccess("brotherhoodGetListCallback", this, &Brotherhood::found);
  answers.onSuccess("brotherhoodSearchCallback", this, &Brotherhood::searched);
  answers.onSuccess("applyBrotherhoodCallback", this, &Brotherhood::asked);
  answers.onSuccess("quitBrotherhoodCallback", this, &Brotherhood::forgetBrotherhood);
  answers.onSuccess("donateToBrotherhoodCallback", this, &Brotherhood::donated);
}

std::string Brotherhood::getUBID() const { return i->d->db["interact"]["ubid"].str(""); }

int64_t Brotherhood::getStock(std::string_view name) const { return i->d->db["brotherhood"][name].n(0); }

// Always full from level 100 on, which is the highest.
float Brotherhood::lvProcess(const XSONObject& side) const {
  constexpr int64_t last = 99;
  const auto lv = side["lv"].n();
  if (lv > last) return 1;
  const auto begin = [&](int64_t level) {
    return i->d->db["brotherhood"]["BrotherhoodLv"]["lv" + std::to_string(level)]["totalContribution"].n();
  };
  return float(side["totalContribution"].n() - begin(lv)) / float(begin(lv + 1) - begin(lv));
}

XSONObject Brotherhood::member(std::string_view id) const {
  return isPlayerInBrotherhood() ? i->d->db["brotherhood"]["members"][id] : XSONObject();
}

bool Brotherhood::hasRole(std::string_view id, std::string_view role) const {
  const auto found = member(id);
  return found.exists() && found[role].n(0) == 1;
}

bool Brotherhood::isPresident() const { return isPresident(i->d->uuid); }
bool Brotherhood::isOfficer() const { return isOfficer(i->d->uuid); }

float Brotherhood::getBrotherhoodLvProcess() const { return lvProcess(i->d->db["brotherhood"]); }
int64_t Brotherhood::getOppBrotherhoodLv() const { return i->d->db["brotherhood"]["oppBro"]["lv"].n(); }
float Brotherhood::getOppBrotherhoodLvProcess() const { return lvProcess(i->d->db["brotherhood"]["oppBro"]); }

std::vector<XSONObject> Brotherhood::getBrotherhoodMemberList() const {
  return sorted<MemberContributionComparer>(i->d->db["brotherhood"]["members"]);
}
std::vector<XSONObject> Brotherhood::getProBrotherhoodMemberList() const {
  return sorted<MemberWarPointsComparer>(i->d->db["brotherhood"]["members"]);
}
std::vector<XSONObject> Brotherhood::getOppBrotherhoodMemberList() const {
  const auto enemy = i->d->db["brotherhood"]["oppBro"];
  return enemy.exists() ? sorted<MemberWarPointsComparer>(enemy["members"]) : std::vector<XSONObject>();
}

void Brotherhood::brotherhoodGetList() {
  i->r->queue("brotherhoodGetList", BSONObject::obj({{"nation", i->d->db["playerInfo"]["nation"].str()}}),
              i->r->answers.tellWhy("TryLater"));
  i->analysis->analysisEvent("brotherhoodGetList", "", "", 1);
}

void Brotherhood::brotherhoodSearch(std::string_view name) {
  if (name.empty()) return;
  u->wait->send("brotherhoodSearch", BSONObject::obj({{"brotherhoodName", censorInput(name)}}),
                i->r->answers.tellWhy("TryLater"));
}

void Brotherhood::found(BSONObject answer) { joinList_ = answer["brotherhoodData"]; }

void Brotherhood::searched(BSONObject answer) {
  found(answer);
  if (joinList_.Count() == 0) u->say("BroNotFound", Tone::bad);
}

void Brotherhood::applyBrotherhood(std::string_view ubid) {
  const auto refused = [this, ubid = std::string(ubid)](const BSONObject& answer) {
    applied_.erase(ubid);
    // Another brotherhood has accepted the player meanwhile: the heartbeat brings its data.
    if (answer["failReason"].str("") == "inBrotherhood") return i->sync->heartbeat();
    i->r->answers.tellWhy("TryLater")(answer);
  };
  if (i->r->queue("applyBrotherhood", BSONObject::obj({{"ubid", ubid}}), refused)) applied_.emplace(ubid);
}

void Brotherhood::asked() { u->say("BroAsked", Tone::good); }

int64_t Brotherhood::getBrotherhoodCreatePrice() const {
  return i->d->db["gameSettings"]["brotherhoodPirce"].n();
}

bool Brotherhood::createBrotherhood(std::string_view name, std::string_view icon, std::string_view desc) {
  return i->ledger->order(
      {.command = "brotherhoodCreate",
       .parameter = BSONObject::obj({{"brotherhoodName", name},
                                     {"brotherhoodIcon", icon},
                                     {"brotherhoodNation", i->d->db["playerInfo"]["nation"].str()},
                                     {"brotherhoodDesc", desc}}),
       .entries = {{"playerInfo.material.curPoints", -getBrotherhoodCreatePrice()}},
       .refusedText = "BroNameTaken"});
}

void Brotherhood::created(BSONObject answer) {
  const auto section = answer["brotherhoodData"];
  i->d->db["interact"].SetField("ubid", section["ubid"].str());
  i->d->db.SetField("brotherhood", section);
  i->d->syncLocalDB();
  u->say("BroCreated", Tone::good);
}

void Brotherhood::quitBrotherhood() {
  u->wait->send("quitBrotherhood", BSONObject::obj({{"memberID", i->d->uuid}}));
}

void Brotherhood::forgetBrotherhood() {
  i->d->db["interact"].SetField("ubid", "");
  i->d->db.SetField("brotherhood", XSONObject::obj());
  u->badges->newBroChatReceived = u->badges->newBroApplicant = false;  // the player can't see these any more
}

bool Brotherhood::announce(std::string_view words) {
  if (!isPresident() || !i->ledger->order({.command = "brotherhoodAnnounce",
                                           .parameter = BSONObject::obj({{"announcement", words}}),
                                           .entries = {}}))
    return false;
  i->d->db["brotherhood"].SetField("brotherhoodDesc", words);
  return true;
}

// Amounts below 0 count as 0. The command has an entry for each kind, even when nothing of it is given.
bool Brotherhood::donateToBrotherhood(const XSONObject& wanted, const Entries& gains) {
  auto gift = filled({"resource", "scroll", "compoundScroll", "item"}, XSONObject::obj());
  auto entries = gains;
  for (const auto& [kind, things] : wanted) {
    auto given = XSONObject::obj();
    for (const auto& [id, wish] : things) {
      const auto stock = stockOf(kind, id);
      const auto amount = wish.n() <= i->d->get(stock).n(0) ? std::max<int64_t>(0, wish.n()) : 0;
      if (amount > 0) entries.emplace_back(stock, -amount);
      if (amount > 0 || kind == "resource") given.SetField(id, amount);
    }
    gift.SetField(kind, given);
  }
  if (entries.size() == gains.size()) return false;
  gift.SetField("syncKey", engine::guid());  // under which the server tells the player's other devices
  return i->ledger->order({"donateToBrotherhood", gift, entries, "BroFaster"});
}

int64_t Brotherhood::worthOf(const XSONObject& gift) const {
  const auto rates = i->d->db["gameSettings"]["broControl"];
  int64_t sum = 0;
  for (const auto& [kind, things] : gift)
    if (const bool isResource = kind == "resource"; isResource || inventoryKind(kind))
      for (const auto& [id, amount] : things) {
        const auto name = !isResource               ? (kind == "item" ? "item" : "scroll")
                          : id == "civilizationRes" ? "civRes"
                                                    : id;
        sum = added(sum, multiplied(amount.n(), rates[name + "Multi"].n()));
      }
  return sum;
}

void Brotherhood::donated(BSONObject answer) {
  takeAnswer(answer);
  const auto gift = i->ledger->answered()["parameter"];
  const auto points = worthOf(gift);
  const auto coins =
      rounded(float(points) / float(i->d->db["gameSettings"]["broControl"]["donationPerCoin"].n()));
  i->d->db["playerInfo"]["broDonation"].IncNumber(points);
  i->tasks->needUpdate();
  if (coins > 0) {
    i->resources->incBroCoin(coins);
    u->say("BroDonationNotice", {getNumberText(coins)}, Tone::good);
  }
  if (const auto resources = gift["resource"]; resources.exists())
    i->missions->addDonateMissionPoints(resources);
  i->d->syncLocalDB();
}

Brotherhood::Blessing Brotherhood::getBlessing(std::string_view index) const {
  const auto buff = i->d->db["brotherhood"]["memberBuff"][index];
  const auto type = buff["resType"].n();
  const auto [goods, timeSand] = blessingPrice(buff["curLv"].n() + 1);
  return {.resource = type == 0   ? "money"
                      : type == 1 ? "material"
                                  : "",
          .price = goods,
          .timeSand = timeSand,
          .brotherhoodLv = buff["unlockLv"].n(),
          .resCheck = getStock(type == 0 ? "money" : "material") >= goods,
          .timeSandCheck = getStock("timeSand") >= timeSand,
          .lvCheck = getBrotherhoodLv() >= buff["unlockLv"].n(),
          .isMaxLv = buff["curLv"].n() == buff["maxLv"].n()};
}

bool Brotherhood::broUpgradeBuff(std::string_view index) {
  const auto blessing = getBlessing(index);
  if (!blessing.isPossible() || !isPresident()) return false;
  auto upgrade = BSONObject::obj(
      {{"resNeeded", blessing.price}, {"timeSandNeeded", blessing.timeSand}, {"buffIndex", index}});
  Entries entries{{"brotherhood.timeSand", -blessing.timeSand},
                  {"brotherhood.memberBuff." + std::string(index) + ".curLv", 1}};
  if (!blessing.resource.empty()) {
    upgrade.SetField("resType", blessing.resource);
    entries.emplace_back("brotherhood." + std::string(blessing.resource), -blessing.price);
  }
  return i->ledger->order({"brotherhoodUpgradeBuff", upgrade, entries, "BroFaster"});
}

void Brotherhood::replaceBroData(XSONObject section) {
  const auto old = i->d->db["brotherhood"];
  for (const auto name : tables)
    if (old.HasField(name)) section.SetField(name, old[name]);
  i->d->db.SetField("brotherhood", section);
  updateApplicantBadge();
}

// The badge appears while somebody waits, and only for members who can accept them.
void Brotherhood::updateApplicantBadge() {
  const auto applicants = i->d->db["brotherhood"]["applicants"];
  const bool anyWaits = applicants.exists() && applicants.Count() > 0;
  u->badges->newBroApplicant = isOfficer() && (anyWaits || u->badges->newBroApplicant);
}

// The player may have left the brotherhood since the command was sent.
void Brotherhood::takeAnswer(const BSONObject& answer) {
  const auto section = answer["brotherhood"];
  const bool isOwn = isPlayerInBrotherhood() && section["ubid"].str(getUBID()) == getUBID();
  if (isOwn && !i->r->hasSharedChanges()) replaceBroData(section);
}

void Brotherhood::renameMember(std::string_view name, std::string_view nation) {
  if (!isPlayerInBrotherhood()) return;
  auto brotherhood = i->d->db["brotherhood"];
  if (isPresident()) {
    brotherhood.SetField("president", name);
    brotherhood.SetField("brotherhoodNation", nation);
  }
  if (auto own = member(i->d->uuid); own.exists()) own.SetField("memberName", name);
}

void Brotherhood::checkBroArmy() {
  auto army = i->d->db["units"]["broArmy"];
  if (!army.exists() || !army.HasField("own")) return;
  const auto own = army["own"].n();
  const auto each = i->units->getUnitPopulationByTypePhase(army["unitType"].str(), army["unitPhase"].n());
  const auto room = i->units->getBroArmyRoom();
  if (own < 0)
    army.SetField("own", 0);
  else if (each > 0 && own > room / each)
    army.SetField("own", room / each);
}

}  // namespace game
