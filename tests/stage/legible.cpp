#include "tests/stage/legible.h"

#include "engine/camera.h"
#include "engine/image.h"
#include "engine/inside/picture.h"
#include "engine/inside/shapes.h"
#include "engine/scene.h"
#include "engine/text.h"

namespace engine {
namespace {

constexpr Rect everywhere{-1e6f, -1e6f, 1e6f, 1e6f};

Vec2 times(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }

Vec2 sizeOf(const Rect& area) { return {area.right - area.left, area.bottom - area.top}; }

float overhang(const Rect& holder, const Rect& one) {
  return std::max(
      {holder.left - one.left, holder.top - one.top, one.right - holder.right, one.bottom - holder.bottom});
}

std::string inUnits(float length) { return std::to_string(std::lround(length)); }

std::string nameOf(const Object& object) {
  return object.name().empty() ? object.exactly<Image>()->sprite().name() : object.name();
}

// Whether a picture is tied to a corner, as a seal or the mark of something new. It sticks out on purpose,
// and may touch the words beside it.
bool isOnCorner(const Object& object) {
  const auto isTied = [](const Object& one) { return one.box().at.x != 0 && one.box().at.y != 0; };
  return isTied(object) || isTied(*object.parent());
}

bool isLight(const Sprite& sprite) { return sprite.name() == "glow" || sprite.name() == "frameLight"; }

// A picture that is made to hold others: a window, a card, a button.
struct Ground {
  const Ground* below;
  std::string name;
  Rect whole, inside;
};

// Where an object stands without effects, in screen units with y down.
struct Place {
  Vec2 middle, scale;
  Rect seen;  // the area that clips leave visible
  const Ground* ground = nullptr;
  const Object* window = nullptr;

  void enter(const Object& object) {
    const Vec3 local = object.local(), own = object.scale();
    middle = middle + times({local.x, -local.y}, scale);
    scale = times(scale, {std::abs(own.x), std::abs(own.y)});
  }
  Rect area(Vec2 way, Vec2 size) const {
    const Vec2 at = middle + times(way, scale), half = times(size, scale) * 0.5f;
    return {at.x - half.x, at.y - half.y, at.x + half.x, at.y + half.y};
  }
  Rect inside(const Object& object) const { return area(wayInside(object), object.inside()); }
  // The area that the letters of a text fill: they leave a part of each line's height free.
  Rect letters(const Text& text) const {
    const Vec2 room = text.object().inside(), need = text.measure(room.x);
    const Vec2 size{std::min(need.x, room.x), std::min(need.y, room.y)}, free = (room - size) * 0.5f;
    const bool isRight = text.align() == Align::right || (text.align() == Align::start && text.leftward());
    const float above = text.fontSize() * 0.25f, below = text.fontSize() * 0.15f;
    Vec2 way = wayInside(text.object());
    if (text.align() != Align::centre) way.x += isRight ? free.x : -free.x;
    if (text.top()) way.y -= free.y;
    return area({way.x, way.y + (above - below) / 2}, {size.x, size.y - above - below});
  }

 private:
  static Vec2 wayInside(const Object& object) {
    const auto& margins = object.box().margins;
    return Vec2{float(margins.left - margins.right), float(margins.top - margins.bottom)} * 0.5f;
  }
};

class Reader {
 public:
  std::vector<std::string> faults;

  void read(const Object& object, const Layer& layer) {
    // Only the camera "eye", which shows the screens, stands still. Before others, objects may leave the
    // picture or cover each other.
    isStill_ = !layer.camera || layer.camera->object().name() == "eye";
    const Affine view = layer.view();
    Place place{{view.x, -view.y}, {view.xx, view.yy}, isStill_ ? everywhere : screen_.inside};
    place.enter(object);
    if (isStill_) place.ground = &screen_;
    for (const auto& child : object.below()) {
      place.window = child.get();
      look(*child, place);
    }
  }

 private:
  struct Words {
    std::string text;
    Rect area;
    const Object* window;
  };

