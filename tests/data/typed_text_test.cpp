#include "data/typed_text.h"

#include <gtest/gtest.h>

#include "data/xson_object.h"

TEST(TypedText, CannotBreakOutOfItsMember) {
  EXPECT_EQ(game::censorInput("a\"b\\c\U0001F600d"), "a'bcd");
  EXPECT_EQ(game::censorInput("中文 العربية é\xED\xA0\x80!"), "中文 العربية é!");
  EXPECT_EQ(game::censorInput("\xA3 a\xE4z\xF0\x9F z\xEF\xBC"), " az z");
  for (const char* name : {"INFINITY", "NaN"})  // must not be read as a number
    EXPECT_TRUE(game::XSONObject::Parse("[\"" + game::censorInput(name) + "\"]")[0].IsString()) << name;
}

TEST(TypedText, EscapingCanBeUndone) {
  const std::string text = "a \"quote\", a \\, lines\n\tand \x01 é \U0001F600";
  EXPECT_EQ(game::unescaped(game::escaped(text)), text);
  EXPECT_EQ(game::escaped("\"\n\x1F"), R"(\"\n\u001f)");
  EXPECT_EQ(game::unescaped(R"(\u00e4\ud83d\ude00\/\uZZ\)"), "ä\U0001F600/uZZ\\");
  EXPECT_EQ(game::unescaped(R"(\ud83d)"), "");
}

TEST(TypedText, IsNeverCutWithinALetterOrAnEscape) {
  const std::string text = R"(aä\u00e4\n\\\uZZ\)";
  const std::string_view parts[] = {"", "a", "ä", R"(\u00e4)", R"(\n)", R"(\\)", R"(\u)", "Z", "Z", ""};
  std::string expected;
  for (size_t letters = 0; letters < std::size(parts); ++letters)
    EXPECT_EQ(game::firstLetters(text, letters), expected += parts[letters]);
}

TEST(TypedText, AccentsAreRemoved) {
  EXPECT_EQ(game::RemoveDiacritics("Saint-Étienne, Malmö, 東京が"), "Saint-Etienne, Malmo, 東京か");
  EXPECT_EQ(game::RemoveDiacritics("\xFF"), "\xFF");
}
