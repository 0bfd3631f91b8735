#include "net/analysis_manager.h"

#include "data/debug_log.h"
#include "data/times.h"
#include "engine/services.h"
#include "engine/settings.h"

namespace game {
namespace {

// True once for each name on this machine.
bool isNew(const std::string& marker) {
  if (engine::settings().number(marker) != 0) return false;
  engine::settings().set(marker, 1);
  return true;
}

bool isReported(int64_t battles) {
  constexpr int64_t steps[] = {15, 20, 30, 50, 100};
  return battles <= 10 || std::ranges::find(steps, battles) != std::end(steps);
}

}  // namespace

void AnalysisManager::initAmp(bool disableAnalysis, std::string_view key, std::string_view uuid,
                              std::string_view preferLng, std::string_view clientLng,
                              std::string_view dateKey) {
  disabled = disableAnalysis;
  if (disabled) return;
  engine::Analytics::Properties properties{{"sysLng", std::string(clientLng)},
                                           {"createDate", std::string(dateKey)}};
  if (!preferLng.empty()) properties["preferLng"] = preferLng;
  engine::services().analytics->start(key, uuid, properties);
  xDebug::log("AnalysisManager initAmp 完成");
}

void AnalysisManager::analysisEvent(std::string_view category, std::string_view action,
                                    std::string_view label, int64_t value) {
  const auto text = [](std::string_view given) { return std::string(given.empty() ? "0" : given); };
  events_.push_back({text(category), text(action), text(label), value});
}

void AnalysisManager::frameUpdate() {
  if (events_.empty()) return;
  const auto event = std::move(events_.front());
  events_.pop_front();
  logAmpEvent(event);
}

void AnalysisManager::logAmpEvent(const Event& event) {
  if (disabled) return;
  engine::services().analytics->event(event.category, {{"eventCategory", event.category},
                                                       {"eventAction", event.action},
                                                       {"eventLabel", event.label},
                                                       {"value", std::to_string(event.value)}});
  xDebug::log("AnalysisManager amp.logEvent 完成 ", event.category);
}

void AnalysisManager::logEvent(std::string_view name) {
  if (disabled) return;
  engine::services().analytics->event(name, {});
  xDebug::log("AnalysisManager amp.logEvent 完成 ", name);
}

void AnalysisManager::setProperty(std::string_view k, std::string_view v) {
  if (!disabled) engine::services().analytics->set(k, v);
}

void AnalysisManager::recordMarkers(const XSONObject& player, int64_t serverTime) {
  const auto info = player["playerInfo"];
  const auto today = getDateKey(serverTime), retention = getDateKey(info["createTime"].n()) + "-" + today;
  if (isNew(today)) analysisEvent("LoginDate", today, today, 0);
  if (isNew(retention)) setProperty(retention, 1);

  const auto palace = std::max<int64_t>(player["buildings"]["palaceLv"].n(), 1);
  const auto battles = info["matchBattleCount"].n();
  const auto count = [&](const std::string& marker, const char* category, int64_t number) {
    const auto text = std::to_string(number);
    if (isNew(marker + text)) analysisEvent(category, text, text, number);
  };
  count("TH", "THLv", palace);
  if (isReported(battles)) count("MatchBattleCount", "MatchBattleCount", battles);
}

}  // namespace game
