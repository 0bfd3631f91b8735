#include "rules/hotfixes.h"

#include "data/database.h"
#include "engine/log.h"

namespace game {
namespace {

std::string withoutEscapes(std::string text) {
  for (size_t at = 0; (at = text.find("\\\"", at)) != text.npos; ++at) text.erase(at, 1);
  return text;
}

// Detects truncated JSON, which would be read as an object that lacks members.
bool isWhole(std::string_view json) {
  int open = 0;
  bool inText = false;
  for (size_t at = 0; at < json.size(); ++at) {
    const char letter = json[at];
    if (letter == '"') inText = !inText;
    if (inText) continue;
    open += (letter == '{' || letter == '[') - (letter == '}' || letter == ']');
    if (open == 0) return json.find_first_not_of(" \t\r\n", at + 1) == json.npos;
  }
  return false;
}

// The server must send objects and lists as JSON text; real objects and lists are ignored.
std::optional<XSONObject> newValue(const XSONObject& value) {
  if (value.IsObject() || value.IsArray()) return std::nullopt;
  if (!value.IsString()) return value.clone();
  const auto& text = value.str();
  if (!text.starts_with('{') && !text.starts_with('[')) return value.clone();
  const auto json = withoutEscapes(text);
  if (!isWhole(json)) return std::nullopt;
  return XSONObject::Parse(json);
}

}  // namespace

void Hotfixes::checkHotfix() {
  const auto fixes = i->d->db["gameSettings"]["hotfix"];
  if (!fixes.exists()) return;
  for (const auto& [unused, fix] : fixes) hotfix(fix);
}

void Hotfixes::hotfix(const XSONObject& fix) {
  engine::guarded("hot fix", [&] {
    const auto key = fix["key"].str();
    const auto value = fix["value"];
    auto db = i->d->db;
    // A player with a palace of level 10 has a copy of this limit, made when the palace reached that level.
    if (key == "Buildings.Palace.lv10.maxTimeSand" && db["buildings"]["palaceLv"].n() == 10)
      db["playerInfo"]["timeSand"].SetField("maxPoints", value.n());
    if (fix["cmd"].str() != "dbHotfix") return;

    const auto dot = key.rfind('.');
    const auto name = dot == key.npos ? key : key.substr(dot + 1);
    auto parent = dot == key.npos ? db : i->d->get(key.substr(0, dot));
    if (!parent.HasField(name)) return;
    const auto old = parent[name];
    const auto kind = [](const XSONObject& of) {
      return of.IsObject() ? XSONObject::Type::object : of.type();
    };
    if (const auto fixed = newValue(value); fixed && (kind(*fixed) == kind(old) || !old.exists()))
      parent.SetField(name, *fixed);
    i->d->marks.setWritable(key, true);  // tables are saved, too, until the server sends the next version
  });
}

}  // namespace game
