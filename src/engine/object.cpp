#include "engine/object.h"

#include "engine/component.h"
#include "engine/inside/layout.h"
#include "engine/scene.h"

namespace engine {

// The name of the type `T` in the signature (`__PRETTY_FUNCTION__`) of a template function.
std::string typeNameIn(std::string_view signature) {
  const auto begin = signature.find("T = ");
  if (begin == std::string_view::npos) return std::string(signature);
  const auto end = signature.find_first_of(";]", begin);
  return std::string(signature.substr(begin + 4, end - begin - 4));
}

std::weak_ptr<const int> lifeOf(const Object& object) { return object.life_; }

void usedEmptyRef(const char* signature) {
  throw std::logic_error("an empty reference to " + typeNameIn(signature) + " is used");
}

Object::Object(std::string name) : name_(std::move(name)), life_(std::make_shared<const int>(0)) {}

Object::~Object() {
  if (scope_) dropName(scope_, *this);
}

// --- shown and hidden

void Object::show() {
  if (on_) return;
  on_ = true;
  layoutChanged();
  appear();
}

void Object::hide() {
  if (!on_) return;
  on_ = false;
  layoutChanged();
  vanish();
}

void Object::appear() {
  if (!on_ || visible_ || beingMade_ || removed_ || (parent_ && !parent_->visible_)) return;
  std::vector<Component*> told;
  markShown(told);
  for (auto* component : told) {
    if (component->wasShown_ || !component->object_->visible_) continue;
    component->wasShown_ = true;
    if (component->gets(Call::shown)) component->guard(Call::shown, [&] { component->shown(); });
  }
}

void Object::vanish() {
  if (!visible_) return;
  std::vector<Component*> told;
  markHidden(told);
  for (auto* component : told) {
    if (!component->wasShown_ || component->object_->visible_) continue;
    component->wasShown_ = false;
    if (component->gets(Call::hidden)) component->guard(Call::hidden, [&] { component->hidden(); });
  }
}

void Object::markShown(std::vector<Component*>& told) {
  if (!on_ || beingMade_) return;
  visible_ = true;
  for (auto& component : components_) told.push_back(component.get());
  for (auto& child : children_) child->markShown(told);
}

void Object::markHidden(std::vector<Component*>& told) {
  if (!visible_) return;
  visible_ = false;
  for (auto& child : children_) child->markHidden(told);
  for (auto& component : components_) told.push_back(component.get());
}

// --- the tree

Ref<Object> Object::parent() const { return parent_ && parent_->parent_ ? Ref<Object>(*parent_) : nullptr; }

List<Object> Object::children() const {
  List<Object> all;
  all.reserve(children_.size());
  for (auto& child : children_) all.emplace_back(*child);
  return all;
}

int Object::order() const {
  if (!parent_) return 0;
  const auto& all = parent_->children_;
  return int(std::find_if(all.begin(), all.end(), [&](auto& child) { return child.get() == this; }) -
             all.begin());
}

void Object::setOrder(int order) {
  const int now = this->order();
  if (!parent_ || removed_) return;
  auto& all = parent_->children_;
  order = std::clamp(order, 0, int(all.size()) - 1);
  if (order == now) return;
  if (order < now)
    std::rotate(all.begin() + order, all.begin() + now, all.begin() + now + 1);
  else
    std::rotate(all.begin() + now, all.begin() + now + 1, all.begin() + order + 1);
  layoutChanged();
}

std::unique_ptr<Object> Object::takeOut() {
  auto& all = parent_->children_;
  const auto here = all.begin() + order();
  auto self = std::move(*here);
  all.erase(here);
  layoutChanged();
  return self;
}

void Object::remove() {
  if (!parent_ || removed_) return;
  auto self = takeOut();
  removed_ = true;
  scene().deleteLater(std::move(self));
  endComponents();
  vanish();
}

void Object::endComponents() {
  for (auto& component : components_)
    if (!component->ended_) component->end();
  for (auto& child : children_) child->endComponents();
}

void Object::listComponents(std::vector<Component*>& all) const {
  for (auto& component : components_) all.push_back(component.get());
  for (auto& child : children_) child->listComponents(all);
}

void Object::putUnder(Object& parent, Keep keep) {
  if (!parent_ || !isBelow(scene().root()))
    throw std::logic_error("'" + name_ + "' is removed and cannot be put under another object");
  if (parent.isBelow(*this)) throw std::logic_error("'" + name_ + "' cannot be put under itself");
  const Pose before = keep == Keep::place ? world() : Pose{};
  auto self = takeOut();
  parent.children_.push_back(std::move(self));
  parent_ = &parent;
  moveToScope(parent.scopes_.empty() ? parent.scope_ : parent.scopes_.front().get());
  if (keep == Keep::place) {
    const Pose now = parent.world().inverse() * before;
    const Vec3 turn = turnOf(now), scale = scaleOf(now);
    if (!(turn == turn_)) turn_ = turn;
    if (!(scale == scale_)) scale_ = scale;
    setLocal(now.at);
  }
  if (parent.visible_)
    appear();
  else
    vanish();
}

// A name stays in the scope that it was written in as long as the object is below the root of that scope.
void Object::moveToScope(Copy* home) {
  if (scope_ && !isBelow(*scope_->root)) {
    dropName(scope_, *this);
    scope_ = home;
    addName(scope_, *this);
  }
  for (auto& copy : scopes_)
    if (copy->outer && !isBelow(*copy->outer->root)) copy->outer = home;
  for (auto& child : children_) child->moveToScope(home);
}

bool Object::isBelow(const Object& other) const {
  for (auto* object = this; object; object = object->removed_ ? nullptr : object->parent_)
    if (object == &other) return true;
  return false;
}

Ref<Object> Object::find(std::string_view name) const {
  const auto slash = name.find('/');
  if (slash != std::string_view::npos) {
    const auto first = find(name.substr(0, slash));
    return first ? first->find(name.substr(slash + 1)) : nullptr;
  }
  Object* nearest = nullptr;
  int level = 0;
  const auto look = [&](const Copy* copy) {
    for (auto* object : named(copy, name)) {
      if (object == this || !object->isBelow(*this)) continue;
      int depth = 0;
      for (auto* up = object; up != this; up = up->parent_) ++depth;
      if (!nearest || depth < level) nearest = object, level = depth;
    }
  };
  for (auto& copy : scopes_) look(copy.get());
  for (auto* copy = scope_; copy; copy = copy->outer) look(copy);
  return nearest;
}

void* Object::component(const ComponentClass* wanted) const {
  if (!wanted) return nullptr;
  for (auto& component : components_)
    if (component->class_ == wanted) return wanted->cast(component.get());
  for (auto& component : components_)
    if (void* found = wanted->cast(component.get())) return found;
  return nullptr;
}

void Object::throwMissing(const char* signature) const {
  throw std::logic_error("'" + name_ + "' has no " + typeNameIn(signature));
}

// --- place

Pose Object::pose() const {
  const Overlay& lay = overlay_;
  return engine::pose(local() + lay.offset, turn_ + lay.turn,
                      {scale_.x * lay.scale.x, scale_.y * lay.scale.y, scale_.z * lay.scale.z});
}

Pose Object::world() const {
  const Pose own = engine::pose(local(), turn_, scale_);
  return parent_ ? parent_->world() * own : own;
}

Vec3 Object::position() const { return world().at; }
void Object::setPosition(Vec3 position) {
  setLocal(parent_ ? parent_->world().inverse()(position) : position);
}

Vec3 Object::local() const {
  layOut(*this);
  return {anchor_.x + place_.x, anchor_.y + place_.y, place_.z};
}
void Object::setLocal(Vec3 local) {
  layOut(*this);
  place_ = {local.x - anchor_.x, local.y - anchor_.y, local.z};
}
void Object::setPlace(Vec2 place) { place_ = {place.x, place.y, place_.z}; }
void Object::setZ(float z) { place_.z = z; }
void Object::setTurn(Vec3 degrees) {
  turn_ = {wholeTurn(degrees.x), wholeTurn(degrees.y), wholeTurn(degrees.z)};
}
void Object::setScale(Vec3 scale) { scale_ = scale; }

Vec3 Object::forward() const { return world().x.unit(); }
Vec3 Object::right() const { return world().y.unit() * -1; }
void Object::move(Vec3 way) { setPosition(position() + way); }
void Object::moveOwn(Vec3 way) {
  const Pose now = world();
  setPosition(now.at + now.x.unit() * way.x + now.y.unit() * way.y + now.z.unit() * way.z);
}

void Object::turnTowards(Vec3 direction, double radians) {
  const Pose now = world();
  const Vec3 from = now.x.unit(), to = direction.unit();
  if (to == Vec3{} || from == to) return;
  Vec3 axis = cross(from, to).unit();
  if (axis == Vec3{}) axis = now.z.unit();  // the opposite direction: any axis will do
  const float angle = float(std::min(radians, double(std::acos(std::clamp(dot(from, to), -1.0f, 1.0f)))));
  const auto turned = [&](Vec3 v) {
    return v * std::cos(angle) + cross(axis, v) * std::sin(angle) +
           axis * (dot(axis, v) * (1 - std::cos(angle)));
  };
  const Pose wanted{{}, turned(now.x), turned(now.y), turned(now.z)};
  turn_ = turnOf((parent_ ? parent_->world().inverse() : Pose{}) * wanted);
}

// --- size

Vec2 Object::size() const {
  layOut(*this);
  return size_;
}

Vec2 Object::inside() const {
  const Vec2 all = size();
  const auto& m = box_.margins;
  return {std::max(0.0f, all.x - float(m.left + m.right)), std::max(0.0f, all.y - float(m.top + m.bottom))};
}

Vec2 Object::ownSize() const {
  const auto own = [](const Measure& measure) {
    return measure.kind == Measure::Kind::set && measure.part == 0;
  };
  const bool both = own(box_.width) && own(box_.height);
  const Vec2 now = both ? Vec2{} : size();
  return {own(box_.width) ? box_.width.units : now.x, own(box_.height) ? box_.height.units : now.y};
}

void Object::setSize(Vec2 size) {
  Box box = box_;
  box.width = {Measure::Kind::set, 0, size.x};
  box.height = {Measure::Kind::set, 0, size.y};
  setBox(box);
}

void Object::setBox(const Box& box) {
  if (box == box_) return;
  box_ = box;
  layoutChanged();
}

}  // namespace engine
