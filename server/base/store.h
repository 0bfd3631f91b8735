#pragma once

#include <map>
#include <string>

#include "data/tree_watcher.h"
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

  // The tree of a file; null when there is none, or when nothing of this kind can be read of it. A damaged
  // one is set aside, and what can be read of it goes on.
  XSONObject read(const std::string& name, XSONObject::Type kind = XSONObject::Type::object);

  // Keeps a damaged file under another name, so that nothing is written over it, and says so.
  void setAside(const std::string& name, const std::string& why);
  const std::string& lastRead() const { return lastRead_; }  // empty when there was none

  // From now on `name` holds this tree: `save` writes it when the disk has another one, and after each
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
