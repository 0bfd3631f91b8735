#include <gtest/gtest.h>

#include "data/debug_log.h"
#include "data/xson_object.h"
#include "data/xson_printer.h"
#include "tests/rounds.h"

using game::XSONObject;

namespace {

struct Reading {
  std::string text, printed;
};

}  // namespace

TEST(XsonText, ReadsWhatItCanAndPrintsItCompactly) {
  const Reading cases[] = {
      {R"( { "a" : 1 , "b" : [ "x" , true ] } )", R"({"a":1,"b":["x",true]})"},
      {"\uFEFF{\"a\":1}\r\n", R"({"a":1})"},
      {R"("a\"b\u00e4\\")", R"("a\"b\u00e4\\")"},
      {R"({"k\"ey":"v\\"})", R"({"k\"ey":"v\\"})"},
      {R"({"a":{"b":[1,{"c":"x,]}"}]},"d":null})", R"({"a":{"b":[1,{"c":"x,]}"}]},"d":null})"},
      {R"({"a":1,"a":2})", R"({"a":1,"a":2})"},
      {"[1,null,2]", "[1,2]"},
      {"[null]", "[]"},
      {"[ ]", "[]"},
      {R"({"long name of a member":"a text longer than what fits"})",
       R"({"long name of a member":"a text longer than what fits"})"},
      // whole numbers only
      {"[12,-7,12.5,13.5,-0.5,1.5e3,9223372036854775807]", "[12,-7,12,14,0,1500,9223372036854775807]"},
      {R"(["NaN","INFINITY","NEGINFINITY","Nan"])", R"([0,0,0,"Nan"])"},
      {"1e3", "null"},
      // malformed
      {"", "null"},
      {" \t", "null"},
      {" TRUE ", "true"},
      {"nul", "null"},
      {"-", "null"},
      {"[1,,2,]", "[1,2]"},
      {"[1,2", "[1]"},
      {"[1}", "[1]"},
      {"[[1]2,3]", "[[1],3]"},
      {R"({"a":,"b":2})", R"({"b":2})"},
      {R"({"a":1,2})", R"({"a":1,"a":2})"},
      {R"({"a":{"b":[1,,2]},"c":"d")", R"({"a":{"b":[1,2]}})"},
      {"\"", "\"\""},
      {"{\"a\":\"b\\", "{}"},
      {"[\"a\xE4\",1]", "[\"a\uFFFD\",1]"},
      {{"[\"a\0b\"]", 7}, "[\"a\uFFFDb\"]"},
  };
  for (const auto& [text, printed] : cases) EXPECT_EQ(XSONObject::Parse(text).ToString(), printed) << text;
}

// Whatever was read goes into files and messages, which are read strictly.
TEST(XsonText, WhatIsReadOfAMalformedTextPrintsWellFormed) {
  const std::string good = R"({"a":"b\\","c":["d","e\"f",{"g":[1,"h"]}],"i\"":"j","k":null})";
  for (size_t at = 0; at < good.size(); ++at)
    for (const char wrong : std::string("\"\\,:{}[]x\xE4"))
      for (const size_t instead : {0, 1, 2}) {
        const auto text = std::string(good).replace(at, instead, 1, wrong);
        const auto printed = XSONObject::Parse(text).ToString();
        EXPECT_FALSE(XSONObject::ParseWellFormed("[0," + printed + "]").IsNull()) << text << "\n" << printed;
      }
}

TEST(XsonText, NumbersOutOfRangeAndTextsNestedTooDeeplyFail) {
  const std::string deep(1000, '['), closed(1000, ']');
  EXPECT_NO_THROW(XSONObject::Parse(deep + "1" + closed));
  for (const std::string& text : {std::string(R"({"v":99999999999999999999})"), std::string("[1.0e30]"),
                                  "[" + deep + "1" + closed + "]",
                                  // Malformed at the innermost level, so that all are read again and again.
                                  deep + "\"" + std::string(200'000, 'x') + "\",," + closed})
    EXPECT_THROW(XSONObject::Parse(text), std::out_of_range) << text.substr(0, 30);
}

TEST(XsonText, PrettyTextIsIndentedAndTheDeepestLevelsAreLeftOut) {
  EXPECT_EQ(XSONObject::Parse(R"({"a":1,"b":["x",{}],"c":[null]})").ToString(true),
            "{\n\t\"a\":1,\n\t\"b\":[\n\t\t\"x\",\n\t\t{}\n\t],\n\t\"c\":[]\n}");
  std::string text = "1";
  for (int k = 0; k < 102; ++k) text = "{\"a\":" + text + "}";
  const auto printed = XSONObject::Parse(text).ToString();
  EXPECT_EQ(std::count(printed.begin(), printed.end(), '{'), 101);
  EXPECT_NE(printed.find("\"a\":}"), std::string::npos);
}

TEST(XsonText, ReadsAsDeepAndAsStrictlyAsAsked) {
  const auto read = [](const char* text, auto... options) {
    return XSONObject::Parse(text, options...).ToString();
  };
  EXPECT_EQ(read("[[1],[2]]", 0), "[[],[]]");
  EXPECT_EQ(read(R"({"a":{"b":[1]},"c":2})", 1), R"({"a":{"b":[]},"c":2})");
  EXPECT_EQ(read("[[1],[2]]", -1), "[]");
  const auto kept = XSONObject::Parse(R"({"a":{"b":[1, 2]}})", -1, true);
  EXPECT_EQ(kept["a"].type(), XSONObject::Type::baked);
  EXPECT_EQ(kept["a"]["b"][1].n(), 2);
  EXPECT_EQ(read("5", XSONObject::noLimit, false, true), "null");
  EXPECT_EQ(read(" [5]", XSONObject::noLimit, false, true), "[5]");
}

TEST(XsonText, ALargeTreeIsPrintedOverSeveralFrames) {
  auto tree = XSONObject::arr();
  for (int k = 0; k < 300'000; ++k) tree.Add(XSONObject::obj({{"name", "x"}, {"number", k}}));
  const auto whole = tree.ToString(true);
  game::SpreadPrint print(tree, true);
  int steps = 1;
  for (game::Rounds rounds; !print.step(); ++rounds) ++steps;
  EXPECT_EQ(print.text(), whole);
  EXPECT_GT(steps, 1);

  game::SpreadPrint changed(tree, false);  // what is gone meanwhile is left out
  changed.step();
  tree.Clear();
  for (game::Rounds rounds; !changed.step(); ++rounds) continue;
  EXPECT_EQ(changed.text().back(), ']');
}

TEST(XsonText, TheLogShowsNoSecretAtAnyDepth) {
  auto tree = XSONObject::Parse(
      R"({"uuid":"u1","password":"hush","player":[{"permKey":"hush","keys":{"fileKey":5,"translationKey":"k"}}]})");
  tree.SetField("raw", XSONObject::baked(R"({"cards":["hush"]})"));
  EXPECT_EQ(
      game::forLog(tree),
      R"({"uuid":"u1","password":"***","player":[{"permKey":"***","keys":{"fileKey":"***","translationKey":"***"}}],"raw":{"cards":"***"}})");
  EXPECT_EQ(game::forLog(tree["nowhere"]), "null");
}
