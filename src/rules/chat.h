#pragma once

#include <cstdint>
#include <string_view>

#include "game/hubs.h"
#include "net/active_x.h"

namespace game {

// What the player says to others, from wherever he says it. His brotherhood hears him freely, as long as he
// does not rush; his nation and the world hear some words a day, and more for gems.
//
//   if (i->chat->say(Chat::world, msgInput->text())) msgInput->setText("");
class Chats : public GameModule {
 public:
  // False when nothing is sent. While the link is down a free word waits for it; a paid one does not.
  bool say(Chat chat, std::string_view words);
  bool sayOnMap(std::string_view words);  // to the world: free, and counted nowhere

  // The free words begin anew 23 hours after somebody has found the last day over.
  void checkChatReset();
  int64_t getFreeNationChatCount() const { return getFreeChatCount(Chat::nation); }
  int64_t getFreeWorldChatCount() const { return getFreeChatCount(Chat::world); }
  int64_t getFreeChatCount(Chat chat) const;  // below 0 after paid ones
  int64_t getPrice(Chat chat) const;          // of the next word, in gems; 0 for a free one

  // What the world says in the player's language, as "translatedContent" in each message. Each call may ask
  // for one, the newest first.
  void translate();
  void translateAgain();  // what nobody could translate: it has its turn whenever a chat opens

  void followChat();  // once the chat link is there

 private:
  bool isRushing() const;
  void count(Chat chat, int64_t price);
  void countForBrotherhood();

  int64_t hurryFrom_ = 0, restFrom_ = 0;  // server time
  int saidInHurry_ = 0;
  bool isTranslating_ = false;
};

}  // namespace game
