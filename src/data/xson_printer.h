#pragma once

#include <memory>
#include <string>

#include "data/xson_object.h"

namespace game {

// A tree as text for the log: what is secret in it is masked, at any depth.
std::string forLog(const XSONObject& tree);

// The text of a large tree, printed over several frames: while (!print.step()) co_await nextFrame().
class SpreadPrint {
 public:
  SpreadPrint(const XSONObject& tree, bool pretty);
  SpreadPrint(SpreadPrint&& other) noexcept;
  ~SpreadPrint();

  bool step();  // goes on for some milliseconds; true once all is printed
  const std::string& text() const;

 private:
  class Work;
  std::unique_ptr<Work> work_;
};

}  // namespace game
