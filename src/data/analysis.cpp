#include "data/analysis.h"

#include <algorithm>

#include "data/database.h"
#include "data/times.h"
#include "engine/services.h"
#include "engine/settings.h"

namespace game {

void Analysis::initAnalysis(std::string_view preferLng, std::string_view clientLng) {
  if (inited_ || disableAnalysis) return;
  engine::Analytics::Properties properties{{"sysLng", std::string(clientLng)},
                                           {"createDate", getDateKey(d_.db["playerInfo"]["createTime"].n())}};
  if (!preferLng.empty()) properties["preferLng"] = preferLng;
  engine::services().analytics->start(d_.db["gameSettings"]["amplitudeKey"].str(""), d_.uuid, properties);
  inited_ = true;
  send({"INIT2", "0", "0", 0});
}

void Analysis::analysisEvent(std::string_view category, std::string_view action, std::string_view label,
                             int64_t value) {
  const auto named = [](std::string_view text) { return std::string(text.empty() ? "0" : text); };
  queue_.push_back({named(category), named(action), named(label), value});
}

void Analysis::sendNext() {
  if (queue_.empty() || (!inited_ && !disableAnalysis)) return;
  if (!disableAnalysis) send(queue_.front());
  queue_.pop_front();
}

void Analysis::send(const Event& event) {
  engine::services().analytics->event(event.category, {{"eventCategory", event.category},
                                                       {"eventAction", event.action},
                                                       {"eventLabel", event.label},
                                                       {"value", std::to_string(event.value)}});
}

void Analysis::logEvent(std::string_view name) {
  if (!disableAnalysis) engine::services().analytics->event(std::string(name), {});
}

void Analysis::noteOnce(const std::string& mark, std::string_view category, const std::string& text,
                        int64_t value) {
  if (engine::settings().number(mark) != 0) return;
  engine::settings().set(mark, 1);
  analysisEvent(category, text, text, value);
}

void Analysis::noteMilestones() {
  const auto today = getDateKey(d_.serverTime);
  noteOnce(today, "LoginDate", today, 0);

  const auto retention = getDateKey(d_.db["playerInfo"]["createTime"].n()) + "-" + today;
  if (engine::settings().number(retention) == 0) {
    engine::settings().set(retention, 1);
    if (!disableAnalysis) engine::services().analytics->set(retention, "1");
  }

  const auto palace = std::max<int64_t>(1, d_.db["buildings"]["palaceLv"].n());
  noteOnce("TH" + std::to_string(palace), "THLv", std::to_string(palace), palace);

  const auto battles = d_.db["playerInfo"]["matchBattleCount"].n();
  if (battles <= 10 || battles == 15 || battles == 20 || battles == 30 || battles == 50 || battles == 100)
    noteOnce("MatchBattleCount" + std::to_string(battles), "MatchBattleCount", std::to_string(battles),
             battles);
}

}  // namespace game
