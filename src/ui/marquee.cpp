#include "ui/marquee.h"

#include "engine/clock.h"
#include "engine/text.h"

namespace game {

COMPONENT(Marquee);

void Marquee::run(std::string_view text, int passes) {
  textContent->setText(text);
  passesLeft_ = passes;
  restart();
}

// Gives the text its full width, as the frame may be narrower.
void Marquee::restart() {
  constexpr float before = 5;
  auto& line = textContent->object();
  line.setSize({textContent->wantedWidth() + 1, line.size().y});
  line.setPlace({textContent->leftward() ? -line.size().x - before : object().size().x + before, 0});
}

void Marquee::eachFrame() {
  constexpr float behind = 100;
  if (finished()) return;
  auto& line = textContent->object();
  const float way = speed * float(engine::gameClock().frameTime());
  const float x = line.place().x + (textContent->leftward() ? way : -way);
  line.setPlace({x, 0});
  if (textContent->leftward() ? x < object().size().x + behind : x > -(line.size().x + behind)) return;
  --passesLeft_;
  restart();
}

}  // namespace game
