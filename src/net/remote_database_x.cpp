#include "net/remote_database_x.h"

#include "data/ciphers.h"
#include "data/database.h"
#include "data/debug_log.h"
#include "data/number_guard.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/random.h"
#include "net/delivery.h"
#include "net/frame.h"

namespace game {
namespace {

bool isHeartbeat(std::string_view command) { return command.starts_with("heartbeat"); }

// The commands that are still sent while the game closes: heartbeats, and those that open a session for them.
bool isFinal(std::string_view command) {
  return isHeartbeat(command) || command == "handshake" || command == "buildtrust";
}

BSONObject refusal() { return BSONObject::obj({{"request", "failed"}}); }

}  // namespace

RemoteDatabaseX::RemoteDatabaseX(Database& d, LinkSettings settings)
    : Session(std::move(settings)), d_(d), io_(IoThread::shared()) {
  provide("uuid", [this] { return d_.uuid; });
  provide("username", [this] { return d_.username; });
  provide("password", [this] { return d_.password; });
  provide("serverTime", [this] { return d_.serverTime; });
  const auto ofPlayer = [this](const char* path) {  // empty while no player is loaded
    return [this, path] { return d_.db.exists() ? d_.get(path).str("") : ""; };
  };
  provide("ubid", ofPlayer("interact.ubid"));
  provide("nation", ofPlayer("playerInfo.nation"));
  provide("sessionID", [this] { return run; });
  provide("sessionKey", [this] { return tempkey; });
}

RemoteDatabaseX::~RemoteDatabaseX() = default;

void RemoteDatabaseX::init() {
  hangUp();
  commands_.clear();
  allowCommands();
  allowRetry_ = true;
  sessionStarted = onlyFinalHB_ = false;
  failedTimes = 0;
  totalBytes_ = 0;
  liveTime_ = networkTimer_ = nextRetryTimer_ = 0;
  tempkey = randomKey();
  run.clear();
  xioServer = msgServer = rtsServer = {};  // the gateway names them again
  for (const auto* command : {"mia", "handshake", "buildtrust", "getServerList"}) queue(command);
}

bool RemoteDatabaseX::queue(std::string_view name, const BSONObject& parameter, Refused refused,
                            std::string syncKey) {
  return enqueue(name, {.parameter = parameter.exists() ? parameter.clone() : BSONObject::obj(),
                        .refused = std::move(refused),
                        .syncKey = std::move(syncKey)});
}

bool RemoteDatabaseX::queue(std::string_view name, std::function<BSONObject()> parameter) {
  return enqueue(name, {.make = std::move(parameter)});
}

bool RemoteDatabaseX::isQueued(std::string_view name) const {
  return std::ranges::any_of(commands_, [&](const auto& queued) { return queued.command->name == name; });
}

bool RemoteDatabaseX::isAwaited(std::string_view name) const { return isQueued(name) || answers.has(name); }

bool RemoteDatabaseX::isPaying() const {
  return isQueued("uploadSyncData") || std::ranges::any_of(catalogue(), [&](const Command& command) {
           return command.costs() && isAwaited(command.name);
         });
}

bool RemoteDatabaseX::hasSharedChanges() const {
  return std::ranges::any_of(catalogue(), [&](const Command& command) {
    return command.isShared() && (isQueued(command.name) || answers.waits(command.name));
  });
}

bool RemoteDatabaseX::enqueue(std::string_view name, Queued queued) {
  const auto* command = findCommand(name);
  if (!command) throw std::invalid_argument("no command is called " + std::string(name));
  if (command->repeat != Repeat::repeatable && isQueued(name)) {
    xDebug::logRemote("command link: ", name, " waits already");
    return false;
  }
  queued.command = command;
  queued.save = d_.nextSave();
  if (!queued.syncKey.empty() && !command->costs())
    throw std::invalid_argument(std::string(name) + " carries no key");
  if (command->costs() && queued.syncKey.empty()) {
    const auto& parameter = queued.parameter;  // a rule that needs to know the key has put it there
    queued.syncKey = parameter.exists() ? parameter["syncKey"].str(engine::guid()) : engine::guid();
  }
  if (command->repeat == Repeat::newKeys) {
    queued.parameter.SetField("permKey", randomKey());
    queued.parameter.SetField("memKey", engine::Random().whole(1, INT64_MAX));
  }
  commands_.push_back(std::move(queued));
  return true;
}

double RemoteDatabaseX::busySeconds() const { return isBusy ? timer_ * engine::GameClock::fixedStep : 0; }

void RemoteDatabaseX::update() {
  constexpr double step = engine::GameClock::fixedStep, window = 60;
  constexpr int longest = 600;
  liveTime_ += step;
  networkTimer_ += step;
  if (liveTime_ >= window) {
    xDebug::logRemote("command link: ", totalBytes_ / 1024, " KB in a minute");
    totalBytes_ = 0;
    liveTime_ = 0;
  }
  // A command that costs something is sent only when its price is saved, else a player could get it for
  // nothing by killing the game. After two seconds it is sent anyway.
  const auto waitsForDisk = [this] {
    constexpr int mostSteps = 100;
    const auto& first = commands_.front();
    return first.command->costs() && !d_.isOver(first.save) && ++timer_ < mostSteps;
  };
  if (!isBusy && globalStatus() && !commands_.empty() && networkTimer_ > nextRetryTimer_ && !waitsForDisk()) {
    if (onlyFinalHB_ && !isFinal(commands_.front().command->name))
      giveBack(takeFirst());
    else
      start();
  }
  if (isBusy && ++timer_ >= longest) timedOut();
  answers.update();
}

void RemoteDatabaseX::start() {
  auto& queued = commands_.front();
  const auto& command = *queued.command;
  currentCommand = command.name;
  if (!xioServer.known() && currentCommand != "mia") {
    xDebug::logRemoteError("command link: the server has no address");
    return stop("ServerUnavailable");
  }

  Parcel parcel;
  if (command.body != Body::none && !engine::guarded(currentCommand, [&] { parcel.json = bodyOf(queued); }))
    return refuse();

  isBusy = true;
  timer_ = 0;
  ++number_;
  if (!engine::guarded(currentCommand, [&] { parcel.header = header(command.name); })) return commandFailed();
  parcel.route = route(xioServer.known() ? xioServer : Address{settings.gatewayAddr, settings.gatewayPort});
  parcel.key = tempkey;
  const auto isCurrent = [this, alive = alive(), number = number_] {
    return !alive.expired() && number == number_;
  };
  connection_ = deliver(
      std::move(parcel),
      [this, isCurrent](bool ipv6) {
        if (!isCurrent()) return;
        ipv6Only_ = ipv6;
        commands_.front().out = true;
      },
      [this, isCurrent](Delivery& answer) {
        if (isCurrent()) delivered(answer);
      });
}

// Returns text, as the I/O thread must not share a tree.
std::string RemoteDatabaseX::bodyOf(Queued& queued) {
  if (queued.make) queued.parameter = std::exchange(queued.make, {})();
  auto body = buildBody(*queued.command, queued.parameter, [&](std::string_view name) -> BSONObject {
    if (name == Command::syncKey) return queued.syncKey;
    return name.starts_with('$') ? d_.get(name.substr(1)) : value(name);
  });
  if (queued.command->costs()) {
    // From this, a restarted server knows whether another device has replaced this one.
    body.SetField("sessionID", run);
    body.Merge(termsOf(queued.syncKey));
  }
  if (xDebug::allowDebug && currentCommand != "qorPurchase") xDebug::logRemote("command link: sends ", body);
  return body.ToString();
}

void RemoteDatabaseX::delivered(Delivery& answer) {
  if (onlyFinalHB_ && !isFinal(currentCommand)) {
    xDebug::logRemote("command link: ", currentCommand, " comes too late");
    return commandInterrupted();
  }
  totalBytes_ += answer.bytes;
  const bool namedSession = currentCommand != "mia" && currentCommand != "handshake";
  if (answer.fault.empty() && namedSession && answer.header["c"].str("") == "error") {
    updateGlobalSettings(answer.header);
    return reopenSession();
  }
  try {
    if (answer.fault.empty()) accept(answer);
  } catch (const std::exception& error) {
    answer.fault = error.what();
  }
  if (answer.fault.empty()) return passAnswerOn(answer);
  xDebug::logRemoteError("command link: no answer to ", currentCommand, ": ", answer.fault);
  commandFailed();
}

// Reads what the link itself needs from an answer. Throws when it does not belong to the command in flight.
void RemoteDatabaseX::accept(const Delivery& answer) {
  applyHeader(answer.header);
  const auto& queued = commands_.front();
  const auto& command = *queued.command;
  const auto stage = answer.header["c"].str();
  if (command.name == "mia" && stage == "mia") return;
  if (command.name == "handshake" && stage == "bluemoon") return;
  if (command.name == "getFile" && answer.header.HasField("b")) {
    const auto& name = answer.header["fileName"].str();
    if (name != queued.parameter["fileName"].str() || !engine::isPlainName(name))
      throw BadFrame("another file than the one asked for");
    return;
  }
  if (!answer.body) throw BadFrame("no readable body");
  if (xDebug::allowDebug && command.name != "qorPurchase")
    xDebug::logRemote("command link: receives ", *answer.body);
  takeKeys(queued, *answer.body);
}

// Called when the server does not know the session, as after its restart: opens a new one and sends the
// command again.
void RemoteDatabaseX::reopenSession() {
  xDebug::logRemoteError("command link: the server does not know the session any more");
  if (std::exchange(sessionServes_, false))
    hangUp();
  else  // no command has succeeded in this session: perhaps the server cannot read this one
    commandFailed();
  for (const auto* name : {"buildtrust", "handshake"})
    if (!isQueued(name)) commands_.push_front({.command = findCommand(name), .parameter = BSONObject::obj()});
}

void RemoteDatabaseX::passAnswerOn(Delivery& answer) {
  const auto done = takeFirst();
  sessionServes_ |= done.command->body != Body::none;
  hangUp();
  if (done.command->name == "getFile" && getFileCallback)
    engine::guarded("getFileCallback",
                    [&] { getFileCallback(done.parameter["fileName"].str(), answer.file); });
  if (answer.body && (!done.command->answer.empty() || done.refused))
    answers.add(std::string(done.command->answer), std::move(*answer.body), done.command->name, done.refused,
                done.syncKey);
}

void RemoteDatabaseX::takeKeys(const Queued& queued, const BSONObject& body) {
  const auto name = queued.command->name;
  const bool success = Answers::isSuccess(body);
  const auto take = [this](const BSONObject& keys) {
    const auto memoryKey = keys["memKey"].n(0);
    d_.aeskey = keys["permKey"].str();
    numberGuard().setKey(memoryKey);
  };
  if (name == "buildtrust") {
    sessionStarted = true;
  } else if (queued.command->repeat == Repeat::newKeys) {
    if (success) take(queued.parameter);
  } else if (name == "login") {
    if (success) take(body["player"]["playerInfo"]);
  } else if (name == "getKeys") {
    if (success)
      take(body);
    else  // the server still has everything that the local files contain
      queue("login", BSONObject::obj({{"username", d_.username}, {"password", d_.password}}));
  }
}

void RemoteDatabaseX::commandFailed() {
  if (!isBusy) return;
  xDebug::logRemoteError("command link: ", currentCommand, " failed");
  hangUp();
  nextRetryTimer_ = networkTimer_ + (allowRetry_ ? settings.retryPause : 0);
  if (!allowRetry_ && !isHeartbeat(currentCommand)) giveBack(takeFirst());
  rearmHeartbeat();

  constexpr int alternating = 3, most = 14;
  ++failedTimes;
  if (failedTimes > most) {
    xDebug::logRemoteError("command link: too many failures, the run ends");
    stop("ServerUnavailable");
  } else if (failedTimes >= alternating) {
    ipv6Force = ipv6Only_ = serverAllowIPV6 && failedTimes % 2 == 0;
    xDebug::logRemote("command link: tries IPv", ipv6Force ? 6 : 4, " after ", failedTimes, " failures");
  }
}

void RemoteDatabaseX::commandInterrupted() {
  xDebug::logRemote("command link: ", currentCommand, " is interrupted");
  hangUp();
  rearmHeartbeat();
}

void RemoteDatabaseX::timedOut() {
  constexpr int mostHandshakes = 5;
  xDebug::logRemoteError("command link: ", currentCommand, " got no answer in time");
  hangUp();
  if (currentCommand != "mia") return;
  if (++handshakeRetry_ > mostHandshakes) {
    xDebug::logRemoteError("command link: the gateway does not answer");
    return stop("MaintenanceHint");
  }
  if (ipv6Only_) settings.gatewayAddr = settings.gatewayIPAddr;
  ipv6Force = ipv6Only_ = !ipv6Only_;
}

void RemoteDatabaseX::leave(bool inHaste) {
  clearCommands();
  onlyFinalHB_ = true;
  allowRetry_ = !inHaste;
}

void RemoteDatabaseX::clearCommands() {
  if (isBusy && !isHeartbeat(currentCommand)) commandInterrupted();
  const auto waiting = std::exchange(commands_, {});
  for (const auto& queued : waiting)
    if (isHeartbeat(queued.command->name))
      commands_.push_back(queued);
    else
      giveBack(queued);
}

void RemoteDatabaseX::hangUp() {
  connection_.reset();
  ++number_;
  isBusy = false;
  timer_ = 0;
}

RemoteDatabaseX::Queued RemoteDatabaseX::takeFirst() {
  auto first = std::move(commands_.front());
  commands_.pop_front();
  return first;
}

void RemoteDatabaseX::refuse() {
  const auto refused = takeFirst();
  const auto& command = *refused.command;
  if (!command.answer.empty() || refused.refused)
    answers.add(std::string(command.answer), refusal(), command.name, refused.refused, refused.syncKey);
  rearmHeartbeat();
}

// Called for a command that will not be sent any more. If it may have reached the server, it counts as done.
void RemoteDatabaseX::giveBack(const Queued& queued) {
  if (queued.refused && !queued.out)
    engine::guarded(queued.command->name, [&] { queued.refused(refusal()); });
}

void RemoteDatabaseX::rearmHeartbeat() const {
  if (isHeartbeat(currentCommand) && heartbeatOver) heartbeatOver();
}

}  // namespace game
