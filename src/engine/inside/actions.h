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
  std::string target;  // name of the object with the operation; empty: the nearest one, looking upward
  std::string operation;
  std::vector<std::string> texts;
  friend bool operator==(const Action&, const Action&) = default;
};

// Reads the steps that a scene file gives to an event, with ";" between them.
std::vector<Action> readActions(std::string_view text, const ScenePlace& where);

// Why `from` cannot run the action; empty when it can.
std::string checkAction(Object& from, const Action& action);

// Throws when no component has the operation; what the operation itself throws is reported.
void runAction(Object& from, const Action& action, const Pointer& pointer);

}  // namespace engine
