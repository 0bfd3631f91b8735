#include "rules/tasks.h"

#include "rules/rewards.h"
#include "tests/rules/ruled.h"

namespace game {
namespace {

constexpr int64_t hour = 3600 * 1000;

class TasksOfPlayer : public Ruled {
 protected:
  XSONObject task(const std::string& id) { return db()["tasks"][id]; }
  std::string state(const std::string& id) {
    return std::to_string(task(id)["assigned"].n()) + std::to_string(task(id)["done"].n());
  }
  // A quest of our own, in place of one of the table.
  void ask(const std::string& id, const char* row) {
    const auto made = XSONObject::Parse(row);
    auto entry = db()["Tasks"][id];
    for (const auto& [name, value] : made) entry.SetField(name, value);
  }
  std::string check(const std::string& id) {
    i->tasks->checkTasks();
    return state(id);
  }
};

TEST_F(TasksOfPlayer, TeachANewcomerStepByStep) {
  i->tasks->checkGuideTasks();
  EXPECT_EQ(state("task1"), "00");  // notice n3, to place the first building, is open
  info()["notice"].SetField("n3Finished", true);
  db()["buildings"]["campNr"].SetNumber(1);
  i->tasks->checkGuideTasks();
  EXPECT_EQ(state("task1"), "11");
  EXPECT_TRUE(u->badges->newTaskDone);
  for (int k = 2; k <= 5; ++k) {
    const auto id = "task" + std::to_string(k);
    EXPECT_EQ(i->tasks->getAvaiableGuideTask(), id);
    i->tasks->finish(id);
    i->tasks->checkGuideTasks();
  }
  EXPECT_EQ(state("task6"), "11");  // the player has a bank already
  EXPECT_EQ(i->tasks->getAvaiableGuideTask(), "task7");
  db()["buildings"]["treasuryLv"].SetNumber(9);  // the number of buildings counts, not their level
  u->badges->newTaskDone = false;
  i->tasks->finish("task12");  // before its turn
  EXPECT_FALSE(u->badges->newTaskDone);
  i->tasks->checkGuideTasks();
  EXPECT_EQ(state("task7"), "10");
  EXPECT_EQ(i->tasks->getAvaiableGuideTask(), "task7");
  db()["tasks"].RemoveField("task12");  // a server may leave out what is far ahead
  EXPECT_EQ(i->tasks->getAvaiableGuideTask(), "task7");
}

// The clock showed the year 2096 for a moment.
TEST_F(TasksOfPlayer, OfTheDayBeginAnewAfterAWrongClock) {
  i->d->serverTime = now + 80 * 365 * 24 * hour;
  i->tasks->checkDailyReset();
  i->arena->checkArenaReset();
  i->d->serverTime = now;
  info()["dailyTask"]["task1"].SetField("current", 7);
  info()["arena"].SetField("attackTimes", 7);
  i->tasks->checkDailyReset();
  i->arena->checkArenaReset();
  EXPECT_EQ(info()["dailyTask"]["task1"]["current"].n(), 0);
  EXPECT_EQ(info()["arena"]["attackTimes"].n(), 1);

  i->d->serverTime -= hour / 2;  // put back a little, no new day begins
  info()["dailyTask"]["task1"].SetField("current", 7);
  i->tasks->checkDailyReset();
  EXPECT_EQ(info()["dailyTask"]["task1"]["current"].n(), 7);
}

struct Case {
  const char *name, *row;
  const char* member;  // raised to 5, which assigns the quest, and to 6, which completes it
  const char* states;  // "assigned" and "done" at 4, 5 and 6, then again at 6
};

class QuestKinds : public TasksOfPlayer, public testing::WithParamInterface<Case> {};

TEST_P(QuestKinds, AreAssignedAndCompleted) {
  const auto& c = GetParam();
  ask("task20", c.row);
  std::string states;
  for (int value : {4, 5, 6, 6}) {
    const std::string member(c.member);
    const auto dot = member.find('.');
    db()[member.substr(0, dot)][member.substr(dot + 1)].SetNumber(value);
    states += check("task20") + " ";
  }
  EXPECT_EQ(states, c.states);
}

INSTANTIATE_TEST_SUITE_P(
    Each, QuestKinds,
    testing::Values(
        Case{
            "buildings",
            R"({"category":"buildings","unlockObj":"palaceLv","unlockLv":5,"targetObj":"palaceLv","targetLv":6})",
            "buildings.palaceLv", "00 10 11 11 "},
        Case{
            "passed",
            R"({"category":"battles","unlockObj":"palaceLv","unlockLv":3,"targetObj":"wonCount","targetLv":0})",
            "buildings.palaceLv", "00 00 00 00 "},  // only at exactly that level
        Case{
            "honour",
            R"({"category":"gloryMedals","unlockObj":"gloryMedals","unlockLv":2,"targetObj":"gloryMedals","targetLv":6})",
            "battles.gloryMedals", "10 10 11 11 "},
        Case{
            "donations",
            R"({"category":"interact","unlockObj":"ubid","unlockLv":0,"targetObj":"broDonation","targetLv":5})",
            "playerInfo.broDonation", "10 11 11 11 "},
        Case{"council",
             R"({"category":"council","unlockObj":"palaceLv","unlockLv":5,"targetObj":"press","targetLv":1})",
             "buildings.palaceLv", "00 10 10 10 "}),
    [](const auto& info) { return std::string(info.param.name); });

TEST_F(TasksOfPlayer, AskForScrollsOfThePresentUnit) {
  ask("task20", R"({"category":"scrolls","unlockObj":"any","targetObj":"18","targetLv":2})");
  db()["scrolls"]["scroll18"].SetField("power", 0);
  EXPECT_EQ(check("task20"), "10");
  EXPECT_EQ(check("task20"), "10");
  db()["scrolls"]["scroll18"].SetField("power", 60);
  EXPECT_EQ(check("task20"), "11");

  db()["scrolls"].RemoveField("scroll18");  // a missing one is as good as one without power
  ask("task21", R"({"category":"scrolls","unlockObj":"any","targetObj":"18","targetLv":1})");
  EXPECT_EQ(check("task21"), "11");
}

// Quests that compare counters can refer to a civilization, too, not only those of "civilizations".
TEST_F(TasksOfPlayer, OfOtherCategoriesCanNeedACivilization) {
  ask("task20", R"({"category":"civilizations","unlockLv":3,"targetObj":"3"})");
  ask("task21", R"({"category":"interact","unlockObj":"civUnlocked3","unlockLv":1,)"
                R"("targetObj":"civStat3","targetLv":1})");
  auto invention = db()["civilizations"]["civilization3"];
  std::string states;
  for (const auto& [unlocked, current] : {std::pair(0, 0), {1, 0}, {1, 1}}) {
    invention.SetField("unlocked", unlocked);
    invention.SetField("curStat", current);
    i->tasks->checkTasks();
    states += state("task20") + state("task21") + " ";
  }
  EXPECT_EQ(states, "0000 1010 1111 ");
}

TEST_F(TasksOfPlayer, OfTheCouncilEndWhenItIsSeen) {
  db()["buildings"]["palaceLv"].SetNumber(3);
  ASSERT_EQ(check("task120"), "10");
  i->tasks->finishAll("council");
  EXPECT_EQ(state("task120"), "11");
  EXPECT_EQ(state("task121"), "00");
}

TEST_F(TasksOfPlayer, AFaultyOneDoesNotStopTheOthers) {
  ask("task15", R"({"category":"battles","unlockObj":"noSuchCounter"})");
  ask("task16", R"({"category":"interact","unlockObj":"ubid","unlockLv":0,"targetObj":"ubid","targetLv":1})");
  EXPECT_EQ(check("task16"), "10");
  EXPECT_EQ(state("task15"), "00");
}

// The sample world's own table has no such names.
TEST_F(TasksOfPlayer, UnknownNamesInTheTableAreLogged) {
  const Folder folder;
  std::filesystem::create_directories(folder.path);
  const auto said = [&] {
    engine::log().setFile(folder.path / "log");
    i->tasks->checkTaskKeys();
    engine::log().setFile("");
    return engine::Files(folder.path).read("log").value_or("");
  };
  EXPECT_EQ(said(), "");
  ask("task14", R"({"category":"scrolls","unlockObj":"Archer","targetObj":"18"})");
  ask("task15", R"({"category":"battles","unlockObj":"noSuchCounter","targetObj":"wonCount"})");
  ask("task16", R"({"category":"civilizations","unlockLv":3,"targetObj":"99"})");
  const auto lines = said();
  for (const char* fault :
       {"task14, scroll18 belongs to Swordsman", "task15, noSuchCounter", "task16, civStat99"})
    EXPECT_NE(lines.find(fault), lines.npos) << lines;
  EXPECT_EQ(std::ranges::count(lines, '\n'), 3) << lines;
}

TEST_F(TasksOfPlayer, AreListedDoneOnesFirst) {
  const auto moved = task("task14");
  db()["tasks"].RemoveField("task14");
  db()["tasks"].SetField("task14", moved);  // quests are sorted by number, not by their place in the tree
  for (const char* id : {"task14", "task22", "task30"}) task(id).SetField("assigned", 1);  // level 2, 3, 4
  for (const char* id : {"task13", "task38"}) task(id).SetField("assigned", 1);
  task("task38").SetField("done", 1);
  db()["tasks"].SetField("task999", task("task14").clone());  // the table does not have it any more
  EXPECT_EQ(i->tasks->quests(), (std::vector<std::string>{"task38", "task14", "task22"}));
}

TEST_F(TasksOfPlayer, TheDatabaseIdIsNotTakenForATask) {
  for (const char* list : {"tasks", "Tasks"}) db()[list].SetField("_id", "507f191e");
  i->tasks->begin();
  EXPECT_FALSE(db()["tasks"].HasField("_id") || db()["Tasks"].HasField("_id"));
  EXPECT_FALSE(i->tasks->quests().empty());
}

TEST_F(TasksOfPlayer, PayOnce) {
  task("task14").SetField("done", 1);
  EXPECT_FALSE(i->tasks->claim("task14"));  // it was never assigned
  task("task14").SetField("assigned", 1);
  const auto gems = info()["gem"].n();
  EXPECT_TRUE(i->tasks->claim("task14"));
  EXPECT_FALSE(i->tasks->claim("task14"));
  EXPECT_EQ(info()["gem"].n(), gems + db()["Tasks"]["task14"]["gem"].n());
}

TEST_F(TasksOfPlayer, OfTheDayBeginAnewAfter23Hours) {
  i->tasks->checkDailyReset();
  const auto points = i->vip->getVIPPoints();
  i->tasks->incDailyTaskNumber("task1", 500);
  EXPECT_TRUE(i->tasks->claimDailyTask("task1"));
  EXPECT_FALSE(i->tasks->claimDailyTask("task1"));
  EXPECT_EQ(i->rewards->onShow().size(), 10u);
  const auto gems = info()["gem"].n();
  for (int press = 0; press < 2; ++press) i->tasks->getDailyRewards();
  EXPECT_EQ(info()["gem"].n(), gems + db()["Tasks"]["task13"]["gem"].n());
  EXPECT_FALSE(i->tasks->isDailyRewardReady());
  EXPECT_EQ(i->vip->getVIPPoints(), points + 1);

  i->d->serverTime += 23 * hour - 1;
  i->tasks->checkDailyReset();
  EXPECT_FALSE(i->tasks->isDailyRewardReady());
  i->d->serverTime += 1;
  i->tasks->checkDailyReset();
  EXPECT_TRUE(i->tasks->isDailyRewardReady());
  EXPECT_EQ(info()["dailyTask"]["task1"]["current"].n(), 0);
  EXPECT_FALSE(info()["dailyTask"]["task1"]["rewarded"].b());
  EXPECT_EQ(i->vip->getVIPPoints(), points + 2);
}

TEST_F(TasksOfPlayer, OfTheDayAreLockedForAReason) {
  const auto lockOf = [&](const char* rule) {
    auto settings = XSONObject::Parse(rule);
    settings.SetField("target", 5);
    db()["gameSettings"]["dailyTask"].SetField("task3", settings);
    for (const auto& task : i->tasks->dailyTasks())
      if (task.id == "task3") return std::to_string(int(task.lock)) + ":" + std::to_string(task.neededLv);
    return std::string("hidden");
  };
  i->tasks->checkDailyReset();
  info()["vip"].SetField("currentPoints", server::vipPoints[2]);
  ASSERT_EQ(i->vip->getVIPLevel(), 3);
  EXPECT_EQ(lockOf(R"({"unlock":"any"})"), "0:0");
  EXPECT_EQ(lockOf(R"({"unlock":"any","unlockVIP":5})"), "hidden");
  EXPECT_EQ(lockOf(R"({"unlock":"inbro","unlockVIP":4})"), "1:4");
  EXPECT_EQ(lockOf(R"({"unlock":"inbro","unlockVIP":3})"), "3:0");
  EXPECT_EQ(lockOf(R"({"unlock":"nobro"})"), "0:0");
  const auto arena = db()["gameSettings"]["pvpControl"]["arenaUnlockPalaceLv"].n();
  EXPECT_EQ(lockOf(R"({"unlock":"arenaUnlockPalaceLv"})"), "2:" + std::to_string(arena));
}

}  // namespace
}  // namespace game
