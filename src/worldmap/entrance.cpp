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

// The way to the world map among the ways into battle. It rests until the server has told which battlefields
// there are.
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

// What it costs to join the chosen one.
class RTSJoinConfirmUI : public GameComponent {
 public:
  SCENE(Text, title);
  SCENE(CtlRequirement, honor, money, material, civRes);
  SCENE(Button, joinBtn);
  ACTIONS(joinArena);

  // He may be there already: the end of a war sends armies on. Until the new list says so, nobody joins.
  void shown() override { i->battlefields->askForList(); }
  void eachFrame() override;
  void joinArena() { i->battlefields->join(chosen()); }

 private:
  XSONObject chosen() const { return i->battlefields->listed(i->battlefields->chosen.uaid); }
};
COMPONENT(RTSJoinConfirmUI);

void RTSJoinConfirmUI::eachFrame() {
  const auto battlefield = chosen();
  if (!battlefield.exists()) return u->close("rtsJoinConfirmUI");  // its war is over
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
