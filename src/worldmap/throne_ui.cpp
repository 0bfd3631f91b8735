#include <set>

#include "data/database.h"
#include "data/lng_manager.h"
#include "data/typed_text.h"
#include "engine/button.h"
#include "engine/clock.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "rules/buff_manager.h"
#include "rules/vip.h"
#include "texts/player_texts.h"
#include "ui/marks.h"
#include "ui/pictures.h"
#include "ui/player_line.h"
#include "ui/rows.h"
#include "ui/tabs.h"
#include "worldmap/throne_texts.h"
#include "worldmap/thrones.h"

namespace game {
namespace {

constexpr std::string_view own = "own";  // the tab with the player's own positions

PlayerShown shownOf(const XSONObject& player, Vip& vip) {
  const auto brotherhood = player["brotherhood"];
  return {.nation = player["nation"].str(""),
          .name = player["username"].str(""),
          .vip = vip.getVIPLevelByPoints(player["vipPoints"].n(0)),
          .brotherhoodIcon = brotherhood.exists() ? brotherhood["brotherhoodIcon"].str("") : "",
          .brotherhood = brotherhood.exists() ? brotherhood["brotherhoodName"].str("") : ""};
}

// A tab for a throne; the last one shows the player's own positions.
class ThroneMenuItem : public GameComponent {
 public:
  void fill(std::string_view key) {
    key_ = key;
    get<Text>()->setText(text(key == own ? "MyPositions" : key));
    showTab(object(), key == i->thrones->chosen.throne ? "tabOn" : "tab");
  }
  void clicked(Pointer) override {
    i->thrones->chosen.throne = key_;
    if (key_ != own) i->thrones->askFor(key_);
  }

 private:
  std::string key_;
};
COMPONENT(ThroneMenuItem);

// A position at the chosen throne. Only the king may appoint somebody, and only while it is vacant.
class RTSPosition : public GameComponent {
 public:
  SCENE(std::string, position);
  SCENE(Text, title, playerName, nationName, desc);
  SCENE(Image, nationIcon);
  SCENE(Object, fellowship);
  SCENE(Text, vipLv, broName);
  SCENE(Image, broIcon);
  SCENE_MAYBE(Button, setBtn);
  ACTIONS(openSetUI);

  XSONObject holder() const;  // an empty handle if the throne has no such position, or hasn't been loaded
  void eachFrame() override;
  void openSetUI();
};
COMPONENT(RTSPosition);

XSONObject RTSPosition::holder() const {
  const auto throne = i->thrones->throne(i->thrones->chosen.throne);
  return throne.exists() ? throne["positions"][position] : XSONObject();
}

void RTSPosition::eachFrame() {
  title->setText(getRTSPositionTitle(position));
  desc->setText(getRTSPositionDesc(position));
  const auto holder = this->holder();
  const auto name = holder.exists() ? holder["username"].str("") : "";
  const bool isFree = name.empty();
  // Nobody appoints a king: that position has no button.
  const bool isOpen = setBtn && holder.exists() && isFree;
  playerName->setText(isOpen ? text("Vacant") : engine::literal(name));
  const auto nation = isFree ? "" : holder["nation"].str("");
  nationIcon->setSprite(getSprite(nation));
  nationIcon->show(!isFree);
  nationName->setText(nation);
  nationName->show(!isFree);
  const auto shown = isFree ? PlayerShown() : shownOf(holder, *i->vip);
  fellowship->show(!isFree);
  vipLv->setText("VIP " + std::to_string(shown.vip));
  broIcon->setSprite(getSprite(shown.brotherhoodIcon));
  broIcon->show(!shown.brotherhoodIcon.empty());
  broName->setText(engine::literal(shown.brotherhood));
  broName->show(!shown.brotherhood.empty());
  if (!setBtn) return;
  setBtn->show(isOpen);
  setUsable(*setBtn, i->thrones->isKing(i->thrones->chosen.throne));
}

void RTSPosition::openSetUI() {
  i->thrones->chosen.position = position;
  u->openOver("throneCandidatesUI");
}

// A candidate for the chosen position.
class RTSPositionCandidate : public GameComponent {
 public:
  SCENE(PlayerLine, player);
  ACTIONS(setPosition);
  std::string id;

