#pragma once

#include <memory>
#include <string>
#include <vector>

namespace engine {

class Packages;

// Hands an address or a file to the program that the system has for it. No shell sees it.
bool openWithSystem(const std::string& what);

// What another program prints, without its last line end; empty when it fails. It runs to its end.
std::string printedBy(std::vector<std::string> command);

// Of this program, with its own key and the data folder that holds then.
std::unique_ptr<Packages> ownPackages();

}  // namespace engine
