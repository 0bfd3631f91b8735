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

constexpr float smallMove = 10;  // of a finger that taps

// One of the guide's notices, as the scene files tell it. Its object has its name.
class Notice : public engine::Component {
 public:
  SCENE(std::string, words);     // the key of its sentence; empty for a hand alone
  SCENE(std::string, target);    // what the hand points at; empty for a notice in the middle
  SCENE(std::string, button);    // the key of what its button says; empty for none: the deed itself ends it
  SCENE(std::string, opens);     // the screen that the button opens
  SCENE(bool, presses) = false;  // a tap on the button, or without one on the words, presses the target, too
  SCENE(std::string, then);      // the notice that follows the button
  SCENE(std::string, next);      // the notice that follows as soon as there is something that it can point at
  SCENE(bool, byItself) = false;  // it begins when its target is on show and nothing else is told
};
COMPONENT(Notice);

// What the player does, and which notices it ends and begins. Its object has its name.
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

// While it is on show, a tap hides no notice.
class CtlSwitchInputHook : public GameComponent {
 public:
  inline static int onShow = 0;
  void shown() override { ++onShow; }
  void hidden() override { --onShow; }
};
COMPONENT(CtlSwitchInputHook);

// Shows what the guide tells at the moment: a hand at the thing to touch, a sentence beside it, perhaps a
// button. A tap anywhere puts it away, until it begins again.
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
    isTapped_ = (pointer.at - pressedAt_).length() < smallMove && !pointing->isAt(pointer.at);
  }
  void gotIt();
  void tapWords();

 private:
  Ref<Notice> notice(std::string_view name) const;
  Ref<Notice> told() const;
  void follow();
  void beginByItself();
  void show(const Ref<Notice>& notice);
  void bringInSight(std::string_view target);

  engine::Every look_{0.3};
  int changes_ = 0, frames_ = 0;  // of the guide, and since its last one
  bool isTapped_ = false, isAway_ = false, isSeen_ = false;
  bool hasLeft_ = false;  // all screens, since he put away what he was told
  Vec3 pressedAt_;
  Ref<Notice> shown_;
};
COMPONENT(CtlNoticeUI);

Ref<Notice> CtlNoticeUI::notice(std::string_view name) const {
  const auto found = name.empty() ? nullptr : notices->find(name);
  return found ? found->get<Notice>() : nullptr;
}

// With a building in his hand the way on leads over its sign, and without room there over another place.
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
  freeGround->show(now && now->target == freeGround->name() && u->popups->isFree());
  if (std::exchange(changes_, i->guide->changes()) != i->guide->changes()) {
    frames_ = 0;
    isAway_ = false;
    if (now && u->popups->isFree()) bringInSight(now->target);
  }
  // A tap puts away what the player sees, but not the tap that opened it.
  constexpr int captured = 5;
  if (++frames_ > captured && isTapped_ && isSeen_ && CtlSwitchInputHook::onShow == 0) {
    isAway_ = true;
    hasLeft_ = false;
  }
  isTapped_ = false;
  show(isAway_ ? Ref<Notice>() : now);
  if (!isSeen_ && look_.due() && !i->guide->startWaiting()) beginByItself();
}

// What the player did shows the next step.
void CtlNoticeUI::follow() {
  const auto now = notice(i->guide->active());
  if (!now || now->next.empty()) return;
  if (pointing->sees(notice(now->next)->target))
    i->guide->finishAndStartNotice(now->object().name(), now->next);
}

// What the player has put away begins anew when he comes back, not while a screen is open.
void CtlNoticeUI::beginByItself() {
  hasLeft_ |= !u->popups->isOpen();
  for (const auto& one : notices->below())
    if (const auto notice = one->maybe<Notice>();
        notice && notice->byItself && !i->guide->isFinished(one->name()) && pointing->sees(notice->target) &&
        (!isAway_ || hasLeft_ || one->name() != i->guide->active()))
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
    words += "\n" + u->playerTexts->getSupport();  // there the guide names those who go on helping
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

// What he is told of may lie out of sight, or under what stands over the city.
void CtlNoticeUI::bringInSight(std::string_view target) {
  if (temp->isOn()) return background->open(inHand->position());
  if (target == freeGround->name()) return background->open(freeGround->position());
  for (const auto& building : buildingUIRoot->below())
    if (target.starts_with("buildingUIRoot/" + building->name() + "/"))
      return background->open(building->position());
}

}  // namespace
}  // namespace game
