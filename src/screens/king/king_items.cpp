#include <algorithm>

#include "data/database.h"
#include "data/name_lists.h"
#include "engine/button.h"
#include "engine/log.h"
#include "engine/text.h"
#include "game/hubs.h"
#include "rules/king.h"
#include "texts/inventory_texts.h"
#include "ui/amount_chooser.h"
#include "ui/item_tile.h"
#include "ui/marks.h"
#include "ui/rows.h"

namespace game {
namespace {

// One of the king's goods, in one quality. Stones have no quality.
struct KingGood {
  std::string type;  // what they are for: "policy" or "equipment"; or "sceptre"
  std::string id, quality = {};

  std::string kind() const { return type == "sceptre" ? type : type + "Item"; }
};

// The panel to exchange goods for the same ones of another quality: many of a low quality for one of a
// higher, or the reverse.
class CtlKingItemExchangeUI : public GameComponent {
 public:
  SCENE(ItemTile, pile);
  SCENE(Text, itemName);
  SCENE(Object, itemList);
  SCENE(AmountChooser, count);

  KingGood good{"policy", "wood", "White"};

  void shown() override { count->reset(); }
  void eachFrame() override;
  void exchange(std::string_view quality);
};

struct ExchangeTarget {
  CtlKingItemExchangeUI* exchange;
  std::string quality;
};

// A quality that the chosen goods can be exchanged for, and how many of it the player would get.
class CtlKingItemExchangeTarget : public GameComponent {
 public:
  SCENE(ItemTile, tile);
  SCENE(Button, exchangeButton);
  ACTIONS(exchange);

  void fill(const ExchangeTarget& target);
  void exchange() { target_.exchange->exchange(target_.quality); }

 private:
  ExchangeTarget target_{};
};
COMPONENT(CtlKingItemExchangeTarget);

void CtlKingItemExchangeTarget::fill(const ExchangeTarget& target) {
  target_ = target;
  const auto& good = target.exchange->good;
  const auto trade =
      i->king->getExchangeEstimate(good.type, good.quality, target.exchange->count->amount(), target.quality);
  tile->fill(u->inventoryTexts->getLook(good.kind(), good.id, target.quality).tile(trade.given));
  setUsable(*exchangeButton, trade.given > 0);
}

COMPONENT(CtlKingItemExchangeUI);

void CtlKingItemExchangeUI::eachFrame() {
  const auto owned = i->king->getStock(good.type, good.id, good.quality);
  const auto look = u->inventoryTexts->getLook(good.kind(), good.id, good.quality);
  pile->fill(look.tile(owned));
  itemName->setText(look.name);
  count->setMost(owned);
  count->setUsable(owned > 0);
  std::vector<ExchangeTarget> targets;
  for (const auto& quality : qualities)
    if (quality != good.quality) targets.push_back({this, quality});
  showRows<CtlKingItemExchangeTarget>(itemList, "KingItemExchangeTarget", targets);
}

void CtlKingItemExchangeUI::exchange(std::string_view quality) {
  if (!i->king->exchangeItem(good.type, good.id, good.quality, count->amount(), quality)) return;
  u->say("ExchangeSucceeded", Tone::good);
  u->close("kingItemExchangeUI");
}

struct KingItemShown {
  KingGood good;
  CtlKingItemExchangeUI* exchange;
};

class CtlKingItem : public GameComponent {
 public:
  SCENE(ItemTile, tile);
  SCENE(Text, itemName);
  ACTIONS(openExchangeUI);

  void fill(const KingItemShown& item) {
    item_ = item;
    const auto& good = item.good;
    const auto look = u->inventoryTexts->getLook(good.kind(), good.id, good.quality);
    tile->fill(look.tile(i->king->getStock(good.type, good.id, good.quality)));
    itemName->setText(look.name);
  }
  void openExchangeUI() {
    if (item_.good.quality.empty()) return u->say("CantExchangeItem", Tone::bad);
    item_.exchange->good = item_.good;
    u->openOver("kingItemExchangeUI");
  }

 private:
  KingItemShown item_{};
};
COMPONENT(CtlKingItem);

// The king's treasury: sceptres, and the goods that upgrade policies and equipment.
class CtlKingItemUI : public GameComponent {
 public:
  SCENE(List<Object>, kinds);  // named like the type of their goods
  SCENE(Object, noGoods);
  SCENE(CtlKingItemExchangeUI, kingItemExchangeUI);

  void shown() override;
  void eachFrame() override;

 private:
  void list(const std::string& type, const Names& ids, const std::string& stone);

  std::vector<KingGood> goods_;  // all that exist, in the order of the screen
};
COMPONENT(CtlKingItemUI);

void CtlKingItemUI::shown() {
  goods_.clear();
  for (const auto& quality : qualities) goods_.push_back({"sceptre", "sceptre", quality});
  list("policy", policyItems, "pearl");
  list("equipment", equipmentItems, "obsidian");
}

// Goods that the player has, but this version of the game does not know, come last.
void CtlKingItemUI::list(const std::string& type, const Names& ids, const std::string& stone) {
  Names known;
  const auto add = [&](const std::string& id, const std::string& quality) {
    goods_.push_back({type, id, quality});
    known.push_back(id + quality);
  };
  for (const auto& id : ids)
    for (const auto& quality : qualities) add(id, quality);
  add(stone, "");
  for (const auto& [key, unused] : i->d->db["playerInfo"]["king"][type + "Items"]) {
    if (std::ranges::find(known, key) != known.end()) continue;
    engine::log().error("the king has goods that nobody knows: " + key);
    const auto quality = std::ranges::find_if(qualities, [&](auto& name) { return key.ends_with(name); });
    const auto ending = quality == qualities.end() ? "" : *quality;
    goods_.push_back({type, key.substr(0, key.size() - ending.size()), ending});
  }
}

void CtlKingItemUI::eachFrame() {
  bool isEmpty = true;
  for (const auto& kind : kinds) {
    std::vector<KingItemShown> owned;
    for (const auto& good : goods_)
      if (good.type == kind->name() && i->king->getStock(good.type, good.id, good.quality) > 0)
        owned.push_back({good, &*kingItemExchangeUI});
    kind->show(!owned.empty());
    showRows<CtlKingItem>(kind->find("itemList"), "KingItem", owned);
    isEmpty &= owned.empty();
  }
  noGoods->show(isEmpty);
}

}  // namespace
}  // namespace game
