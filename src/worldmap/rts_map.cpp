#include "data/database.h"
#include "data/times.h"
#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "net/remote_database_x.h"
#include "ui/ground.h"
#include "ui/pictures.h"
#include "ui/rows.h"
#include "ui/view.h"
#include "worldmap/battlefields.h"
#include "worldmap/map_texts.h"
#include "worldmap/marches.h"
#include "worldmap/rts_location.h"
#include "worldmap/rts_march.h"
#include "worldmap/strike.h"
#include "worldmap/thrones.h"

namespace game {
namespace {

// The land below the places. A tap on it clears the chosen place and closes the drawer with the buttons.
class RTSBackLayer : public Ground {
 public:
  SCENE(Object, mapDrawer);

  void clicked(Pointer) override {
    if (isPanning()) return;
    i->battlefields->chosen.place.clear();
    mapDrawer->call("closeDrawer");
  }
};
COMPONENT(RTSBackLayer);

// The world map with the places and marches of the battlefield on show. While it is visible the server pushes
// what happens there.
class RTSMap : public GameComponent {
 public:
  SCENE(Object, cityList, marchUI, spot, skillParent);
  SCENE(engine::Camera, mapCamera);
  SCENE(float, rankPullGap) = 60;  // seconds

  void shown() override;
  void hidden() override { i->battlefields->link.hide(); }
  void eachFrame() override;

 private:
  void showChosen();

  double ranksDueAt_ = 0;
};
COMPONENT(RTSMap);

void RTSMap::shown() {
  i->battlefields->link.show();
  i->thrones->askFor(i->thrones->activeKey());
  ranksDueAt_ = engine::gameClock().realSeconds() + rankPullGap;
}

void RTSMap::eachFrame() {
  i->battlefields->reloadIfBrotherhoodChanged();
  showEach<RTSLocation>(cityList, "RTS/Location", i->battlefields->active()["cities"]);
  constexpr int maxPerRoute = 5;
  showEach<RTSMarch>(marchUI, "RTS/MarchObj", i->marches->underWay(maxPerRoute));
  showChosen();
  while (const auto strike = i->battlefields->link.nextStrike()) {
    const Vec2 at = RTSLocation::positionOnMap(i->battlefields->land(strike->place));
    make("RTS/RTSSkill", *skillParent)->get<Strike>()->begin({at.x, at.y, 0}, strike->weaponID);
  }
  if (engine::gameClock().realSeconds() < ranksDueAt_) return;
  ranksDueAt_ = engine::gameClock().realSeconds() + rankPullGap;
  i->battlefields->askForRanks();
}

// Darkens everything but the chosen place.
void RTSMap::showChosen() {
  const auto& chosen = i->battlefields->chosen.place;
  spot->show(!chosen.empty());
  if (chosen.empty()) return;
  constexpr float behindIt = -9'999, least = 5.2f;  // halves of the view's height
  const Vec2 at = RTSLocation::positionOnMap(i->battlefields->land(chosen));
  spot->setLocal({at.x, at.y, behindIt});
  const Vec3 aside = Vec3{at.x, at.y, 0} - mapCamera->object().position();
  const Vec2 corner = mapCamera->seen() * 0.5f + Vec2{std::abs(aside.x), std::abs(aside.y)};
  spot->setScale(std::max(mapCamera->halfHeight() * least, 2.1f * corner.length()) / spot->size().x);
}

// The top bar of the map: which battlefield it is, and who holds its crown; after a victory, how long the
// crown can't be won.
class MapTop : public GameComponent {
 public:
  SCENE(Object, lockCDUI, winnerCDUI);
  SCENE(Image, fieldIcon, winnerNation);
  SCENE(Text, fieldName, lockTimeNr, winnerTimeNr, winnerName);
  ACTIONS(quit);

  void eachFrame() override;
  void quit() { u->view->leave(); }
};
COMPONENT(MapTop);

void MapTop::eachFrame() {
  const auto battlefield = i->battlefields->active();
  const auto control = battlefield["ctl"];
  fieldIcon->setSprite(getSprite(getBattlefieldPicture(control)));
  fieldName->setText(getBattlefieldName(control));
  const auto left = control["winnerUnlockUntil"].n() - i->d->serverTime;
  lockCDUI->show(left > 0);
  winnerCDUI->show(left <= 0);
  if (left > 0) return lockTimeNr->setText(getCountdownText(left));
  const auto nation = control["winnerNation"].str("");
  winnerNation->setSprite(getSprite(nation.empty() ? "zev" : nation));
  winnerName->setText(nation.empty() ? "" : engine::literal(control["winnerName"].str()));
  winnerTimeNr->setText(nation.empty() ? "-:-:-"
                                       : getCountdownText(control["winnerHoldSince"].n() +
                                                          control["winnerHoldTotal"].n() - i->d->serverTime));
}

}  // namespace
}  // namespace game
