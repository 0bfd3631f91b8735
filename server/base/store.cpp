#include "server/base/store.h"

#include <stdexcept>

#include "data/joined_files.h"

namespace game::server {

Store::Store(const std::filesystem::path& folder) : files_(folder) {
  files_.claim();
  finishJoined(files_, ".");
  constexpr const char* file = "form.txt";
  const auto own = std::to_string(worldForm), found = files_.read(file).value_or(own);
  if (found != own)
    throw std::runtime_error("this world was made by another version; delete " + folder.string() +
                             " for a new one");
  files_.write(file, own);
}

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
  JoinedFiles changed;
  for (const auto& [name, tree] : trees_)
    if (tree.changed) changed.emplace_back(name, tree.root.ToString());
  if (changed.size() == 1)
    files_.write(changed[0].first, changed[0].second);
  else if (!changed.empty())
    writeJoined(files_, ".", changed);
  for (const auto& [name, text] : changed) trees_[name].changed = false;
}

}  // namespace game::server
