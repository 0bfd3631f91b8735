#include "engine/inside/window.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/camera.h"
#include "engine/program.h"
#include "tests/stage/written.h"

using namespace engine;

namespace {

std::string said;

void click(int x, int y) {
  for (const auto type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
    SDL_Event event{};
    event.type = type;
    event.button.button = SDL_BUTTON_LEFT;
    event.button.x = x;
    event.button.y = y;
    SDL_PushEvent(&event);
  }
}

void key(SDL_Keycode code, SDL_Scancode place = SDL_SCANCODE_UNKNOWN, Uint16 held = 0) {
  SDL_Event event{};
  event.type = SDL_KEYDOWN;
  event.key.keysym = {place, code, held, 0};
  SDL_PushEvent(&event);
}

void type(const char* text) {
  SDL_Event event{};
  event.type = SDL_TEXTINPUT;
  SDL_strlcpy(event.text.text, text, sizeof event.text.text);
  SDL_PushEvent(&event);
}

}  // namespace

class Watcher : public Component {
 public:
  void focusChanged(bool focused) override { said += focused ? "in " : "out "; }
};
COMPONENT(Watcher);

// Calls exit() during a frame, as display libraries do when the display is lost.
class Ender : public Component {
 public:
  ~Ender() override { std::_Exit(3); }
  void eachFrame() override { std::exit(0); }
};
COMPONENT(Ender);

TEST(Program, DestroysNothingWhenExitIsCalledDuringAFrame) {
  const Written files("<panel component='Ender'/>");
  setenv("SDL_VIDEODRIVER", "dummy", 1);
  EXPECT_EXIT(runProgram("", "test"), testing::ExitedWithCode(EXIT_FAILURE), "");
}

TEST(Window, EventsReachTheSceneInItsOwnUnits) {
  said.clear();
  WrittenStage stage(
      "<layer component='Watcher'><input name='a' width='100' height='40' at='top right'/></layer>");
  Window window("", false);
  for (Uint32 id = 1; id < 1000; ++id)
    if (auto* opened = SDL_GetWindowFromID(id))
      SDL_SetWindowSize(opened, 1600, 640);  // 80 more on both sides than the widest screen
  const auto frame = [&] { runFrame(1.0 / 30, [&] { window.takeEvents(); }); };
  click(80 + 1430, 10);
  frame();
  EXPECT_EQ(pointer().at, (Vec3{1430, 630, 0}));
  type("añ");
  key(SDLK_BACKSPACE);
  SDL_Event focus{};
  focus.type = SDL_WINDOWEVENT;
  focus.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
  SDL_PushEvent(&focus);
  frame();
  EXPECT_EQ(stage.text("a"), "a");
  EXPECT_EQ(said, "out ");
}

TEST(Window, TellsShortcutsFromTypedLettersOnEveryKeyboard) {
  WrittenStage stage("<layer><input name='a' width='100' height='40'/></layer>");
  Window window("", false);
  stage.tap("a");
  SDL_SetClipboardText("pasted");
  constexpr SDL_Keycode russianM = 0x43c;
  key(russianM, SDL_SCANCODE_V, KMOD_LCTRL);
  type("м");
  key(russianM, SDL_SCANCODE_V);
  type("м");
  key(SDLK_a, SDL_SCANCODE_A, KMOD_LCTRL | KMOD_RALT);  // AltGr on a Polish keyboard
  type("ą");
  key(SDLK_c, SDL_SCANCODE_C, KMOD_LCTRL);
  type("한");  // an input method completes its syllable at a shortcut
  runFrame(1.0 / 30, [&] { window.takeEvents(); });
  EXPECT_EQ(stage.text("a"), "pastedмą한");
}

TEST(Screen, HasTheWindowsShape) {
  for (const auto& [window, screen] : std::vector<std::pair<Vec2, Vec2>>{{{960, 640}, {960, 640}},
                                                                         {{2400, 1200}, {1280, 640}},
                                                                         {{1024, 768}, {960, 720}},
                                                                         {{3000, 600}, {1440, 640}},
                                                                         {{600, 900}, {960, 720}}}) {
    fitScreen(window);
    EXPECT_EQ(screenSize(), screen) << window.x << " x " << window.y;
  }
}
