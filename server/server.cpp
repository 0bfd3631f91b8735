#include "server/server.h"

#include <future>

#include "engine/log.h"
#include "server/base/world_clock.h"
#include "server/links/chat_link.h"
#include "server/links/command_link.h"
#include "server/links/map_link.h"
#include "server/world.h"

namespace game {

// The server's thread and everything that runs in it.
class Server::Running {
 public:
  explicit Running(const ServerOptions& options)
      : clock_(options.state, options.clockRate),
        options_(options),
        store_(options.state),
        opened_(open()),
        world_(*opened_),
        commandDesk_(world_),
        commands_(
            io_, options.bind, options.port,
            [this](auto socket) { return server::makeCommandConnection(commandDesk_, std::move(socket)); }),
        rooms_(world_),
        chat_(io_, options.bind, options.chatPort,
              [this](auto socket) { return server::makeChatConnection(rooms_, std::move(socket)); }),
        mapDesk_(world_),
        map_(io_, options.bind, options.mapPort,
             [this](auto socket) { return server::makeMapConnection(mapDesk_, std::move(socket)); }),
        tick_(io_) {
    commandDesk_.port = commands_.port();
    commandDesk_.chatPort = chat_.port();
    commandDesk_.mapPort = map_.port();
    happen();
    tick();
    thread_ = std::thread([this] { io_.run(); });
  }

  ~Running() {
    asio::post(io_, [this] { io_.stop(); });
    thread_.join();
  }

  // Opens the world. A file that makes this fail is set aside as damaged, and the world opens without it.
  std::unique_ptr<server::World> open() {
    while (true) {
      try {
        return std::make_unique<server::World>(options_, clock_, store_);
      } catch (const MissingField& fault) {
        if (store_.lastRead().empty()) throw;
        store_.setAside(store_.lastRead(), fault.what());
        store_.save();  // keeps the readable parts of other damaged files
      }
    }
  }

  // Runs `call` in the server's thread and waits for it.
  template <class Call>
  auto within(Call call) {
    std::packaged_task<decltype(call())()> task(std::move(call));
    auto result = task.get_future();
    asio::post(io_, [&task] { task(); });
    return result.get();
  }

  // Events are due by the world's clock, which may run fast or be set forward: so this polls it.
  void tick() {
    tick_.expires_after(std::chrono::milliseconds(50));
    tick_.async_wait([this](asio::error_code stopped) {
      if (stopped) return;
      happen();
      tick();
    });
  }

  void happen() {
    world_.schedule.runDue();
    std::string refusal;
    try {
      clock_.keep();
      world_.store.save();
    } catch (const std::exception& fault) {
      refusal = fault.what();
    }
    if (!refusal.empty() && refusal_.empty())
      engine::log().error("server: the world cannot be saved: " + refusal);
    refusal_ = refusal;
  }

  server::WorldClock clock_;
  const ServerOptions options_;
  std::string refusal_;  // why the last save failed; empty if it did not
  server::Store store_;
  const std::unique_ptr<server::World> opened_;
  server::World& world_;
  asio::io_context io_;
  server::CommandDesk commandDesk_;
  server::Listener commands_;
  server::ChatRooms rooms_;
  server::Listener chat_;
  server::MapDesk mapDesk_;
  server::Listener map_;
  asio::steady_timer tick_;
  std::thread thread_;
};

Server::Server(ServerOptions options) : options_(std::move(options)) {}
Server::~Server() = default;

void Server::start() {
  if (running_) return;
  running_ = std::make_unique<Running>(options_);
  options_.port = running_->commandDesk_.port;
  options_.chatPort = running_->commandDesk_.chatPort;
  options_.mapPort = running_->commandDesk_.mapPort;
}

void Server::stop() { running_.reset(); }

uint16_t Server::port() const { return options_.port; }
uint16_t Server::chatPort() const { return options_.chatPort; }
uint16_t Server::mapPort() const { return options_.mapPort; }

int64_t Server::now() const { return running_->clock_.now(); }

void Server::advance(int64_t milliseconds) {
  running_->within([&] {
    running_->clock_.advance(milliseconds);
    running_->happen();
  });
}

XSONObject Server::player(const std::string& username) {
  // As text, so that the copy belongs to the caller's thread.
  const auto text = running_->within([&] {
    const auto* account = running_->world_.accounts.byName(username);
    return account ? running_->world_.wholeTree(*account, "").ToString() : std::string();
  });
  return text.empty() ? XSONObject() : XSONObject::Parse(text);
}

void Server::send(const std::string& username, const XSONObject& message) {
  running_->within([&, text = message.ToString()] {
    auto* account = running_->world_.accounts.byName(username);
    if (!account) throw std::invalid_argument("no player has this name");
    running_->world_.mail(*account, XSONObject::Parse(text));
    running_->world_.store.save();
  });
}

void Server::setGlobalSettings(const XSONObject& settings) {
  running_->within([&, text = settings.exists() ? settings.ToString() : std::string()] {
    running_->commandDesk_.globalSettings = text.empty() ? XSONObject() : XSONObject::Parse(text);
  });
}

}  // namespace game
