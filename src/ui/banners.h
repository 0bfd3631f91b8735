#pragma once

#include <deque>
#include <set>
#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// News that run across the top of the screen, one after the other, messages of the world chat that show for a
// moment, and help for the screen that is open. While news run, chat waits; below an open screen it also
// waits for help and short messages.
class Banners : public GameModule {
 public:
  // News scroll by so many times. Those with a label of their own are told once; "rts" and "generic" may come
  // again.
  void addBroadcast(std::string_view text, std::string_view label, int repeatTimes);

  void addTestBroadcast();  // a new one each time

  void followChat();  // once the chat link is there
  void addChatPreview(const BSONObject& message);

  struct Broadcast {
    std::string msg;
    int repeatTimes;
  };
  const Broadcast* broadcast() const { return news_.empty() ? nullptr : &news_.front(); }
  void broadcastEnded() { news_.pop_front(); }  // its text has scrolled by

  const BSONObject* chatPreview() const;

  // Explains the open screen; whatever opens or closes ends it. What the player switched off never comes
  // back.
  //
  //   u->banners->addHelpMessage(text("HelpArenaRule1"), "HelpArenaRule1", 2);
  void addHelpMessage(std::string_view text, std::string_view label, int repeatTimes);

  struct Help {
    std::string msg, label;
    int repeatTimes;
  };
  const Help* help() const { return help_.empty() ? nullptr : &help_.front(); }
  void helpEnded() { help_.pop_front(); }  // its text has scrolled by
  void disableCurrentHelp();

  void advance(double seconds);

 private:
  std::deque<Broadcast> news_;  // the first is on show
  std::set<std::string, std::less<>> told_;
  int testIndex_ = 0;
  std::deque<BSONObject> chat_;  // the first is on show
  double chatTimer_ = 0;         // seconds that it has shown
  std::deque<Help> help_;        // the first is on show
  Ref<Object> helpFor_;          // the screen that was open
};

}  // namespace game
