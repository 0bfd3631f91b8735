#include "ui/pictures.h"

#include <set>

#include "data/typed_text.h"
#include "engine/log.h"
#include "engine/sprites.h"

namespace game {

std::string getSprite(std::string_view name) {
  if (name.empty() || name == "none") return "none";
  if (engine::hasSprite(name)) return std::string(name);
  if (auto plain = RemoveDiacritics(name); engine::hasSprite(plain)) return plain;
  static std::set<std::string, std::less<>> reported;
  if (reported.emplace(name).second)
    engine::log().error("pictures: none is called \"" + std::string(name) + "\"");
  return "none";
}

}  // namespace game
