#include "ui/banners.h"

#include "data/database.h"
#include "net/active_x.h"
#include "ui/popups.h"
#include "ui/toasts.h"

namespace game {
namespace {

constexpr double chatTimerMax = 2.5;
constexpr size_t mostPreviews = 50;  // as many as the chat keeps

}  // namespace

void Banners::addBroadcast(std::string_view text, std::string_view label, int repeatTimes) {
  const bool mayRepeat = label == "rts" || label == "generic";
  if (mayRepeat || usedLabels_.emplace(label).second) news_.push_back({std::string(text), repeatTimes});
}

void Banners::addTestBroadcast() {
  addBroadcast("测试测试测试测试测试测试测试测试测试测试", "test" + std::to_string(++testIndex_), 2);
}

void Banners::followChat() {
  i->a->messageCame.connect(this, [this](Chat chat, const BSONObject& message) {
    if (chat == Chat::world) addChatPreview(message);
  });
}

void Banners::addChatPreview(const BSONObject& message) {
  chat_.push_back(message);
  if (chat_.size() <= mostPreviews) return;
  const bool isRead = chatTimer_ > 0;  // the first is on show, so the next one goes
  chat_.erase(chat_.begin() + isRead);
}

const BSONObject* Banners::chatPreview() const {
  const bool isTaken = u->popups->isOpen() && (help() || u->toasts->shown());  // only one line has room
  return chat_.empty() || broadcast() || isTaken ? nullptr : &chat_.front();
}

void Banners::addHelpMessage(std::string_view text, std::string_view label, int repeatTimes) {
  const auto disabled = i->d->db["playerInfo"]["helpDisable"];
  if (disabled.exists() && disabled.HasField(label)) return;
  helpFor_ = u->popups->top();
  help_.push_back({std::string(text), std::string(label), repeatTimes});
}

void Banners::disableCurrentHelp() {
  if (help_.empty()) return;
  i->d->db["playerInfo"]["helpDisable"].SetField(help_.front().label, true);
  i->d->syncLocalDB();
  help_.pop_front();
}

void Banners::advance(double seconds) {
  if (help() && u->popups->top() != helpFor_) help_.clear();
  if (!chatPreview()) return;
  chatTimer_ += seconds;
  if (chatTimer_ < chatTimerMax) return;
  chat_.pop_front();
  chatTimer_ = 0;
}

}  // namespace game
