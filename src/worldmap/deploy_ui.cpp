#include "data/lng_manager.h"
#include "data/numbers.h"
#include "data/times.h"
#include "data/unit_types.h"
#include "engine/image.h"
#include "engine/scene.h"
#include "engine/text.h"
#include "texts/unit_texts.h"
#include "ui/amount_chooser.h"
#include "ui/pictures.h"
#include "ui/rows.h"
#include "worldmap/battlefields.h"
#include "worldmap/map_texts.h"
#include "worldmap/marches.h"

namespace game {
namespace {

// A place from which the player may send soldiers, and how long all who stand there would march.
class RTSDeploySource : public GameComponent {
 public:
  SCENE(Image, icon);
  SCENE(Text, sourceName, distance, marchTime);
  SCENE(Colour, openPlate, openText, chosenText);

  struct Entry {
    std::string key;
    int64_t distance, seconds;
    bool isChosen;
  };
  void fill(const Entry& entry);
  void clicked(Pointer) override { object().parent()->call("chooseSource", key_); }

 private:
  std::string key_;
};
COMPONENT(RTSDeploySource);

void RTSDeploySource::fill(const Entry& entry) {
  key_ = entry.key;
  const bool isCamp = key_ == "camp";
  icon->setSprite(isCamp ? "camp3" : getSprite(i->battlefields->land(key_)["icon"].str()));
  sourceName->setText(isCamp ? text("Camp") : getPlaceName(key_));
  distance->setText(text("Distance", {getNumberText(entry.distance)}));
  distance->show(!isCamp);
  marchTime->setText(getReadableTime(*i->lng, entry.seconds));
  get<Image>()->setSprite(entry.isChosen ? "paper" : "plate");
  get<Image>()->setTint(entry.isChosen ? Colour{} : openPlate);
  for (const auto& words : {sourceName, distance, marchTime})
    words->setColour(entry.isChosen ? chosenText : openText);
}

// A unit type at the chosen source, and how many of its soldiers to send.
class RTSDeploySlider : public GameComponent {
 public:
  SCENE(Image, unitIcon);
  SCENE(Text, unitName, ownCount);
  SCENE(AmountChooser, count);

  struct Entry {
    std::string source, unit;
    XSONObject record;
  };
  void fill(const Entry& entry);

  const std::string& unit() const { return unit_; }

 private:
  std::string unit_;
};
COMPONENT(RTSDeploySlider);

void RTSDeploySlider::fill(const Entry& entry) {
  const auto& texts = *u->unitTexts;
  unit_ = entry.unit;
  const auto phase = entry.record["unitPhase"].n(0);
  const auto type = unitTypeNamed(unit_);
  const auto name = type ? texts.getUnitNameByTypePhase(*type, phase) : unit_;
  unitIcon->setSprite(getSprite(name));
  unitName->setText(texts.getUnitShowNameByName(name));
  const auto own = entry.record["own"].n();
  ownCount->setText(text("OwnedNr", {getNumberText(own)}));
  count->setThing(entry.source + "/" + unit_);
  count->setMost(own);
}

// The screen on which the player sends soldiers to the chosen place: from where, how many of each type, and
// how long they march.
class RTSDeployUI : public GameComponent {
 public:
  SCENE(Object, sources, units, order);
  SCENE(Text, destinationCity, marchTime, faster, rallyHint);
  SCENE(Image, targetIcon);
  ACTIONS(chooseSource, deploy);

  void shown() override;
  void eachFrame() override;
  void chooseSource(std::string_view key) { source_ = key; }
  void deploy();

 private:
  Marches::Counts counts() const;
  void showTime(const std::string& target);

  std::string source_;
};
COMPONENT(RTSDeployUI);

// Amounts chosen for an earlier march don't count any more. `eachFrame` then picks the nearest source.
void RTSDeployUI::shown() {
  source_.clear();
  for (const auto& row : units->children()) row->get<RTSDeploySlider>()->count->reset();
}

void RTSDeployUI::eachFrame() {
  const auto& target = i->battlefields->chosen.place;
  if (target.empty()) return;
  const auto* const deed = Battlefields::isRally(target)     ? "MarchToPlace"
                           : i->battlefields->isOurs(target) ? "DefendPlace"
                                                             : "AttackPlace";
  destinationCity->setText(text(deed, {getPlaceName(target)}));
  targetIcon->setSprite(getSprite(i->battlefields->land(target)["icon"].str()));

  const auto keys = i->marches->sourcesFor(target);
  if (std::ranges::find(keys, source_) == keys.end()) source_ = keys.empty() ? "" : keys.front();
  std::vector<RTSDeploySource::Entry> sourceRows;
  for (const auto& key : keys) {
    Marches::Counts all;
    for (const auto& [name, unit] : i->marches->troopsAt(key)) all.emplace_back(name, unit["own"].n());
    sourceRows.push_back({key, i->marches->getRTSCityDistance(key, target),
                          i->marches->marchTime(key, target, all).plain, key == source_});
  }
  showRows<RTSDeploySource>(sources, "RTS/RTSDeploySource", sourceRows);
  std::vector<RTSDeploySlider::Entry> unitRows;
  if (!source_.empty())
    for (const auto& [name, record] : i->marches->troopsAt(source_))
      unitRows.push_back({source_, name, record});
  showRows<RTSDeploySlider>(units, "RTS/RTSDeploySlider", unitRows);
  rallyHint->show(unitRows.empty());
  rallyHint->setText(text(Battlefields::isRally(target) ? "BattleNeedTroop" : "RallyDeployFirst"));
  order->show(!unitRows.empty());
  showTime(target);
}

Marches::Counts RTSDeployUI::counts() const {
  Marches::Counts counts;
  for (const auto& row : units->children())
    if (const auto slider = row->get<RTSDeploySlider>(); slider->count->amount() > 0)
      counts.emplace_back(slider->unit(), slider->count->amount());
  return counts;
}

void RTSDeployUI::showTime(const std::string& target) {
  const auto chosen = counts();
  const auto time = i->marches->marchTime(source_, target, chosen);
  marchTime->setText(chosen.empty() ? "--" : time.plain == 0 ? "0" : getReadableTime(*i->lng, time.plain));
  faster->setText(time.plain > 0 && time.faster > 0 ? "-" + std::to_string(time.faster) + "%" : "");
}

// With no soldiers chosen this only closes the screen.
void RTSDeployUI::deploy() {
  i->marches->deploy(source_, i->battlefields->chosen.place, counts());
  u->close();
}

}  // namespace
}  // namespace game
