#pragma once

#include <algorithm>
#include <functional>
#include <ranges>
#include <span>
#include <string_view>

#include "data/xson_object.h"

namespace game {

enum class Repeat : uint8_t {
  single,      // not queued while the same command waits or is in flight
  repeatable,  // always queued
  newKeys,     // like `single`; the link adds a new player's "permKey" and "memKey" to the parameter
};

enum class Body : uint8_t {
  none,   // only a header is sent
  fresh,  // only the fields of the row
  onTop,  // the whole parameter, and the fields of the row
};

// One command of the client. `fields` lists the members of its body, in their order; "serviceClass" comes
// first.
//
//   uuid                  a value that the link knows by this name (RemoteDatabaseX::provide)
//   lng=preferLng         the same under another name
//   .fileName             the parameter's member of this name;  usedGem=.gem  under another one
//   units=.               the whole parameter
//   gem=$playerInfo.gem   from the player's tree
//   mode='kick'  v3=true  a constant
//   .syncKey?             only when the parameter has it;  .reduceData?syncKey  only when it has "syncKey"
//   syncKey               marks a command that costs something: a unique key, which a retry sends again, so
//                         that the server never carries it out twice
struct Command {
  std::string_view name;
  Repeat repeat;
  Body body;
  std::string_view service, fields;
  std::string_view answer;  // name of the answer's handler (`Answers::on`); empty: a success is ignored

  static constexpr std::string_view syncKey = "syncKey";
  constexpr bool costs() const {
    return std::ranges::any_of(std::views::split(fields, ' '),
                               [](const auto& field) { return std::ranges::equal(field, syncKey); });
  }
  // Whether the command changes data of a brotherhood or of the council. Rules change the local copy at once,
  // and each heartbeat's answer replaces it.
  constexpr bool isShared() const {
    return costs() && (service.starts_with("ServiceBrotherhood") || service.starts_with("ServiceCouncil"));
  }
};

std::span<const Command> catalogue();
const Command* findCommand(std::string_view name);

// Builds the body of a command. `value` returns what the link knows by a name, or for a name with "$" what
// the player's tree has there. Throws `MissingField` when a value is missing.
BSONObject buildBody(const Command& command, const BSONObject& parameter,
                     const std::function<BSONObject(std::string_view name)>& value);

}  // namespace game
