#include <algorithm>
#include <vector>

#include "data/database.h"
#include "data/lng_manager.h"
#include "data/times.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/input_field.h"
#include "engine/markup.h"
#include "engine/scene.h"
#include "engine/text.h"
#include "rules/brotherhood.h"
#include "rules/chat.h"
#include "rules/vip.h"
#include "texts/brotherhood_texts.h"
#include "ui/marks.h"
#include "ui/pictures.h"
#include "ui/rows.h"
#include "ui/tabs.h"

namespace game {
namespace {

struct Said {
  Chat chat;
  BSONObject message;
  bool isTranslated;
};

std::string idOf(const BSONObject& message) {
  std::string id;
  for (const auto* member : {"TS", "SenderID", "Content"})
    id += message[member].exists() ? message[member].ToString() : "-";
  return id;
}

// A chat message, its sender and its time. Messages come from other machines: any member may be missing.
class ChatLine : public GameComponent {
 public:
  SCENE(Image, card, msgSenderNation);
  SCENE(Object, vipPanel);
  SCENE(Text, msgSender, msgSenderVIPLv, msgSenderTitle, msgContent, msgTime);

  std::string id;  // of the message
  void fill(const Said& said);
};
COMPONENT(ChatLine);

void ChatLine::fill(const Said& said) {
  constexpr int64_t badgeFrom = 4;
  const auto& [chat, message, isTranslated] = said;
  const auto member = [&message = message](const char* name) { return message[name].str(""); };
  const auto nation = member("SenderNation"), sender = member("SenderID");
  const auto vipLv = std::clamp<int64_t>(message["SenderVIPLv"].n(1), 1, Vip::highest);
  msgSenderNation->setSprite(getSprite(nation));
  msgSender->setText(engine::literal(member("SenderName")));
  vipPanel->show(vipLv >= badgeFrom);
  msgSenderVIPLv->setText(std::to_string(vipLv));
  msgSenderTitle->setText(chat == Chat::brotherhood ? u->brotherhoodTexts->getBroMemberTitle(sender) : "");
  msgTime->setText(getTimeStampText(*i->lng, i->d->serverTime - message["TS"].n(i->d->serverTime)));
  msgContent->setText(
      engine::literal(message[isTranslated ? "translatedContent" : "Content"].str(member("Content"))));
  msgContent->setColour(engine::colourNamed(i->vip->isVIPChatSpecialByLv(int(vipLv)) ? "rose" : "ivory"));
  setChosen(*card, sender == i->d->uuid);
}

// One chat channel: an input field, and below it the messages, newest first.
//
//   <use template="ChatPanel" name="hallChat" channel="Brotherhood"/>
class ChatPanel : public GameComponent {
 public:
  SCENE(std::string, channel);
  SCENE(bool, isOnMap);  // messages there are free
  SCENE(InputField, msgInput);
  SCENE(Button, sendButton);
  SCENE(Object, gemSign, messageList, noWords);
  SCENE(Text, sendCountdown);
  SCENE_MAYBE(Object, chatTranslation);  // shown while this panel is open, if the scene has one
  SCENE_MAYBE(Image, translationSwitch);
  ACTIONS(sendMessage, sendAndGoOn, switchTranslationStatus, tellLimit);

  void created() override;
  void shown() override {
    offerTranslation(true);
    i->chat->translateAgain();
  }
  void hidden() override { offerTranslation(false); }
  void eachFrame() override;
  void sendMessage();
  void sendAndGoOn();  // sends, and keeps editing
  void tellLimit() { u->say("MsgMax100", Tone::bad); }
  void switchTranslationStatus() { showTranslated_ = !showTranslated_; }

 private:
  void offerTranslation(bool isOffered) {
    if (chatTranslation) chatTranslation->show(isOffered);
  }
  int64_t getPrice() const { return isOnMap ? 0 : i->chat->getPrice(chat_); }  // of the next message, in gems
  void showPrice();

  Chat chat_{};
  bool showTranslated_ = true;
};
COMPONENT(ChatPanel);

void ChatPanel::created() {
  constexpr std::pair<std::string_view, Chat> channels[] = {
      {"Brotherhood", Chat::brotherhood}, {"Nation", Chat::nation}, {"World", Chat::world}};
  for (const auto& [name, chat] : channels)
    if (channel == name) chat_ = chat;
}

void ChatPanel::eachFrame() {
  showPrice();
  const bool isTranslated = chat_ == Chat::world && showTranslated_;
  if (isTranslated) i->chat->translate();
  if (translationSwitch) translationSwitch->setSprite(showTranslated_ ? "toggle_on" : "toggle_off");
  const auto& messages = i->a->channel(chat_).msgReceived;
  std::vector<std::pair<std::string, Said>> lines;
  for (int k = messages.Count() - 1; k >= 0; --k)
    lines.emplace_back(idOf(messages[k]), Said{chat_, messages[k], isTranslated});
  noWords->show(lines.empty());
  showEach<ChatLine>(messageList, "ChatLine", lines);
}

// Shows the price of the next message, or how many free ones are left.
void ChatPanel::showPrice() {
  i->chat->checkChatReset();
  const auto price = getPrice();
  const bool isCounted = !isOnMap && chat_ != Chat::brotherhood;
  gemSign->show(price > 0);
  sendButton->get<Text>()->setText(price > 0 ? std::to_string(price) : text("BtnSend"));
  setUsable(*sendButton, i->d->db["playerInfo"]["gem"].n() >= price);
  sendCountdown->show(isCounted);
  sendCountdown->setText(price > 0 ? text("NoFreeWords")
                                   : text("FreeWords", {std::to_string(i->chat->getFreeChatCount(chat_))}));
}

void ChatPanel::sendMessage() {
  const auto words = msgInput->text();
  if (isOnMap ? i->chat->sayOnMap(words) : i->chat->say(chat_, words)) msgInput->setText("");
}
void ChatPanel::sendAndGoOn() {
  if (!msgInput->text().empty())  // a held Enter key repeats, on the field that is empty by then
    getPrice() > 0 ? u->say("NoFreeWords", Tone::bad) : sendMessage();
  msgInput->edit();
}

// The screen with all three chats; opens at the world's. The brotherhood's tab is grey for players who are in
// none.
class CtlChatUI : public GameComponent {
 public:
  SCENE(Button, brotherhoodTab);

  void shown() override { object().call("openPage", "world"); }
  void eachFrame() override {
    const bool isMember = i->brotherhood->isPlayerInBrotherhood();
    setUsable(*brotherhoodTab, isMember);
    if (!isMember && get<Tabs>()->page == "brotherhood") object().call("openPage", "world");
  }
};
COMPONENT(CtlChatUI);

}  // namespace
}  // namespace game
