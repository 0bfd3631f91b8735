#include "server/sample/make.h"

#include "data/ciphers.h"

namespace game::server {

XSONObject arr(const Names& texts) {
  auto array = XSONObject::arr();
  for (const auto& text : texts) array.Add(text);
  return array;
}

void fillMissing(XSONObject record, const XSONObject& whole, const XSONObject& before) {
  if (!whole.IsObject()) return;
  for (const auto& [name, member] : whole) {
    const auto old = before.exists() ? before[name] : XSONObject(), now = record[name];
    const auto& kept = old.exists() && old.type() == member.type() ? old : member;
    if (now.type() != member.type())
      record.SetField(name, kept.clone());
    else
      fillMissing(now, member, kept);
  }
}

Names textsOf(const XSONObject& array) {
  Names texts;
  for (const auto& [none, text] : array) texts.push_back(text.str());
  return texts;
}

void add(XSONObject object, Fields members) {
  for (const auto& [name, value] : members) object.SetField(name, value);
}

void add(XSONObject object, const XSONObject& members) {
  for (const auto& [name, value] : members) object.SetField(name, value.clone());
}

Points pointsOf(const XSONObject& scores) {
  Points points;
  for (const auto& [who, score] : scores) points.emplace_back(who, score.n());
  return points;
}

Points bestFirst(Points points) {
  std::stable_sort(points.begin(), points.end(),
                   [](const auto& a, const auto& b) { return a.second > b.second; });
  return points;
}

std::string idFromText(const std::string& text) {
  auto digits = md5(text);
  digits[12] = '4';
  digits[16] = 'a';
  return digits.substr(0, 8) + "-" + digits.substr(8, 4) + "-" + digits.substr(12, 4) + "-" +
         digits.substr(16, 4) + "-" + digits.substr(20);
}

}  // namespace game::server
