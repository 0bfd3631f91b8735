#include <functional>

#include "benchmarks/figure.h"
#include "benchmarks/late_game.h"
#include "data/database.h"
#include "engine/inside/window.h"
#include "engine/scene.h"
#include "net/active_x.h"
#include "rules/cities.h"
#include "rules/city_war.h"
#include "rules/tasks.h"
#include "ui/item_tile.h"
#include "ui/popups.h"
#include "ui/rows.h"
#include "ui/tabs.h"

using bench::AtMost;
using namespace game;

namespace {

// A list over the city, filled anew each frame.
double frameWithRows(int rows) {
  LateGame late;
  const auto list = engine::copy(*late.stage->find("fastToastUI"), *late.stage->find("screens"));
  std::vector<ItemShown> items(size_t(rows), {.picture = "gem", .quality = "Green"});
  int frame = 0;
  const auto step = [&] {
    for (auto& item : items) item.count = ++frame % 100 + 1;
    showRows<ItemTile>(list, "Tile", items);
    late.stage->step();
    bench::DoNotOptimize(list->size());  // forces the layout
  };
  for (int k = 0; k < 30; ++k) step();
  return bench::secondsOf(step);
}

double drawn(engine::Vec2 size, bool behindScreen) {
  LateGame late(size);
  engine::Window window("", false, size);
  if (behindScreen) hubs().u->open("barrackTrainUI");
  const auto frame = [&] {
    late.stage->step();
    window.draw();
  };
  constexpr int frames = 100;
  for (int k = 0; k < frames; ++k) frame();  // until all is sharp
  const double begin = threadSeconds();
  for (int k = 0; k < frames; ++k) frame();
  return 1e3 * (threadSeconds() - begin) / frames;
}

// What a screen over the city takes without drawing: its first frame, together with the city's own work, and
// each further frame without that.
struct ScreenCost {
  double first = 0, further = 0;  // milliseconds
};
ScreenCost costOf(
    const char* screen, const std::function<void()>& prepare = [] {}) {
  LateGame late;
  prepare();
  const auto step = [&] { late.stage->step(); };
  for (int k = 0; k < 30; ++k) step();
  const double alone = bench::secondsOf(step), begin = threadSeconds();
  hubs().u->popups->open(screen, "2");
  step();
  const double first = threadSeconds() - begin;
  for (int k = 0; k < 30; ++k) step();
  return {1e3 * first, 1e3 * (bench::secondsOf(step) - alone)};
}

ScreenCost dearestScreen() {
  ScreenCost most;
  for (const char* screen : {"popupShopBuilding", "researchUI", "buildingUpgradeUI"}) {
    const auto [first, further] = costOf(screen);
    most = {std::max(most.first, first), std::max(most.further, further)};
  }
  return most;
}

}  // namespace

FIGURE("city/a frame of a full city without drawing", "ms", AtMost{0.5}) {
  LateGame late;
  return 1e3 * bench::secondsOf([&] { late.stage->step(); });
}

FIGURE("city/the same under 100 rows", "ms", AtMost{0.6}) { return 1e3 * frameWithRows(100); }

// Only what changes is drawn again, so a phone's large screen takes no longer.
FIGURE("city/the same, drawn by the processor", "ms", AtMost{1}) {
  return drawn(engine::smallestScreen, false);
}
FIGURE("city/behind a screen", "ms", AtMost{1}) { return drawn(engine::smallestScreen, true); }
FIGURE("city/on 2400 x 1080", "ms", AtMost{1}) { return drawn({2400, 1080}, false); }
FIGURE("city/on 2400 x 1080, behind a screen", "ms", AtMost{1}) { return drawn({2400, 1080}, true); }
FIGURE("city/the slowest frame while it comes nearer", "ms", AtMost{25}) {
  LateGame late;
  return 1e3 * slowestFrameOfZooming(*late.stage, 10);
}

FIGURE("city/looking through 1,300 tasks", "ms", AtMost{0.2}) {
  LateGame late;
  auto& i = *hubs().i;
  const auto quest = i.d->db["Tasks"]["task14"], progress = i.d->db["tasks"]["task14"];
  for (int k = i.d->db["Tasks"].Count(); k < 1'300; ++k) {
    const auto id = "task" + std::to_string(k + 1);
    i.d->db["Tasks"].SetField(id, quest.clone());
    i.d->db["tasks"].SetField(id, progress.clone());
  }
  return 1e3 * bench::secondsOf([&] { i.tasks->checkTasks(); });
}
FIGURE("city/each further frame with 100 ranks", "ms", AtMost{0.5}) { return costOf("rankUI").further; }

FIGURE("city/the first frame of a screen", "ms", AtMost{3}) { return dearestScreen().first; }
FIGURE("city/each further frame of a screen", "ms", AtMost{0.1}) { return dearestScreen().further; }

FIGURE("chat/each further frame of 50 lines", "ms", AtMost{0.35}) {
  return costOf("chatUI",
                [] {
                  auto messages = hubs().i->a->channel(Chat::world).msgReceived;
                  for (int k = messages.Count(); k < 50; ++k)
                    messages.Add(BSONObject::obj({{"SenderID", std::to_string(k)},
                                                  {"SenderName", "Somebody"},
                                                  {"SenderNation", "FR"},
                                                  {"Content", "Who joins me against the raiders tonight?"},
                                                  {"TS", hubs().i->d->serverTime - k * 60'000}}));
                })
      .further;
}
FIGURE("shop/each further frame of 20 things", "ms", AtMost{0.15}) {
  return costOf("shopUI", [] { engine::scene().find("shopUI")->get<Tabs>()->openPage("item"); }).further;
}

// With 83 scrolls and 20 materials. The first figure includes a frame of the city, the second does not.
FIGURE("inventory/opens", "ms", AtMost{1}) {
  LateGame late;
  return 1e3 * bench::secondsOf([&] {
           hubs().u->open("inventoryUI");
           late.stage->step();
           hubs().u->popups->closeAll();
         });
}
FIGURE("inventory/a frame without drawing", "ms", AtMost{0.15}) {
  LateGame late;
  const auto frame = [&] { return bench::secondsOf([&] { late.stage->step(); }); };
  const double without = frame();
  hubs().u->open("inventoryUI");
  return 1e3 * (frame() - without);
}

FIGURE("brotherhood/each further frame of the hall with 30 members", "ms", AtMost{0.05}) {
  return costOf("broInfoUI",
                [] {
                  auto members = hubs().i->d->db["brotherhood"]["members"];
                  for (int k = members.Count(); k < 30; ++k) {
                    auto member = members[1].clone();
                    member.SetField("memberID", std::to_string(k));
                    members.SetField(std::to_string(k), member);
                  }
                })
      .further;
}
FIGURE("brotherhood/gifts of a late player open", "ms", AtMost{12}) { return costOf("donationUI").first; }

FIGURE("worldWar/each further frame of a page of 20 cities", "ms", AtMost{0.3}) {
  LateGame late;
  const auto& i = *hubs().i;
  late.stage->stepUntil([&] { return i.cities->initCitiesDataReceieved(); }, 20);
  const auto frame = [&] { return bench::secondsOf([&] { late.stage->step(); }); };
  const double without = frame();
  hubs().u->open("worldWarUI");
  i.cityWar->chosen.list = "major";
  late.stage->stepUntil([&] { return late.stage->find("citiesContainer")->below().size() == 20; }, 20);
  late.stage->step(30);
  return 1e3 * (frame() - without);
}
