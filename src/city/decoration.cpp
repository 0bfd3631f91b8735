// Decorations of the meadow around the buildings.
#include <algorithm>
#include <cmath>
#include <numbers>

#include "data/bezier.h"
#include "data/numbers.h"
#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/random.h"
#include "engine/routine.h"
#include "engine/scene.h"
#include "game/hubs.h"

namespace game {
namespace {

float part() { return float(engine::chance().fraction()); }

// Now and then draws a trail of footprints over the meadow, one print after the other; they fade by
// themselves.
class AnimFootprints : public GameComponent {
 public:
  SCENE(float, minInterval, randomInternal, stepDistance, footDistance, refWidth, refHeight);

  void eachFrame() override;

 private:
  Routine generateAnimation();
  Routine generateRightFoot(Vec3 position, float turn, float delay);
  void leave(const char* footprint, Vec3 position, float turn);
  std::vector<Vec3> choosePath() const;
  Vec2 half() const { return Vec2{refWidth, refHeight} * 0.4f; }  // half the size of the area for footprints

  double timer_ = 0, nextGenerate_ = 5;  // seconds
};
COMPONENT(AnimFootprints);

void AnimFootprints::eachFrame() {
  timer_ += engine::gameClock().frameTime();
  if (timer_ < nextGenerate_) return;
  timer_ = 0;
  nextGenerate_ = minInterval + part() * randomInternal;
  start(generateAnimation());
}

// Most trails lead to the nearer edge, along a curve.
std::vector<Vec3> AnimFootprints::choosePath() const {
  const auto end = [](float from, float edge, float back) {
    const float side = from < 0 ? -1 : 1;
    if (part() > back) return side * edge;
    return std::clamp(from - side * edge * (1 + part()), -edge, edge);
  };
  const auto bow = [](float from, float to, float edge) {
    return std::clamp(from + (0.3f + 0.38f * part()) * (to - from), -0.7f * edge, 0.7f * edge);
  };
  const Vec2 most = half();
  const Vec3 from{(2 * part() - 1) * most.x, (2 * part() - 1) * most.y, 0};
  const Vec3 to{end(from.x, most.x, 0.3f), end(from.y, most.y, 0.5f), 0};
  const Vec3 handle{bow(from.x, to.x, most.x), bow(from.y, to.y, most.y), 0};
  const Bezier curve{from, handle, {}, to};
  const auto steps = rounded<int>(((handle - from).length() + (to - handle).length()) / stepDistance);
  std::vector<Vec3> path;
  for (int k = 1; k <= steps; ++k) path.push_back(curve.GetPointAtTime(float(k) / float(steps)));
  return path;
}

// Returns the angle that turns a picture from pointing up to pointing along `way`: -180 to 180 degrees.
float calcRotationAngle(Vec3 way) {
  if (way.x == 0 && way.y == 0) return 0;
  const float angle = std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float> - 90;
  return angle < -180 ? angle + 360 : angle;
}

Routine AnimFootprints::generateAnimation() {
  const float interval = 0.9f + 0.12f * part();
  const auto path = choosePath();
  for (size_t k = 0; k + 2 < path.size(); ++k) {
    co_await engine::seconds(interval);
    const Vec3 left = path[k], way = path[k + 1] - left;
    const float turn = calcRotationAngle(way), aside = std::atan2(way.y, way.x) - (0.8f + 0.3f * part());
    const Vec3 right = left + Vec3{std::cos(aside), std::sin(aside), 0} * footDistance;
    const float rightTurn = turn * (0.8f + 0.38f * part());
    if (std::max(left.x, right.x) > half().x || std::max(left.y, right.y) > half().y) continue;
    leave("Objects/leftFootPrint", left, turn);
    start(generateRightFoot(right, rightTurn, interval / 2));
  }
}

Routine AnimFootprints::generateRightFoot(Vec3 position, float turn, float delay) {
  co_await engine::seconds(delay);
  leave("Objects/rightFootPrint", position, turn);
}

void AnimFootprints::leave(const char* footprint, Vec3 position, float turn) {
  const auto made = make(footprint, object());
  made->setLocal(position);
  made->setTurn({0, 0, turn});
  made->show();
}

// Places some trees at random, but not on a road.
class AnimRandomTree : public GameComponent {
 public:
  SCENE(int, minTreeCount, maxTreeCount);  // the maximum is exclusive
  SCENE(float, viewportRatio) = 0.53f;
  SCENE(Object, roads);  // one panel for each stretch of road
  ACTIONS(initTrees);

  void started() override { initTrees(); }
  void initTrees();

 private:
  bool isOnRoad(Vec3 foot) const;
};
COMPONENT(AnimRandomTree);

void AnimRandomTree::initTrees() {
  const auto half = [this](float side) { return rounded(side * viewportRatio * 0.5f); };
  const auto across = half(engine::screenSize().x), up = half(engine::screenSize().y);
  auto& chance = engine::chance();
  for (auto left = chance.whole(minTreeCount, maxTreeCount); left > 0; --left) {
    const auto tree = make("Objects/xmasTree", object());
    const Vec3 foot{0, -tree->size().y / 2, 0};
    Vec3 place;
    int tries = 20;
    do {
      const auto x = chance.whole(-across, across), y = chance.whole(-up, up);
      place = {float(x), float(y), 0};
    } while (isOnRoad(place + foot) && --tries > 0);
    tree->setPosition(place);
    tree->show();
  }
}

bool AnimRandomTree::isOnRoad(Vec3 foot) const {
  return std::ranges::any_of(roads->children(), [&](const auto& road) {
    const Vec3 way = foot - road->position();
    const auto far = [&](Vec3 to) { return std::abs(way.x * to.x + way.y * to.y); };
    return far(road->forward()) < road->size().x / 2 && far(road->right()) < road->size().y / 2;
  });
}

}  // namespace
}  // namespace game
