#pragma once

#include "server/sample/make.h"

namespace game::server {

// `gameSettings`: prices, limits and rates of everything that the server may tune without a new client.
XSONObject gameSettings(Pace pace);

// The larger parts of `gameSettings`.
XSONObject battleSettings();  // members of gameSettings
XSONObject kingSettings(Pace pace);
XSONObject shopSettings();
XSONObject mapSettings(Pace pace);

// Members th1..th10 and v1..v10: by palace level and by VIP level.
template <class Make>
XSONObject byPalace(Make make) {
  return each(numbered("th", 1, palaceLevels), make);
}
template <class Make>
XSONObject byVip(Make make) {
  return each(numbered("v", 1, vipLevels), make);
}
template <class PalaceMake, class VipMake>
XSONObject byLevels(PalaceMake palace, VipMake vip) {
  auto both = byPalace(palace);
  add(both, byVip(vip));
  return both;
}

// An object with a member for each quality, White to Orange, whose name begins with `prefix`.
XSONObject byQuality(const std::string& prefix, const std::vector<int64_t>& values);

// How many points a VIP level needs.
constexpr int64_t vipPoints[vipLevels] = {0, 50, 150, 400, 1000, 2500, 6000, 15000, 40000, 100000};
int vipLevel(int64_t points);

}  // namespace game::server
