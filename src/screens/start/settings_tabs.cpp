#include "data/database.h"
#include "data/typed_text.h"
#include "engine/image.h"
#include "engine/input_field.h"
#include "net/remote_database_x.h"
#include "running/accounts.h"
#include "running/leaving.h"
#include "ui/marks.h"

namespace game {
namespace {

// The page to choose the game's language, which changes at the next start.
class CtlChangeLng : public GameComponent {
 public:
  SCENE(Image, traditionalCN);
  ACTIONS(selectLng, confirmChangeLng);

  void shown() override {
    if (i->d->db["playerInfo"]["nation"].str() == "CN") traditionalCN->setSprite("CN");
  }
  void selectLng(std::string_view code) { choosenLng = code; }
  void confirmChangeLng() {
    if (!choosenLng.empty()) i->accounts->chooseLanguage(choosenLng);
  }

  std::string choosenLng;
};
COMPONENT(CtlChangeLng);

// The button of one language.
class BtnChooseLng : public GameComponent {
 public:
  SCENE(CtlChangeLng, languagePage);
  SCENE(std::string, targetLng);
  SCENE(Object, inUse);
  ACTIONS(selectLng);

  void eachFrame() override {
    setChosen(*get<Image>(), targetLng == languagePage->choosenLng);
    inUse->show(targetLng == i->d->db["playerInfo"]["preferLng"].str());
  }
  void selectLng() { languagePage->selectLng(targetLng); }
};
COMPONENT(BtnChooseLng);

// The form to send feedback to the developers.
class CtlFeedbackUI : public GameComponent {
 public:
  SCENE(InputField, feedbackContent);
  ACTIONS(tellLimit, sendFeedback);

  void tellLimit() { u->say("TextMax500", Tone::bad); }
  void sendFeedback();
};
COMPONENT(CtlFeedbackUI);

void CtlFeedbackUI::sendFeedback() {
  const auto content = escaped(censorInput(feedbackContent->text()));  // keeps line breaks
  if (content.empty()) return u->say("FeedbackEmpty", Tone::bad);
  i->r->queue("feedback", BSONObject::obj({{"content", content}}),
              [this](const BSONObject& answer) { i->leaving->showErrorInfo(answer); });
  feedbackContent->setText("");
  u->say("FeedbackThanks", Tone::good);
}

}  // namespace
}  // namespace game
