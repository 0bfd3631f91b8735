#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

namespace engine {

class Files;

// The program's settings on this machine: whole numbers and texts by name, saved at once. Main thread only.
// White space around a text is lost with the next start.
class Settings {
 public:
  explicit Settings(Files& files);

  int64_t number(std::string_view name, int64_t unlessSet = 0) const;
  std::string text(std::string_view name, std::string_view unlessSet = "") const;

  void set(std::string_view name, int64_t value);
  void set(std::string_view name, std::string_view value);

 private:
  void save() const;

  Files& files_;
  std::map<std::string, std::string, std::less<>> values_;
};

Settings& settings();

}  // namespace engine
