#pragma once

#include <atomic>
#include <chrono>
#include <concepts>
#include <exception>
#include <string>
#include <string_view>

#include "data/xson_printer.h"

namespace game {

// The developers' log: `allowLog` switches on the game's part, `allowRLog` that of the server link. A call
// whose part is off builds no text. Secrets in value trees are masked. Any thread.
class xDebug {
 public:
  inline static std::atomic<bool> allowLog = false, allowRLog = false;
  // Logs more: what the link sends and receives, and how long each traced step took.
  inline static std::atomic<bool> allowDebug = false;

  static void logError(const auto&... parts) {
    if (allowLog) write(true, joined(parts...));
  }
  static void log(const auto&... parts) {
    if (allowLog) write(false, joined(parts...));
  }
  static void logException(const std::exception& error);

  // A stopwatch for the main thread: `timeTrace` logs the time since the last trace, or since
  // `startTimeTrace`.
  static void startTimeTrace();
  static void timeTrace(std::string_view step);

  static void logRemoteError(const auto&... parts) {
    if (allowRLog) write(true, joined(parts...));
  }
  static void logRemote(const auto&... parts) {
    if (allowRLog) write(false, joined(parts...));
  }

 private:
  static void write(bool error, std::string_view text);
  inline static auto traced_ = std::chrono::steady_clock::now();

  static std::string joined(const auto&... parts) {
    std::string text;
    (add(text, parts), ...);
    return text;
  }
  template <class Part>
  static void add(std::string& text, const Part& part) {
    if constexpr (std::same_as<Part, XSONObject>)
      text += forLog(part);
    else if constexpr (std::same_as<Part, bool>)
      text += part ? "true" : "false";
    else if constexpr (std::is_arithmetic_v<Part>)
      text += std::to_string(part);
    else
      text += part;
  }
};

}  // namespace game
