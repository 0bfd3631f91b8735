#include "engine/inside/painter.h"

#include <SDL.h>
#include <SDL_image.h>
#include <gtest/gtest.h>

#include <chrono>
#include <cstdio>
#include <thread>

#include "engine/camera.h"
#include "engine/files.h"
#include "engine/inside/lettering.h"
#include "engine/log.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "engine/utf16.h"
#include "tests/folder.h"

namespace engine {
namespace {

// A window that exists only in memory. `at` returns the colour at a point in screen units.
class Picture : public testing::Test {
 protected:
  void open(int width = 960, int height = 640) {
    setAssetFolder(projectFolder() / "tests/engine/assets");
    SDL_Init(SDL_INIT_VIDEO);
    window_ = SDL_CreateWindow("", 0, 0, width, height, 0);
    painter = std::make_unique<Painter>(window_);
    fitScreen({float(width), float(height)});
    scale_ = float(width) / 960;
    painter->begin({0, 0, 0, 1});
  }
  void finish() {
    painter->end();
    const std::string path =
        testing::TempDir() + "picture" + std::to_string(SDL_GetPerformanceCounter()) + ".png";
    painter->save(path);
    SDL_Surface* read = IMG_Load(path.c_str());
    shot_ = SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_ARGB8888, 0);
    SDL_FreeSurface(read);
    std::remove(path.c_str());
  }
  uint32_t at(float x, float y) {
    const int column = int(x * scale_), row = int((640 - y) * scale_);
    return reinterpret_cast<uint32_t*>(static_cast<uint8_t*>(shot_->pixels) + row * shot_->pitch)[column] &
           0xffffff;
  }
  bool anyLight(float x0, float y0, float x1, float y1) {
    for (float y = y0; y < y1; ++y)
      for (float x = x0; x < x1; ++x)
        if (at(x, y) != 0) return true;
    return false;
  }
  void TearDown() override {
    SDL_FreeSurface(shot_);
    painter.reset();
    SDL_DestroyWindow(window_);
  }

  std::unique_ptr<Painter> painter;

