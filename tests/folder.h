#pragma once

#include <filesystem>

#include "engine/random.h"

// A temporary folder that is removed after the test.
class Folder {
 public:
  explicit Folder(const std::filesystem::path& in = std::filesystem::temp_directory_path())
      : path(in / engine::guid()) {}
  ~Folder() { std::filesystem::remove_all(path); }
  const std::filesystem::path path;
};

// The folder of the project, with its assets.
std::filesystem::path projectFolder();
