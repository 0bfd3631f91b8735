#include "engine/scene.h"

#include <gtest/gtest.h>

#include "engine/button.h"
#include "engine/text.h"
#include "tests/stage/written.h"

using namespace engine;

// A row as in the game's lists: `icon` is its own, `total` belongs to the screen.
class Row : public Component {
 public:
  SCENE(Text, icon, total);
  SCENE(int, count) = 3;
  SCENE(int, zero);
  SCENE(bool, locked);
  SCENE(std::string, kind);
  SCENE(Colour, shade);
  SCENE_MAYBE(Object, extra);
  SCENE_MAYBE(List<Text>, stars);
  ACTIONS(raise, tell);

  void raise() { ++count; }
  void tell(const std::string& text, const std::string& more = "") { kind = text + more; }
};
COMPONENT(Row);

class Strict : public Component {
 public:
  SCENE(Text, wanted);
};
COMPONENT(Strict);

class OnSlider : public Component {
 public:
  SCENE(int, fontSize);
};
COMPONENT(OnSlider);

namespace {

const Written::Texts rowTemplate = {{"templates/rows.xml", R"(<templates>
  <template name="Row">
    <row component="Row"><text name="icon" text="own"/></row>
  </template>
  <template name="LongRow">
    <use template="Row" kind="long"><text name="extra" text="more"/></use>
  </template>
</templates>)"}};

}  // namespace

TEST(Binding, FindsTheNearestAndNeverLooksIntoOtherCopies) {
  WrittenStage stage(R"(
    <text name="icon" text="the screen's"/>
    <text name="total" text="sum"/>
    <use template="Row" name="first" count="7" locked="true" shade="#ff000080"/>
    <use template="LongRow" name="second" stars="s1 s2"/>
    <text name="s1"/><text name="s2"/>
    <use template="Row" name="third">
      <text name="outside"/>
      <row name="stars"><text/><text/><text/></row>
    </use>)",
                     rowTemplate);
  const auto first = stage.find("first")->get<Row>(), second = stage.find("second")->get<Row>();
  EXPECT_EQ(first->icon->text(), "own");
  EXPECT_NE(first->icon, second->icon);
  EXPECT_EQ(first->total->text(), "sum");
  EXPECT_EQ(first->count, 7);
  EXPECT_EQ(first->zero, 0);
  EXPECT_TRUE(first->locked);
  EXPECT_EQ(first->shade, (Colour{1, 0, 0, 128 / 255.0f}));
  EXPECT_FALSE(first->extra);
  EXPECT_TRUE(first->stars.empty());  // the `stars` inside the third row are not its own
  EXPECT_EQ(second->count, 3);
  EXPECT_EQ(second->kind, "long");
  EXPECT_EQ(second->extra->get<Text>()->text(), "more");
  ASSERT_EQ(second->stars.size(), 2u);
  EXPECT_EQ(second->stars[1]->object().name(), "s2");

  EXPECT_EQ(scene().find("icon")->get<Text>()->text(), "the screen's");
  EXPECT_EQ(scene().find("first/icon").orNull(), &first->icon->object());
  EXPECT_FALSE(scene().find("extra"));
  EXPECT_TRUE(scene().find("outside"));
  EXPECT_EQ(stage.find("third")->get<Row>()->stars.size(), 3u);
}

struct Mistake {
  const char *scene, *report;
};

TEST(Binding, MistakesAreReportedWithTheirLineAndTheRestLoads) {
  for (const auto& [text, report] : {
           Mistake{"<panel component='Strict'/>", "wanted of Strict: there is no object \"wanted\""},
           {"<panel component='Strict'/><text name='wanted'/><text name='wanted'/>",
            "wanted of Strict: there are two objects \"wanted\""},
           {"<panel component='Strict'/><panel name='wanted'/>", "wanted of Strict: \"wanted\" has no Text"},
           {"<panel component='Nobody'/>", "there is no component Nobody"},
           {"<panel colour='red'/>", "\"colour\" is no attribute here and no scene field"},
           {"<text colour='red'/>", "\"red\" cannot be the colour, expected #RRGGBB"},
           {"<panel width='much'/>", "\"much\" cannot be the width, expected a number, 50%"},
           {"<pannel/>", "there is no element <pannel>"},
           {"<use template='None'/>", "there is no template \"None\""},
           {"<panel style='none'/>", "there is no style \"none\""},
           {"<panel press='dance'/>", "press: nobody has the action dance"},
           {"<panel press='hide(nobody)'/>", "press: there is no object \"nobody\""},
           {"<panel name='r' component='Row' icon='t' total='t'/><text name='t' press='r.raise(3)'/>",
            "press: the action raise does not take 1 texts"},
           {"<text component='OnSlider'/>", "the field fontSize of OnSlider is called like an attribute"},
           {"<include file='gone'/>", "scenes/gone.xml is missing"},
       }) {
    WrittenStage stage("<text name='before'/>\n" + std::string(text) + "<text name='after'/>");
    stage.expectError("scenes/test.xml:2: " + std::string(report));
    EXPECT_TRUE(stage.find("before") && stage.find("after"));
    stage.step();
  }
}

