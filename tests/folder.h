#pragma once

#include <filesystem>

#include "engine/random.h"

// A folder of the test's own, gone after it.
class Folder {
 public:
  explicit Folder(const std::filesystem::path& in = std::filesystem::temp_directory_path())
      : path(in / engine::guid()) {}
  ~Folder() { std::filesystem::remove_all(path); }
  const std::filesystem::path path;
};

// Where the project itself stands, with its assets.
std::filesystem::path projectFolder();
