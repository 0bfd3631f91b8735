#pragma once

#include "engine/component.h"
#include "game/module.h"

namespace game {

// How far the player's game has come.
enum class Phase { starting, choosing, loading, tutorial, playing, leaving };

// The hub of the player's game: one line a module. Rules and screens know it as `i`.
class DataEngine : public engine::Component {
 public:
  DataEngine();
  ~DataEngine() override;

  Phase phase = Phase::starting;
  bool isCityReady() const { return phase == Phase::tutorial || phase == Phase::playing; }
  SCENE(float, heartbeatInterval) = 33;  // seconds

  // in data/ and net/
  Module<class Nucleus> workers;
  Module<class Database> d;         // the player's tree is d->db
  Module<class FileIO> fio;         // the city and country tables
  Module<class LngManager> lng;     // texts by key
  Module<class Analysis> analysis;  // counts what players do, for those who tune the game
  Module<class RemoteDatabaseX> r;  // commands to the server
  Module<class ActiveX> a;          // the chat link
  Module<class RTSX> rtsX;          // the world-map link

  // running
  Module<class Loop> loop;          // what happens each frame and each step
  Module<class Startup> startup;    // from the first frame to the standing city
  Module<class Accounts> accounts;  // servers, and the accounts on them
  Module<class Leaving> leaving;    // log-out, quit, refusals
  Module<class Updates> updates;    // applies the answers to heartbeats
  Module<class Repair> repair;      // mends old saves
  Module<class Prompts> prompts;    // news and requests that the game shows by itself

  // exchange with the server
  Module<class Ledger> ledger;            // prices: paid with the command, refunded when it is refused
  Module<class Sync> sync;                // marks what changed, and sends it by heartbeat
  Module<class ServerClock> serverClock;  // moves the time on, d->serverTime
  Module<class Messages> messages;        // from the server, for the player or only for the client
  Module<class Hotfixes> hotfixes;        // single values that the server corrects

  // economy
  Module<class Resources> resources;  // money, material, time sand, gems and the rest
  Module<class GemOffers> gemOffers;  // what gems can finish or buy
  Module<class Rewards> rewards;      // books and shows what the player wins
  Module<class Chests> chests;        // the king's chests and their slots
  Module<class Vip> vip;
  Module<class Shields> shields;
  Module<class Stamina> stamina;
  Module<class PlayerItems> playerItems;  // bonuses for a while, and boxes
  Module<class Chats> chat;               // how many messages the player may post a day

  // city
  Module<class Buildings> buildings;
  Module<class Production> production;  // income, also while away
  Module<class Units> units;            // kinds, phases, population, power
  Module<class Training> training;      // costs and training of units
  Module<class Spies> spies;
  Module<class Research> research;  // strategies and magic
  Module<class Civilizations> civilizations;
  Module<class BuffManager> bm;  // all bonuses

  // fighting
  Module<class Honor> honor;          // stages of honour, and the ranking of all players
  Module<class Arena> arena;          // the arena's periods, prices and chest
  Module<class Opponents> opponents;  // whom the player may attack, in every mode
  Module<class Attack> attack;        // what an attack may bring, and the attack itself
  Module<class Campaigns> campaigns;  // battles against the computer
  Module<class Reports> reports;      // reports of battles
  Module<class Expedition> expedition;

  // belongings
  Module<class Inventory> inventory;            // scrolls and materials, and those that battles bring
  Module<class Scrolls> scrolls;                // activation of scrolls
  Module<class ScrollUpgrades> scrollUpgrades;  // higher levels of scrolls, and crafting
  Module<class King> king;                      // policies, equipment and their slots

  // together
  Module<class Brotherhood> brotherhood;
  Module<class ForeignMinistry> foreignMinistry;  // actions on other members of the brotherhood
  Module<class BroArmy> broArmy;                  // the brotherhood's barrack, and what it lends
  Module<class BroWar> broWar;
  Module<class Council> council;    // the council of the brotherhoods that rule the world
  Module<class Missions> missions;  // the council's missions for all players
  Module<class Tasks> tasks;        // quests, daily tasks and the daily reward
  Module<class Guide> guide;        // notices that guide a new player

  // the world
  Module<class Cities> cities;
  Module<class CityLists> cityLists;        // cities nearby, major ones and favourites
  Module<class CityWar> cityWar;            // owners, windows, loot, deployments
  Module<class Battlefields> battlefields;  // the rooms of the world map
  Module<class Marches> marches;
  Module<class MapItems> mapItems;
  Module<class Thrones> thrones;  // their kings, and the positions that these assign

  // buying
  Module<class Shop> shop;
  Module<class Casino> casino;
  Module<class Payments> payments;
};

}  // namespace game
