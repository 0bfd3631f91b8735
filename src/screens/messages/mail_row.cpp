#include <array>

#include "data/database.h"
#include "data/lng_manager.h"
#include "data/times.h"
#include "data/typed_text.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "engine/words.h"
#include "rules/cities.h"
#include "rules/messages.h"
#include "ui/amount.h"
#include "ui/badges.h"
#include "ui/rows.h"
#include "ui/tabs.h"

namespace game {
namespace {

// What can fill a placeholder in the text of a letter.
enum class Place : uint8_t { none, rank, moneyRewards, materialRewards, city, winnerName, username, gems };

// Letters whose texts are in the language files; all others bring their own title and content.
struct Kind {
  std::string_view type, key;
  std::array<Place, 3> places{};
};
constexpr Kind kinds[] = {
    {"AcceptInvitation", "MsgAcceptInvitation"},
    {"InvitePlayer", "MsgInvitePlayer"},
    {"PromoteToOfficer", "MsgPromoteToOfficer"},
    {"PromoteToLeader", "MsgPromoteToLeader"},
    {"BroJoined", "MsgBroJoined"},
    {"SoloMission", "MsgSoloMission", {Place::rank}},
    {"BroMission", "MsgBroMission", {Place::rank, Place::moneyRewards, Place::materialRewards}},
    {"CityOccupied", "MsgCityOccupied", {Place::city}},
    {"CityRankRewards", "CityRankRewards", {Place::city}},
    {"BroCityRewards", "BroCityRewards", {Place::winnerName, Place::city}},
    {"BroPurchaseRewards", "BroPurchaseRewards", {Place::username, Place::gems}}};

constexpr std::string_view gemPackages[] = {"small", "mid", "big", "super", "mega"};

// A letter: what it says, and the goods that came with it.
class CtlMessageItem : public GameComponent {
 public:
  SCENE(Text, msgTitle, msgContent, msgTime);
  SCENE(List<Amount>, msgRewards);
  SCENE(Object, claimButton, checkButton, deleteButton);
  ACTIONS(claimRewards, discard);

  void fill(const XSONObject& message);
  void claimRewards();
  void discard() { i->messages->deleteMessageByUMID(umid_); }

 private:
  std::string valueOf(Place place, const XSONObject& message) const;

  std::string umid_;
};
COMPONENT(CtlMessageItem);

// Without room for all attached goods, asks first: the letter can wait, but not longer than it is valid.
void CtlMessageItem::claimRewards() {
  const auto claim = [this, umid = umid_] { i->messages->claimRewards(umid); };
  if (i->messages->hasRoomFor(umid_)) return claim();
  const auto left = std::max<int64_t>(0, i->messages->timeLeft(i->messages->getMessageByUMID(umid_)));
  const auto time = getReadableTime(*i->lng, left / 1000);
  u->ask(text("NoRoomForAll") + "\n" + text("ClaimWithoutRoom", {std::string(engine::trimmed(time))}), this,
         claim);
}

std::string CtlMessageItem::valueOf(Place place, const XSONObject& message) const {
  const auto member = [&](const char* name) { return engine::literal(message[name].str("")); };
  switch (place) {
    case Place::none:
      return "";
    case Place::rank:
      return member("rank");
    case Place::moneyRewards:
      return member("moneyRewards");
    case Place::materialRewards:
      return member("materialRewards");
    case Place::winnerName:
      return member("winnerName");
    case Place::username:
      return member("username");
    case Place::city:
      return i->cities->nameOf(message["ucid"].str(""));
    case Place::gems:
      break;
  }
  std::string name;
  for (const auto package : gemPackages)
    if (message["productID"].str("").find(package) != std::string::npos)
      name = text(std::string(package) + "GemPkgName");
  return name;
}

void CtlMessageItem::fill(const XSONObject& message) {
  umid_ = message["umid"].str("");
  const auto* kind = std::ranges::find(kinds, message["msgType"].str(""), &Kind::type);
  if (kind == std::end(kinds)) {
    const bool isMission = message["msgType"].str("") == "NationMission";
    msgTitle->setText(unescaped(message["title"].str("")));
    msgContent->setText(unescaped(message[isMission ? "msg" : "content"].str("")));
  } else {
    const auto value = [&](size_t k) { return getGreenText(valueOf(kind->places[k], message)); };
    const std::string key(kind->key);
    msgTitle->setText(text(key + "Title"));
    msgContent->setText(text(key + "Content", {value(0), value(1), value(2)}));
  }
  msgTime->setText(getTimeStampText(*i->lng, i->d->serverTime - message["timeStamp"].n(0)));

  constexpr const char* goods[] = {"money", "material", "timeSand", "civilizationRes", "gem", "chest"};
  const auto rewards = message["rewards"];
  const bool isAny = rewards.exists() && rewards.Count() > 0, isClaimed = message["rewardClaimed"].b(false);
  for (size_t k = 0; k < msgRewards.size(); ++k) msgRewards[k]->set(isAny ? rewards[goods[k]].n(0) : 0);
  claimButton->show(isAny && !isClaimed);
  deleteButton->show(!isAny || isClaimed);  // a letter with unclaimed goods can't be deleted
  checkButton->show(isAny && isClaimed && rewards.HasField("chest"));
  get<Image>()->setTint({1, 1, 1, isAny && isClaimed ? 0.7f : 1});
}

// The list of all letters.
class CtlMailPage : public GameComponent {
 public:
  SCENE(Object, messageList, noMessages);
  void eachFrame() override;
};
COMPONENT(CtlMailPage);

void CtlMailPage::eachFrame() {
  auto letters = newestFirst(i->messages->getAllMessages());
  std::erase_if(letters, [](const XSONObject& message) { return message.HasField("hide"); });
  noMessages->show(letters.empty());
  showRows<CtlMessageItem>(messageList, "MailRow", letters);
}

// The screen with letters and reports. Opens at a page with news; if the last open page has some, at that
// one.
class CtlMessageUI : public GameComponent {
 public:
  void shown() override;
};
COMPONENT(CtlMessageUI);

void CtlMessageUI::shown() {
  constexpr std::pair<std::string_view, bool Badges::*> pages[] = {{"mail", &Badges::newMsgReceieved},
                                                                   {"attack", &Badges::newAttackReport},
                                                                   {"defense", &Badges::newDefenseReport}};
  const auto tabs = get<Tabs>();
  std::string_view wanted;
  for (const auto& [page, news] : pages)
    if ((*u->badges).*news && (wanted.empty() || page == tabs->page)) wanted = page;
  if (!wanted.empty()) tabs->openPage(wanted);
}

}  // namespace
}  // namespace game
