#include "city/placement.h"
#include "data/analysis.h"
#include "data/lng_manager.h"
#include "engine/button.h"
#include "engine/camera.h"
#include "engine/image.h"
#include "engine/text.h"
#include "rules/buildings.h"
#include "rules/guide.h"
#include "screens/guide/pointing.h"
#include "ui/popups.h"

namespace game {
namespace {

// The tutorial, in which a new player builds the palace. Its page follows from what is built and open, so
// that the player can go on by the page's button as well as by tapping the thing itself.
class CtlTutorialUI : public GameComponent {
 public:
  SCENE(Object, tutorialUI, card, talkShade, ground, buildHere);
  SCENE(Text, words, nextButton);
  SCENE(Image, figure);
  SCENE(Button, TempYes, civilizationShopButton);
  SCENE(Object, townHall);  // in the building shop
  SCENE(Pointing, pointing);
  SCENE(CtlBackLayer, background);
  ACTIONS(goOn, skip, openBuildingShopUI);

  void eachFrame() override;

  void goOn();
  void skip() { introPage_ = onGround; }
  void openBuildingShopUI(Pointer pointer) { openShopAt({pointer.at.x, pointer.at.y}); }

 private:
  // The pages before `onGround` only explain something. `introPage_` counts through them, up to `onGround`.
  enum Page { welcome = 1, onGround = 4, inShop, inHand, growing, done };

  Page page() const;
  std::string palace() const;  // id of the first palace; empty for none
  void turnTo(Page page);
  void placeCard();
  void nextTutorial();
  void openShopAt(Vec2 screen) {
    background->PointerBuild(background->groundCamera->toWorld({screen.x, screen.y, 0}));
  }

  int introPage_ = welcome, shown_ = 0;
};
COMPONENT(CtlTutorialUI);

std::string CtlTutorialUI::palace() const {
  for (const auto& [id, record] : i->buildings->all())
    if (record["type"].str() == "Palace") return id;
  return {};
}

CtlTutorialUI::Page CtlTutorialUI::page() const {
  if (const auto id = palace(); !id.empty()) return (*i->buildings)[id]["upgrading"].b() ? growing : done;
  if (i->buildings->hasOpenPurchase()) return inHand;
  return u->popups->isOpen() ? inShop : Page(introPage_);
}

void CtlTutorialUI::eachFrame() {
  const bool runs = i->phase == Phase::tutorial;
  tutorialUI->show(runs);
  if (!runs) {
    introPage_ = welcome;  // another new player starts at the first page
    return;
  }
  const auto now = page();
  words->setText(text("Tutorial" + std::to_string(now)));
  nextButton->setText(text(now == done ? "TutorialFinishBtn" : "NextBtn"));
  if (std::exchange(shown_, now) != now) turnTo(now);
  placeCard();
}

void CtlTutorialUI::turnTo(Page page) {
  figure->setSprite(std::string(i->lng->lngName()) + "Figure");
  talkShade->show(page < onGround || page > inHand);
  ground->show(page == onGround);
  pointing->point(page == onGround ? "buildHere"
                  : page == inShop ? "shopPalace/btnBuild"
                  : page == inHand ? "TempYes"
                                   : "");
  if (page == inShop) civilizationShopButton->click();
  if (page == inHand) i->analysis->analysisEvent("tutorialBuildTownHall", "", "", 0);
}

// Puts the card at the lower left, or where it does not cover the target. The margin below leaves room for
// chat previews and toasts.
void CtlTutorialUI::placeCard() {
  const Vec2 room = (engine::screenSize() - card->size()) * 0.5f - Vec2{10, 40};
  const auto& aim = pointing->aim();
  const auto covers = [&](Vec2 at) {
    if (!aim) return false;
    const Vec2 apart = aim->middle - engine::screenSize() * 0.5f - at,
               both = (card->size() + aim->size) * 0.5f;
    return std::abs(apart.x) < both.x + 40 && std::abs(apart.y) < both.y + 60;
  };
  Vec2 place = room * -1;
  for (const Vec2 corner : {Vec2{-1, -1}, {1, -1}, {-1, 1}, {1, 1}})
    if (const Vec2 at{corner.x * room.x, corner.y * room.y}; !covers(at)) {
      place = at;
      break;
    }
  card->setPosition({std::round(place.x), std::round(place.y), 0});
}

void CtlTutorialUI::nextTutorial() {
  ++introPage_;
  i->analysis->analysisEvent("tutorialNext" + std::to_string(introPage_), "", "", introPage_);
}

void CtlTutorialUI::goOn() {
  switch (page()) {
    case onGround:
      return openShopAt(engine::placeOnScreen(*buildHere)->middle);
    case inShop:
      return townHall->find("btnBuild")->get<Button>()->click();
    case inHand:
      return TempYes->click();
    case growing:
      i->buildings->finishNow(palace());
      return;
    case done:
      return i->guide->finishTutorial();
    default:
      nextTutorial();
  }
}

}  // namespace
}  // namespace game
