#include "engine/markup.h"
#include "engine/text.h"
#include "running/accounts.h"
#include "running/startup.h"
#include "ui/rows.h"

namespace game {
namespace {

// A player who is known on this machine.
class CtlAccountChoose : public GameComponent {
 public:
  SCENE(Text, username);
  ACTIONS(login, deleteData);

  void fill(const Account& account) {
    uuid_ = account.uuid;
    username->setText(engine::literal(account.username));
  }
  void login() { i->startup->openAccount(uuid_); }
  void deleteData() {
    i->accounts->deleteAccount(uuid_);
    object().call("read");
  }

 private:
  std::string uuid_;
};
COMPONENT(CtlAccountChoose);

// The accounts of the chosen server, when there are several.
class CtlAccountUI : public GameComponent {
 public:
  SCENE(Object, accountsList);
  ACTIONS(read);

  void shown() override { read(); }
  void eachFrame() override { showRows<CtlAccountChoose>(accountsList, "Objects/AccountItem", accounts_); }
  void read() { accounts_ = i->accounts->getAccountListForServer(i->accounts->activeServerName()); }

 private:
  std::vector<Account> accounts_;  // as stored on this machine
};
COMPONENT(CtlAccountUI);

}  // namespace
}  // namespace game
