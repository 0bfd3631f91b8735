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
  Module<class Sync> sync;          // what changed, for the server; and its answer
  Module<class Updates> updates;    // what the server answers to a heartbeat
  Module<class Messages> messages;  // what the server tells the player, or only the client
  Module<class Hotfixes> hotfixes;  // single values put right by the server
  Module<class Repair> repair;      // old saves
  Module<class Prompts> prompts;    // what the game tells by itself

  // economy
  Module<class Resources> resources;  // money, material, time sand, gems and the rest
  Module<class Vip> vip;
  Module<class Shields> shields;
  Module<class Stamina> stamina;

  // city
  Module<class Buildings> buildings;
  Module<class Production> production;  // income, also while away
  Module<class Units> units;            // kinds, phases, population, power
  Module<class Training> training;      // costs and training of units
  Module<class Tasks> tasks;            // what the player is asked to do each day
  Module<class BuffManager> bm;         // all bonuses

  // fighting, belongings, together
  Module<class Arena> arena;      // honour stages
  Module<class Reports> reports;  // who attacked whom
  Module<class King> king;        // advantages and their slots
  Module<class Brotherhood> brotherhood;
};

}  // namespace game
