#include "data/database.h"
#include "data/lng_manager.h"
#include "data/numbers.h"
#include "data/times.h"
#include "data/typed_text.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "rules/bro_army.h"
#include "rules/units.h"
#include "screens/training/train_item.h"
#include "texts/unit_texts.h"
#include "ui/item_tile.h"
#include "ui/requirement.h"
#include "ui/rows.h"

namespace game {
namespace {

// The page to borrow units of the brotherhood for the player's own battles. Only one kind can be borrowed:
// choosing units in another row resets the first.
class CtlBroBorrowUI : public GameComponent {
 public:
  SCENE(List<CtlTrainItem>, rows);
  SCENE(Text, borrowHint);
  SCENE(CtlRequirement, population);
  ACTIONS(borrow);

  void created() override {
    for (const auto& row : rows) {
      row->count->roundsDown = row->count->grouped = true;
      row->ownTitle->hide();
      row->ofBrotherhood = true;
      row->setCostShown(false);  // borrowing is free
    }
  }
  void shown() override { resetAll(rows); }
  void eachFrame() override;
  void borrow();

 private:
  Ref<CtlTrainItem> chosen_;
};
COMPONENT(CtlBroBorrowUI);

void CtlBroBorrowUI::eachFrame() {
  const auto limit = i->units->getMaxBorrowPopulation();
  for (const auto& row : rows) {
    const auto unit = i->d->db["brotherhood"]["units"][row->unitType];
    const auto each = i->broArmy->getBroCurrentUnitPopulationByType(row->type()),
               most = i->broArmy->getMaxBorrowAmount(row->type());
    row->fill(unit, getNumberText(row->count->amount()) + "/" + getNumberText(most), most * each);
    row->count->setMost(most);  // it changes when other members borrow
  }
  for (const auto& row : rows)
    if (row->count->amount() > 0 && row != chosen_) {
      if (chosen_) chosen_->count->reset();
      chosen_ = row;
    }
  const auto amount = chosen_ ? chosen_->count->amount() : 0;
  const auto needed = chosen_ ? amount * i->broArmy->getBroCurrentUnitPopulationByType(chosen_->type()) : 0;
  population->set(getNumberText(needed) + "/" + getNumberText(limit), needed <= limit);
  const auto ratio = i->d->db["gameSettings"]["broControl"]["borrowRatio"].n();
  borrowHint->setText(text("BorrowHint", {getGreenText(std::to_string(ratio))}));
}

void CtlBroBorrowUI::borrow() {
  if (!chosen_ || !i->broArmy->borrow(chosen_->type(), chosen_->count->amount())) return;
  u->say("BroBorowed", Tone::good);
  object().call("openPage", "train");
}

// A loan: which member borrowed which units, and when.
class CtlBroBorrowHistoryItem : public GameComponent {
 public:
  SCENE(ItemTile, tile);
  SCENE(Text, username, unitName, amount, borrowTime);

  void fill(const XSONObject& loan);
};
COMPONENT(CtlBroBorrowHistoryItem);

void CtlBroBorrowHistoryItem::fill(const XSONObject& loan) {
  const auto type = unitTypeNamed(loan["unitType"].str()).value();
  const auto phase = i->broArmy->getBroUnitAttribute(type, "unitPhase");
  tile->fill({.picture = u->unitTexts->getUnitImageByTypePhase(type, phase)});
  username->setText(engine::literal(loan["username"].str()));
  unitName->setText(u->unitTexts->getUnitShowNameByTypePhase(type, phase));
  amount->setText("- " + getNumberText(loan["amount"].n()));
  borrowTime->setText(getTimeStampText(*i->lng, i->d->serverTime - loan["ts"].n()));
}

// The list of all loans.
class CtlBroBorrowHistory : public GameComponent {
 public:
  SCENE(Object, historyList, noLoans);

  void eachFrame() override {
    const auto loans = newestFirst(i->d->db["brotherhood"]["borrowHistory"]);
    noLoans->show(loans.empty());
    showRows<CtlBroBorrowHistoryItem>(historyList, "BroLoan", loans);
  }
};
COMPONENT(CtlBroBorrowHistory);

}  // namespace
}  // namespace game
