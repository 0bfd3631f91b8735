#include "ui/rank_row.h"

#include "data/numbers.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/scene.h"
#include "engine/text.h"
#include "ui/amount.h"
#include "ui/pictures.h"

namespace game {
namespace {

void showPicture(engine::Image& image, const std::string& name) {
  image.setSprite(getSprite(name));
  image.show(!name.empty());
}

std::string orDashes(const std::string& words) { return words.empty() ? "- -" : engine::literal(words); }

// The headings of a ranking's columns.
class RankHeadings : public engine::Component {
 public:
  SCENE(engine::List<engine::Text>, titles);
  void created() override {
    for (const auto& title : titles) title->show(!title->textKey().empty());
  }
};
COMPONENT(RankHeadings);

}  // namespace

COMPONENT(RankRow);

void RankRow::fill(const RankShown& rank) {
  const bool wins = rank.place >= 1 && rank.place <= 3;
  const auto number = std::to_string(rank.place);
  place->setText(wins ? "" : number);
  showPicture(*medal, wins ? "medal" + number : "");
  get<engine::Image>()->setTint(engine::colourNamed(rank.own              ? "chosen"
                                                    : rank.place % 2 == 0 ? "evenRow"
                                                                          : "oddRow"));
  nation->show(rank.nation.has_value());
  nation->setSprite(getSprite(rank.nation.value_or("")));
  nationCode->show(rank.nation.has_value());
  nationCode->setText(orDashes(rank.nation.value_or("")));
  showPicture(*icon, rank.icon);
  who->setText(orDashes(rank.name));
  group->show(rank.brotherhood.has_value());
  showPicture(*brotherhoodIcon, rank.brotherhoodIcon);
  brotherhood->setText(orDashes(rank.brotherhood.value_or("")));
  points->show(rank.points.has_value());
  points->setText(std::to_string(rank.points.value_or(0)));
  prizeColumn->show(!rank.prizes.empty());
  for (size_t k = 0; k < prizes.size(); ++k) {
    prizes[k]->show(k < rank.prizes.size());
    if (k >= rank.prizes.size()) continue;
    const auto& [picture, amount] = rank.prizes[k];
    prizes[k]->icon->setSprite(getSprite(picture));
    prizes[k]->number->setText(picture == "none" ? "- -" : getNumberText(amount));
  }
}

}  // namespace game
