#include "server/base/store.h"

#include <stdexcept>

#include "data/joined_files.h"
#include "engine/log.h"

namespace game::server {

Store::Store(const std::filesystem::path& folder) : files_(folder) {
  files_.claim();
  finishJoined(files_, ".");
  constexpr const char* file = "form.txt";
  const auto own = std::to_string(worldForm), found = files_.read(file).value_or(own);
  const bool isForm = !found.empty() && found.find_first_not_of("0123456789") == found.npos;
  if (isForm && found != own)
    throw std::runtime_error("this world was made by another version; delete " + folder.string() +
                             " for a new one");
  if (!isForm) setAside(file, "it names no version");
  files_.write(file, own);
}

XSONObject Store::read(const std::string& name, XSONObject::Type kind) {
  const auto text = files_.read(name);
  lastRead_ = text ? name : "";
  if (!text) return XSONObject::nullJO();
  auto tree = XSONObject::nullJO();
  std::string why = "it is cut or scrambled";
  try {
    if (const auto whole = XSONObject::ParseWellFormed(*text); whole.type() == kind) return whole;
    tree = XSONObject::Parse(*text);
  } catch (const std::out_of_range& fault) {
    why = fault.what();
  }
  setAside(name, why);
  return tree.type() == kind ? tree : XSONObject::nullJO();
}

void Store::setAside(const std::string& name, const std::string& why) {
  trees_.erase(name);
  if (!files_.exists(name)) return;
  auto kept = name + ".damaged";
  for (int k = 2; files_.exists(kept); ++k) kept = name + ".damaged" + std::to_string(k);
  files_.move(name, kept);
  engine::log().error("server: " + name + " is damaged and kept as " + kept + ": " + why);
}

void Store::put(const std::string& name, const XSONObject& tree) {
  auto& kept = trees_[name];
  kept.watch(tree);
  kept.isChanged = files_.read(name) != tree.ToString();
}

void Store::save() {
  JoinedFiles changed;
  for (const auto& [name, tree] : trees_)
    if (tree.isChanged) changed.emplace_back(name, tree.root().ToString());
  if (changed.size() == 1)
    files_.write(changed[0].first, changed[0].second);
  else if (!changed.empty())
    writeJoined(files_, ".", changed);
  for (const auto& [name, text] : changed) trees_[name].isChanged = false;
}

}  // namespace game::server
