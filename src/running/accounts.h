#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/account_files.h"
#include "data/xson_object.h"
#include "game/hubs.h"

namespace game {

// The list of servers, the accounts known on this machine, and registration and login.
class Accounts : public GameModule {
 public:
  Accounts();

  const std::string clientLng;  // the system's language, unless this machine's settings name another
  const std::string& activeServerName() const { return activeServerName_; }
  void chooseServer(std::string_view serverName) { activeServerName_ = serverName; }
  const BSONObject& serverList() const { return serverList_; }  // no node until the server has sent it

  std::vector<Account> getAccountListForServer(std::string_view serverName) const;
  bool hasAccountAtServer(std::string_view serverName) const {
    return !getAccountListForServer(serverName).empty();
  }
  void deleteAccount(std::string_view uuid);

  struct Enrolment {
    std::string username, password, invitationCode, nation;
    int64_t longitude = 0, latitude = 0;  // hundredths of a degree
  };
  void autoRegister();  // as a guest
  void enrol(const Enrolment& enrolment);
  void login(std::string_view username, std::string_view password);
  void bindAccount(const Enrolment& enrolment);                           // names a guest's account
  void addAccount(std::string_view username, std::string_view password);  // adds it to this machine
  void setInvitation(std::string_view code);  // code of the friend who invited the player

  // The language that the player chose, or else the system's.
  std::string settleLanguage();
  void chooseLanguage(std::string_view code);  // from the next start on

 private:
  bool belongs(const Account& account, std::string_view serverName) const;
  void enteredCallback(BSONObject answer);
  bool tryNewName();  // logs in with a new name that was never confirmed, if there is one
  void bindAccountSucceeded(BSONObject answer);
  void loginTestCallback(BSONObject answer);
  void setInvitationSucceeded(BSONObject answer);

  BSONObject serverList_;
  std::string activeServerName_;
};

}  // namespace game