TEST(Templates, ThatContainThemselvesAreReportedAndTheRestLoads) {
  const Written::Texts templates = {{"templates/rings.xml", R"(<templates>
  <template name="Box"><column/></template>
  <template name="Root"><use template="Root"/></template>
  <template name="Inner"><row><text/><use template="Inner"/></row></template>
  <template name="Long" width="1"><row><use template="Long" width="{width}0"/></row></template>
  <template name="Hen"><row><use template="Egg"/></row></template>
  <template name="Egg"><row><use template="Hen"/></row></template>
  <template name="Screen"><panel><include file="test"/></panel></template>
</templates>)"}};
  for (const auto& [text, report] :
       {Mistake{"<use template='Root'/>", "templates/rings.xml:3: the template \"Root\" uses itself"},
        {"<use template='Inner'/>", "templates/rings.xml:4: the template \"Inner\" uses itself"},
        {"<use template='Long'/>", "templates/rings.xml:5: the template \"Long\" uses itself"},
        {"<use template='Hen'/>", "templates/rings.xml:7: the template \"Hen\" uses itself"},
        {"<use template='Screen'/>", "templates/rings.xml:8: scenes/test.xml includes itself"},
        {"<include file='test'/>", "scenes/test.xml:2: scenes/test.xml includes itself"},
        {"<panel><include file='test'/></panel>", "scenes/test.xml:2: scenes/test.xml includes itself"}}) {
    WrittenStage stage("<text name='before'/>\n" + std::string(text) +
                           "<use template='Box'><use template='Box' name='after'/></use>",
                       templates);
    stage.expectError(report);
    EXPECT_TRUE(stage.find("before") && stage.find("after"));
    stage.step();
  }
}

TEST(Actions, AreLookedForUpward) {
  WrittenStage stage(R"x(
    <layer><panel name="row" component="Row" icon="t" total="t">
      <button name="up" text="+" press="raise" width="50" height="50"/>
      <button name="say" text="+" click="tell(very, good); hide(t)" width="50" height="50" x="100"/>
    </panel></layer>
    <panel name="t2" component="Row" icon="t" total="t"/>
    <text name="t"/>)x");
  const auto row = stage.find("row")->get<Row>();
  stage.tap("up");
  EXPECT_EQ(row->count, 4);
  stage.tap("say");
  EXPECT_EQ(row->kind, "verygood");
  EXPECT_FALSE(stage.find("t")->isOn());
  row->object().call("tell", "from code");
  EXPECT_EQ(row->kind, "from code");
  EXPECT_THROW(row->object().call("dance"), std::logic_error);
}

TEST(Actions, FindNamesInTheirOwnCopy) {
  WrittenStage stage("<layer><column name='list'/></layer>", {{"templates/note.xml", R"x(<templates>
      <template name="Note"><row name="note"><button text="x" click="hide(note)"/></row></template>
    </templates>)x"}});
  auto& list = *stage.find("list");
  const auto first = make("Note", list), second = make("Note", list);
  second->children()[0]->get<Button>()->click();
  EXPECT_TRUE(first->isOn());
  EXPECT_FALSE(second->isOn());
}

TEST(Templates, AreMadeAndCopiedByCode) {
  WrittenStage stage(
      "<column name='list'><text name='sample' text='one' hidden='true'/></column><text name='total'/>",
      rowTemplate);
  auto& list = *stage.find("list");
  const auto row = make("Row", list);
  EXPECT_TRUE(row->isVisible());
  EXPECT_EQ(row->get<Row>()->icon->text(), "own");
  stage.find("sample")->get<Text>()->setText("changed");
  const auto again = copy(*stage.find("sample"), list);
  EXPECT_FALSE(again->isOn());
  EXPECT_EQ(again->get<Text>()->text(), "one");
  EXPECT_EQ(list.children().size(), 3u);
  row->remove();
  EXPECT_EQ(list.children().size(), 2u);
  EXPECT_EQ(row->get<Row>()->icon->text(), "own");
  stage.step();
  EXPECT_FALSE(row);
  EXPECT_THROW(row->hide(), std::logic_error);
  EXPECT_THROW(make("None", list), std::invalid_argument);
}

TEST(Templates, ParametersStandForWhatAUseGives) {
  const Written::Texts templates = {{"templates/tabs.xml", R"(<templates>
  <template name="Tab" label="nothing" size="20">
    <row><text name="words" text="[{label}]" fontSize="{size}"/></row>
  </template>
  <template name="SmallTab" tip="tip">
    <use template="Tab" size="11"><text name="tip" text="{tip}"/></use>
  </template>
  <template name="Slip" label="">
    <text text="{lable}"/>
  </template>
</templates>)"}};
  WrittenStage stage(R"(<column name="list">
    <use template="Tab" name="plain"/>
    <use template="Tab" name="odd" label="&lt;a&gt; &quot;{size}&quot; &amp; b"/>
    <use template="SmallTab" name="small" label="deep" tip="more"/></column>)",
                     templates);
  const auto words = [](const Ref<Object>& tab) { return tab->find("words")->get<Text>(); };
  EXPECT_EQ(words(stage.find("plain"))->text(), "[nothing]");
  EXPECT_EQ(words(stage.find("odd"))->text(), "[<a> \"{size}\" & b]");
  EXPECT_EQ(words(stage.find("small"))->text(), "[deep]");
  EXPECT_EQ(words(stage.find("small"))->fontSize(), 11);
  EXPECT_EQ(stage.text("small/tip"), "more");
  EXPECT_EQ(words(make("Tab", *stage.find("list")))->text(), "[nothing]");

  stage.expectError("templates/tabs.xml:9: the template has no parameter \"lable\"");
  make("Slip", *stage.find("list"));
  stage.step();
}

TEST(Binding, RefusesASecondComponentOfAName) {
  ComponentClass second;
  second.name = "Row";
  EXPECT_THROW(addClass(second), std::logic_error);
}

TEST(Styles, LaterOnesWinAndTheElementWinsOverBoth) {
  WrittenStage stage("<text name='a' style='title big' bold='false' colour='ink'/><text name='b'/>",
                     {{"styles.xml", R"(<styles>
      <style name="text" fontSize="13" edge="2"/>
      <style name="title" fontSize="22" bold="true"/>
      <style name="big" fontSize="30"/>
      <colour name="ink" value="#102030"/>
    </styles>)"}});
  const auto a = stage.find("a")->get<Text>(), b = stage.find("b")->get<Text>();
  EXPECT_EQ(a->fontSize(), 30);
  EXPECT_FALSE(a->bold());
  EXPECT_EQ(a->edge(), 2);
  EXPECT_EQ(a->colour(), colourNamed("ink"));
  EXPECT_EQ(colourNamed("ink"), *readColour("#102030"));
  EXPECT_EQ(b->fontSize(), 13);
}

TEST(Scenes, ChangeOnlyWhenAllowed) {
  WrittenStage stage("<text name='old'/>", {{"scenes/next.xml", "<scene><include file='part'/></scene>"},
                                            {"scenes/part.xml", "<scene><text name='new'/></scene>"}});
  const auto old = stage.find("old");
  auto load = loadScene("next");
  stage.step();
  EXPECT_GT(load.progress(), 0);
  EXPECT_LT(load.progress(), 0.9);
  stage.step(10);
  EXPECT_EQ(load.progress(), 0.9);
  EXPECT_TRUE(old);
  load.allowSwitch();
  stage.step();
  EXPECT_TRUE(load.done());
  EXPECT_FALSE(old);
  EXPECT_TRUE(scene().find("new")->isVisible());
}
