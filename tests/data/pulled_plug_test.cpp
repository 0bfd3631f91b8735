#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

#include "engine/random.h"
#include "tests/data/machine.h"

using namespace game;

namespace {

constexpr int64_t savesPerRun = 1000;  // at most

// The k-th save of a run changes playerInfo and three more sections.
bool changes(int64_t save, size_t section) {
  if (section == 0) return true;
  for (int64_t k = 0; k < 3; ++k)
    if (size_t(save * 7 + k * 5) % 27 + 1 == section) return true;
  return false;
}

// What each section must hold after the save that left `count` in playerInfo.
int64_t expected(int64_t count, size_t section) {
  while (count % savesPerRun != 0 && !changes(count, section)) --count;
  return count;
}

// The child process: saves a new tree, then one small change after the other, until it is killed. Writes the
// count of each finished save to `tell`.
[[noreturn]] void play(const std::filesystem::path& folder, int64_t run, int tell) {
  Session session(folder);
  auto& data = session.data;
  data.aeskey = keyOf("mei");
  data.install(newPlayer("mei", run * savesPerRun));
  for (int64_t count = run * savesPerRun;; ++count) {
    if (count % savesPerRun != 0)
      for (size_t k = 0; k < sections.size(); ++k)
        if (changes(count, k))
          data.db[sections[k].name].SetField("count", count), data.marks.setWritable(sections[k].name, true);
    if (!session.save() || ::write(tell, &count, sizeof count) != sizeof count) ::_exit(1);
  }
}

}  // namespace

// Kills the game at any moment of saving. The next start must find one whole save, and no finished save may
// be lost.
TEST(PulledPlug, AKillDuringASaveLeavesTheOldOrTheNewState) {
  const std::filesystem::path memory = "/dev/shm";  // fast, and its files survive a killed process
  const Folder folder(std::filesystem::exists(memory) ? memory : std::filesystem::temp_directory_path());
  {
    Session first(folder.path);
    first.data.aeskey = keyOf("mei");
    first.data.install(newPlayer("mei"));
    first.data.writeAuthToFile("East");
    ASSERT_TRUE(first.save());
  }
  engine::Random chance(7);
  int64_t done = 0;
  int killsWhileMoving = 0;  // kills while files were being moved into place
  for (int64_t run = 1; run <= 120; ++run) {
    int pipe[2];
    ASSERT_EQ(::pipe(pipe), 0);
    const pid_t child = ::fork();
    ASSERT_GE(child, 0);
    if (child == 0) play(folder.path, run, pipe[1]);
    ::close(pipe[1]);
    const auto readCount = [&] { return ::read(pipe[0], &done, sizeof done) == sizeof done; };
    if (run % 2 == 0) {
      ::usleep(useconds_t(chance.whole(0, 20000)));
    } else {  // the short time in which files are moved into place
      const auto list = folder.path / "mei/save.list";
      while (!std::filesystem::exists(list)) continue;
      ::usleep(useconds_t(chance.whole(0, 100)));
    }
    ::kill(child, SIGKILL);
    ::waitpid(child, nullptr, 0);
    while (readCount()) continue;
    ::close(pipe[0]);
    if (run % 3 == 0) continue;  // the next run begins without looking at what this one left

    Session next(folder.path);
    const auto left = next.files.list("mei");
    killsWhileMoving +=
        next.files.exists("mei/save.list") &&
        std::any_of(left.begin(), left.end(), [](auto& name) { return name.ends_with(".bytes.new"); });
    ASSERT_EQ(next.load("mei"), Database::Load::done) << "run " << run;
    const auto found = next.data.get("playerInfo.count").n();
    EXPECT_GE(found, done);
    for (size_t k = 0; k < sections.size(); ++k)
      ASSERT_EQ(next.data.db[sections[k].name]["count"].n(), expected(found, k))
          << sections[k].name << " at " << found;
  }
  EXPECT_GT(killsWhileMoving, 0);
}
