#pragma once

#include <cstdint>
#include <string_view>

#include "game/hubs.h"
#include "net/active_x.h"

namespace game {

// Sends the player's chat messages, from any screen. Those to the brotherhood are free, up to a rate limit;
// to the nation and the world some are free each day, and more cost gems.
//
//   if (i->chat->say(Chat::world, msgInput->text())) msgInput->setText("");
class Chats : public GameModule {
 public:
  // False when nothing is sent. While the chat link is down, a free message waits for it, but a paid one is
  // refused.
  bool say(Chat chat, std::string_view words);
  bool sayOnMap(std::string_view words);  // to the world chat; free, and not counted

  // Resets the free messages if that is due: 23 hours after the last reset.
  void checkChatReset();
  int64_t getFreeNationChatCount() const { return getFreeChatCount(Chat::nation); }
  int64_t getFreeWorldChatCount() const { return getFreeChatCount(Chat::world); }
  int64_t getFreeChatCount(Chat chat) const;  // free messages left today; below 0 after paid ones
  int64_t getPrice(Chat chat) const;          // of the next message, in gems; 0 when it is free

  // Translates the world chat into the player's language: stores the text as "translatedContent" in each
  // message. Each call requests one message at most, the newest first.
  void translate();
  void translateAgain();  // when a chat opens: retries messages whose translation failed

  void followChat();  // once the chat link exists: shows a badge for the brotherhood's new messages

 private:
  bool isRateLimited() const;
  void count(Chat chat, int64_t price);
  void countForBrotherhood();

  int64_t burstSince_ = 0, pausedSince_ = 0;  // server time
  int sentInBurst_ = 0;
  bool isTranslating_ = false;
};

}  // namespace game
