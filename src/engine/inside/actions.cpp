#include "engine/inside/actions.h"

#include "engine/component.h"
#include "engine/inside/plan.h"
#include "engine/log.h"
#include "engine/mixer.h"
#include "engine/scene.h"
#include "engine/words.h"

namespace engine {
namespace {

// Cuts the piece before the next `mark` off the text and returns it.
std::string_view cutAt(std::string_view& text, char mark) {
  const auto end = std::min(text.find(mark), text.size());
  const auto piece = trimmed(text.substr(0, end));
  text.remove_prefix(std::min(end + 1, text.size()));
  return piece;
}

bool isBuiltIn(const Action& action) {
  const auto& name = action.operation;
  return name == "remove" ? action.texts.empty()
                          : (name == "show" || name == "hide" || name == "sound") && action.texts.size() == 1;
}

Object& named(Object& from, std::string_view name) {
  std::string fault;
  if (auto* found = lookUp(from, name, fault)) return *found;
  throw std::logic_error(fault);
}

struct Handler {
  Component* component;
  const SceneAction* action;
};

// The nearest component with this operation, from the object upward.
Handler findHandler(Object& from, const Action& action) {
  for (Object* object = &from; object; object = object->parent().orNull())
    for (auto& component : object->components()) {
      if (!component->classEntry()) continue;
      for (const auto& known : component->classEntry()->actions)
        if (known.name == action.operation) return {component.get(), &known};
    }
  throw std::logic_error("nobody has the action " + action.operation);
}

Handler handlerOf(Object& from, const Action& action) {
  const auto handler = findHandler(action.target.empty() ? from : named(from, action.target), action);
  if (!handler.action->takes(int(action.texts.size())))
    throw std::logic_error("the action " + action.operation + " does not take " +
                           std::to_string(action.texts.size()) + " texts");
  return handler;
}

void runBuiltIn(Object& from, const Action& action) {
  if (action.operation == "sound") {
    static Voice voice;
    voice.play(findSound(action.texts[0]), false, false);
  } else if (action.operation == "remove") {
    (action.target.empty() ? from : named(from, action.target)).remove();
  } else {
    named(from, action.texts[0]).show(action.operation == "show");
  }
}

}  // namespace

std::vector<Action> readActions(std::string_view text, const ScenePlace& where) {
  std::vector<Action> actions;
  while (!text.empty()) {
    std::string_view step = cutAt(text, ';');
    if (step.empty()) continue;
    Action action;
    std::string_view name = cutAt(step, '(');
    if (!step.empty()) {
      if (!step.ends_with(')')) where.report("\"" + std::string(name) + "(\" has no \")\"");
      step = step.substr(0, step.find(')'));
      while (!step.empty()) action.texts.emplace_back(cutAt(step, ','));
    }
    if (const auto dot = name.rfind('.'); dot != std::string_view::npos) {
      action.target = name.substr(0, dot);
      name.remove_prefix(dot + 1);
    }
    action.operation = name;
    actions.push_back(std::move(action));
  }
  return actions;
}

std::string checkAction(Object& from, const Action& action) {
  try {
    if (!isBuiltIn(action))
      handlerOf(from, action);
    else if (action.operation == "show" || action.operation == "hide")
      named(from, action.texts[0]);
    return {};
  } catch (const std::logic_error& fault) {
    return fault.what();
  }
}

void runAction(Object& from, const Action& action, const Pointer& pointer) {
  if (isBuiltIn(action)) return runBuiltIn(from, action);
  const auto [component, known] = handlerOf(from, action);
  ActionInput input;
  input.texts = int(action.texts.size());
  if (input.texts > 0) input.first = action.texts[0];
  if (input.texts > 1) input.second = action.texts[1];
  input.pointer = pointer;
  guarded("action " + action.operation, [&] { known->run(*component, input); });
}

void Object::call(std::string_view action) { runAction(*this, {{}, std::string(action), {}}, {}); }
void Object::call(std::string_view action, std::string_view text) {
  runAction(*this, {{}, std::string(action), {std::string(text)}}, {});
}
void Object::call(std::string_view action, std::string_view text, std::string_view second) {
  runAction(*this, {{}, std::string(action), {std::string(text), std::string(second)}}, {});
}

void Object::fire(std::string_view event) { fire(event, engine::pointer()); }
void Object::fire(std::string_view event, const Pointer& pointer) {
  if (!plan_) return;
  for (const auto& known : plan_->events)
    if (known.name == event)
      for (const auto& action : known.actions)
        guarded(std::string(event) + " of " + name_, [&] { runAction(*this, action, pointer); });
}

}  // namespace engine