  void look(const Object& object, Place place) {
    if (!object.isOn() || object.overlay().opacity <= 0) return;
    place.enter(object);
    Ground ground;
    const Rect whole = place.area({}, object.size());
    if (const auto* image = object.exactly<Image>();
        image && !image->sprite().empty() && image->tint().a > 0) {
      if (image->sprite().name() == "window") {
        place.ground = &screen_;
        place.window = &object;
      }
      lay(object, image->sprite(), whole, place);
      if (image->sprite().picture()->stretches() && !object.box().clip) {
        ground = {place.ground, nameOf(object), whole, place.inside(object)};
        place.ground = &ground;
      }
    }
    if (const auto* text = object.exactly<Text>(); text && !text->text().empty()) read(*text, place);
    if (object.box().clip) place.seen = place.seen.cut(whole);
    for (const auto& child : object.below()) look(*child, place);
  }

  void lay(const Object& object, const Sprite& sprite, const Rect& whole, const Place& place) {
    const Rect area = whole.cut(place.seen);
    if (area.empty() || isLight(sprite)) return;
    const bool isSeal = isOnCorner(object);
    for (const auto* ground = place.ground; ground && !isSeal; ground = ground->below)
      if (const float out = overhang(ground->whole, area); out > 1)
        faults.push_back(nameOf(object) + " hangs out of " + ground->name + " by " + inUnits(out));
    std::erase_if(words_, [&](const Words& words) {
      if (words.window != place.window) return false;
      const Vec2 both = sizeOf(words.area.cut(area)), all = sizeOf(words.area);
      if (std::min(both.x, both.y) <= (isSeal ? 8 : 3)) return false;
      const bool isWhole = both.x > all.x - 3 && both.y > all.y - 3;
      if (!isWhole) faults.push_back(nameOf(object) + " covers a part of \"" + words.text + "\"");
      return isWhole && sprite.picture()->stretches();
    });
  }

  void read(const Text& text, const Place& place) {
    checkSize(text);
    checkColours(text);
    const Rect area = place.letters(text).cut(place.seen);
    if (area.empty()) return;
    for (const auto* ground = place.ground; ground; ground = ground->below)
      if (const float out = overhang(ground->inside, area); out > 2)
        faults.push_back("\"" + text.text() + "\" hangs out of " + ground->name + " by " + inUnits(out));
    if (!isStill_) return;
    for (const auto& other : words_)
      if (const Vec2 both = sizeOf(other.area.cut(area));
          other.window == place.window && both.x > 2 && both.y > 2)
        faults.push_back("\"" + text.text() + "\" runs into \"" + other.text + "\"");
    words_.push_back({text.text(), area, place.window});
  }

  // Checks that a text fits at the smallest size to which it may shrink.
  void checkSize(const Text& text) {
    const float smallest = std::max(0.7f, std::min(1.0f, 11 / text.fontSize()));
    const Vec2 room = text.object().inside() * (1 / smallest), need = text.measure(room.x);
    const float blank = text.wrap() ? text.fontSize() / 3 : 1;  // a blank at the end of a line may stick out
    if (need.x > room.x + blank || need.y > room.y + 1)
      faults.push_back("\"" + text.text() + "\" is cut off: it needs " + inUnits(need.x) + " x " +
                       inUnits(need.y) + " of " + inUnits(room.x) + " x " + inUnits(room.y));
  }

  // Checks for dark colour tags in a light text: they are for paper, where the text around them is dark, too.
  void checkColours(const Text& text) {
    const auto [red, green, blue, alpha] = text.colour();
    for (const char* dark : {"#005C00", "#A12727"})
      if (red + green + blue > 1.5f && text.text().find(dark) != std::string::npos)
        faults.push_back("\"" + text.text() + "\" has dark words on dark ground");
  }

  const Ground screen_{nullptr, "the screen", everywhere, {0, -screenSize().y, screenSize().x, 0}};
  std::vector<Words> words_;  // so far, from back to front
  bool isStill_ = true;
};

}  // namespace

std::vector<std::string> illegible() {
  Reader reader;
  for (const auto& object : scene().root().below())
    if (const auto* layer = object->exactly<Layer>(); layer && object->isVisible())
      reader.read(*object, *layer);
  return std::move(reader.faults);
}

}  // namespace engine
