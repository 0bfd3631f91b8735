#include "net/host_search.h"

#include <atomic>
#include <thread>

namespace game {

using asio::ip::tcp;
using Places = tcp::resolver::results_type;

namespace {

struct Host {
  std::string name, port;
  std::optional<tcp> family;

  Places search(tcp::resolver::flags how, std::error_code& error) const {
    asio::io_context io;
    tcp::resolver resolver(io);
    return family ? resolver.resolve(*family, name, port, how, error)
                  : resolver.resolve(name, port, how, error);
  }
};

}  // namespace

asio::awaitable<Places> findHost(std::string name, std::string port, std::optional<tcp> family) {
  const Host host{std::move(name), std::move(port), family};
  std::error_code isName;
  if (auto places = host.search(tcp::resolver::numeric_host, isName); !isName) co_return places;

  struct Search {
    std::atomic<bool> done = false;
    std::error_code error;
    Places places;
  };
  const auto search = std::make_shared<Search>();
  std::thread([=] {
    search->places = host.search({}, search->error);
    search->done = true;
  }).detach();
  asio::steady_timer pause(co_await asio::this_coro::executor);
  while (!search->done) {
    pause.expires_after(std::chrono::milliseconds(5));
    co_await pause.async_wait(asio::use_awaitable);
  }
  if (search->error) throw std::system_error(search->error);
  co_return search->places;
}

}  // namespace game
