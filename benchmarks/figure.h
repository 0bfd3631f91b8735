#pragma once

#include <benchmark/benchmark.h>

#include <functional>
#include <string>

// One line of ./bench: what is measured, in which unit, and what it must reach. Each file of this folder adds
// its own:
//
//   FIGURE("data/parse", "x RapidJSON", AtMost{2}) { return ours / theirs; }
namespace bench {

struct AtMost {
  double limit;
};
struct AtLeast {
  double limit;
};

struct Figure {
  Figure(std::string name, std::string unit, AtMost most, std::function<double()> measure);
  Figure(std::string name, std::string unit, AtLeast least, std::function<double()> measure);
};

using benchmark::DoNotOptimize;

// The median time of one call, in seconds, over runs of about a second in all.
double secondsOf(const std::function<void()>& call);

// Steps until the condition holds; throws when it never does.
void spinUntil(
    const std::function<bool()>& condition, const std::function<void()>& step = [] {});

}  // namespace bench

#define FIGURE_JOIN2(a, b) a##b
#define FIGURE_JOIN(a, b) FIGURE_JOIN2(a, b)
#define FIGURE(...)                                                                                      \
  static double FIGURE_JOIN(measure, __LINE__)();                                                        \
  static const bench::Figure FIGURE_JOIN(figure, __LINE__)(__VA_ARGS__, FIGURE_JOIN(measure, __LINE__)); \
  static double FIGURE_JOIN(measure, __LINE__)()
