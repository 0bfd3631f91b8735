#include "ui/pictures.h"

#include <set>

#include "data/typed_text.h"
#include "data/xson_object.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/sprites.h"
#include "ui/look.h"

namespace game {

namespace {

// Returns the other theme's substitute for a missing sprite, named in imageMap.json; "none" in the usual
// theme.
std::string themed(std::string_view name) {
  if (!isLookOn("isThemeAOK")) return "none";
  static const auto imageMap = XSONObject::ParseWellFormed(engine::assetText("imageMap.json"));
  return imageMap[imageMap.HasField(name) ? name : "none"].str("none");
}

}  // namespace

std::string getSprite(std::string_view name) {
  if (name.empty() || name == "none") return "none";
  if (engine::hasSprite(name)) return std::string(name);
  if (auto plain = RemoveDiacritics(name); engine::hasSprite(plain)) return plain;
  static std::set<std::string, std::less<>> reported;
  if (reported.emplace(name).second)
    engine::log().error("pictures: none is called \"" + std::string(name) + "\"");
  return themed(name);
}

}  // namespace game
