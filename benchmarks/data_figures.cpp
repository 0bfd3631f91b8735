#include <rapidjson/document.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include "benchmarks/figure.h"
#include "benchmarks/late_player.h"
#include "data/sections.h"

using bench::AtMost;
using bench::DoNotOptimize;
using bench::secondsOf;
using game::XSONObject;

namespace {

constexpr double milli = 1e3;

// The time of one call, measured over many.
double nanoseconds(const auto& call) {
  constexpr size_t times = 10'000;
  return 1e9 / times * secondsOf([&] {
           for (size_t k = 0; k < times; ++k) call(k);
         });
}

const std::string& text() {
  static const std::string text = bench::latePlayer().ToString();
  return text;
}

XSONObject big() {
  auto object = XSONObject::obj();
  for (int k = 0; k < 1'300; ++k) object.SetField("task" + std::to_string(k), k);
  return object;
}

}  // namespace

FIGURE("data/parse 3 MB", "x RapidJSON", AtMost{2}) {
  const double ours = secondsOf([] { DoNotOptimize(XSONObject::Parse(text())); });
  const double theirs = secondsOf([] {
    rapidjson::Document document;
    document.Parse(text().data(), text().size());
    DoNotOptimize(document.MemberCount());
  });
  return ours / theirs;
}

FIGURE("data/print 3 MB", "x RapidJSON", AtMost{2}) {
  const auto tree = XSONObject::Parse(text());
  rapidjson::Document document;
  document.Parse(text().data(), text().size());
  const double ours = secondsOf([&] { DoNotOptimize(tree.ToString()); });
  const double theirs = secondsOf([&] {
    rapidjson::StringBuffer buffer;
    rapidjson::Writer<rapidjson::StringBuffer> writer(buffer);
    document.Accept(writer);
    DoNotOptimize(buffer.GetSize());
  });
  return ours / theirs;
}

FIGURE("data/GetField of 1,300", "ns", AtMost{30}) {
  const auto object = big();
  const auto names = object.keys();
  return nanoseconds([&](size_t k) { DoNotOptimize(object.GetField(names[k % 1'300]).exists()); });
}

FIGURE("data/three lookups", "ns", AtMost{60}) {
  const auto db = XSONObject::Parse(text());
  return nanoseconds([&](size_t) { DoNotOptimize(db["playerInfo"]["money"]["curPoints"].n()); });
}

FIGURE("data/missing member", "ns", AtMost{65}) {
  const auto info = XSONObject::Parse(text())["playerInfo"];
  return nanoseconds([&](size_t) { DoNotOptimize(info["notThere"].exists()); });
}

FIGURE("data/copy of the largest section", "ms", AtMost{3}) {
  const auto battles = XSONObject::Parse(text())["battles"];
  return milli * secondsOf([&] { DoNotOptimize(battles.clone()); });
}
