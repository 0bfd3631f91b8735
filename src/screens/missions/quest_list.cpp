#include <algorithm>

#include "data/building_kinds.h"
#include "data/typed_text.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/text.h"
#include "rules/tasks.h"
#include "texts/building_texts.h"
#include "texts/inventory_texts.h"
#include "texts/unit_texts.h"
#include "ui/amount.h"
#include "ui/marks.h"
#include "ui/rows.h"

namespace game {
namespace {

// The screen where quests of a category can be done, and the text key of the button that opens it.
struct Way {
  std::string_view category, screen, textKey;
};
constexpr Way ways[] = {{"scrolls", "inventoryUI", "BtnInventory"},
                        {"compoundScrolls", "inventoryUI", "BtnInventory"},
                        {"civilizations", "civilizationUI", "Civilization"},
                        {"battles", "battleEntranceUI", "BtnBattle"},
                        {"gloryMedals", "battleEntranceUI", "BtnBattle"},
                        {"strategy", "researchUI", "Strategy"},
                        {"council", "councilUI", "BtnCouncil"}};

const Way* wayOf(std::string_view category) {
  const auto* way = std::ranges::find(ways, category, &Way::category);
  return way == std::end(ways) ? nullptr : way;
}

// A quest: what to do, its reward, and a button to claim that or to go where the quest can be done.
class CtlQuestItem : public GameComponent {
 public:
  SCENE(Image, sheet, shine);
  SCENE(Text, questTitle, questContent, questHint);
  SCENE(Amount, rewardTimeSand, rewardExp, rewardGem);
  SCENE(Button, claimButton, jumpButton);
  ACTIONS(claimRewards, jumpToUI);

  void fill(const std::string& id);
  void claimRewards() { i->tasks->claim(id_); }
  void jumpToUI() {
    if (const auto* way = wayOf(category_)) u->open(way->screen);
  }

 private:
  std::string words(const XSONObject& row, std::string_view part) const;
  std::pair<std::string, std::string> aim(const XSONObject& row) const;
  std::string unitOf(const XSONObject& row) const;
  bool isScroll() const { return category_ == "scrolls" || category_ == "compoundScrolls"; }

  std::string id_, category_;
};
COMPONENT(CtlQuestItem);

void CtlQuestItem::fill(const std::string& id) {
  id_ = id;
  const auto row = i->tasks->getQuestInfo(id);
  category_ = row["category"].str();
  questTitle->setText(words(row, "Name"));
  questContent->setText(words(row, "Desc"));
  const auto unit = unitOf(row);
  questHint->show(!unit.empty());
  if (!unit.empty()) questHint->setText(text("QuestScrollHint", {getGreenText(unit)}));
  rewardTimeSand->set(row["timeSand"].n());
  rewardExp->set(row["expGained"].n());
  rewardGem->set(row["gem"].n());

  const bool isDone = i->tasks->isQuestFinished(id);
  const auto* way = wayOf(category_);
  sheet->setSprite(isDone ? "paperWon" : "paper");
  shine->show(isDone);
  jumpButton->show(!isDone && way);
  if (way) jumpButton->get<Text>()->setText(text(way->textKey));
  claimButton->show(isDone || !way);
  setUsable(*claimButton, isDone);
}

// Returns the quest's own text if it has one, else the text for its target or for its category.
std::string CtlQuestItem::words(const XSONObject& row, std::string_view part) const {
  const auto own = id_ + std::string(part), ending = "Quest" + std::string(part);
  const auto forAim = row["targetObj"].str() + ending;
  const auto key = hasText(own) ? own : hasText(forAim) ? forAim : category_ + ending;
  const auto [what, where] = aim(row);
  const auto number = category_ == "battles" ? getRedText(what) : getGreenText(what);
  return text(key, {number, where.empty() ? "" : getGreenText(where),
                    getGreenText(std::to_string(row["targetLv"].n()))});
}

// Returns the name of the unit whose scroll the quest asks for; empty for none.
std::string CtlQuestItem::unitOf(const XSONObject& row) const {
  const auto& unit = row["unlockObj"].str();
  return isScroll() && unit != "any" ? u->unitTexts->getUnitShowNameByName(unit) : "";
}

// Returns what the quest asks for, and where it is done or for which unit.
std::pair<std::string, std::string> CtlQuestItem::aim(const XSONObject& row) const {
  const auto& target = row["targetObj"].str();
  const auto level = std::to_string(row["targetLv"].n());
  if (isScroll()) {
    const auto kind = category_.substr(0, category_.size() - 1);
    return {u->inventoryTexts->getLook(kind, kind + target).name, unitOf(row)};
  }
  if (category_ == "civilizations") return {text("civilizationName" + target), ""};
  if (category_ == "strategy")
    return {text(target + "Name"), u->buildingTexts->getBuildingNameByType("Intelligence")};
  if (category_ == "buildings") {
    for (const auto& kind : buildingKinds)
      if (kind.level() == target) return {level, u->buildingTexts->getBuildingNameByType(kind.name)};
  }
  if (category_ == "battles") {
    constexpr std::pair<std::string_view, std::string_view> battles[] = {{"matchBattleCount", "MatchBattle"},
                                                                         {"campaignBattleCount", "Campaign"},
                                                                         {"broBattleCount", "BroWar"},
                                                                         {"wwBattleCount", "WorldWar"}};
    for (const auto& [counter, key] : battles)
      if (counter == target) return {level, text(key)};
  }
  return {level, ""};
}

class CtlQuestList : public GameComponent {
 public:
  SCENE(Object, questList, noQuests);
  void eachFrame() override {
    const auto quests = i->tasks->quests();
    noQuests->show(quests.empty());
    showRows<CtlQuestItem>(questList, "QuestItem", quests);
  }
};
COMPONENT(CtlQuestList);

}  // namespace
}  // namespace game
