#include "engine/input_field.h"

#include <gtest/gtest.h>

#include "engine/inside/input.h"
#include "engine/utf16.h"
#include "tests/stage/written.h"

using namespace engine;

namespace {
std::string said;
}

class Form : public Component {
 public:
  ACTIONS(note);
  void note(const std::string& text) { said += text + " "; }
};
COMPONENT(Form);

TEST(InputField, TellsOnceBeforeThePressThatTakesTheFocus) {
  said.clear();
  WrittenStage stage(R"x(<layer component="Form">
      <input name="a" width="100" height="30" edited="note(edited)" entered="note(entered)"/>
      <button name="b" width="100" height="30" x="200" press="note(pressed)"/></layer>)x");
  const auto field = stage.find("a")->get<InputField>();
  stage.tap("a");
  input().typed("hello");
  input().keyDown("backspace", false, false);
  EXPECT_EQ(field->text(), "hell");
  EXPECT_FALSE(keys().held("backspace"));
  stage.tap("b");
  EXPECT_EQ(said, "edited pressed ");
  field->setText("quiet");
  EXPECT_EQ(said, "edited pressed ");
  field->type("quiet");
  stage.tap("a");
  input().keyDown("return", false, false);
  stage.tap("a");
  field->setUsable(false);
  field->setUsable(true);
  stage.tap("a");
  field->hide();
  EXPECT_EQ(said, "edited pressed edited edited entered edited edited ");
  EXPECT_FALSE(input().edited());
}

TEST(InputField, TakesWhatItsKindAndLimitAllow) {
  WrittenStage stage(R"(<layer><input name="number" kind="number" limit="3" width="90" height="30"/>
      <input name="emoji" limit="3" width="90" height="30" y="90"/></layer>)");
  stage.type("number", "1a2b3c4d");
  EXPECT_EQ(stage.text("number"), "123");
  stage.type("emoji", "a💎💎");
  EXPECT_EQ(stage.text("emoji"), "a💎");
}

TEST(InputField, WhatIsTypedTakesThePlaceOfANumber) {
  WrittenStage stage("<layer><input name='a' kind='number' text='0' width='90' height='30'/></layer>");
  stage.tap("a");
  input().typed("5");
  input().typed("0");
  EXPECT_EQ(stage.text("a"), "50");
}

TEST(InputField, MovesAndSelects) {
  WrittenStage stage("<layer><input name='a' width='300' height='30'/></layer>");
  const auto field = stage.find("a")->get<InputField>();
  stage.tap("a");
  input().typed("añb");
  const auto key = [](const char* name, bool control = false, bool shift = false) {
    input().keyDown(name, control, shift);
  };
  key("left");
  key("left", false, true);
  input().typed("n");
  EXPECT_EQ(field->text(), "anb");
  key("home");
  key("delete");
  EXPECT_EQ(field->text(), "nb");
  key("a", true);
  input().typed("x\ny");
  EXPECT_EQ(field->text(), "xy");
}

// Letters of one and of two bytes look the same as dots.
TEST(InputField, TheCaretFollowsANewText) {
  WrittenStage stage("<layer><input name='a' kind='secret' width='300' height='30'/></layer>");
  const auto field = stage.find("a")->get<InputField>();
  for (const std::string text : {"añb", "abc", ""}) {
    field->setText(text);
    stage.tap("a");  // behind the last letter
    input().typed("!");
    EXPECT_EQ(field->text(), text + "!");
  }
}

TEST(InputField, WritesArabicFromTheRight) {
  WrittenStage stage("<layer><input name='a' width='300' height='30'/></layer>");
  stage.tap("a");
  input().typed("مدن");
  input().keyDown("right", false, false);
  input().typed("ي");
  EXPECT_EQ(stage.text("a"), "مدين");
}

TEST(InputField, TheTabKeyLeadsToTheNextOne) {
  WrittenStage stage(R"(<layer>
      <column><row><input name="name" width="90" height="30"/></row><text text="Password"/>
        <row hidden="true"><input width="90" height="30"/></row>
        <row><input name="password" kind="secret" text="old" width="90" height="30"/></row></column>
      <column y="90"><input width="90" height="30"/></column></layer>)");
  stage.tap("name");
  input().typed("mei");
  input().keyDown("tab", false, false);
  input().typed("new");
  EXPECT_EQ(stage.text("name"), "mei");
  EXPECT_EQ(stage.find("password")->get<InputField>()->text(), "new");
  input().keyDown("tab", false, true);  // with shift, back
  input().typed("li");
  EXPECT_EQ(stage.text("name"), "li");
  input().keyDown("tab", false, false);
  input().keyDown("tab", false, false);
  EXPECT_FALSE(input().edited());
}

TEST(Utf16, CountsAndCutsBetweenCharacters) {
  EXPECT_EQ(utf16Length("aé漢💎"), 5u);
  EXPECT_EQ(cutUtf16("aé漢💎", 4), "aé漢");
  EXPECT_EQ(cutUtf16("aé漢💎", 5), "aé漢💎");
}
