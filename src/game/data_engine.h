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

  Module<class Database> d;         // the player's tree is d->db
  Module<class FileIO> fileIO;      // the city and country tables
  Module<class LngManager> lng;     // texts by key
  Module<class RemoteDatabaseX> r;  // commands to the server
};

}  // namespace game
