#pragma once

#include <cstdlib>
#include <set>
#include <string>
#include <string_view>

#include "data/sections.h"
#include "data/xson_object.h"

namespace game {

// The differences between the client's tree and the server's, one a line. What the city produces in the
// meantime doesn't count.
inline std::string differences(std::string_view path, const XSONObject& here, const XSONObject& there) {
  static const std::set<std::string_view> own = {"playerInfo.prestigeLv",
                                                 "playerInfo.lngVersions",
                                                 "playerInfo.serverTime",
                                                 "playerInfo.password",
                                                 "playerInfo.nextFullHearbeat",
                                                 "playerInfo.militaryPower",
                                                 "playerInfo.clientMilitaryPower",
                                                 "interact.messages",
                                                 "playerInfo.helpDisable",
                                                 "playerInfo.cards",
                                                 "battles.attackReports",
                                                 "citiesCache",
                                                 "playerInfo.lacked"};
  if (own.contains(path) || path.starts_with("playerInfo.syncKeys.")) return "";
  if (path.ends_with(".curPoints") && std::abs(here.n(0) - there.n(0)) < 1000 + here.n(0) / 100) return "";
  if (!here.IsObject() || !there.IsObject()) {
    const auto text = [](const XSONObject& side) { return side.exists() ? side.ToString() : "nothing"; };
    return text(here) == text(there) ? "" : std::string(path) + " " + text(here) + " / " + text(there) + "\n";
  }
  auto names = here.keys();
  for (const auto& name : there.keys())
    if (!here.HasField(name)) names.push_back(name);
  std::string all;
  for (const auto& name : names) all += differences(std::string(path) + "." + name, here[name], there[name]);
  return all;
}

inline std::string differences(const XSONObject& here, const XSONObject& there) {
  std::string all;
  for (const auto& section : sections)
    all += differences(section.name, here[section.name], there[section.name]);
  return all;
}

}  // namespace game
