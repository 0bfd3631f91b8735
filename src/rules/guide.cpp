#include "rules/guide.h"

#include <charconv>

#include "data/analysis.h"
#include "data/database.h"
#include "data/durations.h"
#include "engine/log.h"

namespace game {
namespace {

constexpr int lastOfFirstDay = 33;

// n10a is number 10. What has no number is no notice: 0.
int numberOf(std::string_view notice) {
  const auto isLetter = [](char c) { return c == 'n' || (c >= 'a' && c <= 'g') || (c >= 'A' && c <= 'G'); };
  std::string digits(notice);
  std::erase_if(digits, isLetter);
  int number = 0;
  const auto* last = digits.data() + digits.size();
  if (std::from_chars(digits.data(), last, number).ptr == last && number > 0) return number;
  engine::log().error("guide: no notice is called " + std::string(notice));
  return 0;
}

}  // namespace

// Whether the player has finished it. No node for an unknown one, and before the tutorial is over.
XSONObject Guide::mark(std::string_view notice) {
  auto playerInfo = i->d->db["playerInfo"];
  if (numberOf(notice) == 0 || !playerInfo["tutorialFinished"].b(false)) return {};
  const auto name = std::string(notice) + "Finished";
  playerInfo.AddField("notice", XSONObject::obj());
  playerInfo["notice"].AddField(name, false);
  return playerInfo["notice"][name];
}

// Who has a palace knows what the tutorial tells, or left the game in the middle of it.
void Guide::begin() {
  const auto db = i->d->db;
  db["playerInfo"].AddField("tutorialFinished", false);
  i->phase = db["playerInfo"]["tutorialFinished"].b() ? Phase::playing : Phase::tutorial;
  if (i->phase == Phase::tutorial && db["buildings"]["palaceNr"].n() > 0) finishTutorial();
}

void Guide::finishTutorial() {
  i->d->db["playerInfo"].SetField("tutorialFinished", true);
  i->phase = Phase::playing;
  startNotice("n1");
  i->analysis->analysisEvent("tutorialFinished", "", "", 0);
}

bool Guide::isFirstDay() const { return i->d->serverTime - i->d->db["playerInfo"]["createTime"].n() < dayMs; }

bool Guide::isIntroduced() const {
  const auto playerInfo = i->d->db["playerInfo"];
  return playerInfo["tutorialFinished"].b(false) &&
         (!isFirstDay() || playerInfo["notice"]["n24Finished"].b(false));
}

void Guide::startNotice(std::string_view notice) {
  if (numberOf(notice) <= lastOfFirstDay && !isFirstDay()) return;
  if (const auto finished = mark(notice); !finished.exists() || finished.b()) return;
  active_ = notice;
  i->analysis->analysisEvent("Notice" + active_, "Start", active_, 0);
}

void Guide::finishNotice(std::string_view notice) {
  const std::string name(notice);  // perhaps the active one, which is forgotten here
  auto finished = mark(name);
  if (!finished.exists() || finished.b()) return;
  finished.SetBool(true);
  if (active_ == name) active_.clear();
  i->analysis->analysisEvent("Notice" + name, "Finish", name, 0);
}

void Guide::finishAndStartNotice(std::string_view finished, std::string_view next) {
  finishNotice(finished);
  startNotice(next);
}

void Guide::finishActiveNotice() {
  if (!active_.empty()) finishNotice(active_);
}

}  // namespace game
