#include <algorithm>

#include "data/database.h"
#include "data/lng_manager.h"
#include "data/numbers.h"
#include "engine/button.h"
#include "engine/input_field.h"
#include "engine/text.h"
#include "running/prompts.h"
#include "ui/marks.h"

namespace game {
namespace {

// Asks the player for better translations: shows one text after the other, in English and in the player's
// language. The reward comes only after the last text.
class CtlTranslationUI : public GameComponent {
 public:
  SCENE(Text, gemCount, targetTitle, enContent, targetContent);
  SCENE(InputField, translationInput);
  SCENE(Button, nextButton);
  SCENE(Object, rewardButton);
  ACTIONS(next, getReward);

  void shown() override { translationInput->setText(""); }
  void eachFrame() override;
  void next() {
    if (i->prompts->translate(translationInput->text())) translationInput->setText("");
  }
  void getReward() {
    i->prompts->getTranslationReward();
    u->close("translationUI");
  }
};
COMPONENT(CtlTranslationUI);

void CtlTranslationUI::eachFrame() {
  constexpr std::pair<std::string_view, std::string_view> names[] = {{"JP", "日本語"},   {"DE", "Deutsche"},
                                                                     {"FR", "Français"}, {"ES", "Español"},
                                                                     {"RU", "Русский"},  {"AR", "عربى"}};
  const auto* name =
      std::ranges::find(names, i->lng->lngName(), &std::pair<std::string_view, std::string_view>::first);
  targetTitle->setText(name == std::end(names) ? i->lng->lngName() : std::string(name->second));
  gemCount->setText(getNumberText(i->d->db["gameSettings"]["translationGem"].n()));
  const auto& keys = i->prompts->translationList();
  enContent->setText(keys.empty() ? "" : i->lng->getEnglishText(keys.front()));
  targetContent->setText(keys.empty() ? "" : text(keys.front()));
  translationInput->setUsable(!keys.empty());
  nextButton->object().show(!keys.empty());
  setUsable(*nextButton, !translationInput->text().empty());
  rewardButton->show(keys.empty());
}

}  // namespace
}  // namespace game