  void fill(const XSONObject& record) { player->fill(shownOf(record, *i->vip)); }
  void setPosition() {
    i->thrones->appoint(id);
    u->close("throneCandidatesUI");
  }
};
COMPONENT(RTSPositionCandidate);

// The candidates for the chosen position: players who have none at this throne yet. Only the king may choose
// one.
class RTSPositionCandidateUI : public GameComponent {
 public:
  SCENE(Text, title, desc);
  SCENE(Object, playerList);

  void eachFrame() override;
};
COMPONENT(RTSPositionCandidateUI);

void RTSPositionCandidateUI::eachFrame() {
  const auto throne = i->thrones->throne(i->thrones->chosen.throne);
  const auto& position = i->thrones->chosen.position;
  if (!i->thrones->isKing(i->thrones->chosen.throne) || position.empty())
    return u->close("throneCandidatesUI");
  title->setText(getRTSPositionTitle(position));
  desc->setText(getRTSPositionDesc(position));
  std::set<std::string> seated;
  for (const auto& [unused, holder] : throne["positions"]) seated.insert(holder["uuid"].str(""));
  std::vector<std::pair<std::string, XSONObject>> candidates;
  for (const auto& [unused, record] : throne["candidates"])
    if (!seated.contains(record["uuid"].str())) candidates.emplace_back(record["uuid"].str(), record);
  showEach<RTSPositionCandidate>(playerList, "RTS/RTSPositionCandidate", candidates);
}

// One of the player's own positions.
class RTSSelfPositionItem : public GameComponent {
 public:
  SCENE(Image, nationIcon);
  SCENE(Text, title, nationName, desc);
  std::string id;  // the throne

  void fill(const XSONObject& position) {
    nationIcon->setSprite(getSprite(id));
    nationName->setText(text(id));
    title->setText(getRTSPositionTitle(position.str()));
    desc->setText(getRTSPositionDesc(position.str()));
  }
};
COMPONENT(RTSSelfPositionItem);

// The thrones of the world and of nations, each with its king and court, and the player's own positions at
// all of them.
class RTSThroneUI : public GameComponent {
 public:
  SCENE(Object, menuList, court, selfPositions, positionList, noPosition);
  SCENE(Text, moneyBuffNr, materialBuffNr, atkBuffNr, hpBuffNr);

  void shown() override { ask(); }
  void eachFrame() override;

 private:
  void ask() const {
    if (i->thrones->chosen.throne != own) i->thrones->askFor(i->thrones->chosen.throne);
  }
  engine::Every again_{10}, soon_{0.5};
};
COMPONENT(RTSThroneUI);

void RTSThroneUI::eachFrame() {
  // A request is dropped while the one for another throne is pending, so it is repeated until the throne is
  // known.
  const bool isKnown = i->thrones->throne(i->thrones->chosen.throne).exists();
  if (again_.due() || (!isKnown && soon_.due())) ask();
  std::vector<std::string> thrones = {"World", u->playerTexts->getPlayerNation()};
  const auto here = i->thrones->activeKey();
  if (!here.empty() && std::ranges::find(thrones, here) == thrones.end()) thrones.push_back(here);
  thrones.emplace_back(own);
  showRows<ThroneMenuItem>(menuList, "RTS/ThroneMenuItem", thrones);

  const bool isOwn = i->thrones->chosen.throne == own;
  court->show(!isOwn);
  for (const auto& one : court->below())
    if (const auto seat = one->maybe<RTSPosition>()) one->show(seat->holder().exists());
  selfPositions->show(isOwn);
  if (!isOwn) return;
  const auto positions = i->d->db["playerInfo"]["thronePositions"];
  showEach<RTSSelfPositionItem>(positionList, "RTS/RTSSelfPositionItem", positions);
  noPosition->show(positions.Count() == 0);
  const auto& bm = *i->bm;
  const std::pair<Text*, float> sums[] = {{&*moneyBuffNr, bm.getThroneMoneyBuff()},
                                          {&*materialBuffNr, bm.getThroneMaterialBuff()},
                                          {&*atkBuffNr, bm.getThroneAtkBuff()},
                                          {&*hpBuffNr, bm.getThroneHealthBuff()}};
  for (const auto& [shown, share] : sums) {
    const auto percent = std::to_string(std::lround(share * 100)) + "%";
    shown->setText(share < 0 ? getRedText(percent) : percent);
  }
}

}  // namespace
}  // namespace game
