#include "engine/button.h"
#include "engine/image.h"
#include "engine/input_field.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "rules/brotherhood.h"
#include "ui/marks.h"
#include "ui/pictures.h"
#include "ui/rows.h"

namespace game {
namespace {

// A brotherhood that the player can apply to.
class CtlBroJoinItem : public GameComponent {
 public:
  SCENE(Image, nationImage, broIconImage);
  SCENE(Text, broNameText, creatorNameText, honorText, memberCountText);
  SCENE(Button, joinButton);
  SCENE(Object, requested);
  ACTIONS(apply);

  void fill(const XSONObject& found);
  void apply() { i->brotherhood->applyBrotherhood(ubid_); }

 private:
  std::string ubid_;
};
COMPONENT(CtlBroJoinItem);

void CtlBroJoinItem::fill(const XSONObject& found) {
  ubid_ = found["ubid"].str();
  nationImage->setSprite(getSprite(found["brotherhoodNation"].str()));
  broIconImage->setSprite(getSprite(found["brotherhoodIcon"].str()));
  broNameText->setText(engine::literal(found["brotherhoodName"].str()));
  creatorNameText->setText(engine::literal(found["president"].str()));
  honorText->setText(std::to_string(found["gloryMedals"].n()));
  memberCountText->setText(std::to_string(found["currentMember"].n()) + "/" +
                           std::to_string(found["maxMember"].n()));
  const bool alreadyApplied = i->brotherhood->hasApplied(ubid_);
  setUsable(*joinButton, !alreadyApplied);
  requested->show(alreadyApplied);
}

// The brotherhoods of the player's nation, or those that a search has found.
class CtlBroJoinUI : public GameComponent {
 public:
  SCENE(Object, brotherhoodList, noDataUI);
  SCENE(InputField, searchInputField);
  ACTIONS(doSearch, refresh);

  void shown() override { refresh(); }
  void eachFrame() override;
  void doSearch() { i->brotherhood->brotherhoodSearch(searchInputField->text()); }
  void refresh() {  // also leaves the results of a search
    searchInputField->setText("");
    i->brotherhood->brotherhoodGetList();
  }
};
COMPONENT(CtlBroJoinUI);

void CtlBroJoinUI::eachFrame() {
  const auto& found = i->brotherhood->joinList();
  if (!found.exists()) return;
  noDataUI->show(found.Count() == 0);
  showRows<CtlBroJoinItem>(brotherhoodList, "BroToJoin", found);
}

}  // namespace
}  // namespace game
