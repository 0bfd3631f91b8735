#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <string_view>

#include "data/xson_object.h"

namespace game {

// Tells the analytics service what players do. Events wait here and leave one a frame. Main thread only.
class AnalysisManager {
 public:
  bool disabled = false;  // nothing leaves

  void initAmp(bool disableAnalysis, std::string_view key, std::string_view uuid, std::string_view preferLng,
               std::string_view clientLng, std::string_view dateKey);

  void analysisEvent(std::string_view category, std::string_view action, std::string_view label,
                     int64_t value);
  void frameUpdate();

  void logEvent(std::string_view name);
  void setProperty(std::string_view k, int v) { setProperty(k, std::to_string(v)); }
  void setProperty(std::string_view k, std::string_view v);

  // Before each heartbeat: the first login of a day, palace levels and numbers of battles, each told once.
  void recordMarkers(const XSONObject& player, int64_t serverTime);

 private:
  struct Event {
    std::string category, action, label;
    int64_t value;
  };
  void logAmpEvent(const Event& event);

  std::deque<Event> events_;
};

}  // namespace game
