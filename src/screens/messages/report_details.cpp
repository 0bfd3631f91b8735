#include <vector>

#include "battle/modes.h"
#include "data/database.h"
#include "data/numbers.h"
#include "data/typed_text.h"
#include "data/unit_types.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "rules/brotherhood.h"
#include "rules/opponents.h"
#include "rules/reports.h"
#include "screens/messages/report_view.h"
#include "texts/battle_texts.h"
#include "texts/inventory_texts.h"
#include "texts/unit_texts.h"
#include "ui/item_tile.h"
#include "ui/pictures.h"
#include "ui/rows.h"
#include "ui/stars.h"

namespace game {
namespace {

// Units of one kind that have fought.
struct FoughtUnits {
  UnitType type;
  int64_t phase, stars, own, lost;
  int64_t atkBuff, healthBuff;  // percent
  bool isBroArmy;
};

std::string strength(int64_t percent) {
  return (percent < 0 ? "- " : "+ ") + std::to_string(std::abs(percent)) + " %";
}

// A line with the number, losses and bonuses of these units.
class CtlReportUnit : public GameComponent {
 public:
  SCENE(ItemTile, tile);
  SCENE(CtlStars, stars);
  SCENE(Text, unitName, buffs, unitNr);

  void fill(const FoughtUnits& units);
};
COMPONENT(CtlReportUnit);

void CtlReportUnit::fill(const FoughtUnits& units) {
  const auto& texts = *u->unitTexts;
  tile->fill({.picture = texts.getUnitImageByTypePhase(units.type, units.phase), .isGrey = units.own == 0});
  stars->setCount(units.stars);
  unitName->setText(texts.getFullName(units.type, units.phase));
  buffs->setText((units.isBroArmy ? text("Brotherhood") + " - " : "") +
                 text("FoughtWith", {strength(units.atkBuff), strength(units.healthBuff)}));
  unitNr->setText(getNumberText(units.own) + "-" + getLightRedText(getNumberText(units.lost)));
}

// A thing that was found on the battlefield: the name of its kind, and its id.
using Found = std::pair<const char*, std::string>;
class CtlReportLootItem : public GameComponent {
 public:
  SCENE(ItemTile, tile);
  SCENE(CtlStars, stars);
  SCENE(Text, itemName, unitName);

  void fill(const Found& found);
};
COMPONENT(CtlReportLootItem);

// A scroll also shows the unit it belongs to, and its level: those found are of the first.
void CtlReportLootItem::fill(const Found& found) {
  const auto& [kind, id] = found;
  const auto look = u->inventoryTexts->getLook(kind, id);
  const auto scroll = i->d->db["Scrolls"][id];  // no node for a material
  const auto unit = scroll.exists() ? scroll["unlockUnit"].str("null") : "null";
  const bool isOfUnit = unit != "null";
  tile->fill(look.tile());
  stars->setCount(scroll.exists() ? 1 : 0);
  itemName->setText(isOfUnit ? text(id + "Name") : look.name);
  unitName->show(isOfUnit);
  if (isOfUnit)
    unitName->setText(text("ScrollOfUnit", {getLightGreenText(u->unitTexts->getUnitShowNameByName(unit))}));
}

// One battle with both its armies.
class CtlReportUI : public ReportView {
 public:
  SCENE(Text, reportTitle, attackerName, defenderName, note);
  SCENE(Object, attackers, defenders, lootList, lootPanel, broRevenge, revengeButton);
  SCENE(Object, broRevengePanel, councilBuffPanel);
  SCENE(Image, broRevengeIcon);
  SCENE(Text, broRevengeName, councilBuffNr);
  ACTIONS(askBrotherhood, revenge);

  void shown() override { eachFrame(); }
  void eachFrame() override;
  void askBrotherhood() { i->reports->askBrotherhood(i->reports->opened()["urid"].str()); }
  void revenge();

