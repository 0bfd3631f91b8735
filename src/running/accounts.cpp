#include "running/accounts.h"

#include "data/database.h"
#include "data/lng_manager.h"
#include "engine/log.h"
#include "net/active_x.h"
#include "net/remote_database_x.h"
#include "rules/brotherhood.h"
#include "rules/city_lists.h"
#include "rules/sync.h"
#include "running/leaving.h"
#include "running/startup.h"
#include "ui/wait.h"

namespace game {
namespace {

BSONObject parameter(const Accounts::Enrolment& enrolment) {
  return BSONObject::obj({{"username", enrolment.username},
                          {"password", enrolment.password},
                          {"invitationCode", enrolment.invitationCode},
                          {"nation", enrolment.nation},
                          {"longitude", enrolment.longitude},
                          {"latitude", enrolment.latitude}});
}

}  // namespace

Accounts::Accounts() : clientLng(i->lng->lngName()) {
  auto& answers = i->r->answers;
  answers.on("getServerListSucceeded", [this](BSONObject answer) {
    if (!Answers::isSuccess(answer)) return;
    serverList_ = answer["serverList"];
    if (serverList_.Count() > 0) i->r->settings.defaultServer = serverList_[0]["serverName"].str();
  });
  for (auto name : {"registerSucceeded", "autoRegisterSucceeded", "loginSucceeded"})
    answers.on(name, this, &Accounts::enteredCallback);
  answers.onSuccess("bindAccountSucceeded", this, &Accounts::bindAccountSucceeded);
  answers.onSuccess("loginTestCallback", this, &Accounts::loginTestCallback);
  answers.onSuccess("setInvitationSucceeded", this, &Accounts::setInvitationSucceeded);
  i->r->provide("serverName", [this] { return activeServerName_; });
  i->r->provide("preferLng", [this] { return i->lng->lngName(); });
  i->r->provide("clientLng", [this] { return clientLng; });
}

bool Accounts::belongs(const Account& account, std::string_view serverName) const {
  if (!account.serverName.empty()) return account.serverName == serverName;
  return serverName.empty() || serverName == i->r->settings.defaultServer;
}

std::vector<Account> Accounts::getAccountListForServer(std::string_view serverName) const {
  auto accounts = i->d->accounts.all();
  std::erase_if(accounts, [&](const Account& account) { return !belongs(account, serverName); });
  return accounts;
}

void Accounts::deleteAccount(std::string_view uuid) { i->d->accounts.remove(uuid); }

void Accounts::autoRegister() { u->wait->send("autoRegister"); }

void Accounts::enrol(const Enrolment& enrolment) { u->wait->send("register", parameter(enrolment)); }

void Accounts::login(std::string_view username, std::string_view password) {
  u->wait->send("login", BSONObject::obj({{"username", username}, {"password", password}}));
}

void Accounts::addAccount(std::string_view username, std::string_view password) {
  u->wait->send("loginTest", BSONObject::obj({{"username", username}, {"password", password}}),
                i->r->answers.tellWhy("authenticationFailed"));
}

void Accounts::enteredCallback(BSONObject answer) {
  if (!Answers::isSuccess(answer)) {
    if (i->phase == Phase::loading && tryNewName()) return;
    i->leaving->showErrorInfo(answer);
  } else if (engine::guarded("the player's data", [&] { i->startup->enter(answer["player"]); })) {
    return;
  } else {
    u->say("unknownError", Tone::bad);
  }
  i->startup->refused();
}

// If the answer gets lost, the server may know the player only by the new name: so both names are stored
// until the answer has come.
void Accounts::bindAccount(const Enrolment& enrolment) {
  engine::guarded("account file", [&] {
    i->d->accounts.write({.uuid = i->d->uuid,
                          .username = i->d->username,
                          .password = i->d->password,
                          .serverName = activeServerName_,
                          .newUsername = enrolment.username,
                          .newPassword = enrolment.password});
  });
  // If the game is killed before the answer, the next start loads the server's tree: so that has to be new.
  i->sync->heartbeat();
  u->wait->send("bindAccount", parameter(enrolment), [this](const BSONObject& answer) {
    i->leaving->showErrorInfo(answer);
    i->d->writeAuthToFile(activeServerName_);
  });
}

bool Accounts::tryNewName() {
  const auto account = i->d->accounts.read(i->d->uuid);
  if (!account || account->newUsername.empty() || account->newUsername == i->d->username) return false;
  i->d->rename(account->newUsername, account->newPassword);
  login(account->newUsername, account->newPassword);
  return true;
}

void Accounts::bindAccountSucceeded(BSONObject answer) {
  const auto username = answer["username"].str(), password = answer["password"].str(),
             nation = answer["nation"].str();
  const bool isAuto = answer["isAuto"].b(false);
  const auto longitude = answer["longitude"].n(), latitude = answer["latitude"].n();
  auto playerInfo = i->d->db["playerInfo"], location = playerInfo["location"];
  location.SetField("longitude", longitude);
  location.SetField("latitude", latitude);
  i->brotherhood->renameMember(username, nation);
  playerInfo.SetField("nation", nation);
  playerInfo.SetField("isAuto", isAuto);
  if (const auto code = answer["invitationCode"]; code.exists())
    i->d->db["interact"].SetField("invitationCode", code.str());
  i->cityLists->updateCityCacheOnLocationChange();
  i->d->rename(username, password);
  i->d->writeAuthToFile(activeServerName_);
  i->d->syncLocalDB();
  if (i->a.made()) i->a->closeConnection();  // it reconnects by itself, with the chats of the new nation
  u->say("BindSuccess", Tone::good);
}

// Also updates an account that is known here: its name or password may have changed.
void Accounts::loginTestCallback(BSONObject answer) {
  i->d->accounts.write(
      {answer["uuid"].str(), answer["username"].str(), answer["password"].str(), activeServerName_});
  i->leaving->logoutGame();
}

void Accounts::setInvitation(std::string_view code) {
  if (code.empty()) return u->say("InvitationInputHint", Tone::bad);
  i->r->queue("setInvitation", BSONObject::obj({{"invitationCode", code}}),
              i->r->answers.tellWhy("InvitationRefused"));
}

void Accounts::setInvitationSucceeded(BSONObject answer) {
  i->d->db["interact"].SetField("invitationCode", answer["invitationCode"].str());
  u->say("InvitationActivated", Tone::good);
}

std::string Accounts::settleLanguage() {
  auto playerInfo = i->d->db["playerInfo"];
  playerInfo.AddField("preferLng", clientLng);
  return playerInfo["preferLng"].str();
}

void Accounts::chooseLanguage(std::string_view code) {
  i->d->db["playerInfo"].SetField("preferLng", code);
  i->d->syncLocalDB();
  u->say("LngChanged", Tone::good);
}

}  // namespace game
