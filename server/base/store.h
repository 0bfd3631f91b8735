#pragma once

#include <map>
#include <string>

#include "data/tree_watcher.h"
#include "engine/files.h"

namespace game::server {

// The version of the world's files. What records lack is added when a world opens; raise this number for
// changes that this cannot mend. Worlds of another version are refused; one without a version counts as
// current.
constexpr int worldForm = 1;

// The world's files. Each is a tree in memory that is written back after a change. Files that changed
// together are replaced together.
class Store {
 public:
  explicit Store(const std::filesystem::path& folder);

  // Reads the tree of a file; null when there is no file, or nothing of this `kind` can be read from it. A
  // damaged file is set aside, and what could be read of it is returned.
  XSONObject read(const std::string& name, XSONObject::Type kind = XSONObject::Type::object);

  // Renames a damaged file, so that nothing is written over it, and logs why.
  void setAside(const std::string& name, const std::string& why);
  const std::string& lastRead() const { return lastRead_; }  // the last file read; empty if it was missing

  // From now on `save` writes this tree to the file `name`: once if the file differs from it, and after each
  // change.
  void put(const std::string& name, const XSONObject& tree);
  void save();
  const engine::Files& files() const { return files_; }

 private:
  struct Tree final : TreeWatcher {
    using TreeWatcher::root;
    void changed(std::string_view) override { isChanged = true; }
    bool isChanged = false;
  };
  engine::Files files_;
  std::string lastRead_;
  std::map<std::string, Tree> trees_;
};

}  // namespace game::server
