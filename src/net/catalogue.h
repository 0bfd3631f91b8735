#pragma once

#include <functional>
#include <span>
#include <string_view>

#include "data/xson_object.h"

namespace game {

enum class Repeat : uint8_t {
  single,      // dropped while one of its name waits or is out
  repeatable,  // always taken
  newKeys,     // single; brings a new player's keys in "permKey" and "memKey" of its parameter
};

enum class Body : uint8_t {
  none,   // only a header travels
  fresh,  // only what the row names
  onTop,  // the whole parameter, and what the row names
};

// One command of the client. `fields` lists the members of its body, in their order; "serviceClass" comes
// first.
//
//   uuid                  a value that the link knows by this name (RemoteDatabaseX::provide)
//   lng=preferLng         the same under another name
//   .fileName             the parameter's member of this name;  usedGem=.gem  under another one
//   units=.               the whole parameter
//   gem=$playerInfo.gem   from the player's tree
//   mode='kick'  v3=true  always this
//   .syncKey?             only when the parameter has it;  .reduceData?syncKey  only when it has "syncKey"
//   syncKey               marks a command that costs something: a key of its own, the same when it is sent
//                         again, so that the server never carries it out twice
struct Command {
  std::string_view name;
  Repeat repeat;
  Body body;
  std::string_view service, fields;
  std::string_view answer;  // the operation that gets the answer (Answers::on); none: nobody reads it

  static constexpr std::string_view syncKey = "syncKey";
  constexpr bool costs() const { return fields.ends_with(" syncKey"); }
  // It changes what belongs to a brotherhood or to the council. Rules do so here at once, and the server
  // tells it anew with each heartbeat.
  constexpr bool isShared() const {
    return costs() && (service.starts_with("ServiceBrotherhood") || service.starts_with("ServiceCouncil"));
  }
};

std::span<const Command> catalogue();
const Command* findCommand(std::string_view name);

// The body of a command. `value` gives what the link knows by a name, with "$" what stands in the player's
// tree. Throws `MissingField` when something is not there.
BSONObject buildBody(const Command& command, const BSONObject& parameter,
                     const std::function<BSONObject(std::string_view name)>& value);

}  // namespace game
