#include "engine/inside/seen.h"

#include "engine/camera.h"
#include "engine/scene.h"

namespace engine {
namespace {

Affine flat(const Pose& pose) { return {pose.x.x, pose.y.x, pose.x.y, pose.y.y, pose.at.x, pose.at.y}; }

class Walk {
 public:
  std::vector<Seen> all;

  void layer(Object& object, const Affine& view) { add(object, {}, view, 1, 1, -1); }

 private:
  void add(Object& object, const Pose& above, const Affine& view, float opacity, float grown, int clip) {
    if (!object.isVisible()) return;
    const Pose pose = above * object.pose();
    const auto& overlay = object.overlay();
    opacity *= overlay.opacity;
    grown *= std::max(std::abs(overlay.scale.x), std::abs(overlay.scale.y));
    if (opacity <= 0 || grown <= 0) return;
    all.push_back({&object, view * flat(pose), view, opacity, grown, clip});
    if (object.box().clip) clip = int(all.size()) - 1;
    const auto& children = object.below();
    const auto deeper = [](const auto& a, const auto& b) { return a->z() > b->z(); };
    if (std::is_sorted(children.begin(), children.end(), deeper)) {
      for (auto& child : children) add(*child, pose, view, opacity, grown, clip);
      return;
    }
    std::vector<Object*> sorted;
    for (auto& child : children) sorted.push_back(child.get());
    std::stable_sort(sorted.begin(), sorted.end(), deeper);
    for (auto* child : sorted) add(*child, pose, view, opacity, grown, clip);
  }
};

}  // namespace

std::vector<Seen> seenObjects() {
  Walk walk;
  for (auto& object : scene().root().below())
    if (const auto* layer = object->exactly<Layer>()) walk.layer(*object, layer->view());
  return std::move(walk.all);
}

void drawScene(Painter& painter) {
  const auto all = seenObjects();
  std::vector<int> cuts, wanted;  // numbers in `all` of clipping objects, the outermost first
  const auto setClip = [&](int clip) {
    if (clip == (cuts.empty() ? -1 : cuts.back())) return;
    wanted.clear();
    for (; clip >= 0; clip = all[size_t(clip)].clip) wanted.insert(wanted.begin(), clip);
    const auto differs = std::mismatch(cuts.begin(), cuts.end(), wanted.begin(), wanted.end());
    for (auto cut = differs.first; cut != cuts.end(); ++cut) painter.unclip();
    for (auto cut = differs.second; cut != wanted.end(); ++cut) painter.clip(cornersOf(all[size_t(*cut)]));
    cuts.swap(wanted);
  };
  for (const auto& seen : all) {
    bool drawn = false;
    for (auto& component : seen.object->components()) {
      if (!component->control()) continue;
      if (!std::exchange(drawn, true)) {
        setClip(seen.clip);
        painter.setEnlargement(seen.grown);
      }
      const auto& margins = seen.object->box().margins;
      const Vec2 middle{float(margins.left - margins.right) / 2, float(margins.bottom - margins.top) / 2};
      const Canvas canvas{painter,
                          seen.place,
                          seen.world,
                          seen.opacity,
                          seen.object->inside(),
                          seen.place * Affine{1, 0, 0, 1, middle.x, middle.y}};
      component->guard(Call::lateFrame, [&] { component->control()->draw(canvas); });
    }
  }
  setClip(-1);
}

std::array<Vec2, 4> cornersOf(const Seen& seen) {
  const Vec2 half = seen.object->size() * 0.5f;
  return {seen.place({-half.x, half.y}), seen.place(half), seen.place({half.x, -half.y}),
          seen.place(half * -1)};
}

std::optional<Vec2> inUnitsOf(const Affine& place, Vec2 screen) {
  const float area = place.xx * place.yy - place.xy * place.yx;
  if (!(std::abs(area) > 1e-9f)) return {};
  const Vec2 way = screen - Vec2{place.x, place.y};
  return Vec2{(place.yy * way.x - place.xy * way.y) / area, (place.xx * way.y - place.yx * way.x) / area};
}

std::optional<Vec2> middleOnScreen(const Object& object) {
  for (const auto& seen : seenObjects())
    if (seen.object == &object) return Vec2{seen.place.x, seen.place.y};
  return {};
}

bool covers(const Seen& seen, Vec2 size, Vec2 screen) {
  const auto at = inUnitsOf(seen.place, screen);
  return at && std::abs(at->x) <= size.x / 2 && std::abs(at->y) <= size.y / 2;
}

bool isCutOff(const std::vector<Seen>& all, const Seen& seen, Vec2 screen) {
  for (int k = seen.clip; k >= 0; k = all[size_t(k)].clip)
    if (!covers(all[size_t(k)], all[size_t(k)].object->size(), screen)) return true;
  return false;
}

}  // namespace engine
