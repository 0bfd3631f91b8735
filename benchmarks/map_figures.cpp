#include "benchmarks/figure.h"
#include "benchmarks/late_game.h"
#include "data/database.h"
#include "engine/camera.h"
#include "engine/inside/window.h"
#include "engine/scene.h"
#include "ui/view.h"
#include "worldmap/battlefields.h"
#include "worldmap/strike.h"

using bench::AtMost;
using namespace game;

namespace {

struct Map : LateGame {
  Map() {
    auto& fields = *hubs().i->battlefields;
    fields.getRTSInitData();
    stage->stepUntil([&] { return fields.hasList(); }, 20);
    for (const auto& [unused, field] : fields.list())
      if (fields.isJoined(field["uaid"].str())) fields.enter(field["uaid"].str());
    stage->stepUntil([&] { return hubs().u->view->isMap() && !hubs().u->view->isChanging(); }, 20);
  }
};

// A battlefield far larger than those of the sample world.
struct LargeMap : Map {
  LargeMap() {
    fill(hubs().i->battlefields->active()["cities"], hubs().i->d->db["gameSettings"]["RTSLocations"]);
    stage->step(40);
  }

  static void fill(XSONObject cities, XSONObject lands) {
    constexpr int places = 300, marches = 400, across = 20;
    const auto city = cities["c02"].clone(), land = lands["c02"].clone();
    const auto now = hubs().i->d->serverTime;
    for (int k = 0; k < places; ++k) {
      const auto key = "rally9" + std::to_string(k);
      auto one = land.clone();
      one.SetField("x", -650 + 1300 * (k % across) / across);
      one.SetField("y", -320 + 640 * (k / across) * across / places);
      lands.SetField(key, one);
      cities.SetField(key, city.clone());
    }
    for (int k = 0; k < marches; ++k) {
      const auto from = "rally9" + std::to_string(k * 7 % places);
      cities["rally9" + std::to_string(k % places)]["recentMarches"].SetField(
          "march" + std::to_string(k),
          XSONObject::obj(
              {{"sourceCity", from},
               {"startTime", now - 60'000},
               {"channelMarchEnd", now + 3'600'000},
               {"units", XSONObject::obj({{"Tank", XSONObject::obj({{"own", 1}, {"unitPhase", 3}})}})}}));
    }
  }
};

}  // namespace

FIGURE("map/300 places and 400 marches, drawn by the processor", "ms", AtMost{15}) {
  LargeMap map;
  engine::Window window("", false);
  map.stage->find("mapCamera")->get<engine::Camera>()->setHalfHeight(1024);
  constexpr int frames = 100;
  const auto frame = [&] {
    map.stage->step();
    window.draw();
  };
  for (int k = 0; k < frames; ++k) frame();  // until all is sharp
  const double begin = threadSeconds();
  for (int k = 0; k < frames; ++k) frame();
  return 1e3 * (threadSeconds() - begin) / frames;
}
FIGURE("map/the slowest frame of a strike", "ms", AtMost{33}) {
  Map map;
  map.stage->step(40);
  double slowest = 0;
  for (const char* weapon : {"bigBomb1", "bio1", "nuke1"}) {
    engine::make("RTS/RTSSkill", *map.stage->find("skillParent"))->get<Strike>()->begin({}, weapon);
    slowest = std::max(slowest, slowestFrame(300, [&](int) { map.stage->step(); }));
    map.stage->step(600);  // until the strike has removed its objects
  }
  return 1e3 * slowest;
}
FIGURE("map/the slowest frame while it comes nearer", "ms", AtMost{33}) {
  LargeMap map;
  return 1e3 * slowestFrameOfZooming(*map.stage, 20);
}
