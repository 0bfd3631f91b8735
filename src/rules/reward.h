#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace game {

// The thirteen things that a player can win.
enum class RewardKind : uint8_t {
  policyItem,
  equipmentItem,
  pearl,
  obsidian,
  sceptre,
  money,
  material,
  civilizationRes,
  timeSand,
  gem,
  arenaCoin,
  scroll,
  item
};

// Their names in records and messages.
inline constexpr std::pair<RewardKind, std::string_view> rewardKindNames[] = {
    {RewardKind::policyItem, "policyItem"},
    {RewardKind::equipmentItem, "equipmentItem"},
    {RewardKind::pearl, "pearl"},
    {RewardKind::obsidian, "obsidian"},
    {RewardKind::sceptre, "sceptre"},
    {RewardKind::money, "money"},
    {RewardKind::material, "material"},
    {RewardKind::civilizationRes, "civilizationRes"},
    {RewardKind::timeSand, "timeSand"},
    {RewardKind::gem, "gem"},
    {RewardKind::arenaCoin, "arenaCoin"},
    {RewardKind::scroll, "scroll"},
    {RewardKind::item, "item"}};

// One prize: {RewardKind::gem, 20}, {RewardKind::scroll, 1, "scroll18"}, {RewardKind::policyItem, 5, "wood",
// "Green"}. Scrolls and materials always come one by one.
struct Reward {
  RewardKind kind;
  int64_t count = 1;
  std::string id = {};       // which scroll, material or good of the king
  std::string quality = {};  // of the king's goods and sceptres
};
using Prizes = std::vector<Reward>;

}  // namespace game
