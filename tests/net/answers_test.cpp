#include "net/answers.h"

#include <gtest/gtest.h>

namespace game {
namespace {

struct AnswersTest : testing::Test, engine::Receiver {
  void steps(int count) {
    for (; count > 0; --count) answers.update();
  }
  void note(BSONObject answer) { notes += answer["n"].ToString(); }
  void add(const char* name, int n) { answers.add(name, BSONObject::obj({{"n", n}})); }

  Answers answers;
  std::string notes;
};

TEST_F(AnswersTest, AnswersAreHandledInOrderEvenAfterAFault) {
  answers.on("good", this, &AnswersTest::note);
  answers.on("bad", [](BSONObject answer) { answer["missing"]["member"].str(); });
  add("good", 1);
  add("bad", 2);
  add("nobody's", 3);
  add("good", 4);
  steps(1);
  EXPECT_EQ(notes, "1");
  steps(6);
  EXPECT_EQ(notes, "14");
}

TEST_F(AnswersTest, TheNextAnswerWaitsUntilTheTokenIsDestroyed) {
  AnswerToken held;
  answers.on("long", [&](BSONObject, AnswerToken token) { held = std::move(token); });
  answers.on("good", this, &AnswersTest::note);
  add("long", 1);
  add("good", 2);
  steps(100);
  EXPECT_EQ(notes, "");
  held.reset();
  steps(2);
  EXPECT_EQ(notes, "2");
}

TEST_F(AnswersTest, AHandlerTimesOutAfterThirtySecondsAndItsLateEndIsIgnored) {
  std::vector<AnswerToken> held;
  answers.on("long", [&](BSONObject answer, AnswerToken token) {
    note(answer);
    held.push_back(std::move(token));
  });
  for (int n : {1, 2, 3}) add("long", n);
  steps(1 + 30 * 50 - 1);
  EXPECT_EQ(notes, "1");
  steps(2);
  EXPECT_EQ(notes, "12");
  held[0].reset();  // the first handler ends only now
  steps(100);
  EXPECT_EQ(notes, "12");
  held[1].reset();
  steps(2);
  EXPECT_EQ(notes, "123");
}

}  // namespace
}  // namespace game
