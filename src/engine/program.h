#pragma once

#include <functional>
#include <string>

namespace engine {

// One frame without its drawing: `seconds` have gone by since the last, and `events` are what the person did.
void runFrame(double seconds, const std::function<void()>& events = {});

// Opens the window and the scene, and runs until `device().quit()`.
void runProgram(const std::string& title, std::string_view scene);

}  // namespace engine
