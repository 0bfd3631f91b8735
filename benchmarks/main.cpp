#include <chrono>
#include <cmath>
#include <cstdio>
#include <regex>

#include "benchmarks/figure.h"
#include "engine/log.h"
#include "engine/main_thread.h"

namespace bench {
namespace {

struct Line {
  std::string name, unit;
  double limit;
  bool most;
  std::function<double()> measure;
};

std::vector<Line>& lines() {
  static std::vector<Line> lines;
  return lines;
}

}  // namespace

Figure::Figure(std::string name, std::string unit, AtMost most, std::function<double()> measure) {
  lines().push_back({std::move(name), std::move(unit), most.limit, true, std::move(measure)});
}
Figure::Figure(std::string name, std::string unit, AtLeast least, std::function<double()> measure) {
  lines().push_back({std::move(name), std::move(unit), least.limit, false, std::move(measure)});
}

double secondsOf(const std::function<void()>& call) {
  using Watch = std::chrono::steady_clock;
  const auto seconds = [](Watch::duration time) { return std::chrono::duration<double>(time).count(); };
  const auto once = [&](int times) {
    const auto begin = Watch::now();
    for (int k = 0; k < times; ++k) call();
    return seconds(Watch::now() - begin) / times;
  };
  const double first = std::max(once(1), 1e-9);
  const int times = int(std::clamp(0.02 / first, 1.0, 1e7));
  const int runs = int(std::clamp(1 / (first * times), 5.0, 50.0));
  std::vector<double> all;
  for (int k = 0; k < runs; ++k) all.push_back(once(times));
  std::nth_element(all.begin(), all.begin() + runs / 2, all.end());
  return all[size_t(runs / 2)];
}

void spinUntil(const std::function<bool()>& condition, const std::function<void()>& step) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
  while (!condition()) {
    if (std::chrono::steady_clock::now() > end) throw std::runtime_error("it never ends");
    engine::runMainThreadQueue();
    step();
    std::this_thread::yield();
  }
}

}  // namespace bench

// Prints a line for each figure: its name, value, unit and limit, and "ok" or "SHORT". The first argument is
// a regular expression that selects figures by name.
int main(int count, char** arguments) {
  engine::log().setInfo(false);
  const std::regex wanted(count > 1 ? arguments[1] : "");
  auto& lines = bench::lines();
  // The figures of "start/" come first: they fork, and could hang on a lock that a thread of an earlier
  // figure holds. Those of "data/" follow: memory that scenes have fragmented slows down our trees more than
  // the library that they are compared with.
  const auto turn = [](const bench::Line& line) {
    return line.name.starts_with("start/") ? 0 : line.name.starts_with("data/") ? 1 : 2;
  };
  std::ranges::sort(lines, {},
                    [&](auto& line) { return std::pair(turn(line), std::string_view(line.name)); });
  bool any = false, reached = true;
  for (const auto& line : lines) {
    if (!std::regex_search(line.name, wanted)) continue;
    any = true;
    double value = NAN;  // fails any limit
    try {
      value = line.measure();
    } catch (const std::exception& error) {
      std::fprintf(stderr, "%s: %s\n", line.name.c_str(), error.what());
    }
    const bool ok = line.most ? value <= line.limit : value >= line.limit;
    reached &= ok;
    std::printf("%-58s %11.3f %-14s %s %-8g %s\n", line.name.c_str(), value, line.unit.c_str(),
                line.most ? "<=" : ">=", line.limit, ok ? "ok" : "SHORT");
    std::fflush(stdout);
  }
  if (!any) std::fputs("no figure has such a name\n", stderr);
  return any && reached ? 0 : 1;
}
