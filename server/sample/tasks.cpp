#include "server/sample/tables.h"

namespace game::server {
namespace {

struct Task {
  std::string_view category, unlockObj;
  int unlockLv;
  std::string targetObj;
  int targetLv;
  int palace = 1;  // the palace's likely level by then: its stores have to hold the prize
};

std::vector<Task> allTasks() {
  // The guide's tasks, in the order of the notices that lead a new player.
  std::vector<Task> tasks = {
      {"guide", "palaceLv", 1, "campLv", 1},      {"guide", "palaceLv", 1, "press", 1},
      {"guide", "palaceLv", 1, "press", 1},       {"guide", "palaceLv", 1, "press", 1},
      {"guide", "palaceLv", 1, "press", 1},       {"guide", "palaceLv", 1, "bankLv", 1},
      {"guide", "palaceLv", 1, "treasuryLv", 1},  {"guide", "palaceLv", 1, "factoryLv", 1},
      {"guide", "palaceLv", 1, "warehouseLv", 1}, {"guide", "palaceLv", 1, "evolutionLabLv", 1},
      {"guide", "palaceLv", 1, "palaceLv", 2},    {"guide", "palaceLv", 1, "press", 1},
      {"guide", "palaceLv", 1, "press", 1}};  // the last is the daily reward
  for (int palace = 1; palace <= 9; ++palace) {
    tasks.push_back({"buildings", "palaceLv", palace, "palaceLv", palace + 1, palace});
    for (const char* kind : {"bankLv", "factoryLv", "campLv"})
      tasks.push_back({"buildings", "palaceLv", palace, kind, palace, palace});
    tasks.push_back({"buildings", "palaceLv", palace, "barrackLv", 2 * palace, palace});
    tasks.push_back({"battles", "palaceLv", palace, "wonCount", 5 * palace * palace, palace});
    tasks.push_back({"battles", "palaceLv", palace, "campaignBattleCount", 10 * palace, palace});
    tasks.push_back({"strategy", "palaceLv", palace, strategyNames[size_t(palace - 1)], 50, palace});
  }
  for (int medals : {0, 500, 1000, 2000, 3500, 5000})
    tasks.push_back({"gloryMedals", "gloryMedals", medals, "gloryMedals", medals + 500, 1 + medals / 600});
  for (int n = 2; n <= 37; n += 5) tasks.push_back({"civilizations", "", n, std::to_string(n), 1, 1 + n / 5});
  tasks.push_back({"interact", "palaceLv", 2, "ubid", 1, 2});
  for (int thousand : {1, 10, 100})
    tasks.push_back({"interact", "ubid", 1, "broDonation", 1000 * thousand, 3});
  for (int level = 1; level <= barrackLevels; level += 3) {
    const auto& unit = units()[size_t(level - 1)].name;
    tasks.push_back({"scrolls", unit, 1, std::to_string(16 + 2 * level), 2, 1 + level / 3});
    tasks.push_back({"compoundScrolls", unit, 1, std::to_string(level), 2, 1 + level / 3});
  }
  for (int palace : {3, 5, 7}) tasks.push_back({"council", "palaceLv", palace, "press", 1, palace});
  tasks.push_back(
      {"gloryMedals", "gloryMedals", 90000, "gloryMedals", 95000});  // the client ignores the last task
  return tasks;
}

}  // namespace

XSONObject tasksTable() {
  const auto tasks = allTasks();
  return each(numbered("task", 1, int(tasks.size())), [&](int n) {
    const auto& task = tasks[size_t(n - 1)];
    const int weight = std::min(10, 1 + (n - 1) / 10);
    return obj({{"category", task.category},
                {"unlockObj", task.unlockObj},
                {"unlockLv", task.unlockLv},
                {"targetObj", task.targetObj},
                {"targetLv", task.targetLv},
                {"expGained", 50 * weight},
                {"gem", 5 + 3 * (weight - 1) / 2},
                {"timeSand", 500 * task.palace}});
  });
}

XSONObject staticTables(Pace pace) {
  return obj({{"Strategies", strategiesTable(pace)},
              {"CompoundScrolls", compoundScrollsTable(pace)},
              {"Civilizations", civilizationsTable(pace)},
              {"Tasks", tasksTable()},
              {"Units", unitsTable()},
              {"Campaigns", campaignsTable()},
              {"Scrolls", scrollsTable(pace)},
              {"Buildings", buildingsTable(pace)}});
}

}  // namespace game::server
