#pragma once

#include <functional>
#include <string>

namespace engine {

// Runs one frame without drawing it. `seconds` is the time since the last one; `events` is called near its
// start and delivers the input.
void runFrame(double seconds, const std::function<void()>& events = {});

// Opens the window and the scene, and runs until `device().quit()`.
void runProgram(const std::string& title, std::string_view scene);

}  // namespace engine
