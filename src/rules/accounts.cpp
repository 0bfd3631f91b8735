#include "rules/accounts.h"

#include "data/database.h"
#include "data/lng_manager.h"
#include "net/remote_database_x.h"
#include "rules/brotherhood.h"
#include "rules/leaving.h"
#include "rules/startup.h"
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

Accounts::Accounts() {
  auto& answers = i->r->answers;
  answers.on("getServerListSucceeded", [this](BSONObject answer) {
    if (answer["request"].str("") == "success") serverList_ = answer["serverList"];
  });
  for (auto name : {"registerSucceeded", "autoRegisterSucceeded", "loginSucceeded"})
    answers.on(name, this, &Accounts::enteredCallback);
  answers.on("bindAccountSucceeded", this, &Accounts::bindAccountSucceeded);
  answers.on("loginTestCallback", this, &Accounts::loginTestCallback);
  i->r->provide("serverName", [this] { return activeServerName; });
  i->r->provide("preferLng", [this] { return i->lng->lngName(); });
  i->r->provide("clientLng", [this] { return i->lng->lngName(); });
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

void Accounts::autoRegister() {
  u->wait->waiting = true;
  i->r->queue("autoRegister");
}

void Accounts::enrol(const Enrolment& enrolment) {
  u->wait->waiting = true;
  i->r->queue("register", parameter(enrolment));
}

void Accounts::login(std::string_view username, std::string_view password) {
  u->wait->waiting = true;
  i->r->queue("login", BSONObject::obj({{"username", username}, {"password", password}}));
}

void Accounts::addAccount(std::string_view username, std::string_view password) {
  u->wait->waiting = true;
  i->r->queue("loginTest", BSONObject::obj({{"username", username}, {"password", password}}));
}

void Accounts::enteredCallback(BSONObject answer) {
  if (answer["request"].str("") == "success") return i->startup->enter(answer["player"]);
  u->wait->waiting = false;
  i->leaving->showErrorInfo(answer);
  i->startup->refused();
}

void Accounts::bindAccount(const Enrolment& enrolment) {
  u->wait->waiting = true;
  i->r->queue("bindAccount", parameter(enrolment));
}

void Accounts::bindAccountSucceeded(BSONObject answer) {
  u->wait->waiting = false;
  if (answer["request"].str("") != "success") return i->leaving->showErrorInfo(answer);

  const auto username = answer["username"].str(), password = answer["password"].str(),
             nation = answer["nation"].str();
  auto playerInfo = i->d->db["playerInfo"];
  i->brotherhood->renameMember(username, nation);
  playerInfo.SetField("username", username);
  playerInfo.SetField("password", password);
  playerInfo.SetField("nation", nation);
  playerInfo.SetField("isAuto", answer["isAuto"].b());
  for (auto side : {"longitude", "latitude"}) playerInfo["location"].SetField(side, answer[side].n());
  i->d->username = username;
  i->d->password = password;
  i->d->writeAuthToFile(activeServerName);
  i->d->syncLocalDB();
  u->toast(i->lng->getLocalizedText("BindSuccess"), "green");
}

void Accounts::loginTestCallback(BSONObject answer) {
  u->wait->waiting = false;
  if (answer["request"].str("") != "success")
    return u->toast(i->lng->getLocalizedText("authenticationFailed"), "red");
  i->d->accounts.write(
      {answer["uuid"].str(), answer["username"].str(), answer["password"].str(), activeServerName});
  i->leaving->logoutGame();
}

std::string Accounts::settleLanguage() {
  auto playerInfo = i->d->db["playerInfo"];
  playerInfo.AddField("preferLng", i->lng->lngName());
  return playerInfo["preferLng"].str();
}

}  // namespace game
