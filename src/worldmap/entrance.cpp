#include "data/numbers.h"
#include "engine/button.h"
#include "engine/text.h"
#include "net/remote_database_x.h"
#include "rules/ledger.h"
#include "ui/entry_tile.h"
#include "ui/marks.h"
#include "ui/requirement.h"
#include "worldmap/battlefields.h"
#include "worldmap/map_texts.h"

namespace game {
namespace {

// The world map's tile on the screen with all kinds of battle. It can't be used until the list of
// battlefields has arrived.
class CtlRTSArenaOpenUI : public GameComponent {
 public:
  void shown() override { i->battlefields->getRTSInitData(); }
  void eachFrame() override;
};
COMPONENT(CtlRTSArenaOpenUI);

void CtlRTSArenaOpenUI::eachFrame() {
  const auto tile = get<EntryTile>();
  if (!tile->unlock("arenaUnlockPalaceLv")) return;
  i->battlefields->hasList() ? tile->open() : tile->rest(text("DownloadingData"));
}

// Shows what it costs to join the chosen battlefield, and joins it.
class RTSJoinConfirmUI : public GameComponent {
 public:
  SCENE(Text, title);
  SCENE(CtlRequirement, honor, money, material, civRes);
  SCENE(Button, joinBtn);
  ACTIONS(joinArena);

  // The end of a war may have moved the player there already, so nobody can join until the new list has
  // arrived.
  void shown() override { i->battlefields->askForList(); }
  void eachFrame() override;
  void joinArena() { i->battlefields->join(chosen()); }

 private:
  XSONObject chosen() const { return i->battlefields->listed(i->battlefields->chosen.uaid); }
};
COMPONENT(RTSJoinConfirmUI);

void RTSJoinConfirmUI::eachFrame() {
  const auto battlefield = chosen();
  if (!battlefield.exists()) return u->close("rtsJoinConfirmUI");  // the war there is over
  title->setText(getBattlefieldName(battlefield));
  const auto cost = i->battlefields->entryCost(battlefield);
  for (const auto& [line, entry] : {std::pair(honor, "battles.gloryMedals"),
                                    {money, "playerInfo.money.curPoints"},
                                    {material, "playerInfo.material.curPoints"},
                                    {civRes, "playerInfo.civilizationRes.curPoints"}}) {
    const auto& price = entryOf(cost, entry);
    line->set((line == honor ? "-" : "") + getNumberText(-price.second), i->ledger->covers({price}));
  }
  setUsable(*joinBtn, i->ledger->covers(cost) && !i->r->isAwaited("initRTSData"));
}

}  // namespace
}  // namespace game
