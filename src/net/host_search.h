#pragma once

#define ASIO_STANDALONE
#include <asio.hpp>
#include <optional>

namespace game {

// Where a host is, of one family or any. The system's search may take long and cannot be stopped, so nobody
// waits for its thread: neither other searches nor the end of the game.
asio::awaitable<asio::ip::tcp::resolver::results_type> findHost(
    std::string name, std::string port, std::optional<asio::ip::tcp> family = std::nullopt);

}  // namespace game
