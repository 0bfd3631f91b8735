#pragma once

#include <cstdint>
#include <span>
#include <string_view>

namespace game {

// What a heartbeat tells the server about the player; client and server read the same table. Each row is a
// member of the heartbeat's "playerData", with its path in the player's tree. To send something new, add a
// row.
struct HeartbeatRow {
  enum class When : uint8_t {
    always,   // with every heartbeat, if the tree has it
    marked,   // the whole member, after a rule has marked it
    entries,  // only those of its entries that a rule has marked
    made,     // calculated by the client
  };
  std::string_view member;
  When when;
  std::string_view path = {};  // empty: it is about the client, and not stored
  std::string_view flag = {};  // set to true in "playerData" when the member is sent
  bool isForFights = false;    // the server's battles use it, so a change is sent at once
};

std::span<const HeartbeatRow> heartbeatTable();
const HeartbeatRow* findHeartbeatRow(std::string_view member);
const HeartbeatRow* findHeartbeatRowAt(
    std::string_view path);  // the row with the longest path that contains `path`

// These flags are in every heartbeat; false when their member is not sent.
inline constexpr std::string_view heartbeatFlags[] = {
    "withBuilding", "withInteract", "withScroll", "withCompoundScroll", "withItem",  "withUnits",
    "withIntel",    "withStrategy", "withBuff",   "withCivilizations",  "withTasks", "withRTSItem",
    "withMission",  "withBet"};

// The only entries of "interact" that the server takes over from the client.
inline constexpr std::string_view sentInteractEntries[] = {"kingCoin", "sendTrops", "usedCoin"};

}  // namespace game
