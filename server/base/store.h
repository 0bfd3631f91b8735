#pragma once

#include <map>
#include <string>
#include <string_view>

#include "data/xson_object.h"
#include "engine/files.h"

namespace game::server {

// How the world is kept. What records lack is added when the world opens; this number rises when they changed
// in a way that this cannot mend, and a world of another one is refused. One that has none yet is of today's.
constexpr int worldForm = 1;

// The world's files: each a tree in memory, written back when it was changed. Those that changed together
// reach the disk together.
class Store {
 public:
  explicit Store(const std::filesystem::path& folder);

  // The tree of a file; null when there is none.
  XSONObject read(std::string_view name) const;

  // From now on `name` holds this tree; it is written when the disk has none yet.
  void put(const std::string& name, const XSONObject& tree);
  void changed(const std::string& name);

  void save();
  const engine::Files& files() const { return files_; }

 private:
  struct Tree {
    XSONObject root;
    bool changed = true;
  };
  engine::Files files_;
  std::map<std::string, Tree> trees_;
};

}  // namespace game::server
