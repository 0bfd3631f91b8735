#pragma once

#include <cstdint>
#include <string>
#include <unordered_map>

namespace game::server {

// What a client agreed on with the server. It lives in memory only: after a restart the client opens another.
struct Session {
  std::string id;
  std::string key;      // of its messages; empty until the client has sent it
  std::string account;  // the uuid whose password it has proved
  std::string run;      // of its client, once that was the one that may play
  int64_t lastUsed = 0;
  int64_t lastRequest = 0;  // the highest running number that came

  // The last command that must not run twice, and its answer.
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
