#pragma once

#include <cstdint>
#include <span>
#include <string_view>

namespace game {

// What a heartbeat tells the server about the player, as client and server read it: each row is a member of
// its "playerData" and says where that stands in the player's tree. Who has something new to tell adds a row.
struct Told {
  enum class When : uint8_t {
    always,   // with every heartbeat, if the tree has it
    marked,   // whole, after a rule has marked it
    entries,  // those that a rule has marked
    made,     // the client works it out
  };
  std::string_view member;
  When when;
  std::string_view path = {};  // none: it tells of the client and is kept nowhere
  std::string_view flag = {};  // raised in "playerData" when the member comes along
  bool isForFights = false;    // the server fights with it, and must not fight with what was
};

std::span<const Told> heartbeatTable();
const Told* findTold(std::string_view member);
const Told* findToldAt(std::string_view path);  // the row that says most of a place in the tree

// The flags that are there, false, when nothing is marked.
inline constexpr std::string_view heartbeatFlags[] = {
    "withBuilding", "withInteract", "withScroll", "withCompoundScroll", "withItem",  "withUnits",
    "withIntel",    "withStrategy", "withBuff",   "withCivilizations",  "withTasks", "withRTSItem",
    "withMission",  "withBet"};

// The only entries of "interact" that the client decides.
inline constexpr std::string_view toldOfInteract[] = {"kingCoin", "sendTrops", "usedCoin"};

}  // namespace game
