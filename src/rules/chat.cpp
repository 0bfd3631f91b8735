#include "rules/chat.h"

#include "data/analysis.h"
#include "data/database.h"
#include "data/durations.h"
#include "data/lng_manager.h"
#include "data/typed_text.h"
#include "engine/services.h"
#include "rules/brotherhood.h"
#include "rules/ledger.h"
#include "rules/tasks.h"
#include "ui/badges.h"

namespace game {
namespace {

// The names that belong to a chat with some free messages a day: in the settings, in `playerInfo` and in
// analytics.
struct Quota {
  std::string_view most, said, price, event;
};
constexpr Quota ofNation{"maxFreeNationChat", "chatNationSend", "nationChatPrice", "gemNationChat"},
    ofWorld{"maxFreeWorldChat", "chatWorldSend", "worldChatPrice", "gemWorldChat"};

const Quota* quotaOf(Chat chat) {
  return chat == Chat::brotherhood ? nullptr : chat == Chat::nation ? &ofNation : &ofWorld;
}

// Also false when `from` is in the future: then the clock has been corrected since.
bool isWithin(int64_t length, int64_t from, int64_t now) { return now >= from && now - from < length; }

}  // namespace

void Chats::followChat() {
  i->a->messageCame.connect(this, [this](Chat chat, const BSONObject&) {
    u->badges->newBroChatReceived |= chat == Chat::brotherhood;
  });
}

void Chats::checkChatReset() {
  auto playerInfo = i->d->db["playerInfo"];
  if (!i->d->isNewDay(playerInfo, "nextFreeChatReset")) return;
  playerInfo.SetField("nextFreeChatReset", i->d->serverTime + gameDayMs);
  for (const auto& quota : {ofNation, ofWorld}) playerInfo.SetField(quota.said, 0);
}

int64_t Chats::getFreeChatCount(Chat chat) const {
  const auto* quota = quotaOf(chat);
  return quota ? i->d->db["gameSettings"][quota->most].n() - i->d->db["playerInfo"][quota->said].n() : 0;
}

int64_t Chats::getPrice(Chat chat) const {
  const auto* quota = quotaOf(chat);
  return quota && getFreeChatCount(chat) < 1 ? i->d->db["gameSettings"][quota->price].n() : 0;
}

bool Chats::say(Chat chat, std::string_view typed) {
  checkChatReset();
  const auto words = censorInput(typed);
  const auto price = getPrice(chat);
  const bool toBrotherhood = chat == Chat::brotherhood;
  if (i->d->db["playerInfo"]["gem"].n() < price) return false;
  if (toBrotherhood && !i->brotherhood->isPlayerInBrotherhood()) return false;
  i->analysis->analysisEvent("ChatSendMsg", "", "", 1);
  if (!i->a->isConnected) u->say("MsgServerNotAvailable", Tone::bad);
  if (!i->a->isConnected && price > 0) return false;
  if (toBrotherhood && (words.empty() || isRateLimited())) {
    u->say("MsgTooFast", Tone::bad);
    return false;
  }
  if (words.empty()) return false;
  i->a->post(chat, words);
  count(chat, price);
  return true;
}

bool Chats::sayOnMap(std::string_view typed) {
  const auto words = censorInput(typed);
  i->analysis->analysisEvent("ChatSendMsg", "", "", 1);
  if (!i->a->isConnected) u->say("MsgServerNotAvailable", Tone::bad);
  if (words.empty()) return false;
  i->a->post(Chat::world, words);
  return true;
}

void Chats::count(Chat chat, int64_t price) {
  if (const auto* quota = quotaOf(chat)) {
    i->d->db["playerInfo"][quota->said].IncNumber(1);
    if (price > 0) {
      i->ledger->spend({{"playerInfo.gem", -price}});
      i->analysis->analysisEvent(quota->event, "", "", -price);
    }
  }
  if (chat == Chat::world) i->tasks->setDailyTaskNumber(daily::worldChat, 1);
  if (chat == Chat::brotherhood) countForBrotherhood();
  i->d->syncLocalDB();
}

bool Chats::isRateLimited() const { return isWithin(minuteMs, pausedSince_, i->d->serverTime); }

void Chats::countForBrotherhood() {
  constexpr int most = 20;
  constexpr int64_t burstMs = 10 * secondMs;
  if (!isWithin(burstMs, burstSince_, i->d->serverTime)) {
    burstSince_ = i->d->serverTime;
    sentInBurst_ = 0;
  }
  if (++sentInBurst_ == most) pausedSince_ = i->d->serverTime;
  i->tasks->setDailyTaskNumber(daily::brotherhoodChat, 1);
}

void Chats::translate() {
  if (isTranslating_) return;
  const auto& messages = i->a->channel(Chat::world).msgReceived;
  int next = messages.Count() - 1;
  while (next >= 0 && messages[next].HasField("translatedContent")) --next;
  if (next < 0) return;
  auto message = messages[next];
  const auto content = message["Content"].str("");
  message.SetField("translatedContent", BSONObject::nullJO());  // null: requested
  isTranslating_ = true;
  engine::services().translation->translate(
      content, i->lng->translationTargetLng(),
      [this, alive = alive(), message](engine::Answer answer, const std::string& words) mutable {
        if (alive.expired()) return;
        isTranslating_ = false;
        if (answer == engine::Answer::done && !words.empty()) message.SetField("translatedContent", words);
      });
}

void Chats::translateAgain() {
  for (auto [_, message] : i->a->channel(Chat::world).msgReceived)
    if (!message["translatedContent"].exists()) message.RemoveField("translatedContent");
}

}  // namespace game
