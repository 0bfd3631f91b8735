#pragma once

#include <span>
#include <string>
#include <string_view>

#include "server/base/refused.h"
#include "server/base/session.h"
#include "server/sample/make.h"
#include "server/world.h"

namespace game::server {

// One command of a client on its way through the server.
struct Request {
  World& world;
  Session& session;
  XSONObject body;
  Account* sender = nullptr;  // the account that the session belongs to; there for all but `open` commands

  Account& account() const { return *sender; }
  std::string text(std::string_view name, size_t most = 200) const;  // of the body; refused when longer
  // A name or password that the player typed. The game takes out quotes and backslashes; they would break out
  // of what others are told.
  std::string typed(std::string_view name) const;
  std::string run() const;  // the client's, by the session that it began with
};

enum class Who : uint8_t {
  anyone,  // a session is enough
  player   // a session that has proved a password
};
enum class Repeats : uint8_t {
  run,      // unless it brings a known "syncKey"
  recalled  // an equal one gets the last answer; for those who have no account yet that could know a key
};

struct Command {
  std::string_view service;
  std::string_view operation;  // the body's "mode" or "cmd"; empty is any
  XSONObject (*answer)(Request&);
  Who who = Who::player;
  Repeats repeats = Repeats::run;
};

// The rows of each subject.
std::span<const Command> accountCommands();
std::span<const Command> heartbeatCommands();
std::span<const Command> spendingCommands();
std::span<const Command> battleCommands();
std::span<const Command> rankCommands();
std::span<const Command> brotherhoodCommands();
std::span<const Command> councilCommands();
std::span<const Command> cityCommands();
std::span<const Command> shopCommands();
std::span<const Command> mapCommands();

const Command* findCommand(const XSONObject& body);

// Takes off the server's copy what the body's "reduceData" says, once for each "syncKey"; the player's
// devices hear of it.
void takePrice(const Request& r);
// What else the order has changed, as a count or the rest until the next one. Only heartbeats tell of it, and
// another device may take this one's place before.
void takeCounts(const Request& r);

// Carries out what the body asks for and gives the answer's JSON text. What changed is on disk then.
std::string carryOut(World& world, Session& session, const XSONObject& body);

XSONObject success(Fields members = {});

}  // namespace game::server
