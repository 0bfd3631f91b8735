#pragma once

#include <filesystem>

#include "engine/random.h"

// A folder of the test's own, gone after it.
class Folder {
 public:
  Folder() : path(std::filesystem::temp_directory_path() / engine::guid()) {}
  ~Folder() { std::filesystem::remove_all(path); }
  const std::filesystem::path path;
};

// Where the project itself stands, with its assets.
std::filesystem::path projectFolder();
