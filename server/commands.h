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
  Account* sender = nullptr;  // the session's account; null for commands of `Who::anyone`

  Account& account() const { return *sender; }
  std::string text(std::string_view name, size_t most = 200) const;  // member of `body`; refused when longer
  // A name or password typed by the player. Refused when it is too long, and with quotes, backslashes or
  // control characters, which would break the JSON that other players get; the client sends none of these.
  std::string typed(std::string_view name) const;
  std::string run() const;  // the client's run, named by the session id with which it began
};

enum class Who : uint8_t {
  anyone,  // a session is enough
  player   // a session that has proved a password
};
enum class Repeats : uint8_t {
  run,      // a repeated command runs again, unless it has a known "syncKey"
  recalled  // a repeated command gets the last answer; for those without an account that could know a key
};

struct Command {
  std::string_view service;
  std::string_view operation;  // the body's "mode" or "cmd"; empty matches any
  XSONObject (*answer)(Request&);
  Who who = Who::player;
  Repeats repeats = Repeats::run;
};

// The commands of each subject.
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

// Subtracts the body's "reduceData" from the server's copy of the player's tree, once for each "syncKey", and
// tells the player's other devices.
void takePrice(const Request& r);
// Books the other changes of an order ("openOrder"), such as counters and rest times. Otherwise only a
// heartbeat would report them, and another device may take over before that.
void bookCounters(const Request& r);

// Carries out the command in `body` and returns the answer's JSON text. All changes are saved by then.
std::string carryOut(World& world, Session& session, const XSONObject& body);

XSONObject success(Fields members = {});

}  // namespace game::server
