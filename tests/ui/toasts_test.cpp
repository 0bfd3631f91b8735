#include "ui/toasts.h"

#include <gtest/gtest.h>

#include "tests/ui/hub.h"

namespace game {
namespace {

constexpr double frame = 1.0 / 30;

struct ToastsTest : testing::Test {
  std::string shown() const { return toasts.shown() ? toasts.shown()->text : ""; }
  void pass(double seconds) {
    for (; seconds > frame / 2; seconds -= frame) toasts.advance(frame);
  }
  HubStage stage;
  Toasts& toasts = stage.u->toasts.make<Toasts>();
};

TEST_F(ToastsTest, FollowEachOtherAndOnlyTheLastFades) {
  toasts.push("", Tone::bad, 0);
  for (const char* text : {"one", "two", "three"}) toasts.push(text, Tone::bad, 0);
  for (const char* text : {"one", "two", "three"}) {
    pass(0.2);
    EXPECT_EQ(shown(), text);
    EXPECT_EQ(toasts.shown()->opacity, 1);
    pass(1.3);
  }
  pass(0.5);
  EXPECT_EQ(shown(), "three");
  EXPECT_NEAR(toasts.shown()->opacity, 0.5, 0.1);
  toasts.push("four", Tone::plain, 0);  // takes the fading one's place
  pass(0.1);
  EXPECT_EQ(shown(), "four");
  pass(2.6);
  EXPECT_EQ(shown(), "");
}

TEST_F(ToastsTest, TheTextOnShowIsRenewedAndDelaysCount) {
  toasts.push("late", Tone::plain, 2);
  pass(1.9);
  EXPECT_EQ(shown(), "");
  pass(0.2);
  EXPECT_EQ(shown(), "late");
  pass(1.3);
  toasts.push("late", Tone::plain, 2);
  pass(1.4);
  EXPECT_EQ(toasts.shown()->opacity, 1);
  pass(1.2);
  EXPECT_EQ(shown(), "");
}

TEST_F(ToastsTest, LinesOfTheListVanishOneByOne) {
  toasts.pushFast("gold");
  pass(1);
  toasts.pushFast("wood");
  EXPECT_EQ(toasts.list().size(), 2u);
  pass(1.2);
  ASSERT_EQ(toasts.list().size(), 1u);
  EXPECT_EQ(toasts.list().front().text, "wood");
}

}  // namespace
}  // namespace game
