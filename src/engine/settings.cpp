#include "engine/settings.h"

#include <charconv>
#include <memory>
#include <sstream>

#include "engine/files.h"
#include "engine/words.h"

namespace engine {
namespace {

constexpr const char* fileName = "settings.txt";

// A value may hold line breaks; its line in the file may not.
std::string escaped(std::string_view text) {
  std::string out;
  for (char c : text) {
    if (c == '\\')
      out += "\\\\";
    else if (c == '\n')
      out += "\\n";
    else
      out += c;
  }
  return out;
}

std::string unescaped(std::string_view text) {
  std::string out;
  for (size_t k = 0; k < text.size(); ++k) {
    if (text[k] != '\\' || k + 1 == text.size())
      out += text[k];
    else
      out += text[++k] == 'n' ? '\n' : text[k];
  }
  return out;
}

}  // namespace

// People edit this file, too: some editors add a byte-order mark and Windows line ends.
Settings::Settings(Files& files) : files_(files) {
  auto written = files.read(fileName).value_or("");
  if (written.starts_with("\uFEFF")) written.erase(0, 3);
  std::istringstream lines(written);
  for (std::string read; std::getline(lines, read);) {
    const std::string_view line = read;
    if (const auto equals = line.find('='); equals != line.npos)
      values_[std::string(trimmed(line.substr(0, equals)))] = unescaped(trimmed(line.substr(equals + 1)));
  }
}

int64_t Settings::number(std::string_view name, int64_t unlessSet) const {
  const auto found = values_.find(name);
  if (found == values_.end()) return unlessSet;
  const auto& text = found->second;
  int64_t value = 0;
  const auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), value);
  return fault == std::errc() && end == text.data() + text.size() ? value : unlessSet;
}

std::string Settings::text(std::string_view name, std::string_view unlessSet) const {
  const auto found = values_.find(name);
  return found == values_.end() ? std::string(unlessSet) : found->second;
}

void Settings::set(std::string_view name, int64_t value) { set(name, std::to_string(value)); }

void Settings::set(std::string_view name, std::string_view value) {
  const auto found = values_.find(name);
  if (found != values_.end() && found->second == value) return;
  values_.insert_or_assign(std::string(name), std::string(value));
  save();
}

void Settings::save() const {
  std::string lines;
  for (const auto& [name, value] : values_) lines += name + "=" + escaped(value) + "\n";
  files_.write(fileName, lines);
}

Settings& settings() {
  // After a change of the data folder, the settings are read from the new one.
  static const Files* of = nullptr;
  static std::unique_ptr<Settings> settings;
  if (!settings || of != &files()) {
    of = &files();
    settings = std::make_unique<Settings>(files());
  }
  return *settings;
}

}  // namespace engine
