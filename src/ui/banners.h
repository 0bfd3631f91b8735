#pragma once

#include <deque>
#include <set>
#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// Passing lines over any screen: news items that scroll by one after the other, short previews of world-chat
// messages, and help for the open screen. Previews wait while news scrolls by; while a screen is open, also
// while help or a toast shows.
class Banners : public GameModule {
 public:
  // Queues a news item, which scrolls by `repeatTimes` times. Each label is accepted only once, except for
  // "rts" and "generic".
  void addBroadcast(std::string_view text, std::string_view label, int repeatTimes);

  void addTestBroadcast();  // with a new label each time, so that it always shows

  void followChat();  // called once the chat link exists
  void addChatPreview(const BSONObject& message);

  struct Broadcast {
    std::string msg;
    int repeatTimes;
  };
  const Broadcast* broadcast() const { return news_.empty() ? nullptr : &news_.front(); }
  void broadcastEnded() { news_.pop_front(); }  // called when the text has scrolled by

  const BSONObject* chatPreview() const;

  // Shows help for the open screen, until a screen opens or closes. Help that the player has switched off
  // never shows again.
  //
  //   u->banners->addHelpMessage(text("HelpArenaRule1"), "HelpArenaRule1", 2);
  void addHelpMessage(std::string_view text, std::string_view label, int repeatTimes);

  struct Help {
    std::string msg, label;
    int repeatTimes;
  };
  const Help* help() const { return help_.empty() ? nullptr : &help_.front(); }
  void helpEnded() { help_.pop_front(); }  // called when the text has scrolled by
  void disableCurrentHelp();

  void advance(double seconds);

 private:
  std::deque<Broadcast> news_;  // the first is on show
  std::set<std::string, std::less<>> usedLabels_;
  int testIndex_ = 0;
  std::deque<BSONObject> chat_;  // the first is on show
  double chatTimer_ = 0;         // seconds that the first has been on show
  std::deque<Help> help_;        // the first is on show
  Ref<Object> helpFor_;          // the screen that was open when help was added
};

}  // namespace game
