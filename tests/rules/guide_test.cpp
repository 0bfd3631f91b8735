#include "rules/guide.h"

#include "rules/production.h"
#include "rules/training.h"
#include "tests/rules/ruled.h"

namespace game {
namespace {

class Notices : public Ruled {
 protected:
  XSONObject marks() { return info()["notice"]; }
};

TEST_F(Notices, ShowUntilTheyAreFinished) {
  i->guide->startNotice("n5");
  EXPECT_EQ(i->guide->active(), "n5");
  i->guide->finishNotice("n20");  // another one, which never began
  EXPECT_EQ(i->guide->active(), "n5");
  i->guide->finishAndStartNotice("n5", "n20");
  EXPECT_EQ(i->guide->active(), "");
  i->guide->startNotice("n10a");
  i->guide->finishActiveNotice();
  EXPECT_TRUE(marks()["n5Finished"].b() && marks()["n20Finished"].b() && marks()["n10aFinished"].b());
}

TEST_F(Notices, AreForTheFirstDayAfterTheTutorial) {
  info().SetField("tutorialFinished", false);
  const auto before = marks().ToString();
  i->guide->startNotice("n5");
  i->guide->finishNotice("n5");
  EXPECT_EQ(marks().ToString(), before);
  info().SetField("tutorialFinished", true);
  i->d->serverTime += 24 * 3600 * 1000;
  for (const char* notice : {"n5", "n33e", "", "never"}) i->guide->startNotice(notice);
  EXPECT_EQ(i->guide->active(), "");
  i->guide->startNotice("n34");
  EXPECT_EQ(i->guide->active(), "n34");
}

// The lesson of the open task is shown even if it was finished before, and after the first day. Notices of
// other lessons are not.
TEST_F(Notices, AreToldAgainWhenThePlayerAsks) {
  i->d->serverTime += 25 * 3600 * 1000;
  info()["notice"].SetField("n3Finished", true);
  for (const char* notice : {"n6", "n6a"}) i->guide->finishNotice(notice);
  db()["buildings"].SetField("campNr", 0);
  i->guide->openGuideDetails();
  EXPECT_EQ(i->guide->active(), "n6");
  i->guide->finishAndStartNotice("n1", "n2");
  EXPECT_EQ(i->guide->active(), "n6");
  i->guide->finishAndStartNotice("n6", "n6a");
  EXPECT_EQ(i->guide->active(), "n6a");
  i->guide->finishNotice("n6a");
  i->guide->finishAndStartNotice("n6", "n6a");
  EXPECT_EQ(i->guide->active(), "");

  db()["buildings"].SetField("campNr", 1);
  db()["buildings"].SetField("barrackNr", 0);
  i->guide->openGuideDetails();
  EXPECT_EQ(i->guide->active(), "n4");  // no soldiers without a barrack
  db()["buildings"].SetField("barrackNr", 1);
  info()["currentPopulation"].SetNumber(info()["maxPopulation"].n());
  i->guide->openGuideDetails();
  EXPECT_EQ(i->guide->active(), "n8");  // the camp is full: no soldiers can be trained
}

// What a lesson needs is taught before it. A task that is in progress already is skipped.
TEST_F(Notices, LeadToALessonThatIsPossibleNow) {
  const auto open = [&](int number) {  // opens this task, with all before it done
    for (int k = 1; k <= 12; ++k)
      for (const auto& [step, yes] : {std::pair("assigned", k <= number), {"done", k < number}})
        i->tasks->getQuest("task" + std::to_string(k)).SetField(step, int(yes));
    return i->guide->openLesson();
  };
  info()["notice"].SetField("n3Finished", true);
  for (UnitType type : unitTypes) db()["units"][nameOf(type)].SetField("own", 0);
  EXPECT_EQ(open(3), "task2");  // no soldiers to fight with
  db()["units"]["heavyInfantry"].SetField("own", 5);
  EXPECT_EQ(open(3), "task3");
  EXPECT_EQ(open(11), "task11");
  for (const auto& [id, record] : i->buildings->all())
    if (record["type"].str() == "Palace") XSONObject(record).SetField("upgrading", true);
  EXPECT_EQ(open(11), "task12");
  i->tasks->finish("task12");
  EXPECT_EQ(i->guide->openLesson(), "task13");
}

TEST_F(Notices, EndWithWhatTheyAskFor) {
  i->production.make<Production>();
  i->guide->addDeed("train", {.ends = {"n7", "n7a"}, .begins = "n8", .task = "task2"});
  i->guide->addDeed("raisePalace", {.ends = {"n20"}});
  i->guide->startNotice("n7");
  info()["timeSand"]["curPoints"].SetNumber(100'000);
  EXPECT_TRUE(i->training->train({{0, 1}}));
  EXPECT_EQ(i->guide->active(), "n8");
  EXPECT_TRUE(i->tasks->isQuestFinished("task2"));
  EXPECT_TRUE(i->buildings->directUpgardePalaceToLv(2));
  EXPECT_TRUE(marks()["n20Finished"].b());
}

}  // namespace
}  // namespace game
