#include "engine/button.h"
#include "engine/image.h"
#include "engine/text.h"
#include "running/accounts.h"
#include "running/startup.h"
#include "ui/marks.h"
#include "ui/rows.h"

namespace game {
namespace {

// A server that the player may enter.
class CtlServerListItem : public GameComponent {
 public:
  SCENE(Image, newIcon, serverIcon);
  SCENE(Text, serverTitle);
  SCENE(Button, enterBtn);
  ACTIONS(enter);

  void fill(const BSONObject& server);
  void enter() {
    if (enterBtn->usable()) i->startup->chooseServer(name_);
  }

 private:
  std::string name_;
};
COMPONENT(CtlServerListItem);

void CtlServerListItem::fill(const BSONObject& server) {
  name_ = server["serverName"].str();
  serverTitle->setText(server[i->accounts->clientLng].str(server["EN"].str("")));
  newIcon->show(server["isNew"].b(false));
  const bool isOpen = server["status"].b(false);
  for (auto& image : {newIcon, serverIcon}) image->setAvailable(isOpen);
  setUsable(*enterBtn, isOpen);
}

// The servers, in the order in which they were sent.
class CtlServerListUI : public GameComponent {
 public:
  SCENE(Object, itemList);
  void shown() override;
  void eachFrame() override { showRows<CtlServerListItem>(itemList, "Objects/ServerListItem", servers_); }

 private:
  std::vector<BSONObject> servers_;
};
COMPONENT(CtlServerListUI);

void CtlServerListUI::shown() {
  servers_.clear();
  for (const auto& [unused, server] : i->accounts->serverList())
    if (!server["hidden"].b(false) || i->accounts->hasAccountAtServer(server["serverName"].str("")))
      servers_.push_back(server);
}

}  // namespace
}  // namespace game
