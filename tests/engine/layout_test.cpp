#include "engine/inside/layout.h"

#include <gtest/gtest.h>

#include "engine/scene.h"
#include "engine/text.h"
#include "tests/stage/written.h"

using namespace engine;

namespace {

// Left, bottom, width and height of an object, counted from its parent's lower left corner.
std::array<int, 4> frameOf(const Object& object) {
  const Vec2 size = object.size(), parent = object.parent() ? object.parent()->size() : Vec2{960, 640};
  const Vec3 at = object.local();
  return {int(std::lround(at.x - size.x / 2 + parent.x / 2)),
          int(std::lround(at.y - size.y / 2 + parent.y / 2)), int(std::lround(size.x)),
          int(std::lround(size.y))};
}

struct Case {
  const char* scene;
  std::map<std::string, std::array<int, 4>> frames;
};

}  // namespace

TEST(Layout, SizesAndPlaces) {
  const std::string p = "<panel width='200' height='100' ", fixed = " width='40' height='10'/>";
  for (const auto& [text, frames] : {
           Case{"<panel name='a'/>", {{"a", {0, 0, 960, 640}}}},
           {"<panel name='a' width='50%' height='100%-40' at='top left'/>", {{"a", {0, 40, 480, 600}}}},
           {"<panel name='a' width='100' height='50' at='bottom right' x='-10' y='5'/>",
            {{"a", {850, 5, 100, 50}}}},
           {"<panel margins='10 30 5 15'><panel name='a'/><panel name='b' width='50%' height='20' "
            "at='left'/></panel>",
            {{"a", {10, 15, 920, 620}}, {"b", {10, 315, 460, 20}}}},
           // a column is as large as its content, without children whose size is a percentage
           {"<column name='c' spacing='5' margins='1 2 3 4'><panel name='a' width='40' height='10'/>"
            "<panel name='b' width='50%' height='20'/></column>",
            {{"c", {459, 299, 43, 42}}, {"a", {1, 29, 40, 10}}, {"b", {11, 4, 20, 20}}}},
           {"<row name='r' spacing='5'><panel name='a' width='40' height='10'/><panel name='b' width='20' "
            "height='30'/></row>",
            {{"r", {448, 305, 65, 30}}, {"a", {0, 10, 40, 10}}, {"b", {45, 0, 20, 30}}}},
           // children without a width share what the others leave
           {"<row width='200' height='20'><panel name='a' width='40'/><panel name='b'/><panel name='c' "
            "width='rest'/></row>",
            {{"a", {0, 0, 40, 20}}, {"b", {40, 0, 80, 20}}, {"c", {120, 0, 80, 20}}}},
           {"<column width='200' height='100' align='right bottom'><panel name='a' width='40' height='10'/>"
            "<panel name='b' width='40' height='10' hidden='true'/><panel name='c' width='50' "
            "height='20'/></column>",
            {{"a", {160, 20, 40, 10}}, {"c", {150, 0, 50, 20}}}},
           {"<grid name='g' width='100' cell='30 10' spacing='2'><panel name='a'/><panel/><panel/><panel "
            "name='d'/></grid>",
            {{"g", {430, 309, 100, 22}}, {"a", {0, 12, 30, 10}}, {"d", {0, 0, 30, 10}}}},
           // columns share the width; without a set height the highest child decides
           {"<grid name='g' width='100' columns='2' spacing='10'><panel height='5'/><panel name='b' "
            "height='20'/><panel name='c'/></grid>",
            {{"g", {430, 295, 100, 50}}, {"b", {55, 30, 45, 20}}, {"c", {0, 0, 45, 20}}}},
           {"<grid name='g' width='100' columns='2' spacing='10' align='centre'><panel height='20'/><panel "
            "name='b'/><panel name='c'/></grid>",
            {{"g", {430, 295, 100, 50}}, {"b", {55, 30, 45, 20}}, {"c", {28, 0, 45, 20}}}},
           {"<image name='a' sprite='gem'/><image name='b' sprite='gem' width='80'/><image name='c' "
            "sprite='gem' height='50%'/>",
            {{"a", {460, 310, 40, 20}}, {"b", {440, 300, 80, 40}}, {"c", {160, 160, 640, 320}}}},
           {"<panel name='a' width='100' height='100' scale='3' turn='90'><panel name='b' at='left' "
            "width='10'/></panel>",
            {{"a", {430, 270, 100, 100}}, {"b", {0, 0, 10, 100}}}},
           {"<scroll width='100' height='100'><column name='c' width='100%'><panel name='a' "
            "height='300'/></column></scroll>",
            {{"c", {0, -200, 100, 300}}}},
       }) {
    WrittenStage stage(text);
    for (const auto& [name, frame] : frames)
      EXPECT_EQ(frameOf(*stage.find(name)), frame) << name << " in " << text;
  }
}

