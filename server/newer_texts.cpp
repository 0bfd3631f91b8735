#include "server/newer_texts.h"

#include "engine/log.h"

namespace game::server {
namespace {

// JSON text without the whitespace between its tokens, as `XSONObject::ToString` prints it, and the line in
// the file of each character.
struct Packed {
  explicit Packed(std::string_view json) {
    if (json.starts_with("\uFEFF")) json.remove_prefix(3);
    bool quoted = false;
    int line = 1;
    for (size_t at = 0; at < json.size(); ++at) {
      const char c = json[at];
      if (c == '\n') ++line;
      if (c == '"') quoted = !quoted;
      if (!quoted && std::isspace(static_cast<unsigned char>(c))) continue;
      add(c, line);
      if (c == '\\' && ++at < json.size()) add(json[at], line);
    }
  }
  void add(char c, int line) {
    text += c;
    lines.push_back(line);
  }

  std::string text;
  std::vector<int> lines;
};

bool isComplete(const XSONObject& language) {
  if (!language["version"].IsNumber() || !language["texts"].IsObject()) return false;
  for (const auto& [key, text] : language["texts"])
    if (!text.IsString()) return false;
  return true;
}

}  // namespace

XSONObject newerTexts(const engine::Files& files) {
  auto languages = XSONObject::obj();
  const Packed written(files.read("texts.json").value_or("{}"));
  const auto& text = written.text;
  const auto refuse = [&](size_t at, const std::string& what) {
    const int line = written.lines.empty() ? 1 : written.lines[std::min(at, written.lines.size() - 1)];
    engine::log().error("server: texts.json has a slip in line " + std::to_string(line) + "; " + what +
                        " left out");
  };
  XSONObject all;
  try {
    all = XSONObject::Parse(text);
  } catch (const std::out_of_range&) {
  }
  if (!all.IsObject() || (all.Count() == 0 && text != "{}")) {
    refuse(all.IsObject() ? text.size() : 0, "all of it is");  // the file ends inside an object or a string
    return languages;
  }
  // The parser is tolerant, so mistakes are found by comparing the print of what it has read with the file.
  for (int k = 0; k < all.Count(); ++k) {
    const auto name = all.keyAt(k), begins = "\"" + name + "\":";
    const auto printed = begins + all[k].ToString() + (k + 1 < all.Count() ? "," : "}");
    const auto begin = std::min(text.find(begins), text.size());
    const auto differs =
        std::mismatch(printed.begin(), printed.end(), text.begin() + ptrdiff_t(begin), text.end()).first;
    if (differs == printed.end() && isComplete(all[k]))
      languages.SetField(name, all[k].clone());
    else
      refuse(begin + size_t(differs - printed.begin()), "the texts of \"" + name + "\" are");
  }
  return languages;
}

}  // namespace game::server
