#include <span>

#include "data/lng_manager.h"
#include "data/row_of.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/scene.h"
#include "engine/scroll.h"
#include "engine/text.h"
#include "net/remote_database_x.h"
#include "ui/banners.h"
#include "ui/marquee.h"
#include "ui/pictures.h"
#include "ui/popups.h"
#include "ui/toasts.h"
#include "ui/view.h"
#include "ui/wait.h"

namespace game {
namespace {

// Draws what lies over every screen: toasts, news, chat previews, messages with a button, and the wait for
// the server.
class Overlays : public GameComponent {
 public:
  SCENE(Object, notices, overCity, overMap, belowScreens);
  SCENE(List<Object>, windows);  // windows that count as open, besides the screens of `u->popups`
  SCENE(Object, toaster, fastToastUI, bcToaster, chatToaster, chatLine, waitUI, infoPopup);
  SCENE(Text, toasterText, infomation);
  SCENE(Marquee, bcToasterContainer);
  SCENE(engine::Scroll, infoView);
  SCENE(float, infoHeight);  // greatest height of a message's text; longer ones scroll
  ACTIONS(closeInfo);

  void eachFrame() override;
  void closeInfo() { u->popups->closeInfo(); }

 private:
  static void showLine(const Toasts::Line& line, Text& text, Object& fading);
  void placeNotices();
  void showInfo();
  void showToasts();
  void showNews();
  void showChat();

  bool scrolling_ = false;
  std::string soundedText_;  // text of the toast whose sound has been played
};
COMPONENT(Overlays);

void Overlays::eachFrame() {
  placeNotices();
  showToasts();
  showNews();
  showChat();
  showInfo();
  waitUI->show(u->wait->isWaiting() && i->r->globalStatus());
}

// A long message scrolls, so that the button below it stays in sight.
void Overlays::showInfo() {
  infoPopup->show(!u->popups->info().empty());
  if (infomation->text() == u->popups->info()) return;
  infomation->setText(u->popups->info());
  infoView->setScrollY(1);
  infoView->object().setSize({infoView->object().size().x, std::min(infomation->wantedHeight(), infoHeight)});
}

// Toasts stand at the free end of the notices, so that the news doesn't move when one comes or goes.
void Overlays::placeNotices() {
  const bool isFree = i->phase == Phase::playing && !u->popups->isOpen() &&
                      std::ranges::none_of(windows, [](const auto& one) { return one->isVisible(); });
  const auto& place = !isFree ? belowScreens : u->view->isMap() ? overMap : overCity;
  if (notices->parent() == &*place) return;
  notices->putUnder(*place, engine::Keep::numbers);
  toaster->setOrder(isFree ? 1 : 0);
}

void Overlays::showLine(const Toasts::Line& line, Text& text, Object& fading) {
  text.setText(line.text);
  constexpr std::pair<Tone, const char*> plates[] = {{Tone::plain, "toastPlain"},
                                                     {Tone::waiting, "toastBad"},
                                                     {Tone::good, "toastGood"},
                                                     {Tone::bad, "toastBad"}};
  text.get<Image>()->setTint(engine::colourNamed(rowOf(plates, line.tone)));
  fading.setOverlay({{}, {}, {1, 1, 1}, float(line.opacity)});
}

void Overlays::showToasts() {
  const auto* line = u->toasts->shown();
  if (line) showLine(*line, *toasterText, *toaster);
  if (line && (line->tone == Tone::good || line->tone == Tone::bad) &&
      std::exchange(soundedText_, line->text) != line->text)
    object().call("sound", line->tone == Tone::good ? "Audio/Effects/success" : "Audio/Effects/failure");
  if (!line) soundedText_.clear();
  toaster->show(line);

  constexpr size_t inSight = 16;  // only the newest fit on the screen
  const auto& all = u->toasts->list();
  const auto lines = std::span(all).last(std::min(all.size(), inSight));
  auto rows = fastToastUI->children();
  for (; rows.size() > lines.size(); rows.pop_back()) rows.back()->remove();
  while (rows.size() < lines.size()) rows.push_back(make("Objects/FastToastItem", *fastToastUI));
  for (size_t k = 0; k < lines.size(); ++k) showLine(lines[k], *rows[k]->get<Text>(), *rows[k]);
}

void Overlays::showNews() {
  if (scrolling_ && bcToasterContainer->finished()) {
    u->banners->broadcastEnded();
    scrolling_ = false;
  }
  const auto* news = u->banners->broadcast();
  bcToaster->show(news);
  if (!news || scrolling_) return;
  bcToasterContainer->run(news->msg, news->repeatTimes);
  scrolling_ = true;
}

// While a screen is open, the preview takes a line like the news, so that it covers nothing.
void Overlays::showChat() {
  const auto* message = u->banners->chatPreview();
  const bool isBelow = notices->parent() == &*belowScreens;
  for (const auto& [place, isHere] : {std::pair(chatToaster, !isBelow), {chatLine, isBelow}}) {
    place->show(message && isHere);
    if (!message) continue;
    place->find("nation")->get<Image>()->setSprite(getSprite((*message)["SenderNation"].str("")));
    place->find("player")->get<Text>()->setText(engine::literal((*message)["SenderName"].str("")));
    place->find("content")->get<Text>()->setText(engine::literal((*message)["Content"].str("")));
  }
}

// Scrolls help for the open screen by; a button switches this help off for good.
class HelpToaster : public GameComponent {
 public:
  SCENE(Object, helpToaster);
  SCENE(Marquee, helpToasterContainer);
  ACTIONS(disable);

