#include "data/database.h"
#include "data/numbers.h"
#include "data/times.h"
#include "engine/button.h"
#include "engine/clock.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "rules/ledger.h"
#include "ui/marks.h"
#include "ui/pictures.h"
#include "ui/rows.h"
#include "worldmap/battlefields.h"
#include "worldmap/map_texts.h"
#include "worldmap/room_cost.h"

namespace game {
namespace {

// A row for a battlefield: the player can enter it if they have joined it, else join it.
class RTSArenaListElement : public GameComponent {
 public:
  SCENE(Image, worldIcon, vs1, vs2, passwordIcon);
  SCENE(Text, worldName, worldDesc, joinedNumber);
  SCENE(Object, vsPanel, joining, status, enterBtn, joinBtn);
  SCENE(List<RoomCost>, costs);
  ACTIONS(enter, openConfirmUI);

  void fill(const XSONObject& battlefield);
  void enter() { i->battlefields->enter(uaid_); }
  void openConfirmUI();

 private:
  void showOpponents(const XSONObject& battlefield);
  std::string uaid_;
};
COMPONENT(RTSArenaListElement);

void RTSArenaListElement::fill(const XSONObject& battlefield) {
  uaid_ = battlefield["uaid"].str();
  const auto type = battlefield["arenaType"].str();
  const bool isOwn = battlefield.HasField("founder"), isJoined = i->battlefields->isJoined(uaid_);
  worldName->setText(getBattlefieldName(battlefield));
  worldIcon->setSprite(getSprite(getBattlefieldPicture(battlefield)));
  showOpponents(battlefield);
  if (isOwn) worldDesc->setText(text("Creator", {engine::literal(battlefield["founder"].str())}));
  passwordIcon->show(isOwn && battlefield["locked"].b(false));
  joinedNumber->setText(getNumberText(battlefield["playerCount"].n()) +
                        (type == "Match" ? "/" + getNumberText(battlefield["maxCount"].n()) : ""));
  const auto price = i->battlefields->entryCost(battlefield);
  for (const auto& cost : costs) cost->fill(price);
  joining->show(!isJoined);
  status->show(isJoined);
  enterBtn->show(isJoined);
  joinBtn->show(!isJoined);
}

// Shows both sides of a war between nations or brotherhoods.
void RTSArenaListElement::showOpponents(const XSONObject& battlefield) {
  const auto type = battlefield["arenaType"].str();
  std::string sides[2], pictures[2];
  if (type == "NationWar") {
    const auto nations = battlefield["unionKey"].str();
    const auto colon = nations.find(':');
    pictures[0] = nations.substr(0, colon);
    pictures[1] = nations.substr(colon + 1);
    for (int k = 0; k < 2; ++k) sides[k] = text(pictures[k]);
  } else if (type == "BroWar") {
    for (int k = 0; k < 2; ++k) {
      const auto side = battlefield[k == 0 ? "bro1Info" : "bro2Info"];
      sides[k] = engine::literal(side["brotherhoodName"].str());
      pictures[k] = side["brotherhoodIcon"].str();
    }
  }
  const bool isWar = !pictures[0].empty();
  vsPanel->show(isWar);
  worldIcon->show(!isWar);
  worldDesc->setText(isWar ? text(type + "ArenaDesc", {sides[0], sides[1]}) : text(type + "ArenaDesc"));
  if (!isWar) return;
  vs1->setSprite(getSprite(pictures[0]));
  vs2->setSprite(getSprite(pictures[1]));
}

void RTSArenaListElement::openConfirmUI() {
  i->battlefields->chosen.uaid = uaid_;
  const auto battlefield = i->battlefields->listed(uaid_);
  u->openOver(battlefield.HasField("founder") ? "rtsLobbyUI" : "rtsJoinConfirmUI");
}

// A battlefield that isn't open yet: the world's, or that of the player's nation.
struct Opening {
  std::string picture, name;
  int64_t left;
};

class RTSArenaCountdownElement : public GameComponent {
 public:
  SCENE(Image, worldIcon);
  SCENE(Text, worldName, waitCountdown);

  void fill(const Opening& opening) {
    worldIcon->setSprite(opening.picture);
    worldName->setText(opening.name);
    waitCountdown->setText(getCountdownText(opening.left));
  }
};
COMPONENT(RTSArenaCountdownElement);

// The battlefields of the world map, and those that open soon.
class RTSEntranceUI : public GameComponent {
 public:
  SCENE(Object, arenaList, countdownList);

  void shown() override { i->battlefields->askForList(); }
  void eachFrame() override;

 private:
  engine::Every again_{5};
};
COMPONENT(RTSEntranceUI);

void RTSEntranceUI::eachFrame() {
  if (!i->battlefields->hasList()) return;
  showRows<RTSArenaListElement>(arenaList, "RTS/RTSArenaListElement", i->battlefields->list());
  std::vector<Opening> openings;
  bool isDue = false;
  for (const auto& [key, time] : i->battlefields->opening()) {
    const auto nation = i->d->db["playerInfo"]["nation"].str(), name = key == "World" ? key : nation;
    openings.push_back({name, text(name), time.n() - i->d->serverTime});
    isDue |= openings.back().left <= 0;
  }
  countdownList->show(!openings.empty());
  showRows<RTSArenaCountdownElement>(countdownList, "RTS/RTSArenaCountdownElement", openings);
  if (again_.due() && isDue) i->battlefields->askForList();
}

// Leaves the battlefield on show for another of its kind.
class RTSRematchUI : public GameComponent {
 public:
  SCENE(Text, randomMatchGemPrice);
  SCENE(Image, randomMatchGemCheck);
  SCENE(Object, confirmUI);
  SCENE(List<RoomCost>, costs);
  SCENE(Button, randomMatchBtn, rematchBtn);
  ACTIONS(openWinRematchConfirm, openRandomRematchConfirm, confirmRematch);

  void shown() override { confirmUI->hide(); }
  void eachFrame() override {
    if (!i->battlefields->active().exists()) return;
    const auto gems = entryOf(i->battlefields->rematchCost(true), "playerInfo.gem");
    randomMatchGemPrice->setText(std::to_string(-gems.second));
    setCheck(*randomMatchGemCheck, i->ledger->covers({gems}));
    setUsable(*randomMatchBtn, i->ledger->covers({gems}));
    const auto price = i->battlefields->rematchCost(useGem_);
    for (const auto& cost : costs) cost->fill(price);
    setUsable(*rematchBtn, i->ledger->covers(price));
  }
  void openWinRematchConfirm() { confirm(false); }
  void openRandomRematchConfirm() { confirm(true); }
  void confirmRematch() { i->battlefields->rematch(useGem_); }

 private:
  void confirm(bool useGem) {
    useGem_ = useGem;
    confirmUI->show();
  }
  bool useGem_ = false;
};
COMPONENT(RTSRematchUI);

}  // namespace
}  // namespace game