 private:
  SDL_Window* window_ = nullptr;
  SDL_Surface* shot_ = nullptr;
  float scale_ = 1;
};

TEST_F(Picture, FillsFromTheSideThatWasAsked) {
  open();
  struct Case {
    FillWay way;
    Vec2 lit, dark;  // from the middle
  };
  const Case cases[] = {
      {FillWay::right, {-30, 0}, {30, 0}},       {FillWay::left, {30, 0}, {-30, 0}},
      {FillWay::up, {0, -30}, {0, 30}},          {FillWay::down, {0, 30}, {0, -30}},
      {FillWay::clockwise, {20, 30}, {-30, 20}}, {FillWay::counterclockwise, {-20, 30}, {30, 20}}};
  float x = 80;
  for (const auto& c : cases) {
    painter->picture(sprite("white"), {80, 80}, {.x = x, .y = 300}, {.fill = 0.4f, .fillWay = c.way});
    x += 100;
  }
  finish();
  x = 80;
  for (const auto& c : cases) {
    EXPECT_EQ(at(x + c.lit.x, 300 + c.lit.y), 0xffffffu) << int(c.way);
    EXPECT_EQ(at(x + c.dark.x, 300 + c.dark.y), 0u) << int(c.way);
    x += 100;
  }
}

TEST_F(Picture, TintsMultiplyAndUnavailableIsGrey) {
  open();
  painter->picture(sprite("white"), {40, 40}, {.x = 100, .y = 100}, {.tint = {1, 0.5f, 0, 1}});
  painter->picture(sprite("white"), {40, 40}, {.x = 200, .y = 100}, {.tint = {0, 1, 1, 1}});
  painter->picture(sprite("gem"), {64, 64}, {.x = 300, .y = 100}, {.tint = {0, 1, 1, 1}});
  finish();
  EXPECT_EQ(at(100, 100) >> 8, 0xff80u);
  for (float x : {200.0f, 300.0f}) {
    const uint32_t grey = at(x, 100);
    EXPECT_GT(grey, 0u);
    EXPECT_EQ(grey & 0xff, grey >> 8 & 0xff);
    EXPECT_EQ(grey & 0xff, grey >> 16);
  }
}

// A picture of that size is drawn in strips.
TEST_F(Picture, OfTheWholeScreenHasNoSeams) {
  open();
  painter->picture(sprite("ring"), {640, 640}, {.x = 320, .y = 320}, {});
  finish();
  for (int y = 1; y < 640; ++y) ASSERT_EQ(at(320, float(y)), y <= 80 || y > 560 ? 0xff0000u : 0xffffffu) << y;
}

TEST_F(Picture, MirroredIsTheSameTheOtherWayRound) {
  open();
  painter->picture(sprite("red1"), {100, 100}, {.x = 240, .y = 320}, {});
  painter->picture(sprite("red1"), {100, 100}, {.xx = -1, .x = 720, .y = 320}, {});
  finish();
  int differs = 0;
  for (float y = 271; y < 370; ++y)
    for (float x = 0.5f; x < 50; ++x)
      for (float side : {-x, x}) {
        EXPECT_EQ(at(240 + side, y), at(720 - side, y)) << side << " " << y;
        differs += at(240 + side, y) != at(720 + side, y);
      }
  EXPECT_GT(differs, 0);
}

TEST_F(Picture, ClipsCutAlsoWhenTurned) {
  open();
  painter->clip({{{100, 200}, {200, 200}, {200, 100}, {100, 100}}});
  painter->clip({{{150, 300}, {300, 300}, {300, 50}, {150, 50}}});
  painter->picture(sprite("white"), {400, 400}, {.x = 200, .y = 200}, {});
  painter->unclip();
  painter->unclip();
  painter->clip({{{500, 250}, {550, 200}, {500, 150}, {450, 200}}});  // a square on its corner
  painter->picture(sprite("white"), {100, 100}, {.x = 500, .y = 200}, {});
  painter->unclip();
  painter->picture(sprite("white"), {10, 10}, {.x = 700, .y = 200}, {});
  finish();
  EXPECT_EQ(at(175, 150), 0xffffffu);
  EXPECT_EQ(at(125, 150), 0u);
  EXPECT_EQ(at(225, 150), 0u);
  EXPECT_EQ(at(500, 200), 0xffffffu);
  EXPECT_EQ(at(460, 240), 0u);
  EXPECT_EQ(at(540, 160), 0u);
  EXPECT_EQ(at(700, 200), 0xffffffu);
}

TEST_F(Picture, LargeTurnedPicturesAndOddPlacesAreDrawnSafely) {
  open(1920, 1280);
  const float endless = std::numeric_limits<float>::infinity(),
              none = std::numeric_limits<float>::quiet_NaN();
  painter->picture(sprite("frame"), {1800, 1500},
                   {.xx = 0.8f, .xy = -0.6f, .yx = 0.6f, .yy = 0.8f, .x = 480, .y = 320}, {});
  painter->picture(sprite("frame"), {endless, 10}, {}, {});
  painter->picture(sprite("frame"), {10, 10}, {.x = none}, {});
  painter->picture(sprite("frame"), {1e9f, 1e9f}, {.x = 480, .y = 320}, {});
  painter->text("far", {}, {50, 20}, {.x = 1e30f}, {});
  finish();
  EXPECT_NE(at(480, 320), 0u);
}

TEST_F(Picture, FramesKeepTheirEdgesAtAnySize) {
  open(1920, 1280);
  painter->picture(sprite("frame"), {800, 300}, {.x = 480, .y = 320}, {});
  finish();
  for (auto [x, y] : {std::pair{82.0f, 320.0f}, {878.0f, 320.0f}, {480.0f, 468.0f}, {480.0f, 172.0f}}) {
    EXPECT_EQ(at(x, y), 0xff0000u) << x << " " << y;
    EXPECT_EQ(at(x + (480 - x) * 0.02f, y + (320 - y) * 0.03f), x == 480 || y == 320 ? 0xffffffu : 0u)
        << x << " " << y;
  }
}

TEST_F(Picture, AFrameWithATransparentMiddleShowsWhatIsBehind) {
  open(1920, 1280);
  painter->picture(sprite("white"), {400, 400}, {.x = 480, .y = 320}, {});
  painter->picture(sprite("hollow"), {200, 200}, {.x = 480, .y = 320}, {});
  finish();
  EXPECT_EQ(at(382, 320), 0xff0000u);
  EXPECT_EQ(at(480, 320), 0xffffffu);
}

// While a camera zooms, a picture is stretched from its last texture; then a sharp one is made.
TEST_F(Picture, IsSharpWhenItHasStoppedGrowing) {
  open();
  const auto draw = [&](float size) {
    painter->end();
    painter->begin({0, 0, 0, 1});
    painter->picture(sprite("ring"), {size, size}, {.x = 480, .y = 320}, {});
  };
  for (float size : {32.0f, 90.0f}) draw(size);
  for (int frame = 0; frame < 10; ++frame) draw(128);
  // The sharp texture is made on another thread.
  const auto pixel = [&](size_t inside) {
    return painter->pixels()[960 * 320 + 480 - 64 + inside] & 0xffffff;
  };
  for (int frame = 0; frame < 2000 && (pixel(15) != 0xff0000 || pixel(17) != 0xffffff); ++frame) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    draw(128);
  }
  finish();
  EXPECT_EQ(at(480 - 64 + 15, 320), 0xff0000u);
  EXPECT_EQ(at(480 - 64 + 17, 320), 0xffffffu);
}

