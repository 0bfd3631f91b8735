#include "server/commands.h"

#include "data/typed_text.h"
#include "engine/log.h"
#include "engine/utf16.h"

namespace game::server {
namespace {

constexpr std::span<const Command> (*subjects[])() = {
    accountCommands,     heartbeatCommands, spendingCommands, battleCommands, rankCommands,
    brotherhoodCommands, councilCommands,   cityCommands,     shopCommands,   mapCommands};

// The first command with an account's password binds the session to that account. A command that changes the
// password also sends the old one, as either may be valid when the command is repeated.
Account& senderOf(World& world, Session& session, const XSONObject& body) {
  const auto uuid = body["uuid"].str("");
  if (session.account.empty()) {
    auto* account = world.accounts.byId(uuid);
    const auto proves = [&](const char* member) { return world.isPassword(*account, body[member].str("")); };
    if (!account || (!proves("password") && !proves("oldPassword"))) throw Refused("authenticationFailed");
    session.account = uuid;
  }
  if (uuid != session.account) throw Refused("authenticationFailed");
  return *world.accounts.byId(uuid);
}

std::string failed(const std::string& reason) {
  return obj({{"request", "failed"}, {"failReason", reason}}).ToString();
}

std::string run(World& world, Session& session, const Command& command, const XSONObject& body) {
  try {
    Request request{world, session, body};
    if (command.who == Who::player) request.sender = &senderOf(world, session, body);
    const auto key = request.sender && body.HasField("syncKey")
                         ? std::string(command.service) + " " + request.text("syncKey", 64)
                         : "";
    if (!key.empty() && request.sender->knows(key)) {
      const auto kept = request.sender->answerTo(key);
      auto answer = kept.exists() ? kept.clone() : success();
      if (answer.HasField("password")) answer.SetField("password", body["password"].str());
      return answer.ToString();
    }
    if (request.sender) {
      // A device that another one has replaced is refused, as the other one would not learn what it does.
      // Heartbeats check this themselves: the first one of a run makes its device the playing one. Retries
      // were answered above, as a refusal would refund the price of what was carried out.
      const auto run = body.HasField("sessionID") ? request.run() : session.run;
      if (command.service != "Heartbeat" && !run.empty() && request.sender->run() != run)
        throw Refused("multiLogin");
    }
    const auto answer = command.answer(request);
    if (!key.empty()) {
      if (body.HasField("reduceData")) engine::guarded("server: a price", [&] { takePrice(request); });
      if (body["openOrder"].IsObject()) {
        engine::guarded("server: an order", [&] { bookCounters(request); });
        request.sender->addOpenOrder(request.text("syncKey"), body["openOrder"]);
      }
      request.sender->keepAnswer(key, answer, world.now());
    }
    return answer.ToString();
  } catch (const Refused& refusal) {
    return failed(refusal.what());
  } catch (const MissingField& fault) {
    engine::log().info("server: " + std::string(command.service) + ": " + fault.what());
    return failed("invalidData");
  }
}

std::string answerTo(World& world, Session& session, const XSONObject& body) {
  const auto* command = findCommand(body);
  if (!command) return failed("unknownCommand");
  if (command->repeats == Repeats::run) return run(world, session, *command, body);
  auto text = body.ToString();
  auto& once = session.once;
  if (once.body == text) return once.answer;
  once.answer = run(world, session, *command, body);
  once.body = std::move(text);
  return once.answer;
}

}  // namespace

std::string Request::run() const {
  for (const auto* name : {"heartbeatInitSession", "sessionID"})
    if (body.HasField(name)) return text(name, 64);
  return session.id;
}

std::string Request::text(std::string_view name, size_t most) const {
  const auto& text = body[name].str();
  if (text.size() > most) throw Refused("invalidData");
  return text;
}

std::string Request::typed(std::string_view name) const {
  const auto typed = text(name);
  const auto isWrong = [](unsigned char c) { return c < 0x20 || c == 0x7F || c == '"' || c == '\\'; };
  if (typed.empty() || engine::utf16Length(typed) > longestName || std::ranges::any_of(typed, isWrong))
    throw Refused("invalidData");
  return typed;
}

XSONObject success(Fields members) {
  auto answer = obj({{"request", "success"}});
  add(answer, members);
  return answer;
}

const Command* findCommand(const XSONObject& body) {
  auto service = std::string_view(body["serviceClass"].str());
  if (!service.starts_with("Service")) return nullptr;
  service.remove_prefix(7);
  for (const auto subject : subjects)
    for (const auto& command : subject())
      if (command.service == service &&
          (command.operation.empty() || command.operation == body["mode"].str("") ||
           command.operation == body["cmd"].str("")))
        return &command;
  return nullptr;
}

std::string carryOut(World& world, Session& session, const XSONObject& body) {
  auto answer = answerTo(world, session, body);
  world.store.save();  // also after a retry: the first save may have failed
  return answer;
}

}  // namespace game::server
