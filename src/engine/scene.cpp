#include "engine/scene.h"

#include <set>

#include "engine/clock.h"
#include "engine/control.h"
#include "engine/inside/builder.h"
#include "engine/inside/plan.h"
#include "engine/log.h"
#include "engine/routine.h"

namespace engine {

struct SceneLoad::State {
  std::string name;
  std::vector<std::string> files;  // of the scene, as far as known
  size_t read = 0;
  double progress = 0;
  bool allowSwitch = false;
};

namespace {

constexpr int mostRounds = 100;  // in a frame, when new objects make further ones

std::shared_ptr<SceneLoad::State> coming;

}  // namespace

Scene::Scene() : root_(std::make_unique<Object>()) {
  root_->scopes_.push_back(std::make_unique<Copy>(root_.get()));
  root_->visible_ = true;
}
Scene::~Scene() = default;

Scene& scene() {
  static Scene scene;
  return scene;
}

List<Object> Scene::findAll(std::string_view name) const {
  List<Object> all;
  for (auto* object : named(root_->scopes_.front().get(), name))
    if (object->isBelow(*root_)) all.emplace_back(*object);
  return all;
}

// --- making and removing

void Scene::clear() {
  root_->vanish();  // all at once: removing one must not show another
  for (auto& object : root_->children()) object->remove();
  deleteRemoved();
}

void Scene::enter(std::string_view name) {
  coming.reset();
  if (!library().hasScene(name))
    throw std::invalid_argument("there is no scene \"" + std::string(name) + "\"");
  clear();
  root_->beingMade_ = true;
  Builder builder;
  for (const auto& top : library().plansOf(name))
    builder.add(*top.plan, *root_, root_->scopes_.front().get());
  layoutChanged();
  builder.finish();
  root_->beingMade_ = false;
  root_->appear();
}

Ref<Object> Scene::make(const Plan& plan, Object& parent, bool on) {
  Builder builder;
  Object& object =
      builder.add(plan, parent, parent.scopes_.empty() ? parent.scope_ : parent.scopes_.front().get());
  object.on_ = on;
  object.beingMade_ = true;
  layoutChanged();
  builder.finish();
  object.beingMade_ = false;
  object.appear();
  return object;
}

Ref<Object> make(std::string_view name, Object& parent) {
  const auto* plan = library().findTemplate(name);
  if (!plan) throw std::invalid_argument("there is no template \"" + std::string(name) + "\"");
  return scene().make(*plan, parent, !plan->hidden);
}

Ref<Object> copy(const Object& object, Object& parent) {
  if (!object.plan())
    throw std::invalid_argument("\"" + object.name() + "\" has no element to be copied from");
  return scene().make(*library().apart(*object.plan()), parent, object.isOn());
}

Colour colourNamed(std::string_view name) {
  const auto found = library().findColour(name);
  if (!found) reportFault("styles.xml", "there is no colour \"" + std::string(name) + "\"");
  return found.value_or(Colour{});
}

void Scene::deleteLater(std::unique_ptr<Object> removed) { removed_.push_back(std::move(removed)); }

void Scene::deleteRemoved() {
  std::vector<std::unique_ptr<Object>> gone;
  std::set<Component*> told;
  // A `removed` call may remove further objects, or even make new ones.
  for (int round = 0; round < mostRounds; ++round) {
    for (auto& object : std::exchange(removed_, {})) gone.push_back(std::move(object));
    std::vector<Component*> all;
    for (auto& object : gone) object->endComponents(), object->listComponents(all);
    dropEndedRoutines();
    std::erase_if(all, [&](auto* component) { return !told.insert(component).second; });
    if (all.empty() && removed_.empty()) return;
    for (auto* component : all)
      if (component->gets(Call::removed)) component->guard(Call::removed, [&] { component->removed(); });
  }
}

// --- the calls of a frame

template <class Wanted>
std::vector<Component*> Scene::visible(Wanted&& wanted) const {
  std::vector<Component*> all;
  const auto look = [&](auto& self, const Object& object) -> void {
    if (!object.isVisible()) return;
    for (auto& component : object.components())
      if (wanted(*component)) all.push_back(component.get());
    for (auto& child : object.below()) self(self, *child);
  };
  look(look, *root_);
  return all;
}

void Scene::start() {
  for (auto* component : visible([](const Component& c) { return !c.wasStarted_; })) {
    if (component->wasStarted_ || !component->object_->visible_) continue;
    component->wasStarted_ = true;
    if (component->gets(Call::started)) component->guard(Call::started, [&] { component->started(); });
  }
}

void Scene::tellAll(Call call) {
  start();
  const int frame = gameClock().frames();
  for (auto* component : visible([&](const Component& c) { return c.wasStarted_ && c.gets(call); })) {
    if (!component->object_->visible_) continue;
    component->guard(call, [&] {
      if (call == Call::fixedStep) return component->fixedStep();
      if (call == Call::lateFrame) return component->lateFrame();
      component->lastFrame_ = frame;
      component->eachFrame();
    });
  }
}

void Scene::catchUp() {
  const int frame = gameClock().frames();
  const auto isNew = [&](const Component& c) {
    return !c.wasStarted_ || (c.gets(Call::eachFrame) && c.lastFrame_ != frame);
  };
  for (int round = 0; round < mostRounds; ++round) {
    const auto newcomers = visible(isNew);
    if (newcomers.empty()) return;
    start();
    for (auto* component : newcomers) {
      if (!component->object_->visible_ || !component->wasStarted_ || component->lastFrame_ == frame)
        continue;
      component->lastFrame_ = frame;
      if (component->gets(Call::eachFrame))
        component->guard(Call::eachFrame, [&] { component->eachFrame(); });
    }
  }
}

void Scene::tellFocus(bool focused) {
  for (auto* component : visible([](const Component& c) { return c.gets(Call::focusChanged); }))
    if (component->object_->visible_)
      component->guard(Call::focusChanged, [&] { component->focusChanged(focused); });
}

void Scene::advanceControls(double seconds) {
  for (auto* component : visible([](const Component& c) { return c.control() != nullptr; }))
    if (component->object_->visible_)
      component->guard(Call::eachFrame, [&] { component->control()->advance(seconds); });
}

// --- change of scene

double SceneLoad::progress() const { return state_->progress; }
void SceneLoad::allowSwitch() { state_->allowSwitch = true; }

SceneLoad loadScene(std::string_view name) {
  if (!library().hasScene(name))
    throw std::invalid_argument("there is no scene \"" + std::string(name) + "\"");
  SceneLoad load;
  load.state_ = coming = std::make_shared<SceneLoad::State>();
  coming->name = name;
  coming->files = {coming->name};
  return load;
}

void continueLoading() {
  using namespace std::chrono;
  const auto load = coming;
  if (!load) return;
  if (load->progress < 0.9 || load->allowSwitch) gameClock().hurry();
  if (load->read < load->files.size()) {
    const auto end = steady_clock::now() + milliseconds(10);
    do {
      for (auto& file : library().readScene(load->files[load->read++]))
        if (std::find(load->files.begin(), load->files.end(), file) == load->files.end())
          load->files.push_back(file);
    } while (load->read < load->files.size() && steady_clock::now() < end);
    load->progress = std::max(load->progress, 0.6 * double(load->read) / double(load->files.size()));
  } else if (load->progress < 0.9) {
    library().plansOf(load->name);
    load->progress = 0.9;
  } else if (load->allowSwitch) {
    scene().enter(load->name);
    load->progress = 1;
  }
}

}  // namespace engine
