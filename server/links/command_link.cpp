#include "server/links/command_link.h"

#include "engine/log.h"
#include "server/commands.h"
#include "server/sample/cities.h"

namespace game::server {
namespace {

std::string error() { return encodeFrame(obj({{"c", "error"}}), ""); }

class CommandConnection : public Connection {
 public:
  CommandConnection(CommandDesk& desk, asio::ip::tcp::socket socket)
      : Connection(std::move(socket)), desk_(desk) {}

 private:
  void received(std::string_view bytes) override {
    frames_.feed(bytes);
    while (const auto frame = frames_.next()) send(desk_.answer(*frame, address()));
  }

  CommandDesk& desk_;
  FrameReader frames_;
};

}  // namespace

CommandDesk::CommandDesk(World& world)
    : world_(world),
      futureKeyPair_(std::async(std::launch::async, [] { return std::make_unique<RsaKey>(); })) {
  constexpr const char* name = "file_key.json";
  auto kept = world.store.read(name);
  if (kept["key"].str("").size() != 16) world.store.put(name, kept = obj({{"key", randomKey()}}));
  fileKey_ = kept["key"].str();
  for (const auto& [file, json] : dataFiles()) files_[file] = aesEncrypt(gzip(json), fileKey_);
}

const RsaKey& CommandDesk::keyPair() {
  if (!keyPair_) keyPair_ = futureKeyPair_.get();
  return *keyPair_;
}

XSONObject CommandDesk::header(std::string_view stage, const std::string& address) const {
  const auto at = [&](uint16_t port) { return address + "@" + std::to_string(port); };
  auto header = obj({{"c", stage},
                     {"xioServerURI", at(port)},
                     {"msgServerURI", at(chatPort)},
                     {"rtsServerURI", at(mapPort)}});
  if (globalSettings.exists()) header.SetField("globalSettings", globalSettings.clone());
  return header;
}

std::string CommandDesk::answer(const Frame& frame, const std::string& address) {
  world_.schedule.runDue();
  try {
    const auto stage = frame.header["c"].str("");
    if (stage == "mia") return encodeFrame(header(stage, address), "");
    if (stage == "bluemoon") return openSession(frame.header, address);
    if (stage == "sandbird") return takeKey(frame.header, address);
    if (stage == "bluebird") return carry(frame, address);
  } catch (const MissingField& fault) {
    engine::log().info(std::string("server: unreadable header: ") + fault.what());
  }
  return error();
}

std::string CommandDesk::openSession(const XSONObject& request, const std::string& address) {
  const auto& wanted = world_.options.latestVersion;
  const bool isAllowed = wanted.empty() || request["v"].str("") == wanted;
  auto answer = header("bluemoon", address);
  add(answer, {{"sessionID", sessions_.open(world_.now()).id},
               {"xmlPubicKey", keyPair().publicXml()},
               {"versionAllow", isAllowed},
               {"allowIPV6", false}});
  if (!isAllowed) answer.SetField("lastestURL", world_.options.latestUrl);
  return encodeFrame(answer, "");
}

std::string CommandDesk::takeKey(const XSONObject& request, const std::string& address) {
  auto* session = sessions_.find(request["i"].str(), world_.now());
  const auto wrapped = fromBase64(request["r"].str());
  const auto key = wrapped ? keyPair().decrypt(*wrapped) : std::nullopt;
  if (!session || !key || key->size() != 16) return error();
  if (session->key != *key) session->account.clear();  // with a new key, the password must be proved again
  session->key = *key;
  auto body =
      success({{"svrkey", int64_t(std::hash<std::string>()(fileKey_) & 0xFFFFFFFF)}, {"fileKey", fileKey_}});
  for (const auto& [name, bytes] : files_) body.SetField(name + "MD5", md5(bytes));
  return encodeFrame(header("sandbird", address), encodeBody(body, session->key));
}

std::string CommandDesk::carry(const Frame& frame, const std::string& address) {
  auto* session = sessions_.find(frame.header["i"].str(), world_.now());
  if (!session || session->key.empty()) return error();
  const auto body = decodeRequest(frame.body, session->key);
  if (!body) return error();
  // The client has given this request up and sent later ones: its data is older than theirs.
  const auto number = frame.header["n"].n(session->lastRequest + 1);
  if (number <= session->lastRequest) return error();
  session->lastRequest = number;
  auto head = header("bluebird", address);
  if ((*body)["serviceClass"].str("") == "ServiceGetFile") {
    const auto file = files_.find((*body)["fileName"].str());
    if (file == files_.end())
      return encodeFrame(head, encodeBody(obj({{"request", "failed"}}), session->key));
    add(head, {{"b", 1}, {"fileName", file->first}});
    return encodeFrame(head, file->second);
  }
  return encodeFrame(head, encodeBody(std::string_view(carryOut(world_, *session, *body)), session->key));
}

std::shared_ptr<Connection> makeCommandConnection(CommandDesk& desk, asio::ip::tcp::socket socket) {
  return std::make_shared<CommandConnection>(desk, std::move(socket));
}

}  // namespace game::server
