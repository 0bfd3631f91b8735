#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Object;
struct ActionInput;
struct Pointer;
struct ScenePlace;

// One step that a scene gives to an event: "startNotice(n4)", "hide(shopUI)", "trainUI.resetSliders".
struct Action {
  std::string target;  // the object that has it; empty: the nearest, looking upward
  std::string operation;
  std::vector<std::string> texts;
  friend bool operator==(const Action&, const Action&) = default;
};

// Steps stand with ";" between.
std::vector<Action> readActions(std::string_view text, const ScenePlace& where);

// Empty when `from` can do it, else what is wrong.
std::string checkAction(Object& from, const Action& action);

// Throws when nobody knows the operation; what the operation itself throws is reported.
void runAction(Object& from, const Action& action, const Pointer& pointer);

}  // namespace engine
