#include "engine/input_field.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/camera.h"
#include "engine/inside/input.h"
#include "engine/inside/window.h"
#include "engine/text.h"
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

TEST(InputField, FiresEditedOnceBeforeThePressThatTakesTheFocus) {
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

TEST(InputField, TypingAfterATapReplacesANumber) {
  WrittenStage stage("<layer><input name='a' kind='number' text='0' width='90' height='30'/></layer>");
  for (int taps = 0; taps < 2; ++taps) stage.tap("a");
  input().typed("5");
  input().typed("0");
  EXPECT_EQ(stage.text("a"), "50");
}

// This also works when the text has reached the limit of the field.
TEST(InputField, TypingAfterADoubleClickReplacesTheWord) {
  for (const auto& [text, then] : {std::pair("DE", "fr"), {"to Bär", "to fr"}}) {
    WrittenStage stage("<layer><input name='a' align='right' width='90' height='30'/></layer>");
    stage.find("a")->get<InputField>()->setText(text);
    stage.find("a")->get<InputField>()->setLimit(int(utf16Length(text)));
    for (int taps = 0; taps < 2; ++taps) stage.tapAt({480 + 40, 320});
    input().typed("f");
    input().typed("r");
    EXPECT_EQ(stage.text("a"), then);
  }
}

TEST(InputField, ADoubleClickSelectsAllOfASecret) {
  WrittenStage stage("<layer><input name='a' kind='secret' text='a b c d' width='90' height='30'/></layer>");
  for (const float x : {-40, 0}) stage.tapAt({480 + x, 320});
  input().typed("!");
  EXPECT_EQ(stage.text("a"), "!");
}

// Otherwise the second tap of a double click would hit another word.
TEST(InputField, ALongTextDoesNotScrollWhenItIsTapped) {
  WrittenStage stage("<layer><input name='a' width='90' height='30'/></layer>");
  for (const bool isEdited : {false, true}) {  // the field shows the beginning of the text, or its end
    stage.find("a")->get<InputField>()->setText("ab cd ef gh ij kl mn op");
    if (isEdited) stage.find("a")->get<InputField>()->edit();
    for (int taps = 0; taps < 2; ++taps) stage.tapAt({480 - 25, 320});
    input().typed("!");
    EXPECT_EQ(stage.text("a"), isEdited ? "ab cd ef gh ! kl mn op" : "ab ! ef gh ij kl mn op");
    input().edit(nullptr);
    stage.step(20);
  }
}

TEST(InputField, KeysMoveTheCaretAndSelect) {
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
  input().typed("x\n\u2028y");
  EXPECT_EQ(field->text(), "xy");
  key("a", true);
  key("left");
  input().typed("w");
  EXPECT_EQ(field->text(), "wxy");
}

// All letters of a secret are drawn as the same dot, but the places of the caret are counted in bytes.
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

TEST(InputField, TheTabKeyLeadsToTheNextField) {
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

// Each case types `text`, presses the keys and types "|", to show where the caret was.
TEST(InputField, KeysMoveTheCaretThroughSeveralLines) {
  struct Case {
    std::string text;
    std::vector<const char*> keys;
    std::string result;
  };
  for (const auto& [text, keys, result] : std::vector<Case>{
           {"aaaa\na\naaaa", {"up"}, "aaaa\na|\naaaa"},
           {"aaaa\na\naaaa", {"up", "up"}, "aaaa|\na\naaaa"},  // the column is kept
           {"aa\n\naa", {"up", "down", "home"}, "aa\n\n|aa"},
           {"aa\n\naa", {"home", "left", "left", "right"}, "aa\n|\naa"},
           {"aa\u2028aa", {"home"}, "aa\n|aa"},                  // a line end of other programs
           {"汉汉汉汉汉汉汉汉", {"home"}, "汉汉汉汉汉汉|汉汉"},  // six fit on a line
           {"汉汉汉汉汉汉汉汉", {"up", "end", "backspace"}, "汉汉汉汉汉|汉汉"},
           {"aaaaaaaa bbbbbbbb", {"up", "end"}, "aaaaaaaa| bbbbbbbb"},
           {"aaaaaaaa bbbbbbbb", {"home", "left"}, "aaaaaaaa| bbbbbbbb"},
           {"a🇩🇪👨‍👩‍👧", {"left", "backspace"}, "a|👨‍👩‍👧"},
           {"a\n\u0301b", {"home", "backspace"}, "a\u0301|b"},  // the accent joins the letter before it
           {"مدن\nab", {"up", "home", "left"}, "م|دن\nab"},
           {"مدن\n————————", {"up", "up", "home"}, "|مدن\n————————"},  // six fit on a line
       }) {
    WrittenStage stage("<layer><input name='a' lines='3' width='95' height='60' align='start'/></layer>");
    stage.tap("a");
    input().typed(text);
    for (const char* key : keys) input().keyDown(key, false, false);
    input().typed("|");
    EXPECT_EQ(stage.text("a"), result);
  }
}

TEST(InputField, ATapPutsTheCaretOnTheTappedLine) {
  for (const auto& [text, at, result] : {std::tuple{"aa\naa\naa", Vec2{-99, 12}, "aa\n|aa\naa"},
                                         {"aa\naa\naa", {90, 12}, "aa\naa|\naa"},
                                         {"aa\naa\naa", {-99, -45}, "aa\naa\n|aa"},
                                         {"aa\nمدن", {99, 12}, "aa\n|مدن"},
                                         {"aa\nمدن", {-90, 12}, "aa\nمدن|"}}) {
    WrittenStage stage("<layer><input name='a' lines='5' width='200' height='100' align='start'/></layer>");
    stage.find("a")->get<InputField>()->setText(text);
    stage.tapAt(screenSize() * 0.5f + at);
    input().typed("|");
    EXPECT_EQ(stage.text("a"), result);
  }
}

// Each line is drawn alone, but the lines around it may decide its direction.
TEST(InputField, PlacesOfLettersMatchTheDrawnLine) {
  WrittenStage stage("<layer/>");
  const auto distance = [](const Page::Line& line, float side) {
    const float left = line.leftward ? line.begins - measureText(line.shown, {}).x : line.begins;
    float nearest = 100;
    for (const float place : caretPlaces(line.shown, {}))
      nearest = std::min(nearest, std::abs(left + place - side));
    return nearest;
  };
  const auto mixed = layOutPage("مدينة الذهب aa, aa", {}, 110);
  EXPECT_LT(distance(mixed.lines()[0], mixed.lines()[0].letters[13].begins), 0.5f);
  const auto broken = layOutPage("aaaaaaaaaaaaaaaaaaaa", {}, 90);
  EXPECT_LT(distance(broken.lines()[0], broken.lines()[0].ends), 0.5f);
}

TEST(InputField, SeveralLinesScrollWithCaretWheelAndSelection) {
  WrittenStage stage("<layer><input name='a' lines='5' width='200' height='100' align='start'/></layer>");
  const Vec2 middle = screenSize() * 0.5f, top = middle + Vec2{-99, 45};
  const auto typedAtTop = [&] {
    stage.tapAt(top);
    input().typed("|");
    const auto text = stage.text("a");
    input().keyDown("backspace", false, false);
    return text.find('|');
  };
  stage.tap("a");
  std::string text;
  for (int k = 0; k < 40; ++k) text += "a\n";
  input().typed(text);
  const auto last = typedAtTop();
  EXPECT_GT(last, 60u);  // the last lines are in sight
  stage.wheel(middle, 1);
  EXPECT_LT(typedAtTop(), last);
  for (int k = 0; k < 30; ++k) stage.wheel(middle, 1);
  EXPECT_EQ(typedAtTop(), 0u);
  stage.step(20);  // no double click
  input().pointerDown(top);
  input().pointerMoved(middle - Vec2{0, 100});
  stage.step(90);
  input().pointerUp(middle - Vec2{0, 100});
  input().typed("b");
  EXPECT_EQ(stage.text("a"), "b");
}

TEST(InputField, PastesInvalidUtf8Safely) {
  WrittenStage stage("<layer><input name='a' width='300' height='30'/></layer>");
  Window window("", false);  // without one there is no clipboard
  stage.tap("a");
  SDL_SetClipboardText("\x80 b");
  input().keyDown("v", true, false);
  input().keyDown("home", false, false);
  input().typed("a");
  window.draw();
  EXPECT_EQ(stage.text("a"), "a\ufffd b");
}

TEST(Utf16, CountsAndCutsBetweenCharacters) {
  EXPECT_EQ(utf16Length("aé漢💎"), 5u);
  EXPECT_EQ(cutUtf16("aé漢💎", 4), "aé漢");
  EXPECT_EQ(cutUtf16("aé漢💎", 5), "aé漢💎");
}
