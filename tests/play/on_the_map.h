#pragma once

#include <algorithm>
#include <string>

#include "engine/input_field.h"
#include "net/rtsx.h"
#include "tests/play/played.h"
#include "ui/view.h"
#include "ui/wait.h"
#include "worldmap/battlefields.h"
#include "worldmap/marches.h"
#include "worldmap/thrones.h"

namespace game {

// A player on a battlefield of the world map that they have joined.
class OnTheMap : public Played {
 protected:
  // The first battlefield of the world, which the player has joined.
  std::string joinedField() {
    i()->battlefields->getRTSInitData();
    until([&] { return i()->battlefields->hasList(); });
    for (const auto& [unused, field] : i()->battlefields->list())
      if (i()->battlefields->isJoined(field["uaid"].str())) return field["uaid"].str();
    return "";
  }
  void enter() {
    until([&] { return i()->rtsX->isConnected; });
    i()->battlefields->enter(joinedField());
    until([&] { return u()->view->isMap() && !u()->view->isChanging(); });
    stage->step(3);
  }
  void look(const char* name) {
    stage->step(10);
    picture(name);
  }

  void send(const std::string& place, int count) {
    i()->battlefields->chosen.place = place;
    u()->open("rtsDeployUI");
    stage->step(3);
    const auto row = stage->find("rtsDeployUI/units")->children().front();
    const auto field = row->find("count/number")->get<InputField>();
    field->type(std::to_string(count));
    stage->step();
    const auto version = [this] { return i()->battlefields->active()["player"]["privateVersion"].n(); };
    const auto known = version(), had = at(place);
    const auto isShown = [&] {
      return Battlefields::isRally(place) ? at(place) == had + count : isUnderWay(place);
    };
    stage->tap("deployBtn");
    until([&] { return !u()->wait->isWaiting(); });
    EXPECT_TRUE(isShown() || version() > known) << "the order's answer is enough to show the soldiers";
    stage->step(2);
    // The map's data from before the order may arrive after its answer, and hide these soldiers for a moment.
    until([&] { return version() > known && isShown(); });
  }
  // Whether a march of the player's own to `place` is under way. The map's data may arrive later than the
  // order's answer.
  bool isUnderWay(const std::string& place) const {
    const auto marches = i()->marches->underWay();
    return std::ranges::any_of(marches, [&](const auto& march) {
      return march.second.to == place && march.second.whose == Marches::Whose::player;
    });
  }
  int64_t at(const std::string& place) {
    int64_t all = 0;
    for (const auto& [name, unit] : i()->marches->troopsAt(place)) all += unit["own"].n();
    return all;
  }
  Marches::March marchTo(const std::string& place, const std::string& leader) const {
    for (const auto& [id, march] : i()->marches->underWay())
      if (march.to == place && march.record["username"].str() == leader) return march;
    return {};
  }
  void arrive(const std::string& place, const std::string& leader) {
    until([&] { return marchTo(place, leader).end > 0; });
    pass(double(marchTo(place, leader).end - i()->d->serverTime) / 1000 + 1);
  }
};

}  // namespace game
