#include "worldmap/throne_texts.h"

#include "battle/bonuses.h"
#include "data/database.h"
#include "data/lng_manager.h"
#include "data/member_at.h"
#include "game/hubs.h"
#include "ui/qualities.h"

namespace game {
namespace {

std::string text(const std::string& key) { return hubs().i->lng->getLocalizedText(key); }

std::string percent(int64_t stored) {
  const auto value = thronePercent(stored);
  return value < 0 ? getColourText("loss", std::to_string(value) + "%") : "+" + std::to_string(value) + "%";
}

}  // namespace

std::string getRTSPositionTitle(std::string_view position) { return text(std::string(position) + "Title"); }

std::string getRTSPositionDesc(std::string_view position) {
  constexpr std::pair<std::string_view, const char*> gifts[] = {
      {"money", "MoneyBonus"}, {"material", "MaterialBonus"}, {"atk", "AtkBonus"}, {"hp", "HpBonus"}};
  auto all = text(std::string(position) + "Desc") + " ";
  const auto values = memberIfThere(hubs().i->d->db, "gameSettings.RTSPositions." + std::string(position));
  if (!values.exists()) return all;
  for (const auto& [name, key] : gifts)
    if (values[name].exists()) all += " " + text(key) + " " + percent(values[name].n());
  return all;
}

}  // namespace game
