#include "screens/start/nation_chooser.h"

#include "data/file_io.h"
#include "data/lng_manager.h"
#include "data/numbers.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/scroll.h"
#include "engine/services.h"
#include "engine/text.h"
#include "rules/city_lists.h"
#include "running/startup.h"
#include "ui/marks.h"
#include "ui/rows.h"

namespace game {
namespace {

// A flag in the list.
class CtlNationItem : public GameComponent {
 public:
  SCENE(Image, flag);
  SCENE(Text, code);
  ACTIONS(choose);

  void fill(const BSONObject& nation) {
    flag->setSprite(nation.str());
    code->setText(nation.str());
  }
  void choose() { object().call("setChosenNationIcon", code->text()); }
};
COMPONENT(CtlNationItem);

}  // namespace

COMPONENT(CtlNationChooser);

// The nations are known once the tables of the world are loaded, which may take a while.
void CtlNationChooser::eachFrame() {
  if (i->startup->tablesLoaded()) {
    const auto& nations = i->fio->countriesArray;
    showRows<CtlNationItem>(nationList, "Objects/NationIcon", nations);
    if (mustScrollHome_ && nationList->below().size() == size_t(nations.Count())) {
      mustScrollHome_ = false;
      scrollHome();
    }
    if (!std::exchange(isLocationAsked_, true) &&
        (engine::services().location->allowed() || !std::exchange(isHintShown_, true)))
      getLocation();
  }
  const bool searching = !search_.done();
  setUsable(*locationBtn, !searching && isLocationAsked_);
  locationWaiting->show(searching);
}

void CtlNationChooser::showHome() {
  nationIcon->setSprite(home_.nation);
  nationName->setText(text(home_.nation));
}

void CtlNationChooser::setChosenNationIcon(std::string_view nation) {
  home_.nation = nation;
  if (nation == deviceHome_.nation) {
    home_ = deviceHome_;
  } else if (const auto capital = i->fio->countryCapitalMap[nation]; capital.exists()) {
    const auto city = i->fio->citiesHash[capital.str()];
    home_.longitude = city["lo"].n();
    home_.latitude = city["la"].n();
  }
  showHome();
}

void CtlNationChooser::getLocation() {
  if (search_.done()) search_ = start(getLocationFunc());
}

engine::Routine CtlNationChooser::getLocationFunc() {
  constexpr int longestSearch = 20;  // seconds
  constexpr double accuracy = 1000, distance = 1000;
  auto& location = *engine::services().location;
  if (!location.allowed()) {
    u->say("EnableLocationHint", Tone::bad);
    co_return;
  }
  if (!deviceHome_.nation.empty()) {
    useDeviceHome();
    co_return;
  }
  location.start(accuracy, distance);
  for (int k = 0; k < longestSearch && location.state() == engine::Location::State::starting; ++k)
    co_await engine::seconds(1);
  if (location.state() == engine::Location::State::running) {
    const auto reading = location.reading();
    deviceHome_.longitude = rounded(reading.longitude * 100);
    deviceHome_.latitude = rounded(reading.latitude * 100);
    deviceHome_.nation = i->cityLists->calcPlayerNation(deviceHome_.longitude, deviceHome_.latitude);
    useDeviceHome();
    u->say("GotLocationHint", Tone::good);
  } else {
    u->say("UnableLocationHint", Tone::bad);
  }
  location.stop();
}

void CtlNationChooser::useDeviceHome() {
  home_ = deviceHome_;
  showHome();
  mustScrollHome_ = true;
}

void CtlNationChooser::scrollHome() {
  const auto& nations = i->fio->countriesArray;
  int place = 0;
  for (const auto& [unused, code] : nations) {
    if (code.str() == home_.nation)
      nationScroll->setScrollY(1 - double(place) / std::max(1, int(nations.Count()) - 1));
    ++place;
  }
}

}  // namespace game
