#include "engine/trail.h"

namespace engine {

void Trail::advance(double seconds) {
  for (auto& point : way_) point.age += float(seconds);
  const Vec3 here = object().local();  // so that the trail moves along with the parent
  const Vec2 at{here.x, here.y};
  if (way_.size() > 1 && way_.front().at == at && way_[1].at == at)
    way_.front().age = 0;
  else
    way_.push_front({at, 0});
  // One point beyond `life_` is kept: the band ends between it and the next one.
  while (way_.size() > 2 && way_[way_.size() - 2].age > life_) way_.pop_back();
}

void Trail::draw(const Canvas& canvas) {
  std::vector<Point> way;
  for (const auto& point : way_) {
    if (point.age > life_) {
      if (way.empty()) break;
      const auto& last = way.back();
      way.push_back({last.at + (point.at - last.at) * ((life_ - last.age) / (point.age - last.age)), life_});
      break;
    }
    if (way.empty() || !(way.back().at == point.at)) way.push_back(point);
  }
  if (way.size() < 2) return;
  std::vector<Painter::BandPoint> band;
  for (size_t k = 0; k < way.size(); ++k) {
    const Vec2 along = way[k > 0 ? k - 1 : 0].at - way[std::min(k + 1, way.size() - 1)].at;
    const float rest = 1 - way[k].age / life_;
    const Vec2 side = Vec2{-along.y, along.x} * (thickness_ / 2 * rest / std::max(along.length(), 0.001f));
    Colour colour = colour_;
    colour.a *= rest * canvas.opacity;
    const Vec2 at = way[k].at - way.front().at;
    band.push_back({canvas.place(at + side), canvas.place(at - side), colour});
  }
  canvas.painter.band(band);
}

COMPONENT(Trail);
PROPERTIES(Trail, {"life", &Trail::setLife}, {"thickness", &Trail::setThickness},
           {"colour", &Trail::setColour});

}  // namespace engine
