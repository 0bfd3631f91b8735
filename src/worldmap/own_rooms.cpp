#include "data/database.h"
#include "data/numbers.h"
#include "data/typed_text.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/input_field.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "rules/ledger.h"
#include "rules/vip.h"
#include "ui/marks.h"
#include "ui/pictures.h"
#include "ui/rows.h"
#include "worldmap/battlefields.h"
#include "worldmap/room_cost.h"

namespace game {
namespace {

constexpr int64_t leastFee = 10'000;

int64_t typed(const InputField& field) { return field.text().empty() ? 0 : std::stoll(field.text()); }

// The form for a battlefield that the player opens for friends: its conditions, and the fee that everybody
// pays.
class RTSArenaCreate : public GameComponent {
 public:
  SCENE(InputField, nameInput, passwordInput, honorMinInput, honorMaxInput, vipInput, moneyInput,
        materialInput, civResInput);
  SCENE(Text, wagerTitle);
  SCENE(Image, moneyCheck, materialCheck, civResCheck);
  SCENE(Button, createBtn);
  ACTIONS(createWorld, tellLimit);

  void eachFrame() override;
  // The map replaces this form once the server has opened the battlefield.
  void createWorld() {
    if (checkFilledData()) i->battlefields->found(wishes());
  }
  void tellLimit() { u->say("OwnArenaHint", Tone::bad); }

 private:
  BSONObject wishes() const;
  bool checkFilledData();
};
COMPONENT(RTSArenaCreate);

void RTSArenaCreate::eachFrame() {
  wagerTitle->setText(text("OwnArenaFee", {getNumberText(leastFee)}));
  const auto price = Battlefields::feeOf(wishes());
  for (const auto& [sign, entry] : {std::pair(moneyCheck, "playerInfo.money.curPoints"),
                                    {materialCheck, "playerInfo.material.curPoints"},
                                    {civResCheck, "playerInfo.civilizationRes.curPoints"}})
    setCheck(*sign, i->ledger->covers({entryOf(price, entry)}));
  setUsable(*createBtn, i->ledger->covers(price));
}

// Fees below the minimum count as the minimum; `checkFilledData` corrects them in the form.
BSONObject RTSArenaCreate::wishes() const {
  const auto fee = [](const Ref<InputField>& field) { return std::max(typed(*field), leastFee); };
  return BSONObject::obj({{"name", censorInput(nameInput->text())},
                          {"roomWord", censorInput(passwordInput->text())},
                          {"honorMin", typed(*honorMinInput)},
                          {"honorMax", typed(*honorMaxInput)},
                          {"vipLv", typed(*vipInput)},
                          {"money", fee(moneyInput)},
                          {"material", fee(materialInput)},
                          {"civilizationRes", fee(civResInput)}});
}

// Corrects the first number that is out of range and says so. False then: the player must see a price before
// paying it.
bool RTSArenaCreate::checkFilledData() {
  constexpr int64_t mostHonour = 9999, most = INT32_MAX;
  const struct {
    Ref<InputField> field;
    int64_t least, most;
  } numbers[] = {{honorMinInput, 1, mostHonour},  {honorMaxInput, typed(*honorMinInput), mostHonour},
                 {vipInput, 1, Vip::highest},     {moneyInput, leastFee, most},
                 {materialInput, leastFee, most}, {civResInput, leastFee, most}};
  for (const auto& [field, least, highest] : numbers) {
    const auto number = typed(*field), possible = std::clamp(number, least, highest);
    field->setText(std::to_string(possible));
    if (number == possible) continue;
    u->say(number < least ? "OwnArenaLeast" : "OwnArenaMost", {getNumberText(possible)}, Tone::bad);
    return false;
  }
  return true;
}

// A player in the lobby of a friend's battlefield.
class RTSArenaLobbyPlayer : public GameComponent {
 public:
  SCENE(Text, playerName, broName, honor, vip);
  SCENE(Image, nationIcon, broIcon);

  void fill(const XSONObject& player) {
    playerName->setText(engine::literal(player["username"].str()));
    nationIcon->setSprite(getSprite(player["nation"].str()));
    honor->setText(getNumberText(player["gloryMedals"].n(0)));
    vip->setText("VIP " + std::to_string(i->vip->getVIPLevelByPoints(player["vipPoints"].n(0))));
    const auto brotherhood = player["brotherhood"];
    broName->setText(brotherhood.exists() ? engine::literal(brotherhood["brotherhoodName"].str()) : "");
    broIcon->setSprite(brotherhood.exists() ? getSprite(brotherhood["brotherhoodIcon"].str()) : "none");
  }
};
COMPONENT(RTSArenaLobbyPlayer);

// The lobby of a friend's battlefield: the conditions and the price for joining, and who is there.
class RTSArenaLobby : public GameComponent {
 public:
  SCENE(Text, worldName, honorLimit, vipLimit);
  SCENE(Image, honorCheck, vipCheck);
  SCENE(List<RoomCost>, costs);
  SCENE(Object, playerList);
  SCENE(InputField, roomWord);
  SCENE(Button, joinBtn);
  ACTIONS(join);

  void shown() override { i->battlefields->askForList(); }  // the list of players may have changed
  void eachFrame() override;
  void join() { i->battlefields->join(room(), censorInput(roomWord->text())); }

 private:
  XSONObject room() const { return i->battlefields->listed(i->battlefields->chosen.uaid); }
};
COMPONENT(RTSArenaLobby);

void RTSArenaLobby::eachFrame() {
  const auto room = this->room();
  if (!room.exists()) return u->close("rtsLobbyUI");  // closed, as the last player has left
  if (!room.HasField("founder")) return;
  worldName->setText(engine::literal(room["name"].str()));
  const auto honour = i->d->db["battles"]["gloryMedals"].n(), from = room["honorMin"].n(),
             to = room["honorMax"].n(), level = room["vipLv"].n();
  const bool hasHonour = honour >= from && honour <= to, isVIP = i->vip->getVIPLevel() >= level;
  honorLimit->setText(getNumberText(from) + " - " + getNumberText(to));
  setCheck(*honorCheck, hasHonour);
  vipLimit->setText("VIP " + std::to_string(level));
  setCheck(*vipCheck, isVIP);
  const auto price = i->battlefields->entryCost(room);
  for (const auto& cost : costs) cost->fill(price);
  showRows<RTSArenaLobbyPlayer>(playerList, "RTS/RTSArenaLobbyPlayer", room["players"]);
  roomWord->object().show(room["locked"].b(false));
  setUsable(*joinBtn, hasHonour && isVIP && i->ledger->covers(price));
}

}  // namespace
}  // namespace game
