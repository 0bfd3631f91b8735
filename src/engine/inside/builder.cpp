#include "engine/inside/builder.h"

#include "engine/component.h"
#include "engine/inside/plan.h"
#include "engine/log.h"
#include "engine/scene.h"
#include "engine/words.h"

namespace engine {
Object& Builder::add(const Plan& plan, Object& parent, Copy* home) {
  auto owned = std::make_unique<Object>(plan.name);
  Object& object = *owned;
  parent.children_.push_back(std::move(owned));
  object.parent_ = &parent;
  object.plan_ = &plan;
  object.scope_ = home;
  addName(home, object);
  object.on_ = !plan.hidden;
  object.place_ = plan.place;
  object.turn_ = plan.turn;
  object.scale_ = plan.scale;
  object.box_ = plan.box;
  object.touching_ = plan.touching;
  made_.push_back(&object);

  for (const auto* entry : plan.classes) {
    const bool stands =
        guarded(entry->name, [&] { object.components_.push_back(makeComponent(*entry, object)); });
    if (stands) continue;
    object.components_.push_back(std::make_unique<Component>());  // a placeholder, as settings use indices
    object.components_.back()->object_ = &object;
  }
  for (const auto& setting : plan.settings) {
    auto& control = *object.components_[setting.component];
    if (!control.class_) continue;
    const auto set = [&] {
      if (!setting.property->set(control, setting.text))
        setting.where.report(misfit(setting.text, setting.property->name, setting.property->form));
    };
    try {
      set();
    } catch (const std::exception& fault) {
      setting.where.report(fault.what());
    }
  }

  // Scopes for the children's names: one for each file that describes this object, the outermost first.
  std::vector<Copy*> scopes = {home};
  for (int k = 0; k < plan.templates; ++k) {
    object.scopes_.insert(object.scopes_.begin(), std::make_unique<Copy>(&object, scopes.back()));
    scopes.push_back(object.scopes_.front().get());
  }
  object.children_.reserve(plan.children.size());
  for (const auto& child : plan.children) add(*child.plan, object, scopes[size_t(child.file)]);
  return object;
}

void Builder::finish() {
  const auto made = std::exchange(made_, {});
  std::vector<Component*> created;
  for (auto* object : made) {
    bind(*object);
    for (auto& component : object->components_)
      if (component->gets(Call::created)) created.push_back(component.get());
  }
  for (auto* component : created)
    if (!component->ended_) component->guard(Call::created, [&] { component->created(); });
}

void Builder::bind(Object& object) {
  const auto& plan = *object.plan_;
  for (auto& component : object.components_)
    if (component->class_)
      for (const auto& field : component->class_->fields) bindField(object, *component, field);
  if (std::exchange(plan.checked, true)) return;
  for (const auto& value : plan.values)
    if (!value.used) value.where.report("\"" + value.name + "\" is no attribute here and no scene field");
  for (const auto& event : plan.events)
    for (const auto& action : event.actions)
      if (const auto fault = checkAction(object, action); !fault.empty())
        event.where.report(event.name + ": " + fault);
}

void Builder::bindField(Object& object, Component& component, const SceneField& field) {
  const auto& plan = *object.plan_;
  const std::string name(field.name), owner(component.class_->name);
  if (!plan.checked && isOwnAttribute(plan, name))
    return plan.where.report("the field " + name + " of " + owner + " is called like an attribute");

  void* const place = reinterpret_cast<char*>(&component) + field.offset;
  const Plan::Value* given = nullptr;
  for (auto& value : plan.values)
    if (value.name == name) given = &value;
  if (given) given->used = true;
  const auto& kind = *field.kind;

  if (kind.read) {
    if (given && !kind.read(place, given->text))
      given->where.report(misfit(given->text, name + " of " + owner, kind.form));
    return;
  }

  const auto& where = given ? given->where : plan.where;
  const auto report = [&](const std::string& fault) {
    if (field.needed == Needed::yes || given) where.report(name + " of " + owner + ": " + fault);
  };
  if (kind.wanted && !*kind.wanted) return report(typeNameIn(kind.signature) + " has no COMPONENT line");
  const auto take = [&](Object& found) {
    void* target = kind.wanted ? found.component(*kind.wanted) : &found;
    if (target)
      kind.add(place, target, found.life_);
    else
      report("\"" + found.name() + "\" has no " + std::string((*kind.wanted)->name));
  };
  std::string fault;
  // An optional field is searched only below its own object, as a namesake elsewhere is not meant, unless the
  // scene file names it.
  const bool isOwn = field.needed == Needed::no && !given;
  const auto find = [&](std::string_view name) {
    return isOwn ? object.find(name).orNull() : lookUp(object, name, fault);
  };
  if (kind.list && !given) {
    if (auto* list = find(name))
      for (auto& child : list->children_) take(*child);
    else
      report(fault);
    return;
  }
  for (const auto word : given ? wordsOf(given->text) : std::vector<std::string_view>{field.name}) {
    if (auto* found = find(word))
      take(*found);
    else
      report(fault);
  }
}

}  // namespace engine