  void eachFrame() override;
  void disable() { u->banners->disableCurrentHelp(); }

 private:
  std::string label_;  // of the help that scrolls by; empty for none
};
COMPONENT(HelpToaster);

void HelpToaster::eachFrame() {
  const auto isRunning = [&] { return u->banners->help() && u->banners->help()->label == label_; };
  if (isRunning() && helpToasterContainer->finished()) {
    u->banners->helpEnded();
    label_.clear();
  }
  const auto* help = u->banners->help();
  helpToaster->show(help);
  if (isRunning()) return;
  label_ = help ? help->label : "";
  if (help) helpToasterContainer->run(help->msg, help->repeatTimes);
}

// Covers the screen until the server has answered, with a saying to pass the time.
class CtlWaitUI : public GameComponent {
 public:
  SCENE(Text, notice);
  void shown() override { notice->setText(u->wait->getQuote()); }
};
COMPONENT(CtlWaitUI);

// The animation of the wait screen: two rings, one of which fills as the other empties, or a spot that runs
// along one ring (isSpotMove).
class AnimWait : public engine::Component {
 public:
  SCENE(Image, redCircle, blueCircle);
  SCENE(bool, isSpotMove);
  SCENE_MAYBE(Object, redSpot);
  void created() override;
  void fixedStep() override;

 private:
  double fillSeed_ = 1;  // radians
};
COMPONENT(AnimWait);

void AnimWait::created() {
  redCircle->show(!isSpotMove);
  if (redSpot) redSpot->show(isSpotMove);
}

void AnimWait::fixedStep() {
  constexpr float degrees = 10;
  if (isSpotMove) return redSpot->setTurn(redSpot->turn() - Vec3{0, 0, degrees});
  constexpr double fillStep = 0.026;
  const double before = std::abs(std::sin(fillSeed_));
  fillSeed_ += fillStep;
  const double fill = std::abs(std::sin(fillSeed_));
  const bool grows = fill > before;
  redCircle->setFillWay(grows ? engine::FillWay::clockwise : engine::FillWay::counterclockwise);
  blueCircle->setFillWay(grows ? engine::FillWay::counterclockwise : engine::FillWay::clockwise);
  redCircle->setFill(fill);
  blueCircle->setFill(1 - fill);
}

}  // namespace
}  // namespace game
