#include "data/constants.h"

#include "engine/log.h"

namespace game {
namespace {

XSONObject constant(const XSONObject& db, std::string_view key) {
  const auto value = db["gameSettings"]["constControl"][key];
  if (!value.exists()) engine::log().error("constants: none is called " + std::string(key));
  return value;
}

}  // namespace

float getConstPercent(const XSONObject& db, std::string_view key) {
  return float(getConstInt(db, key)) / 100;
}
int64_t getConstInt(const XSONObject& db, std::string_view key) { return constant(db, key).n(0); }
std::string getConstStr(const XSONObject& db, std::string_view key) { return constant(db, key).str(""); }

XSONObject getEdition(const XSONObject& gameSettings, std::string_view internalID) {
  const auto editions = gameSettings["googlePlayRevControl"];
  return editions.exists() ? editions[internalID] : XSONObject();
}

}  // namespace game
