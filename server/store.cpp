#include "server/store.h"

namespace game::server {

XSONObject Store::read(std::string_view name) const {
  const auto text = files_.read(name);
  return text ? XSONObject::Parse(*text) : XSONObject::nullJO();
}

void Store::put(const std::string& name, const XSONObject& tree) {
  trees_[name] = {tree, !files_.exists(name)};
}

void Store::changed(const std::string& name) {
  if (const auto tree = trees_.find(name); tree != trees_.end()) tree->second.changed = true;
}

void Store::save() {
  std::vector<std::string> written;
  for (const auto& [name, tree] : trees_) {
    if (!tree.changed) continue;
    files_.writeBeside(name, tree.root.ToString());
    written.push_back(name);
  }
  for (const auto& name : written) {
    files_.replaceWithBeside(name);
    trees_[name].changed = false;
  }
}

}  // namespace game::server