TEST(Layout, TextsWrapAtTheirParentsInside) {
  WrittenStage stage(
      "<column name='c' width='200' margins='10'><text name='long' text='one two three four five six seven "
      "eight nine ten'/>"
      "<text name='short' text='one'/><text name='line' wrap='false' text='one two three four five six seven "
      "eight nine'/>"
      "</column>");
  const auto sizeOf = [&](const char* name) { return stage.find(name)->size(); };
  EXPECT_EQ(sizeOf("long").x, 180);
  EXPECT_GT(sizeOf("long").y, 1.8f * sizeOf("short").y);
  EXPECT_LT(sizeOf("short").x, 60);
  EXPECT_EQ(sizeOf("line").y, sizeOf("short").y);
  EXPECT_FLOAT_EQ(sizeOf("c").y, sizeOf("long").y + 2 * sizeOf("short").y + 20);
  stage.find("short")->get<Text>()->setText("one two three four five six seven eight");
  EXPECT_EQ(sizeOf("short").x, 180);
}

TEST(Layout, TheLongestTextOfARowTakesWhatTheOthersLeave) {
  WrittenStage stage(
      "<row width='200' spacing='10'><panel width='30' height='10'/><text name='long' text='one two three "
      "four five six seven eight'/><text name='short' text='one'/></row>");
  const auto widthOf = [&](const char* name) { return stage.find(name)->size().x; };
  EXPECT_FLOAT_EQ(widthOf("long"), 200 - 30 - 2 * 10 - widthOf("short"));
  stage.find("long")->get<Text>()->setText("two");
  EXPECT_LT(widthOf("long"), 60);
}

TEST(Layout, IncludesHiddenObjects) {
  WrittenStage stage(
      "<panel width='400' height='200' hidden='true'><column width='50%' at='left'><panel name='a' "
      "height='30'/></column></panel>");
  EXPECT_EQ(frameOf(*stage.find("a")), (std::array{0, 0, 200, 30}));
  EXPECT_EQ(stage.find("a")->position(), (Vec3{-100, 0, 0}));
  EXPECT_EQ(stage.find("a")->ownSize(), (Vec2{200, 30}));
}

TEST(Space, PlacesAndTurns) {
  WrittenStage stage(
      "<panel name='a' x='100' turn='90' scale='2'><panel name='b' x='10' width='1' height='1'/></panel>"
      "<panel name='c' x='-50'/>");
  const auto a = stage.find("a"), b = stage.find("b"), c = stage.find("c");
  EXPECT_EQ(b->position(), (Vec3{100, 20, 0}));
  EXPECT_EQ(b->local(), (Vec3{10, 0, 0}));
  EXPECT_EQ(b->forward(), (Vec3{0, 1, 0}));
  EXPECT_EQ(b->right(), (Vec3{1, 0, 0}));
  b->moveOwn({5, 0, 0});
  EXPECT_EQ(b->position(), (Vec3{100, 25, 0}));
  b->putUnder(*c);
  EXPECT_EQ(b->position(), (Vec3{100, 25, 0}));
  EXPECT_EQ(b->turn(), (Vec3{0, 0, 90}));
  EXPECT_EQ(b->scale(), (Vec3{2, 2, 2}));
  b->setLocal({7, 0, 0});
  b->putUnder(*a, Keep::numbers);
  EXPECT_EQ(b->local(), (Vec3{7, 0, 0}));
  c->setTurn({0, 0, -90});
  EXPECT_EQ(c->turn(), (Vec3{0, 0, 270}));
  c->turnTowards({1, 0, 0}, 0.1);
  EXPECT_NEAR(c->turn().z, 270 + 5.7296, 0.01);
  c->turnTowards({1, 0, 0}, 10);
  EXPECT_NEAR(std::remainder(c->turn().z, 360), 0, 0.01);
  EXPECT_THROW(a->putUnder(*b), std::logic_error);
}
