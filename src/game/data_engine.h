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
  bool cityStands() const { return phase == Phase::tutorial || phase == Phase::playing; }
  SCENE(float, heartbeatInterval) = 33;  // seconds

  // what the rooms above give
  Module<class Nucleus> workers;
  Module<class Database> d;         // the player's tree is d->db
  Module<class FileIO> fio;         // the city and country tables
  Module<class LngManager> lng;     // texts by key
  Module<class Analysis> analysis;  // what players do, for those who tune the game
  Module<class RemoteDatabaseX> r;  // commands to the server
  Module<class ActiveX> a;          // the chat link
  Module<class RTSX> rtsX;          // the world-map link

  // running
  Module<class Loop> loop;          // what happens each frame and each step
  Module<class Startup> startup;    // from the first frame to the standing city
  Module<class Accounts> accounts;  // servers, and who plays on them
  Module<class Leaving> leaving;    // log-out, quit, refusals
  Module<class Updates> updates;    // what the server answers to a heartbeat
  Module<class Repair> repair;      // old saves
  Module<class Prompts> prompts;    // what the game tells by itself

  // exchange with the server
  Module<class Ledger> ledger;      // what things cost: booked with the command, given back when refused
  Module<class Sync> sync;          // what changed, for the server; and its answer
  Module<class Messages> messages;  // what the server tells the player, or only the client
  Module<class Hotfixes> hotfixes;  // single values put right by the server

  // economy
  Module<class Resources> resources;  // money, material, time sand, gems and the rest
  Module<class GemOffers> gemOffers;  // what gems can finish or buy
  Module<class Rewards> rewards;      // what is won: booked, and shown
  Module<class Chests> chests;        // the king's chests and their places
  Module<class Vip> vip;
  Module<class Shields> shields;
  Module<class Stamina> stamina;
  Module<class PlayerItems> playerItems;  // bonuses for a while, and boxes
  Module<class Chats> chat;               // how much the player may say a day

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
  Module<class Honor> honor;          // its stages, ranks of all players
  Module<class Arena> arena;          // its periods, prices and chest
  Module<class Opponents> opponents;  // whom the player may attack, in every mode
  Module<class Attack> attack;        // what is at stake, and the attack itself
  Module<class Campaigns> campaigns;  // battles against the computer
  Module<class Reports> reports;      // who attacked whom
  Module<class Expedition> expedition;

  // belongings
  Module<class Inventory> inventory;            // scrolls and materials, and what battles bring of them
  Module<class Scrolls> scrolls;                // their activation
  Module<class ScrollUpgrades> scrollUpgrades;  // higher copies, and crafting
  Module<class King> king;                      // advantages and their slots

  // together
  Module<class Brotherhood> brotherhood;
  Module<class ForeignMinistry> foreignMinistry;  // what a player does to others in his brotherhood
  Module<class BroArmy> broArmy;                  // the brotherhood's barrack, and what it lends
  Module<class BroWar> broWar;
  Module<class Council> council;    // of the brotherhoods that rule the world
  Module<class Missions> missions;  // of the council, for everybody
  Module<class Tasks> tasks;        // what the player is asked to do
  Module<class Guide> guide;        // notices that take a newcomer by the hand

  // the world
  Module<class Cities> cities;
  Module<class CityLists> cityLists;        // near, major and favourite ones
  Module<class CityWar> cityWar;            // owners, windows, loot, deployments
  Module<class Battlefields> battlefields;  // the rooms of the world map
  Module<class Marches> marches;
  Module<class MapItems> mapItems;
  Module<class Thrones> thrones;  // kings, and whom they give positions

  // buying
  Module<class Shop> shop;
  Module<class Casino> casino;
  Module<class Payments> payments;
};

}  // namespace game
