#pragma once

#include <array>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>

#include "data/xson_object.h"

namespace engine {
class Files;
}

namespace game {

inline constexpr std::array<std::string_view, 9> languages{"CN", "TW", "JP", "EN", "DE",
                                                           "FR", "ES", "RU", "AR"};

// The game's language for a system language such as "de-CH" or "zh-TW"; English when the game lacks it.
std::string_view languageOf(std::string_view system);
// The same, unless the settings of this machine name another language.
std::string clientLanguage(std::string_view system);

// All texts of the game by key, in the player's language. They come from assets/texts, one file a feature;
// newer tables from the server override them and are kept in the account's folder. Texts that a language
// lacks are in English. Arabic texts are in reading order: the code that draws them joins and reorders the
// letters. Main thread only.
class LngManager {
 public:
  explicit LngManager(engine::Files& files) : files_(files) {}

  // `folder` is the account's; empty: no account.
  void init(std::string_view code, std::string_view folder = "");
  void changeLanguage(std::string_view code);
  const std::string& lngName() const { return lngName_; }
  std::string_view translationTargetLng() const;  // the language's code for translation services
  std::string fontLanguage() const;               // its code for `engine::setTextLanguage`, or empty

  // A key without any text gives an empty string and reports a fault: check `hasText` where that may happen.
  std::string getLocalizedText(std::string_view key) const;
  // Replaces the placeholders [1], [2], ... of the text by `values`.
  std::string getLocalizedText(std::string_view key, std::initializer_list<std::string> values) const;
  std::string getEnglishText(std::string_view key) const;
  bool hasText(std::string_view key) const;

  // Takes over and saves newer texts of one language from the server: {key: text}.
  void updateLanguageTable(std::string_view code, const XSONObject& table);
  // Whether the newer texts of a language that were saved here are damaged: the server must send them again.
  bool isDamaged(std::string_view code) const { return damaged_.contains(code); }

 private:
  struct Hash : std::hash<std::string_view> {
    using is_transparent = void;
  };
  using Texts = std::unordered_map<std::string, std::string, Hash, std::equal_to<>>;

  static void read(std::string_view file, Texts& texts);
  Texts load(std::string_view code);
  static void overrideTexts(Texts& texts, const XSONObject& table);
  std::string tableFile(std::string_view code) const;

  engine::Files& files_;
  std::string lngName_ = "EN", folder_;
  Texts mgr_, enMgr_;
  std::set<std::string, std::less<>> damaged_;  // languages
};

}  // namespace game
