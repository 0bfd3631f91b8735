#pragma once

#include <memory>
#include <string>
#include <vector>

namespace engine {

class Packages;

// Opens an address or a file with the program that the system has for it, without a shell.
bool openWithSystem(const std::string& what);

// Runs another program, waits for its end and returns what it printed, without the last line end; empty when
// it fails.
std::string outputOf(std::vector<std::string> command);

// Checks packages with the program's own key, in the data folder as set at each call.
std::unique_ptr<Packages> ownPackages();

}  // namespace engine
