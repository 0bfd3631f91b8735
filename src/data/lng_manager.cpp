#include "data/lng_manager.h"

#include "data/debug_log.h"
#include "data/typed_text.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/settings.h"
#include "engine/words.h"

namespace game {
namespace {

void replaceAll(std::string& text, std::string_view from, std::string_view to) {
  for (size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size())
    text.replace(at, from.size(), to);
}

}  // namespace

std::string_view languageOf(std::string_view system) {
  static constexpr std::pair<std::string_view, std::string_view> known[] = {
      {"zh-TW", "TW"}, {"zh-HK", "TW"}, {"zh-MO", "TW"}, {"zh-Hant", "TW"}, {"zh", "CN"}, {"ja", "JP"},
      {"de", "DE"},    {"fr", "FR"},    {"es", "ES"},    {"ru", "RU"},      {"ar", "AR"}};
  for (const auto& [prefix, code] : known)
    if (system.starts_with(prefix) && (system.size() == prefix.size() || system[prefix.size()] == '-'))
      return code;
  return "EN";
}

std::string clientLanguage(std::string_view system) {
  const std::string own(languageOf(system));
  return engine::settings().number("allowAutoLng", 1) ? own : engine::settings().text("clientLng", own);
}

void LngManager::init(std::string_view code, std::string_view folder) {
  lngName_ = std::find(languages.begin(), languages.end(), code) == languages.end() ? "EN" : code;
  folder_ = folder;
  damaged_.clear();
  enMgr_ = load("EN");
  mgr_ = lngName_ == "EN" ? enMgr_ : load(lngName_);
  xDebug::log("texts: ", enMgr_.size(), " in English");
}

void LngManager::changeLanguage(std::string_view code) { init(code, folder_); }

std::string_view LngManager::translationTargetLng() const {
  using Target = std::pair<std::string_view, std::string_view>;
  static constexpr Target targets[] = {{"CN", "zh-CHS"}, {"TW", "zh-CHT"}, {"JP", "ja"},
                                       {"EN", "en"},     {"DE", "de"},     {"FR", "fr"},
                                       {"ES", "es"},     {"RU", "ru"},     {"AR", "ar"}};
  static_assert(std::ranges::all_of(
      languages, [](auto code) { return std::ranges::count(targets, code, &Target::first) == 1; }));
  return std::ranges::find(targets, lngName_, &Target::first)->second;
}

std::string LngManager::fontLanguage() const {
  for (const auto& [code, tag] : {std::pair("CN", "zh-CN"), {"TW", "zh-TW"}, {"JP", "ja"}, {"AR", "ar"}})
    if (lngName_ == code) return tag;
  return {};
}

// Each line is "key = text"; a line without " =", or with # in front, is a comment.
void LngManager::read(std::string_view file, Texts& texts) {
  if (file.starts_with("\uFEFF")) file.remove_prefix(3);
  for (size_t at = 0; at < file.size();) {
    const auto end = std::min(file.find('\n', at), file.size());
    const auto line = std::string_view(file).substr(at, end - at);
    at = end + 1;
    const auto equals = line.find(" =");
    if (line.starts_with('#') || equals == line.npos) continue;
    std::string text(engine::trimmed(line.substr(equals + 2)));
    replaceAll(text, "\\n", "\n");
    const std::string key(engine::trimmed(line.substr(0, equals)));
    if (!texts.insert_or_assign(key, std::move(text)).second)
      engine::reportFault("texts", "two texts are called " + key);
  }
}

LngManager::Texts LngManager::load(std::string_view code) {
  Texts texts;
  const engine::Files packaged(engine::assetFolder() / "texts" / code);
  for (const auto& name : packaged.list()) read(packaged.read(name).value_or(""), texts);
  if (folder_.empty()) return texts;
  if (const auto newer = files_.read(tableFile(code)))
    engine::guarded("texts from the server", [&] {
      const auto table = XSONObject::ParseWellFormed(*newer);
      if (table.exists()) return overrideTexts(texts, table);
      engine::log().error("texts: " + tableFile(code) + " is damaged");
      damaged_.emplace(code);
    });
  return texts;
}

void LngManager::overrideTexts(Texts& texts, const XSONObject& table) {
  for (const auto& [key, text] : table)
    if (text.IsString()) texts.insert_or_assign(key, unescaped(text.str()));
}

std::string LngManager::tableFile(std::string_view code) const {
  return folder_ + "/" + std::string(code) + ".bytes";
}

bool LngManager::hasText(std::string_view key) const { return mgr_.contains(key) || enMgr_.contains(key); }

std::string LngManager::getLocalizedText(std::string_view key) const {
  const auto found = mgr_.find(key);
  return found == mgr_.end() ? getEnglishText(key) : found->second;
}

std::string LngManager::getLocalizedText(std::string_view key,
                                         std::initializer_list<std::string> values) const {
  auto text = getLocalizedText(key);
  // Replaces [1], [2], ... in one pass, as a value such as a player's name may itself contain "[1]".
  for (size_t at = 0; (at = text.find('[', at)) != text.npos; ++at) {
    const bool place = at + 2 < text.size() && text[at + 2] == ']';
    const auto number = place ? size_t(text[at + 1] - '1') : values.size();
    if (number >= values.size()) continue;
    const auto& value = values.begin()[number];
    text.replace(at, 3, value);
    at += value.size() - 1;
  }
  return text;
}

std::string LngManager::getEnglishText(std::string_view key) const {
  const auto found = enMgr_.find(key);
  if (found != enMgr_.end()) return found->second;
  engine::reportFault("texts", "no text is called \"" + std::string(key) + "\"");
  return {};
}

void LngManager::updateLanguageTable(std::string_view code, const XSONObject& table) {
  if (std::find(languages.begin(), languages.end(), code) == languages.end()) return;
  if (code == "EN") overrideTexts(enMgr_, table);
  if (code == lngName_) {
    overrideTexts(mgr_, table);
    xDebug::log("texts: newer ones for ", lngName_);
  }
  if (folder_.empty()) return;
  files_.write(tableFile(code), table.ToString() + "\n");
  damaged_.erase(std::string(code));
}

}  // namespace game
