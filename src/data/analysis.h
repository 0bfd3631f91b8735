#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <string_view>

namespace game {

class Database;

// Tells those who tune the game what players do. Events wait in a queue until the player is known, and leave
// one a frame.
class Analysis {
 public:
  explicit Analysis(const Database& d) : d_(d) {}

  bool disableAnalysis = false;

  void initAnalysis(std::string_view preferLng, std::string_view clientLng);  // once the player is known
  void analysisEvent(std::string_view category, std::string_view action, std::string_view label,
                     int64_t value);
  void analysisException(std::string_view what, bool isFatal) {  // an error report
    analysisEvent("EXCEPTION", what, "", isFatal);
  }
  void sendNext();
  void logEvent(std::string_view name);  // at once, and nothing but its name

  // What is noted once a device: days, palace levels, battles.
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
