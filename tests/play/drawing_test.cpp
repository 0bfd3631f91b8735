#include <SDL.h>

#include "engine/inside/window.h"
#include "tests/play/on_the_map.h"
#include "ui/popups.h"

namespace game {
namespace {

// Each frame redraws only what has changed, and must look as if everything had been redrawn.
class Drawing : public OnTheMap, public testing::WithParamInterface<std::pair<int, int>> {
 protected:
  Drawing() {
    const Vec2 size{float(GetParam().first), float(GetParam().second)};
    playAs("emperor", size);
    window.emplace("", false, size);
  }

  void frame(const std::string& what) {
    window->draw();
    const auto seen = window->pixels();
    SDL_Event event{};  // the window was covered by another one: all of it is drawn anew
    event.type = SDL_WINDOWEVENT;
    event.window.event = SDL_WINDOWEVENT_EXPOSED;
    SDL_PushEvent(&event);
    window->takeEvents();
    const auto whole = window->pixels();
    ++frames;
    if (seen == whole) return;
    const auto differs = std::mismatch(seen.begin(), seen.end(), whole.begin()).first - seen.begin();
    ADD_FAILURE() << "frame " << frames << ", " << what << ": another pixel at " << differs % GetParam().first
                  << ", " << differs / GetParam().first;
  }
  void rest(int count, const std::string& what) {
    for (int k = 0; k < count; ++k) {
      stage->step();
      frame(what);
    }
  }

  std::optional<engine::Window> window;
  int frames = 0;
};

TEST_P(Drawing, LooksLikeAFullRedraw) {
  rest(30, "the city");
  for (const char* screen : {"barrackTrainUI", "researchUI", "rankUI", "inventoryUI", "missionUI"}) {
    u()->open(screen);
    rest(15, screen);
    u()->popups->closeAll();
    rest(5, "the city after " + std::string(screen));
  }
  for (int k = 0; k < 10; ++k) {
    stage->wheel({300, 200}, k < 5 ? -1 : 1);
    frame("the wheel");
  }
  rest(20, "the city after the wheel");
  const auto bank = stage->find("buildingUIRoot")->children().back();
  for (int k = 0; k < 40; ++k) {
    bank->move({7, k % 2 ? 3.0f : -2.0f, 0});
    rest(1, "a building moves");
  }
  for (int k = 0; k < 20; ++k) {
    stage->find("buildingCamera")->move({3.3f, 1, 0});
    rest(1, "the camera moves");
  }
  rest(30, "the city after all");
  enter();
  rest(40, "the world map");
}

INSTANTIATE_TEST_SUITE_P(In, Drawing, testing::Values(std::pair(960, 640), std::pair(1300, 600)),
                         [](const auto& one) { return std::to_string(one.param.first); });

}  // namespace
}  // namespace game
