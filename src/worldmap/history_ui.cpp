#include "data/database.h"
#include "data/lng_manager.h"
#include "data/numbers.h"
#include "data/times.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "rules/vip.h"
#include "texts/player_texts.h"
#include "ui/pictures.h"
#include "ui/rows.h"
#include "worldmap/battlefields.h"
#include "worldmap/map_texts.h"

namespace game {
namespace {

// A notification from the battlefield, with the player who caused it.
class RTSNotifyItem : public GameComponent {
 public:
  SCENE(Image, msgSenderNation);
  SCENE(Text, msgSenderVIPLv, msgSender, msgContent, msgTime);

  void fill(const XSONObject& notice);
};
COMPONENT(RTSNotifyItem);

// A notification without `playerData` is about the player.
void RTSNotifyItem::fill(const XSONObject& notice) {
  const auto player = notice["playerData"];
  const bool isOwn = !player.exists();
  msgSenderNation->setSprite(getSprite(isOwn ? u->playerTexts->getPlayerNation() : player["nation"].str("")));
  msgSender->setText(engine::literal(isOwn ? u->playerTexts->getPlayerName() : player["username"].str("")));
  const auto vip = isOwn ? i->vip->getVIPLevel() : i->vip->getVIPLevelByPoints(player["vipPoints"].n(0));
  msgSenderVIPLv->setText("VIP " + std::to_string(vip));
  msgContent->setText(notice["content"].str(""));
  msgTime->setText(getTimeStampText(*i->lng, i->d->serverTime - notice["ts"].n(i->d->serverTime)));
}

// A total that the player has won on the battlefield, or a bonus that it gives.
struct Sum {
  std::string picture, title, amount;
};
class MapSum : public GameComponent {
 public:
  SCENE(Image, icon);
  SCENE(Text, title, amount);

  void fill(const Sum& sum) {
    icon->setSprite(sum.picture);
    title->setText(sum.title);
    amount->setText(sum.amount);
  }
};
COMPONENT(MapSum);

// The notifications of the battlefield in the order in which they arrived, beside its totals and bonuses.
class RTSHistoryUI : public GameComponent {
 public:
  SCENE(Object, notificationList, noNews, medals, won, bonuses);

  void eachFrame() override;

 private:
  void showSums(const XSONObject& battlefield);
};
COMPONENT(RTSHistoryUI);

void RTSHistoryUI::eachFrame() {
  const auto battlefield = i->battlefields->active();
  if (!battlefield.exists()) return;
  const auto news = battlefield["notificationArray"];
  showRows<RTSNotifyItem>(notificationList, "RTS/RTSNotifyItem", news);
  noNews->show(news.Count() == 0);
  showSums(battlefield);
}

void RTSHistoryUI::showSums(const XSONObject& battlefield) {
  const auto player = battlefield["player"];
  int64_t held = 0;
  for (const auto& [unused, place] : battlefield["cities"])
    if (place["ownerID"].str("") == i->d->uuid) held += place["points"].n(0);
  showRows<MapSum>(medals, "RTS/MapSum", std::vector<Sum>{{"medal", text("Medal"), getNumberText(held)}});

  std::vector<Sum> totals, percents;
  for (const auto& [type, total] : {std::pair("money", "moneyTotal"),
                                    {"material", "materialTotal"},
                                    {"civilizationRes", "civResTotal"},
                                    {"honor", "honorTotal"}}) {
    const auto sum = player[total];
    const bool isHonor = std::string_view(type) == "honor";
    totals.push_back({getBonusPicture(type), getBonusName(type),
                      !sum.exists() ? "- -"
                      : isHonor     ? threeDecimals(double(sum.n()) / 100)
                                    : getNumberText(sum.n())});
  }
  for (const auto& [type, buff, missing] :
       {std::tuple("atk", "atkBuff", "- -"), {"hp", "hpBuff", "0 %"}, {"speed", "speedBuff", "0 %"}}) {
    const auto percent = player[buff];
    percents.push_back(
        {getBonusPicture(type), getBonusName(type),
         !percent.exists() ? missing : (percent.n() < 0 ? "" : "+") + std::to_string(percent.n()) + " %"});
  }
  showRows<MapSum>(won, "RTS/MapSum", totals);
  showRows<MapSum>(bonuses, "RTS/MapSum", percents);
}

}  // namespace
}  // namespace game
