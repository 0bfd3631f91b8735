#include "data/sections.h"

namespace game {
namespace {

std::string_view nameIn(std::string_view path) {
  if (path.starts_with("$.")) path.remove_prefix(2);
  return path.substr(0, path.find('.'));
}

uint32_t bitOf(std::string_view path, bool force = true) {
  const auto name = nameIn(path);
  for (size_t k = 0; k < sections.size(); ++k)
    if (sections[k].name == name) return sections[k].forcedOnly && !force ? 0 : uint32_t(1) << k;
  return 0;
}

constexpr uint32_t allBits = (uint32_t(1) << sections.size()) - 1;

}  // namespace

void SectionMarks::watch(const XSONObject& root) {
  owner_ = std::this_thread::get_id();
  TreeWatcher::watch(root);
}

void SectionMarks::setWritable(std::string_view path, bool force) { marks_ |= bitOf(path, force); }

void SectionMarks::setAllWritable() { marks_ |= allBits; }

bool SectionMarks::isWritable(std::string_view section) const { return marks_ & bitOf(section); }

void SectionMarks::resetWritable(std::string_view path) { marks_ &= ~bitOf(path); }

void SectionMarks::resetAll() { marks_ = 0; }

void SectionMarks::checkThread() const {
  if (owner_ != std::this_thread::get_id())
    throw std::logic_error("the player's tree is touched from another thread");
}

}  // namespace game
