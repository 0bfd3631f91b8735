#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "data/xson_object.h"

namespace game {

// The address of a server; port 0 when it is not known.
struct Address {
  std::string host;
  int port = 0;
  bool known() const { return port > 0; }
};

// How to reach a server. With `Family::shown`, the client first looks up the host `network`: its addresses
// show whether this machine's network has only IPv6.
struct Route {
  enum class Family { shown, v4, v6 };
  Address server;
  std::string network;
  Family family = Family::shown;
};

// Settings of the link from this build and this machine.
struct LinkSettings {
  std::string gatewayAddr = "127.0.0.1", gatewayIPAddr = "127.0.0.1";
  int gatewayPort = 7001;
  std::string clientVersion = "1.0", activeGoogleID, activeGoogleInternalID;
  std::string defaultServer = "Olympus";                  // its chats carry no server name
  bool ignoreMaintain = false;                            // play although the server is in maintenance
  double retryPause = 3;                                  // seconds after a failed command
  std::function<std::string(std::string_view key)> text;  // in the player's language
};

// The session with the game server: its keys, the addresses of the three links, and what the headers of the
// answers say about the server's state. The screen reads it here.
class Session {
 public:
  explicit Session(LinkSettings settings);

  LinkSettings settings;

  std::string tempkey;  // encrypts the bodies of this run's messages; 16 letters
  std::string sessionID, publicKey;
  std::string run;  // first session id of this run, also after a reconnect: it tells devices apart
  bool sessionStarted = false;  // the server has the key

  Address xioServer, msgServer, rtsServer;  // commands, chat, world map
  bool serverAllowIPV6 = true, ipv6Force = false;
  Route route(const Address& server) const;

  // Whether commands may be sent; if not, the maintenance screen shows `maintenanceMsg`.
  bool globalStatus() const { return globalStatus_; }
  const std::string& maintenanceMsg() const { return maintenanceMsg_; }
  void stop(std::string_view textKey);
  void end(std::string_view textKey);           // like `stop`, whatever the server says later
  void errorControl(const BSONObject& header);  // like `stop`, with a text for the server's error
  bool needUpgrade = false;                     // the server refuses this version; the new one is at:
  std::string lastestURL;

  BSONObject announcement;                                 // the last one, which also says for whom it is
  int64_t announcementVersion = 0, announcementValid = 0;  // its number, and its end by the server's clock
  std::string announcementMsg;
  int refreshHourLeft = 0, refreshMinuteLeft = 0;  // until the server's next refresh

  // Registers a value that the bodies of commands contain. The link registers those that it knows itself, and
  // rules the others: serverName, clientLng, preferLng, vipLevel, vipPoints, gameSettingsVersion, oppUBID,
  // memberRank, memberCount, activeUAID.
  void provide(std::string name, std::function<BSONObject()> value) {
    values_[std::move(name)] = std::move(value);
  }
  BSONObject value(std::string_view name) const;  // throws `MissingField` for unregistered names

  // Takes over the global settings that the header of any answer, on any link, may contain.
  void updateGlobalSettings(const BSONObject& header);

 protected:
  BSONObject header(std::string_view command);
  void allowCommands() {
    globalStatus_ = true;
    ended_ = false;
  }

  // Throws when a member is missing that an answer of its stage must have.
  void applyHeader(const BSONObject& header);
  std::string text(std::string_view key) const;

 private:
  bool globalStatus_ = true, ended_ = false;
  std::string maintenanceMsg_;
  int64_t requests_ = 0;
  std::map<std::string, std::function<BSONObject()>, std::less<>> values_;
};

}  // namespace game
