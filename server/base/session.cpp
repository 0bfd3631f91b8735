#include "server/base/session.h"

#include <algorithm>

#include "data/durations.h"
#include "engine/random.h"

namespace game::server {
namespace {

constexpr size_t most = 10'000;
constexpr int64_t idle = hourMs;  // a running client sends a heartbeat every half minute

}  // namespace

Session& Sessions::open(int64_t now) {
  if (all_.size() >= most)
    std::erase_if(all_, [&](const auto& entry) { return entry.second.lastUsed < now - idle; });
  // Running clients keep their sessions, though a single client can open this many without an account.
  // Players who have left go before newcomers, who have no account yet.
  if (all_.size() >= most)
    all_.erase(std::ranges::min_element(all_, {}, [](const auto& entry) {
      return entry.second.lastUsed + (entry.second.account.empty() ? 0 : 5 * minuteMs);
    }));
  const auto id = engine::guid();
  auto& session = all_[id];
  session.id = id;
  session.lastUsed = now;
  return session;
}

Session* Sessions::find(const std::string& id, int64_t now) {
  const auto found = all_.find(id);
  if (found == all_.end()) return nullptr;
  found->second.lastUsed = now;
  return &found->second;
}

}  // namespace game::server
