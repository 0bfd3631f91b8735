#include <array>

#include "data/database.h"
#include "data/inventory_kinds.h"
#include "data/name_lists.h"
#include "data/numbers.h"
#include "engine/button.h"
#include "engine/image.h"
#include "engine/input_field.h"
#include "engine/text.h"
#include "rules/brotherhood.h"
#include "texts/inventory_texts.h"
#include "texts/resource_texts.h"
#include "ui/amount_chooser.h"
#include "ui/item_tile.h"
#include "ui/marks.h"
#include "ui/pictures.h"
#include "ui/rows.h"

namespace game {
namespace {

struct Possession {
  std::string_view kind;
  int64_t held;
};
using Possessions = std::vector<std::pair<std::string, Possession>>;

// One thing that the player may give, and how much of it.
class CtlDonationItem : public GameComponent {
 public:
  SCENE(ItemTile, tile);
  SCENE(Text, thingName, held);
  SCENE(AmountChooser, count);
  SCENE(Image, chosen);
  SCENE(Colour, noneColour);

  std::string id;
  void fill(const Possession& thing);
};
COMPONENT(CtlDonationItem);

void CtlDonationItem::fill(const Possession& thing) {
  const bool isResource = thing.kind == "resource";
  tile->fill({.picture = isResource ? u->resourceTexts->getResourceIcon(id)
                                    : u->inventoryTexts->getLook(thing.kind, id).picture});
  thingName->setText(isResource ? u->resourceTexts->getResourceShowName(id) : text(id + "Name"));
  held->setText(getNumberText(thing.held));
  count->setThing(id);
  count->setMost(thing.held);
  count->setUsable(thing.held > 0);
  const bool isAny = count->amount() > 0;
  chosen->show(isAny);
  if (thing.held > 0) count->number->get<Image>()->setTint(isAny ? Colour{1, 1, 1, 1} : noneColour);
}

// Gifts for the brotherhood: resources, scrolls of units, and materials.
class CtlDonationUI : public GameComponent {
 public:
  SCENE(Image, broIcon);
  SCENE(Object, resourceContainer, scrollContainer, itemContainer, scrollTitle, itemTitle);
  SCENE(Button, donateButton);
  ACTIONS(doDonation);

  void shown() override;
  void eachFrame() override;
  void doDonation();

 private:
  std::array<std::pair<std::string_view, Ref<Object>>, 3> lists() const;  // by kind of gift
  void showThings(const InventoryKind& kind, int first, int last, Object& title, const Ref<Object>& list);
};
COMPONENT(CtlDonationUI);

void CtlDonationUI::shown() {
  for (const auto& [kind, list] : lists())
    for (const auto& row : list->below()) row->get<CtlDonationItem>()->count->reset();
}

std::array<std::pair<std::string_view, Ref<Object>>, 3> CtlDonationUI::lists() const {
  return {
      {{"resource", resourceContainer}, {scrollKind.name, scrollContainer}, {itemKind.name, itemContainer}}};
}

// Magic can't be given away.
void CtlDonationUI::eachFrame() {
  broIcon->setSprite(getSprite(i->d->db["brotherhood"]["brotherhoodIcon"].str()));
  Possessions resources;
  for (const char* name : {"money", "material", "civilizationRes", "timeSand"})
    resources.push_back({name, {"resource", i->d->db["playerInfo"][name]["curPoints"].n()}});
  showEach<CtlDonationItem>(resourceContainer, "Donation", resources);
  showThings(scrollKind, firstUnitScroll, 99, *scrollTitle, scrollContainer);
  showThings(itemKind, 0, 199, *itemTitle, itemContainer);
  bool isAny = false;
  for (const auto& [kind, list] : lists())
    for (const auto& row : list->below()) isAny |= row->get<CtlDonationItem>()->count->amount() > 0;
  setUsable(*donateButton, isAny);
}

void CtlDonationUI::showThings(const InventoryKind& kind, int first, int last, Object& title,
                               const Ref<Object>& list) {
  Possessions things;
  for (auto& id : numbered(kind.name, first, last))
    if (const auto thing = i->d->db[kind.section][id]; thing.exists() && thing[kind.count].n(0) > 0)
      things.push_back({std::move(id), {kind.name, thing[kind.count].n()}});
  title.show(!things.empty());
  showEach<CtlDonationItem>(list, "Donation", things);
}

void CtlDonationUI::doDonation() {
  auto gift = XSONObject::obj();
  for (const auto& [kind, list] : lists()) {
    auto given = XSONObject::obj();
    for (const auto& row : list->below()) {
      const auto item = row->get<CtlDonationItem>();
      given.SetField(item->id, item->count->amount());
    }
    gift.SetField(kind, given);
  }
  if (i->brotherhood->donateToBrotherhood(gift)) u->open("broInfoUI");
}

}  // namespace
}  // namespace game
