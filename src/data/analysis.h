#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <string_view>

namespace game {

class Database;

// Sends analytics events: what players do, for those who tune the game. Events are queued until
// `initAnalysis` was called, and then sent one a frame.
class Analysis {
 public:
  explicit Analysis(const Database& d) : d_(d) {}

  bool disableAnalysis = false;

  void initAnalysis(std::string_view preferLng, std::string_view clientLng);  // once the tree is loaded
  void analysisEvent(std::string_view category, std::string_view action, std::string_view label,
                     int64_t value);
  void analysisException(std::string_view what, bool isFatal) {  // an error report
    analysisEvent("EXCEPTION", what, "", isFatal);
  }
  void sendNext();
  void logEvent(std::string_view name);  // sent at once, without properties

  // Reports each milestone once a device: a day of play, a palace level, a number of battles.
  void noteMilestones();

 private:
  struct Event {
    std::string category, action, label;
    int64_t value;
  };
  void send(const Event& event);
  void noteOnce(const std::string& mark, std::string_view category, const std::string& text, int64_t value);

  const Database& d_;
  std::deque<Event> queue_;
  bool inited_ = false;
};

}  // namespace game