// The texture of a picture that an effect enlarges is made for the final size at once.
TEST_F(Picture, IsSharpAtOnceWhenAnEffectIsOver) {
  open();
  painter->setEnlargement(0.25f);
  painter->picture(sprite("ring"), {32, 32}, {.x = 480, .y = 320}, {});
  painter->end();
  painter->begin({0, 0, 0, 1});
  painter->setEnlargement(1);
  painter->picture(sprite("ring"), {128, 128}, {.x = 480, .y = 320}, {});
  finish();
  EXPECT_EQ(at(480 - 64 + 15, 320), 0xff0000u);
  EXPECT_EQ(at(480 - 64 + 17, 320), 0xffffffu);
}

// Meanwhile the picture's size need not be a whole number of pixels.
TEST_F(Picture, IsVisibleWhileAnEffectEnlargesIt) {
  open();
  constexpr float sizes[] = {60.4f, 60.6f, 61.5f, 64};
  for (int k = 0; k < 4; ++k) {
    painter->setEnlargement(sizes[k] / 64);
    painter->picture(sprite("ring"), {sizes[k], sizes[k]}, {.x = 100 + 200.0f * float(k), .y = 320}, {},
                     0.5f);
  }
  finish();
  for (int k = 0; k < 4; ++k) EXPECT_NE(at(100 + 200.0f * float(k), 320), 0u) << sizes[k];
}

TEST_F(Picture, TextsThatDoNotFitShrinkAndAreThenCut) {
  open();
  const std::string text = "A text that is much longer than the room it was given, by any measure";
  painter->text(text, {.size = 20, .wrap = false}, {200, 30}, {.x = 300, .y = 400}, {});
  painter->text("Word word word", {.size = 20}, {60, 200}, {.x = 300, .y = 200}, {});
  finish();
  EXPECT_TRUE(anyLight(380, 385, 400, 415));
  EXPECT_FALSE(anyLight(402, 385, 900, 415));
  EXPECT_TRUE(anyLight(270, 215, 330, 240));  // three lines
  EXPECT_TRUE(anyLight(270, 160, 330, 185));
}

TEST_F(Picture, TextsStandInTheMiddleOrAtTheTopOfTheirRoom) {
  open();
  painter->text("MM", {}, {100, 200}, {.x = 200, .y = 300}, {}, 1);
  painter->text("MM", {.top = true}, {100, 200}, {.x = 400, .y = 300}, {}, 1);
  finish();
  EXPECT_TRUE(anyLight(150, 290, 250, 310));
  EXPECT_FALSE(anyLight(150, 370, 250, 400));
  EXPECT_FALSE(anyLight(350, 290, 450, 310));
  EXPECT_TRUE(anyLight(350, 370, 450, 400));
}

TEST(Sprites, PatternsAreWrittenOutAndExactNamesWin) {
  setAssetFolder(projectFolder() / "tests/engine/assets");
  EXPECT_EQ(sprite("red1").size(), (Vec2{32, 32}));
  EXPECT_EQ(sprite("blue2").size(), (Vec2{10, 20}));
  EXPECT_TRUE(hasSprite("DE"));
  EXPECT_FALSE(hasSprite("De"));
  EXPECT_FALSE(hasSprite("red3"));
  EXPECT_TRUE(sprite("none").empty());
  EXPECT_FALSE(sprite("red3").empty());
  EXPECT_EQ(sprite("red3"), sprite("red3"));
}

struct Faults : Receiver {
  void note(const Fault& fault) { texts += fault.text + "\n"; }
  std::string texts;
};

// Every picture that the game's assets/sprites.xml defines can be drawn.
TEST(Sprites, OfTheGameHaveTheirFiles) {
  setAssetFolder(projectFolder() / "assets");
  Faults faults;
  errors().connect(&faults, &Faults::note);
  const auto names = spriteNames();
  EXPECT_GT(names.size(), 500u);
  for (const auto& name : names) EXPECT_GT(sprite(name).size().x, 0) << name;
  EXPECT_EQ(faults.texts, "");
}

