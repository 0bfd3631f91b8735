#include "data/lng_manager.h"
#include "engine/component.h"
#include "engine/device.h"
#include "engine/image.h"

namespace game {
namespace {

// Somebody from the land whose language the machine speaks greets the player.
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
