#include <sys/wait.h>
#include <unistd.h>

#include "benchmarks/figure.h"
#include "data/database.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/main_thread.h"
#include "engine/program.h"
#include "engine/scene.h"
#include "engine/settings.h"
#include "game/hubs.h"
#include "running/accounts.h"
#include "running/startup.h"
#include "server/server.h"
#include "tests/folder.h"
#include "tests/stage/stage.h"

using namespace game;

namespace {

// Runs a function in a process of its own, so that nothing is cached, and keeps the number that it returns.
class Apart {
 public:
  explicit Apart(const std::function<double()>& run, bool staysAlive = false) {
    int answer[2], end[2];
    if (pipe(answer) != 0 || pipe(end) != 0 || (process_ = fork()) < 0)
      throw std::runtime_error("no process of its own");
    if (process_ == 0) {
      close(end[1]);
      alarm(60);  // ends the process if it hangs
      const double number = run();
      alarm(0);
      char none;
      if (write(answer[1], &number, sizeof number) < 0 || (staysAlive && read(end[0], &none, 1) < 0))
        _exit(1);
      _exit(0);
    }
    close(answer[1]);
    close(end[0]);
    end_ = end[1];
    if (read(answer[0], &number, sizeof number) != sizeof number) throw std::runtime_error("it failed");
    close(answer[0]);
  }
  ~Apart() {
    close(end_);
    waitpid(process_, nullptr, 0);
  }

  double number;

 private:
  pid_t process_;
  int end_;
};

// A server and a machine. `play` logs a player in there and fills their lists up to `tasks` quests.
struct Known {
  const Folder folder;
  const Apart server{[this] {
                       static Server server({.state = folder.path / "world", .readyCity = true});
                       server.start();
                       return double(server.port());
                     },
                     true};

  void useMachine() const {
    setenv("SDL_VIDEODRIVER", "dummy", 0);
    setenv("SDL_AUDIODRIVER", "dummy", 0);
    engine::setAssetFolder(PROJECT_FOLDER "/assets");
    engine::setDataFolder(folder.path / "machine");
    engine::settings().set("gatewayPort", int64_t(server.number));
  }

  void play(const std::string& name, int tasks) const {
    Apart([&] {
      useMachine();
      engine::Stage stage("Game");
      auto& i = *hubs().i;
      stage.stepUntil([&] { return i.startup->panel() == Startup::Panel::servers; }, 20);
      i.startup->chooseServer(i.accounts->serverList()[0]["serverName"].str());
      i.accounts->login(name, "secret");
      stage.stepUntil([&] { return i.phase == Phase::playing; }, 20);
      auto db = i.d->db;
      for (const char* list : {"tasks", "Tasks"})
        for (int k = db[list].Count() + 1; k <= tasks; ++k)
          db[list].SetField("task" + std::to_string(k), db[list]["task20"].clone());
      i.d->marks.setAllWritable();
      i.d->syncLocalDB();
      i.d->finishSaves();
      return 0;
    });
  }

  // Seconds from the first line of the program until all buildings stand; a server is chosen at once.
  double start() const {
    return Apart([this] {
             const auto begin = std::chrono::steady_clock::now();
             useMachine();
             watch();
             engine::runProgram("", "Loading");
             return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
           })
        .number;
  }

 private:
  static void watch() {
    if (const auto* i = hubs().i; i && i->startup.made()) {
      if (i->startup->panel() == Startup::Panel::servers)
        i->startup->chooseServer(i->accounts->serverList()[0]["serverName"].str());
      if (i->phase == Phase::playing && engine::scene().find("buildingUIRoot")->children().size() >=
                                            size_t(i->d->db["buildings"]["buildingCount"].n()))
        return engine::device().quit();
    }
    engine::onMainThread(watch);
  }
};

}  // namespace

FIGURE("start/program to city", "s", bench::AtMost{1.2}) {
  const Known known;
  known.play("settler", 0);
  return known.start();
}

FIGURE("start/program to a late player's city", "s", bench::AtMost{1.3}) {
  const Known known;
  known.play("emperor", 1300);
  return known.start();
}