TEST(Measure, WrapsInsideTheWidth) {
  const std::string text = "one two three four five six";
  const Vec2 natural = measureText(text, {}), wrapped = measureText(text, {}, 80);
  EXPECT_LE(wrapped.x, 81);
  EXPECT_GT(wrapped.y, natural.y * 1.9f);
  EXPECT_EQ(measureText("<color=#ff0000>one</color> two", {}), measureText("one two", {}));
}

// Where a piece of a line begins, from the line's left end.
float placeOf(const std::string& line, std::string_view piece) {
  const auto letters = utf16Length(std::string_view(line).substr(0, line.find(piece)));
  return caretPlaces(line, {})[letters];
}

TEST(Arabic, KeepsNamesAndNumbersInOrder) {
  setTextLanguage("ar");
  // Each piece stands to the left of the next one.
  const std::vector<std::pair<std::string, std::vector<std::string_view>>> lines = {
      {"StormFox نهب مدينتك.", {"نهب", "StormFox"}},
      {"الهزيمة -15، النصر +2.5%", {"+", "2", "%", "-", "15", "الهزيمة"}},
      {"460,800+4,608/4س", {"460", "+", "4,608", "/"}},
      {"إنتاج المال +\u00a03%", {"+", "3", "%", "إنتاج"}},
      {"الهجوم +20%، 1 ي", {"ي", "1", "+", "20", "%", "الهجوم"}},
      {"Who joins me?", {"Who", "joins", "?"}}};
  for (const auto& [line, pieces] : lines)
    for (size_t k = 1; k < pieces.size(); ++k)
      EXPECT_LT(placeOf(line, pieces[k - 1]), placeOf(line, pieces[k])) << line << ": " << pieces[k];
  EXPECT_LT(caretPlaces(lines[0].first, {}).back(), 1);  // the full stop ends the line at its left

  setTextLanguage("");
  EXPECT_GT(caretPlaces("نسر has plundered your city.", {}).back(), 100);
  const std::string shorter = "把عبد العزيز أحمد移出联盟？";  // the sentence is shorter than the name in it
  EXPECT_LT(placeOf(shorter, "把"), placeOf(shorter, "移"));
}

TEST(Arabic, BeginsOnTheRightWithAlignStart) {
  const auto middle = [](const char* text, Align align) {
    return drawText(text, {.align = align}, {300, 100}, {}, 1).middle.x;
  };
  EXPECT_LT(middle("مدينتك", Align::left), -50);
  EXPECT_GT(middle("مدينتك", Align::start), 50);
  EXPECT_LT(middle("Your city", Align::start), -50);
  // The same holds for several lines.
  EXPECT_LT(middle("مدينتك\nقصر", Align::left), -50);
  EXPECT_GT(middle("مدينتك\nقصر", Align::start), 50);
}

TEST(Marks, ColourOnlyWhatTheyEnclose) {
  const auto marked = readColourTags("a <color=#ff0000>b</color> <b>c</b> <color=red>d</color>");
  EXPECT_EQ(marked.text, "a b <b>c</b> <color=red>d</color>");
  ASSERT_EQ(marked.parts.size(), 1u);
  EXPECT_EQ(marked.parts[0].from, 2u);
  EXPECT_EQ(marked.parts[0].to, 3u);
}

TEST(Marks, AreShownWhenAPlayerTypedThem) {
  const std::string typed = "<color=#ff0000>King</color><";
  const auto marked = readColourTags("<color=#00ff00>" + literal(typed) + "</color>");
  EXPECT_EQ(marked.text, typed);
  ASSERT_EQ(marked.parts.size(), 1u);
  EXPECT_EQ(marked.parts[0].to, typed.size());
}

// Such a name would write into the row below it, or turn the rest of the sentence round.
TEST(Marks, ATypedNameMovesNoWordsBehindIt) {
  for (const std::string letter : {"\r", "\u2028", "\u2029", "\u202e"}) {
    const auto places = caretPlaces(literal("Bob" + letter + "by") + " has won", {});
    EXPECT_TRUE(std::ranges::is_sorted(places)) << testing::PrintToString(letter);
  }
}

TEST(Marks, NoLetterOfANameStandsInOtherRows) {
  std::string accents;
  for (int k = 0; k < 12; ++k) accents += "\u0301\u0316";
  const auto inkOf = [](const std::string& text) {
    return heightOf(drawText(text, {}, {100, 100}, {1, 1, 1, 1}, 1).pixels);
  };
  EXPECT_LT(inkOf(literal("Z" + accents)), inkOf("Z" + accents) / 2);
  for (const std::string word : {"လျှော့", "လျှို့ဝှက်", "שָּׁ֔מָּה", "Nguyễn"}) EXPECT_EQ(literal(word), word);
}

}  // namespace
}  // namespace engine
