#include "data/lng_manager.h"
#include "engine/component.h"
#include "engine/device.h"
#include "engine/image.h"

namespace game {
namespace {

// A figure that greets the player, from a country where the system's language is spoken.
class NationalFigure : public engine::Component {
 public:
  void created() override {
    const auto language = languageOf(engine::device().language());
    get<engine::Image>()->setSprite(std::string(language == "TW" ? "CN" : language) + "Figure");
  }
};
COMPONENT(NationalFigure);

}  // namespace
}  // namespace game
