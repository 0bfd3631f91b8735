#pragma once

#include <future>

#include "data/ciphers.h"
#include "net/frame.h"
#include "server/base/session.h"
#include "server/links/connection.h"
#include "server/world.h"

namespace game::server {

// Shared by all command connections: the sessions, the server's key pair, the files that clients fetch, and
// the ports of the other links.
class CommandDesk {
 public:
  explicit CommandDesk(World& world);

  // The answer to one frame of a client that reached this machine at `address`.
  std::string answer(const Frame& frame, const std::string& address);

  uint16_t port = 0, chatPort = 0, mapPort = 0;
  XSONObject globalSettings;  // sent in the header of every answer; may be null

 private:
  XSONObject header(std::string_view stage, const std::string& address) const;
  std::string openSession(const XSONObject& request, const std::string& address);
  std::string takeKey(const XSONObject& request, const std::string& address);
  std::string carry(const Frame& frame, const std::string& address);
  const RsaKey& keyPair();

  World& world_;
  Sessions sessions_;
  std::future<std::unique_ptr<RsaKey>> futureKeyPair_;
  std::unique_ptr<RsaKey> keyPair_;
  std::string fileKey_;
  std::map<std::string, std::string> files_;
};

std::shared_ptr<Connection> makeCommandConnection(CommandDesk& desk, asio::ip::tcp::socket socket);

}  // namespace game::server
