#pragma once

#include <string>
#include <string_view>

#include "engine/signal.h"

namespace engine {

// The program's log for its developers. Any thread may write.
class Log {
 public:
  void info(std::string_view text);
  void error(std::string_view text);

  // Errors are always written; `info` only while this is on.
  void setInfo(bool on);

  // Everything goes to standard error, and to this file when it is set.
  void setFile(const std::string& path);
};

Log& log();

// A fault that the engine caught or found, with the calls that led to it.
struct Fault {
  std::string text;
  std::string stack;
};

// Fires for every fault, also for repeated ones. Main thread only.
Signal<const Fault&>& errors();

// Logs a fault, unless the same place has reported the same text before, and fires `errors()`. A fault on
// another thread is handed over to the main thread for that; a program without a main loop does not fire it.
void reportFault(std::string_view place, std::string_view text, std::string stack = {});

// The present call stack, one call a line.
std::string stackText();
// The calls that led to the exception thrown last on this thread.
std::string thrownStackText();

// Reports the exception that is being handled.
void reportCaught(std::string_view place);

// Runs `call`; what it throws is reported and goes no further. True when it ended well.
template <class Call>
bool guarded(std::string_view place, Call&& call) {
  try {
    call();
    return true;
  } catch (...) {
    reportCaught(place);
    return false;
  }
}

}  // namespace engine
