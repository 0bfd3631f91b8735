#include "running/modules.h"

#include "game/hubs.h"
#include "rules/arena.h"
#include "rules/attack.h"
#include "rules/bro_army.h"
#include "rules/bro_war.h"
#include "rules/brotherhood.h"
#include "rules/buff_manager.h"
#include "rules/buildings.h"
#include "rules/campaigns.h"
#include "rules/casino.h"
#include "rules/chat.h"
#include "rules/chests.h"
#include "rules/cities.h"
#include "rules/city_lists.h"
#include "rules/city_war.h"
#include "rules/civilizations.h"
#include "rules/council.h"
#include "rules/expedition.h"
#include "rules/foreign_ministry.h"
#include "rules/gem_offers.h"
#include "rules/guide.h"
#include "rules/honor.h"
#include "rules/hotfixes.h"
#include "rules/inventory.h"
#include "rules/king.h"
#include "rules/ledger.h"
#include "rules/messages.h"
#include "rules/missions.h"
#include "rules/opponents.h"
#include "rules/payments.h"
#include "rules/player_items.h"
#include "rules/production.h"
#include "rules/reports.h"
#include "rules/research.h"
#include "rules/resources.h"
#include "rules/rewards.h"
#include "rules/scroll_upgrades.h"
#include "rules/scrolls.h"
#include "rules/server_clock.h"
#include "rules/shields.h"
#include "rules/shop.h"
#include "rules/spies.h"
#include "rules/stamina.h"
#include "rules/sync.h"
#include "rules/tasks.h"
#include "rules/training.h"
#include "rules/units.h"
#include "rules/vip.h"
#include "running/accounts.h"
#include "running/leaving.h"
#include "running/loop.h"
#include "running/prompts.h"
#include "running/repair.h"
#include "running/startup.h"
#include "running/updates.h"

namespace game {

void makeRules() {
  auto* const i = hubs().i;
  i->accounts.make<Accounts>();
  i->leaving.make<Leaving>();
  i->startup.make<Startup>();
  i->serverClock.make<ServerClock>();
  i->sync.make<Sync>();
  i->ledger.make<Ledger>();
  i->updates.make<Updates>();
  i->messages.make<Messages>();
  i->hotfixes.make<Hotfixes>();
  i->resources.make<Resources>();
  i->rewards.make<Rewards>();
  i->gemOffers.make<GemOffers>();
  i->chests.make<Chests>();
  i->vip.make<Vip>();
  i->shields.make<Shields>();
  i->stamina.make<Stamina>();
  i->casino.make<Casino>();
  i->payments.make<Payments>();
  i->playerItems.make<PlayerItems>();
  i->chat.make<Chats>();
  i->shop.make<Shop>();
  i->units.make<Units>();
  i->bm.make<BuffManager>();
  i->training.make<Training>();
  i->tasks.make<Tasks>();
  i->buildings.make<Buildings>();
  i->spies.make<Spies>();
  i->research.make<Research>();
  i->civilizations.make<Civilizations>();
  i->honor.make<Honor>();
  i->arena.make<Arena>();
  i->opponents.make<Opponents>();
  i->attack.make<Attack>();
  i->campaigns.make<Campaigns>();
  i->reports.make<Reports>();
  i->expedition.make<Expedition>();
  i->inventory.make<Inventory>();
  i->scrolls.make<Scrolls>();
  i->scrollUpgrades.make<ScrollUpgrades>();
  i->king.make<King>();
  i->brotherhood.make<Brotherhood>();
  i->foreignMinistry.make<ForeignMinistry>();
  i->broArmy.make<BroArmy>();
  i->broWar.make<BroWar>();
  i->council.make<Council>();
  i->missions.make<Missions>();
  i->cities.make<Cities>();
  i->cityLists.make<CityLists>();
  i->cityWar.make<CityWar>();
  i->guide.make<Guide>();
  i->prompts.make<Prompts>();
  i->repair.make<Repair>();
  i->loop.make<Loop>();
}

}  // namespace game
