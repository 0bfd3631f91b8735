#include "data/database.h"
#include "data/numbers.h"
#include "data/typed_text.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/input_field.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "engine/utf16.h"
#include "rules/ledger.h"
#include "rules/vip.h"
#include "ui/marks.h"
#include "ui/pictures.h"
#include "ui/rows.h"
#include "worldmap/battlefields.h"
#include "worldmap/room_cost.h"

namespace game {
namespace {

// A battlefield that the player opens for his friends: its conditions, and what everybody pays.
class RTSArenaCreate : public GameComponent {
 public:
  SCENE(InputField, nameInput, passwordInput, honorMinInput, honorMaxInput, vipInput, moneyInput,
        materialInput, civResInput);
  ACTIONS(createWorld);

  void createWorld() {
    if (!checkFilledData()) return u->say("OwnArenaHint", Tone::bad);
    const auto number = [](const Ref<InputField>& field) { return std::stoll(field->text()); };
    if (i->battlefields->found(BSONObject::obj({{"name", censorInput(nameInput->text())},
                                                {"roomWord", censorInput(passwordInput->text())},
                                                {"honorMin", number(honorMinInput)},
                                                {"honorMax", number(honorMaxInput)},
                                                {"vipLv", number(vipInput)},
                                                {"money", number(moneyInput)},
                                                {"material", number(materialInput)},
                                                {"civilizationRes", number(civResInput)}})))
      u->close("rtsCreateUI");
  }

 private:
  // Puts right what it can; false at the first field that is no number, or was too long.
  bool checkFilledData() {
    constexpr int longest = 10;
    constexpr int64_t leastFee = 10'000, most = INT32_MAX;
    for (auto field : {nameInput, passwordInput})
      if (engine::utf16Length(field->text()) > longest) {
        field->setText(engine::cutUtf16(field->text(), longest));
        return false;
      }
    const struct {
      Ref<InputField> field;
      int64_t least, most;
    } numbers[] = {{honorMinInput, 1, 9999},        {honorMaxInput, 1, 9999},
                   {vipInput, 1, Vip::highest},     {moneyInput, leastFee, most},
                   {materialInput, leastFee, most}, {civResInput, leastFee, most}};
    for (const auto& [field, least, highest] : numbers) {
      const auto& typed = field->text();
      if (typed.empty() || typed.size() > 10 || typed.find_first_not_of("0123456789") != typed.npos)
        return false;
      field->setText(std::to_string(std::clamp<int64_t>(std::stoll(typed), least, highest)));
    }
    return true;
  }
};
COMPONENT(RTSArenaCreate);

// Who waits on a friend's battlefield.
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

// What a friend's battlefield asks of the player, and who is there.
class RTSArenaLobby : public GameComponent {
 public:
  SCENE(Text, worldName, honorLimit, vipLimit);
  SCENE(Image, honorCheck, vipCheck);
  SCENE(List<RoomCost>, costs);
  SCENE(Object, playerList);
  SCENE(InputField, roomWord);
  SCENE(Button, joinBtn);
  ACTIONS(join);

  void eachFrame() override;
  void join() {
    if (i->battlefields->join(room(), censorInput(roomWord->text()))) u->close("rtsLobbyUI");
  }

 private:
  XSONObject room() const { return i->battlefields->listed(i->battlefields->chosen.uaid); }
};
COMPONENT(RTSArenaLobby);

void RTSArenaLobby::eachFrame() {
  const auto room = this->room();
  if (!room.exists() || !room.HasField("founder")) return;
  worldName->setText(engine::literal(room["name"].str()));
  const auto honour = i->d->db["battles"]["gloryMedals"].n(), from = room["honorMin"].n(),
             to = room["honorMax"].n(), level = room["vipLv"].n();
  const bool hasHonour = honour >= from && honour <= to, isVIP = i->vip->getVIPLevel() >= level;
  honorLimit->setText(getNumberText(from) + " - " + getNumberText(to));
  setCheck(*honorCheck, hasHonour);
  vipLimit->setText("VIP " + std::to_string(level));
  setCheck(*vipCheck, isVIP);
  const auto price = i->battlefields->entryCost(room);
  for (size_t k = 0; k < costs.size(); ++k) costs[k]->fill(price[k + 1]);
  showRows<RTSArenaLobbyPlayer>(playerList, "RTS/RTSArenaLobbyPlayer", room["players"]);
  roomWord->object().show(room["locked"].b(false));
  setUsable(*joinBtn, hasHonour && isVIP && i->ledger->covers(price));
}

}  // namespace
}  // namespace game
