#pragma once

#include <cstdint>
#include <string>
#include <unordered_map>

namespace game::server {

// A client's session. Sessions are kept in memory only: after a restart of the server, clients open new ones.
struct Session {
  std::string id;
  std::string key;      // encrypts its messages; empty until the client has sent it
  std::string account;  // uuid of the account whose password the client has proved; empty before
  std::string run;      // the client's run, as its heartbeats name it; empty before the first
  int64_t lastUsed = 0;
  int64_t lastRequest = 0;  // highest running number of a request so far

  // The last command with `Repeats::recalled`, and its answer for a retry.
  struct {
    std::string body, answer;
  } once;
};

class Sessions {
 public:
  Session& open(int64_t now);
  Session* find(const std::string& id, int64_t now);

 private:
  std::unordered_map<std::string, Session> all_;
};

}  // namespace game::server
