#include "city/placement.h"
#include "engine/button.h"
#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/image.h"
#include "engine/pointer.h"
#include "engine/text.h"
#include "engine/words.h"
#include "rules/guide.h"
#include "screens/guide/pointing.h"
#include "texts/player_texts.h"
#include "ui/marks.h"
#include "ui/popups.h"
#include "ui/view.h"

namespace game {
namespace {

// One of the guide's notices, defined in the scene files. It is named like its object.
class Notice : public engine::Component {
 public:
  SCENE(std::string, words);      // text key; empty to show only the hand
  SCENE(std::string, target);     // what the hand points at; empty for a notice in the middle
  SCENE(std::string, button);     // text key; empty for none: then the player's action ends the notice
  SCENE(std::string, opens);      // the screen that the button opens
  SCENE(bool, presses) = false;   // a tap on the button (or else the text) also presses the target
  SCENE(std::string, then);       // the notice that starts after the button
  SCENE(std::string, next);       // the notice that starts as soon as its own target can be seen
  SCENE(bool, byItself) = false;  // starts when its target can be seen and no other notice shows
};
COMPONENT(Notice);

// An action of the player, and the notices that it ends and begins. It is named like its object, for
// `i->guide->did(name)`.
class Deed : public GameComponent {
 public:
  SCENE(std::string, ends, begins, task);
  SCENE(bool, waits);

  void created() override {
    std::vector<std::string> ended;
    for (const auto notice : engine::wordsOf(ends)) ended.emplace_back(notice);
    i->guide->addDeed(object().name(), {ended, begins, task, waits});
  }
};
COMPONENT(Deed);

// While its object is visible, a tap does not hide the notice.
class CtlSwitchInputHook : public GameComponent {
 public:
  inline static int shownCount = 0;
  void shown() override { ++shownCount; }
  void hidden() override { --shownCount; }
};
COMPONENT(CtlSwitchInputHook);

// Shows the guide's current notice: a hand at the thing to tap, a text beside it, and possibly a button. A
// tap anywhere hides the notice, until it begins again.
class CtlNoticeUI : public GameComponent {
 public:
  SCENE(Object, notices, note, noteContent, freeGround, inHand, buildingUIRoot);
  SCENE(Text, noteWords, noteButton);
  SCENE(Pointing, pointing);
  SCENE(CtlBackLayer, background);
  SCENE(Placement, temp);
  ACTIONS(gotIt, tapWords);

  void created() override {
    for (const auto& one : notices->below()) one->hide();
  }
  void eachFrame() override;
  void pressed(Pointer pointer) override { pressedAt_ = pointer.at; }
  void clicked(Pointer pointer) override {
    isTapped_ = (pointer.at - pressedAt_).length() <= engine::tapSlip && !pointing->isAt(pointer.at);
  }
  void gotIt();
  void tapWords();

 private:
  Ref<Notice> notice(std::string_view name) const;
  Ref<Notice> told() const;
  void follow();
  void startAutomaticNotice();
  void show(const Ref<Notice>& notice);
  void bringInSight(std::string_view target);

