#include <chrono>
#include <filesystem>

#include "benchmarks/figure.h"
#include "benchmarks/late_player.h"
#include "data/database.h"
#include "data/worker_pool.h"
#include "engine/files.h"
#include "engine/main_thread.h"
#include "engine/services.h"
#include "tests/folder.h"

using bench::AtMost;
using namespace game;

namespace {

// A late player whose data is on the disk.
struct Known {
  Known() {
    auto tree = bench::latePlayer();
    for (const auto& section : sections)
      if (!tree[section.name].exists()) tree.SetField(section.name, XSONObject::obj());
    auto info = tree["playerInfo"];
    for (const char* name : {"uuid", "username", "password"}) info.SetField(name, "late");
    info.SetField("serverTime", 1);
    data.aeskey = "ABCDEFGHIJKLMNOP";
    data.install(tree);
    save();
  }

  // Returns the seconds that the main thread has spent on the save.
  double save() {
    using Watch = std::chrono::steady_clock;
    auto spent = Watch::duration::zero();
    const auto timed = [&](auto&& call) {
      const auto begin = Watch::now();
      call();
      spent += Watch::now() - begin;
    };
    timed([&] {
      data.syncLocalDB();
      data.endFrame();
    });
    while (!data.isSecDBFullySync()) {
      timed([&] {
        workers.update();
        engine::runMainThreadQueue();
      });
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return std::chrono::duration<double>(spent).count();
  }

  const Folder folder;
  engine::Files files{folder.path};
  std::unique_ptr<engine::KeyStore> keys = engine::fileKeyStore(files);
  Nucleus workers;
  Database data{workers, files, *keys};
};

double median(std::vector<double> all) {
  std::nth_element(all.begin(), all.begin() + all.size() / 2, all.end());
  return all[all.size() / 2];
}

}  // namespace

FIGURE("store/save of the largest section", "ms of main", AtMost{3}) {
  Known known;
  std::vector<double> all;
  for (int k = 0; k < 50; ++k) {
    known.data.db["battles"].SetField("change", k);
    all.push_back(known.save() * 1e3);
  }
  return median(all);
}

FIGURE("store/files written after one change", "files", AtMost{1}) {
  Known known;
  const auto written = [&] {
    std::map<std::string, std::filesystem::file_time_type> times;
    for (const auto& name : known.files.listAll("late"))
      times[name] = last_write_time(known.folder.path / "late" / name);
    return times;
  };
  const auto before = written();
  known.data.db["battles"].SetField("change", 1);
  known.save();
  int changed = 0;
  for (const auto& [name, time] : written()) changed += !before.contains(name) || before.at(name) != time;
  return changed;
}

FIGURE("store/start of a late player", "ms", AtMost{30}) {
  Known known;
  const auto load = [&] {
    bool done = false;
    known.data.continueInitFromEncryptedFile([&](Database::Load end) { done = end == Database::Load::done; });
    bench::spinUntil([&] { return done; }, [&] { known.workers.update(); });
  };
  return 1e3 * bench::secondsOf(load);
}
