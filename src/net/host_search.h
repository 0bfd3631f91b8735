#pragma once

#define ASIO_STANDALONE
#include <asio.hpp>
#include <optional>

namespace game {

// Resolves a host name, for one address family or any. The system's lookup may take long and cannot be
// cancelled, so it has a detached thread: it delays neither other lookups nor the end of the game.
asio::awaitable<asio::ip::tcp::resolver::results_type> findHost(
    std::string name, std::string port, std::optional<asio::ip::tcp> family = std::nullopt);

}  // namespace game
