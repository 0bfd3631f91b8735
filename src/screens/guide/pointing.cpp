#include "screens/guide/pointing.h"

#include "engine/button.h"
#include "engine/image.h"
#include "engine/markup.h"
#include "engine/pointer.h"
#include "engine/scene.h"
#include "engine/slider.h"
#include "engine/text.h"
#include "engine/words.h"
#include "ui/ground.h"
#include "ui/popups.h"

namespace game {
namespace {

using engine::ScreenPlace;

constexpr float handSize = 56;

// Something that a note should not cover, and the cost of covering it. Numbers cost more, as they may be
// prices.
struct Taken {
  ScreenPlace place;
  float weight;
};
constexpr float readWeight = 0.2f, touchWeight = 1, numberWeight = 5, pressWeight = 100, targetWeight = 1000;

bool containsNumber(const Object& object) {
  const auto text = object.maybe<Text>();
  return text && engine::readColourTags(text->text()).text.find_first_of("0123456789") != std::string::npos;
}

// Returns the place of an object, for a text only the part that its words fill.
ScreenPlace filledArea(const Object& object) {
  const auto place = *engine::placeOnScreen(object);
  const auto text = object.maybe<Text>();
  if (!text || object.maybe<Image>() || text->align() == engine::Align::centre) return place;
  const float spare = std::max(0.0f, place.size.x - text->wantedWidth());
  const bool isRight =
      text->align() == engine::Align::right || (text->align() == engine::Align::start && text->leftward());
  return {place.middle + Vec2{(isRight ? spare : -spare) / 2, 0}, place.size - Vec2{spare, 0}};
}

void collect(const Object& object, bool isPart, std::vector<Taken>& taken) {
  if (!object.isVisible() || object.touching() == engine::Touching::pass || object.maybe<Ground>()) return;
  const bool reacts = engine::reacts(object);
  const bool isControl = reacts && (object.maybe<Button>() || object.maybe<Slider>());
  const float weight = isControl                                     ? pressWeight
                       : containsNumber(object)                      ? numberWeight
                       : reacts || (isPart && object.maybe<Image>()) ? touchWeight
                       : object.maybe<Text>()                        ? readWeight
                                                                     : 0;
  if (weight > 0) taken.push_back({filledArea(object), weight});
  for (const auto& child : object.below()) collect(*child, isPart || reacts, taken);
}

// Collects all that is visible below the guide's layer; behind an open screen nothing counts.
std::vector<Taken> takenBelowGuide(const Object& guide, bool isScreenOpen) {
  std::vector<Taken> taken;
  const int first = isScreenOpen ? engine::scene().find("screens")->order() : 0, last = guide.order();
  for (const auto& layer : engine::scene().root().below())
    if (layer->order() >= first && layer->order() < last && layer->maybe<engine::Layer>())
      collect(*layer, false, taken);
  return taken;
}

// Returns the area that both places share.
float shared(const ScreenPlace& a, const ScreenPlace& b) {
  const Vec2 apart = a.middle - b.middle, both = (a.size + b.size) * 0.5f;
  const auto common = [](float apart, float both, float one, float other) {
    return std::clamp(both - std::abs(apart), 0.0f, std::min(one, other));
  };
  return common(apart.x, both.x, a.size.x, b.size.x) * common(apart.y, both.y, a.size.y, b.size.y);
}

// Returns the smallest place that contains both.
ScreenPlace joined(const ScreenPlace& a, const ScreenPlace& b) {
  const Vec2 a2 = a.size * 0.5f, b2 = b.size * 0.5f;
  const Vec2 from{std::min(a.middle.x - a2.x, b.middle.x - b2.x),
                  std::min(a.middle.y - a2.y, b.middle.y - b2.y)},
      to{std::max(a.middle.x + a2.x, b.middle.x + b2.x), std::max(a.middle.y + a2.y, b.middle.y + b2.y)};
  return {(from + to) * 0.5f, to - from};
}

// Returns the best place for a note: beside `told`, inside the screen, covering as little as possible.
Vec2 freePlace(Vec2 size, const ScreenPlace& told, const std::vector<Taken>& taken) {
  constexpr float near = 12, far = 4;  // the shortest distance; the cost of each unit of distance
  const Vec2 edge = size * 0.5f + Vec2{8, 8}, screen = engine::screenSize();
  const auto inside = [](float place, float edge, float whole) {
    return std::clamp(place, edge, std::max(edge, whole - edge));
  };
  Vec2 best;
  float least = std::numeric_limits<float>::max();
  for (const float apart : {near, 5 * near, 12 * near})
    for (const Vec2 way : {Vec2{0, 1}, {1, 0}, {-1, 0}, {0, -1}, {1, 1}, {-1, 1}, {1, -1}, {-1, -1}}) {
      const Vec2 reach = (told.size + size) * 0.5f + Vec2{apart, apart};
      const Vec2 at{inside(told.middle.x + way.x * reach.x, edge.x, screen.x),
                    inside(told.middle.y + way.y * reach.y, edge.y, screen.y)};
      float covered = apart * far;
      for (const auto& [place, weight] : taken) covered += weight * shared(place, {at, size});
      if (covered < least) least = covered, best = at;
    }
  return best;
}

}  // namespace

COMPONENT(Pointing);

const Object& Pointing::layer() const {
  const auto* top = &object();
  while (const auto up = top->parent()) top = up.orNull();
  return *top;
}

std::optional<Pointing::Found> Pointing::find(std::string_view targets) const {
  for (const auto one : engine::wordsOf(targets))
    if (const auto found = follow(engine::scene().root(), one)) return found;
  return {};
}

// Tries all children that fit, as there may be several buildings of one name, or rows for a star, and some of
// them out of reach. Only then searches deeper for the name.
std::optional<Pointing::Found> Pointing::follow(const Object& from, std::string_view path) const {
  const auto end = path.find('/');
  const auto name = path.substr(0, end);
  const auto goOn = [&](Object& found) -> std::optional<Found> {
    if (end != path.npos) return follow(found, path.substr(end + 1));
    const auto finger = engine::pointInReach(found, layer());
    // A frame may mark an unusable button, a hand may not.
    const bool isGood = finger && (engine::isUsable(found) || !withHand_);
    return isGood ? std::optional(Found{found, *finger}) : std::nullopt;
  };
  for (const auto& child : from.below())
    if ((name == "*" || child->name() == name) && child->isVisible())
      if (const auto found = goOn(*child)) return found;
  const auto named = name == "*" ? nullptr : from.find(name);
  return named ? goOn(*named) : std::nullopt;
}

// Also true for the title below a button, as a tap there presses the button.
bool Pointing::isAt(Vec3 screen) const {
  const auto isOn = [&](const Ref<Object>& object) {
    const auto its = object ? engine::placeOnScreen(*object) : std::nullopt;
    return its && std::abs(screen.x - its->middle.x) <= its->size.x / 2 &&
           std::abs(screen.y - its->middle.y) <= its->size.y / 2;
  };
  const auto found = find(target);
  return found && (isOn(found->object) || isOn(found->object->parent()->find("title")));
}

void Pointing::press() const {
  if (const auto found = find(target)) found->object->get<Button>()->click();
}

bool Pointing::canPress() const {
  const auto found = find(target);
  return found && engine::isUsable(*found->object);
}

void Pointing::point(std::string_view at, bool withHand) {
  withHand_ = withHand;
  if (std::exchange(target, at) != at) look();
}

void Pointing::look() {
  const auto found = find(target);
  aim_ = found ? engine::placeOnScreen(*found->object) : std::nullopt;
  if (!found) return;
  finger_ = found->finger;
  frame->show(!withHand_ || found->object->maybe<Button>());
}

bool Pointing::isAtPart() const { return aim_ && aim_->size.y < 0.7f * engine::screenSize().y; }

void Pointing::eachFrame() {
  look();
  marks->show(withHand_ ? aim_.has_value() : isAtPart());
  if (!marks->isOn()) return;
  for (const auto& part : {sheer, circle, hand}) part->show(withHand_);
  const auto put = [](Object& part, Vec2 at) {
    const Vec2 from = at - engine::screenSize() * 0.5f;
    part.setPosition({from.x, from.y, 0});
  };
  constexpr float wider = 12, softer = 90;
  for (const auto& [part, more] : {std::pair{frame, wider}, {sheer, softer}}) {
    part->setSize(aim_->size + Vec2{more, more});
    put(*part, aim_->middle);
  }
  put(*circle, finger_);
  const auto place = handPlace();
  hand->setTurn({0, 0, place.middle.y > finger_.y ? 180.0f : 0.0f});
  put(*hand, place.middle);
}

// The hand stands below the point to tap, or above it at the lower edge of the screen.
ScreenPlace Pointing::handPlace() const {
  const bool fromAbove = finger_.y < handSize + 6;
  return {finger_ + Vec2{6, (fromAbove ? handSize : -handSize) / 2}, {handSize, handSize}};
}

void Pointing::putBeside(Object& note, const Ref<Object>& keptFree) const {
  const Vec2 screen = engine::screenSize();
  auto taken = takenBelowGuide(layer(), u->popups->isOpen());
  ScreenPlace told{screen * 0.5f, {}};  // the middle, if the target fills the screen or there is none
  if (isAtPart()) {
    told = withHand_ ? joined(*aim_, handPlace()) : *aim_;
    if (keptFree) told = joined(told, *engine::placeOnScreen(*keptFree));
    taken.push_back({told, targetWeight});
  }
  const Vec2 place = freePlace(note.size(), told, taken) - screen * 0.5f;
  note.setPosition({std::round(place.x), std::round(place.y), 0});
}

}  // namespace game
