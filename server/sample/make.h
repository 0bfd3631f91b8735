#pragma once

#include <cmath>
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "data/xson_object.h"
#include "server/sample/names.h"

namespace game::server {

using Fields = std::initializer_list<std::pair<std::string_view, XSONObject>>;

inline XSONObject obj(Fields members = {}) { return XSONObject::obj(members); }
inline XSONObject arr(std::initializer_list<XSONObject> elements = {}) { return XSONObject::arr(elements); }
XSONObject arr(const Names& texts);
Names textsOf(const XSONObject& array);

// Adds members to an object.
void add(XSONObject object, Fields members);
void add(XSONObject object, const XSONObject& members);

// Adds members that a record lacks or has with another type: from `before` if that has them, else from
// `whole`.
void fillMissing(XSONObject record, const XSONObject& whole, const XSONObject& before = {});

// An object with a member for each name; `make` gets the name's number, counted from 1.
template <class Make>
XSONObject each(const Names& names, Make make) {
  auto object = XSONObject::obj();
  int number = 0;
  for (const auto& name : names) object.SetField(name, make(++number));
  return object;
}

// Ids with their points.
using Points = std::vector<std::pair<std::string, int64_t>>;
Points pointsOf(const XSONObject& scores);  // {who: points}
Points bestFirst(Points points);

// An id in the form of a GUID that is the same for the same text.
std::string idFromText(const std::string& text);

// first x factor^(n-1): what level n costs or gives.
inline int64_t grown(double first, double factor, int n) {
  return std::llround(first * std::pow(factor, n - 1));
}

// Divides every duration of the tables, so that people and tests need not wait.
class Pace {
 public:
  explicit Pace(int timesAsShort) : by_(std::max(1, timesAsShort)) {}
  int64_t operator()(int64_t seconds) const { return seconds == 0 ? 0 : std::max<int64_t>(1, seconds / by_); }
  int64_t speed(int64_t plain) const { return plain * by_; }

 private:
  int64_t by_;
};

}  // namespace game::server