  engine::Every look_{0.3};
  int changes_ = 0, frames_ = 0;  // changes of the guide's notice; frames since the last one
  bool isTapped_ = false, isDismissed_ = false, isSeen_ = false;
  bool hasClosedScreens_ = false;  // the player has closed all screens since hiding the notice
  Vec3 pressedAt_;
  Ref<Notice> shown_;
};
COMPONENT(CtlNoticeUI);

Ref<Notice> CtlNoticeUI::notice(std::string_view name) const {
  const auto found = name.empty() ? nullptr : notices->find(name);
  return found ? found->get<Notice>() : nullptr;
}

// While the player is placing a building, the notice is about the button that confirms it, or about finding
// room.
Ref<Notice> CtlNoticeUI::told() const {
  const auto now = notice(i->guide->active());
  if (!now || !temp->isOn()) return now;
  if (!temp->hasRoom()) return notice("n3a");
  return now->target == "TempYes" ? now : notice("n6b");
}

void CtlNoticeUI::eachFrame() {
  if (i->phase != Phase::playing || u->view->isMap()) return show({});
  follow();
  const auto now = told();
  freeGround->show(now && now->target == freeGround->name() && u->popups->isNothingOpen());
  if (std::exchange(changes_, i->guide->changes()) != i->guide->changes()) {
    frames_ = 0;
    isDismissed_ = false;
    if (now && u->popups->isNothingOpen()) bringInSight(now->target);
  }
  // A tap hides a notice that the player sees, but not the tap that made it appear.
  constexpr int graceFrames = 5;
  if (++frames_ > graceFrames && isTapped_ && isSeen_ && CtlSwitchInputHook::shownCount == 0) {
    isDismissed_ = true;
    hasClosedScreens_ = false;
  }
  isTapped_ = false;
  show(isDismissed_ ? Ref<Notice>() : now);
  if (!isSeen_ && look_.due() && !i->guide->startWaiting()) startAutomaticNotice();
}

// Starts the next notice as soon as its target can be seen: then the player has done what this one asks for.
void CtlNoticeUI::follow() {
  const auto now = notice(i->guide->active());
  if (!now || now->next.empty()) return;
  if (pointing->sees(notice(now->next)->target))
    i->guide->finishAndStartNotice(now->object().name(), now->next);
}

// Starts notices that begin by themselves. One that the player has hidden starts again only after all screens
// were closed.
void CtlNoticeUI::startAutomaticNotice() {
  hasClosedScreens_ |= !u->popups->isOpen();
  for (const auto& one : notices->below())
    if (const auto notice = one->maybe<Notice>();
        notice && notice->byItself && !i->guide->isFinished(one->name()) && pointing->sees(notice->target) &&
        (!isDismissed_ || hasClosedScreens_ || one->name() != i->guide->active()))
      return i->guide->startNotice(one->name());
}

void CtlNoticeUI::show(const Ref<Notice>& notice) {
  if (shown_ && shown_ != notice) shown_->hide();
  shown_ = notice;
  if (notice) {
    notice->show();
    pointing->point(notice->target, notice->button.empty());
  } else {
    pointing->point("");
  }
  isSeen_ = notice && (notice->target.empty() || pointing->aim());
  note->show(isSeen_ && !notice->words.empty());
  if (!note->isOn()) return;
  auto words = text(notice->words, {text("KingPolicy"), text("Equipment")});
  if (notice->object().name() == "n24" && u->playerTexts->getPlayerNation() == "CN")
    words += "\n" + u->playerTexts->getSupport();  // Chinese players also read the support's address
  noteWords->setText(words);
  constexpr float widest = 270;
  auto box = noteWords->object().box();
  box.width = {engine::Measure::Kind::set, 0, std::min(widest, std::ceil(noteWords->wantedWidth()))};
  noteWords->object().setBox(box);
  noteButton->show(!notice->button.empty());
  if (noteButton->isOn()) {
    noteButton->setText(text(notice->button));
    setUsable(*noteButton->get<Button>(), !notice->presses || pointing->canPress());
  }
  note->setSize(noteContent->size());
  pointing->putBeside(*note, temp->isOn() ? inHand : nullptr);
}

void CtlNoticeUI::gotIt() {
  const auto now = notice(i->guide->active());
  if (!now) return;
  if (now->presses) pointing->press();
  if (now->then.empty())
    i->guide->finishActiveNotice();
  else
    i->guide->finishAndStartNotice(now->object().name(), now->then);
  if (!now->opens.empty()) u->open(now->opens);
}

void CtlNoticeUI::tapWords() {
  if (shown_ && shown_->presses && shown_->button.empty())
    pointing->press();
  else
    isTapped_ = true;
}

// Pans the city when the notice's target is out of view or below the HUD.
void CtlNoticeUI::bringInSight(std::string_view target) {
  if (temp->isOn()) return background->bringInView(inHand->position());
  if (target == freeGround->name()) return background->bringInView(freeGround->position());
  for (const auto& building : buildingUIRoot->below())
    if (target.starts_with("buildingUIRoot/" + building->name() + "/"))
      return background->bringInView(building->position());
}

}  // namespace
}  // namespace game
