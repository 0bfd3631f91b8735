#include "net/session.h"

#include <charconv>

#include "data/ciphers.h"
#include "engine/log.h"
#include "net/frame.h"

namespace game {
namespace {

// "host@port"
Address addressFrom(const std::string& uri) {
  const auto at = uri.find('@');
  if (at == 0 || at == uri.npos) throw BadFrame("no address: " + uri);
  Address address{uri.substr(0, at)};
  const auto* end = uri.data() + uri.size();
  const auto [stop, error] = std::from_chars(uri.data() + at + 1, end, address.port);
  if (stop != end || error != std::errc() || address.port < 0 || address.port > 65535)
    throw BadFrame("no port: " + uri);
  return address;
}

// An empty text leaves the old address.
void follow(Address& address, const std::string& uri) {
  if (!uri.empty()) address = addressFrom(uri);
}

std::string_view stageOf(std::string_view command) {
  if (command == "mia") return "mia";
  if (command == "handshake") return "bluemoon";
  if (command == "buildtrust") return "sandbird";
  return "bluebird";
}

}  // namespace

Session::Session(LinkSettings settings) : settings(std::move(settings)) {}

BSONObject Session::value(std::string_view name) const {
  const auto found = values_.find(name);
  if (found == values_.end()) throw MissingField("nobody provides \"" + std::string(name) + "\"");
  return found->second();
}

Route Session::route(const Address& server) const {
  using enum Route::Family;
  return {server, settings.gatewayAddr, !ipv6Force ? shown : serverAllowIPV6 ? v6 : v4};
}

std::string Session::text(std::string_view key) const {
  return settings.text ? settings.text(key) : std::string(key);
}

void Session::stop(std::string_view textKey) {
  globalStatus_ = false;
  maintenanceMsg_ = text(textKey);
}

void Session::end(std::string_view textKey) {
  stop(textKey);
  ended_ = true;
}

void Session::errorControl(const BSONObject& header) {
  stop(header["failReason"].str("") == "internalError" ? "InvalidData" : "UnknownErrorRestart");
}

BSONObject Session::header(std::string_view command) {
  auto header = BSONObject::obj();
  addRandomSegment(header);
  const auto put = [&](std::string_view name, BSONObject value) {
    header.SetField(name, std::move(value));
    addRandomSegment(header);
  };
  const auto stage = stageOf(command);
  put("c", stage);
  put("org", settings.gatewayAddr);
  if (stage == "sandbird" || stage == "bluebird") put("i", sessionID);
  if (command == "getFile") put("b", 1);
  put("n", ++requests_);  // the server ignores a request that arrives after a later one
  put("v", settings.clientVersion);
  if (stage == "bluemoon") {
    put("platform", "Android");
    put("storeID", settings.activeGoogleID);
    put("internalID", settings.activeGoogleInternalID);
  }
  if (stage == "sandbird") {
    const auto wrapped = rsaEncrypt(tempkey, publicKey);
    if (!wrapped) throw BadFrame("the server's public key cannot be read");
    put("r", toBase64(*wrapped));
  }
  return header;
}

void Session::applyHeader(const BSONObject& header) {
  updateGlobalSettings(header);
  const auto& stage = header["c"].str();
  if (stage == "mia") {
    const auto uri = header["xioServerURI"].str();
    follow(msgServer, header["msgServerURI"].str());
    if (uri.empty()) return stop("MaintenanceHint");
    xioServer = addressFrom(uri);
    globalStatus_ = !ended_;
  } else if (stage == "bluemoon") {
    sessionID = header["sessionID"].str();
    if (run.empty()) run = sessionID;
    publicKey = header["xmlPubicKey"].str();
    if (const auto allowed = header["versionAllow"]; allowed.exists()) {
      serverAllowIPV6 = header["allowIPV6"].b(serverAllowIPV6);
      if (!allowed.b()) {
        lastestURL = header["lastestURL"].str(lastestURL);
        needUpgrade = true;
        return stop("ClientVersionError");
      }
    }
    xioServer = addressFrom(header["xioServerURI"].str());
    follow(msgServer, header["msgServerURI"].str());
  } else if (stage == "sandbird" || stage == "bluebird") {
    serverAllowIPV6 = header["allowIPV6"].b(serverAllowIPV6);
    xioServer = addressFrom(header["xioServerURI"].str());
    follow(msgServer, header["msgServerURI"].str(""));
    follow(rtsServer, header["rtsServerURI"].str(""));
  }
}

void Session::updateGlobalSettings(const BSONObject& header) {
  const auto settingsNow = header["globalSettings"];
  if (!settingsNow.exists()) return;
  engine::guarded("global settings", [&] {
    if (const auto news = settingsNow["announcement"]; news.exists()) {
      announcement = news;
      announcementVersion = announcement["announcementVersion"].n();
      announcementValid = announcement["announcementValid"].n();
      const auto preferred = value("preferLng").str("");
      const auto language = preferred.empty() ? value("clientLng").str("") : preferred;
      announcementMsg =
          announcement["announcementMsg" + language].str(announcement["announcementMsgEN"].str(""));
    }
    if (!settings.ignoreMaintain && !ended_) {
      globalStatus_ = settingsNow["globalStatus"].b();
      if (!globalStatus_) {
        maintenanceMsg_ = text("MaintenanceGlobalStatus");
        const auto hours = settingsNow["maintainHours"];
        const auto place = maintenanceMsg_.find("[1]");
        if (place != maintenanceMsg_.npos)
          maintenanceMsg_.replace(place, 3,
                                  !hours.exists()    ? "3"
                                  : hours.IsNumber() ? std::to_string(hours.n())
                                                     : hours.str());
      }
    }
    if (const auto hours = settingsNow["refreshHourLeft"]; hours.exists()) {
      refreshHourLeft = int(hours.n());
      refreshMinuteLeft = int(settingsNow["refreshMinuteLeft"].n());
    }
  });
}

}  // namespace game