 private:
  std::vector<FoughtUnits> armyOf(const XSONObject& report, const std::string& side) const;
  void showLootedThings(const XSONObject& report);
  void showAttacker(const XSONObject& report);
};
COMPONENT(CtlReportUI);

// `side` is "attacker" or "defender". Reports of the world map have only the units that took part, by unit
// name. Old reports lack some members.
std::vector<FoughtUnits> CtlReportUI::armyOf(const XSONObject& report, const std::string& side) const {
  const bool attacks = side == "attacker";
  const auto part = [&](const std::string& name) {
    const auto found = report[name];
    return found.exists() ? found : XSONObject::obj();
  };
  const auto units = part(side + "Units"), buffs = part(side + "BuffList"),
             lost = part(attacks ? "unitsLost" : "defenderUnitsLost"),
             lentLost = part(attacks ? "broUnitsLost" : "defenderBroUnitsLost");
  std::vector<FoughtUnits> army;
  const auto add = [&](UnitType type, const XSONObject& unit, int64_t fallen, bool isBroArmy) {
    const std::string name(nameOf(type));
    const bool known = unit.exists();
    army.push_back({type, known ? unit["unitPhase"].n(1) : 1, known ? unit["star"].n(0) : 0,
                    known ? unit["own"].n(0) : 0, known ? fallen : 0, buffs[name + "AtkBuff"].n(0),
                    buffs[name + "HealthBuff"].n(0), isBroArmy});
  };
  if (i->reports->openedList() == Reports::onMap) {
    for (const auto& [name, unit] : units)
      if (const auto type = unitTypeNamed(u->unitTexts->getUnitTypeByUnitName(name)))
        add(*type, unit, lost[name].n(0), false);
    return army;
  }
  for (UnitType type : unitTypes) add(type, units[nameOf(type)], lost[nameOf(type)].n(0), false);
  if (const auto lent = units["broArmy"]; lent.exists() && lent.HasField("own"))
    if (const auto type = unitTypeNamed(lent["unitType"].str("")))
      add(*type, lent, lentLost[nameOf(*type)].n(0), true);
  return army;
}

void CtlReportUI::eachFrame() {
  const auto report = i->reports->opened();
  if (!report.exists()) return u->close("reportUI");
  const bool isOnMap = i->reports->openedList() == Reports::onMap;
  const bool isAttack = i->reports->isAttack(i->reports->openedList(), report);
  showReport(i->reports->openedList(), report, isAttack,
             report["isBroRevenge"].b(false) ? "BroWanted" : "RevengedTitle");
  reportTitle->setText(text(isAttack ? "AttackReport" : "DefenseReport"));
  attackerName->setText(u->battleTexts->getFighter(report, "attacker"));
  defenderName->setText(u->battleTexts->getFighter(report, "defender"));
  showRows<CtlReportUnit>(attackers, "ReportUnit", armyOf(report, "attacker"));
  showRows<CtlReportUnit>(defenders, "ReportUnit", armyOf(report, "defender"));
  constexpr int64_t highestBarrack = 22;
  const bool canUpgrade = i->d->db["buildings"]["barrackLv"].n() < highestBarrack;
  note->setText(isOnMap || !isAttack ? text("MaxDefenseNotice") : canUpgrade ? text("HonorLimitBy") : "");
  showLootedThings(report);
  showAttacker(isAttack ? XSONObject() : report);
}

void CtlReportUI::showLootedThings(const XSONObject& report) {
  lootPanel->show(i->reports->openedList() == Reports::attacks);
  if (!lootPanel->isOn()) return;
  std::vector<Found> things;
  for (const auto& [list, kind] : {std::pair("lootScrolls", "scroll"), {"lootItems", "item"}})
    if (const auto ids = report[list]; ids.exists())
      for (const auto& [none, id] : ids) things.emplace_back(kind, id.str());
  showRows<CtlReportLootItem>(lootList, "ReportLoot", things);
}

// Shows what the player can do about an attacker; `report` is empty for the player's own attack.
void CtlReportUI::showAttacker(const XSONObject& report) {
  const auto mode = report.exists() ? report["mode"].str("") : "";
  const auto is = [&](const char* member, bool otherwise) {
    return report.exists() && report[member].b(otherwise);
  };
  revengeButton->show(mode == "normal" && is("canRevenge", false));
  broRevenge->show(mode == "normal" && i->brotherhood->isPlayerInBrotherhood() &&
                   !is("broRevengeRequested", true));
  const bool forBrotherhood = mode == "target" && is("isBroRevenge", false);
  broRevengePanel->show(forBrotherhood);
  if (forBrotherhood) {
    const auto attacker = report["attackerPlayerInfo"];
    broRevengeIcon->setSprite(getSprite(attacker["brotherhoodIcon"].str("none")));
    broRevengeName->setText(engine::literal(attacker["brotherhoodName"].str("")));
  }
  const auto buff = isRaid(mode) || mode == "arena" ? report["councilAtkBuff"].n(0) : 0;
  councilBuffPanel->show(buff > 0);
  councilBuffNr->setText(text("CouncilWWBuff", {std::to_string(buff) + "%"}));
}

void CtlReportUI::revenge() {
  const auto report = i->reports->opened();
  i->opponents->getTargetMatch(report["attackerPlayerInfo"]["uuid"].str(), report["urid"].str());
}

}  // namespace
}  // namespace game
