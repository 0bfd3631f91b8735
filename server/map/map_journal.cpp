#include "server/map/map_journal.h"

#include <algorithm>

#include "engine/random.h"
#include "server/base/schedule.h"
#include "server/sample/make.h"

namespace game::server {
namespace {

constexpr size_t kept = 200;

// Objects are sent as JSON text inside a string.
XSONObject sent(const XSONObject& value) {
  if (value.Count() < 0) return value.clone();
  std::string text;
  for (char c : value.ToString()) {
    if (c == '"') text += '\\';
    text += c;
  }
  return text;
}

// Adds commands that set all members of a section. Cities are not replaced but get their members one by one,
// as clients hold references to them.
void setMembers(XSONObject commands, const XSONObject& section, const std::string& path = "") {
  for (const auto& [name, value] : section) {
    if (name != "cities") {
      commands.Add(obj({{"cmd", "set"}, {"key", path + name}, {"value", sent(value)}}));
      continue;
    }
    for (const auto& [city, record] : value) setMembers(commands, record, "cities." + city + ".");
  }
}

}  // namespace

void MapJournal::changed(const std::string& name, const XSONObject& section, std::string_view version,
                         std::initializer_list<XSONObject> news) {
  auto& list = news_[name];
  auto number = section[version];
  for (auto record : news) {
    number.IncNumber(1);
    add(record, {{"version", number.n()}, {"ts", schedule_.now()}});
    list.push_back(record);
  }
  while (list.size() > kept) list.pop_front();
  number.IncNumber(1);
}

XSONObject MapJournal::missing(const std::string& name, const XSONObject& section, std::string_view version,
                               int64_t known, std::vector<XSONObject> more) const {
  const auto current = section[version].n();
  if (known >= current) return {};
  if (const auto list = news_.find(name); list != news_.end())
    more.insert(more.end(), list->second.begin(), list->second.end());
  std::ranges::stable_sort(more, {}, [](const XSONObject& record) { return record["version"].n(); });
  auto records = arr(), commands = arr();
  for (const auto& record : more)
    if (record["version"].n() > known) records.Add(record.clone());
  setMembers(commands, section);
  records.Add(obj({{"version", current}, {"cmd", "crud"}, {"crudArray", commands}}));
  return obj({{"currentVersion", current}, {"versionsData", records}});
}

XSONObject notice(std::string_view type, const std::string& uaid, const XSONObject& members) {
  auto record = obj({{"cmd", "notify"}, {"notifyType", type}, {"uaid", uaid}, {"usid", engine::guid()}});
  add(record, members);
  return record;
}

}  // namespace game::server
