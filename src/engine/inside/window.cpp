#include "engine/inside/window.h"

#include <SDL.h>

#include "engine/camera.h"
#include "engine/device.h"
#include "engine/input_field.h"
#include "engine/inside/input.h"
#include "engine/inside/seen.h"
#include "engine/log.h"
#include "engine/scene.h"

namespace engine {
namespace {

constexpr Colour background{0.06f, 0.09f, 0.13f, 1};

bool isOfOtherScript(const SDL_Keysym& key) { return key.sym > 127 && !(key.sym & SDLK_SCANCODE_MASK); }

// A letter of another script has the Latin name of its key, so that Ctrl+V also pastes on a Russian keyboard.
std::string nameOfKey(const SDL_Keysym& key) {
  std::string name = isOfOtherScript(key) ? SDL_GetScancodeName(key.scancode) : SDL_GetKeyName(key.sym);
  std::transform(name.begin(), name.end(), name.begin(), [](unsigned char c) { return std::tolower(c); });
  return name.starts_with("keypad ") ? name == "keypad enter" ? "return" : name.substr(7) : name;
}

// AltGr types characters, and may come as Ctrl with Alt.
bool hasControl(const SDL_Keysym& key) {
  return (key.mod & KMOD_CTRL) && !(key.mod & (KMOD_ALT | KMOD_MODE));
}

// Ctrl with a letter of another script also types the letter. With a Latin one it does not: a text that
// follows is a word that an input method completes because of the shortcut.
bool isTypedShortcut(const SDL_Event& event) {
  const auto& key = event.key.keysym;
  return event.type == SDL_KEYDOWN && isOfOtherScript(key) && hasControl(key);
}

// False without a display: SDL may then silently choose its "offscreen" driver, which shows nothing.
bool openDisplay() {
  if (SDL_Init(SDL_INIT_VIDEO) != 0) return false;
  return SDL_getenv("SDL_VIDEODRIVER") || SDL_GetCurrentVideoDriver() != std::string_view("offscreen");
}

}  // namespace

Window::Window(const std::string& title, bool visible, Vec2 size) {
  if (!openDisplay()) {
    log().error("There is no display: the game runs without a window.");
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    SDL_setenv("SDL_VIDEODRIVER", "dummy", 1);
    if (SDL_Init(SDL_INIT_VIDEO) != 0)
      throw std::runtime_error(std::string("Nothing can be drawn: ") + SDL_GetError());
  }
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  const auto flags =
      SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | (visible ? SDL_WINDOW_SHOWN : SDL_WINDOW_HIDDEN);
  window_ = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, int(size.x),
                             int(size.y), Uint32(flags));
  if (!window_) throw std::runtime_error(std::string("No window can be opened: ") + SDL_GetError());
  painter_ = std::make_unique<Painter>(window_);
  SDL_StopTextInput();
  fitScreen(size);
}

Window::~Window() {
  painter_.reset();
  SDL_DestroyWindow(window_);
}

Vec2 Window::size() const {
  int width, height;
  SDL_GetWindowSize(window_, &width, &height);
  return {float(width), float(height)};
}

Vec2 Window::unitsAt(float x, float y) const {
  const Vec2 screen = screenSize(), window = size();
  const float sharp = std::max(0.01f, std::min(window.x / screen.x, window.y / screen.y));
  return {(x - (window.x - screen.x * sharp) / 2) / sharp,
          screen.y - (y - (window.y - screen.y * sharp) / 2) / sharp};
}

// Tells the system where the edited field is: an input method shows its suggestions there.
void Window::tellPlaceOf(const Object& field) {
  const auto place = placeOnScreen(field);
  if (!place) return;
  const Vec2 zero = unitsAt(0, 0), corner = place->middle + Vec2{-place->size.x, place->size.y} * 0.5f;
  const float pixel = unitsAt(1, 0).x - zero.x;
  const SDL_Rect at{int((corner.x - zero.x) / pixel), int((zero.y - corner.y) / pixel),
                    int(place->size.x / pixel), int(place->size.y / pixel)};
  if (std::exchange(typedAt_, {at.x, at.y}) != std::pair(at.x, at.y)) SDL_SetTextInputRect(&at);
}

void Window::takeEvents() {
  fitScreen(size());
  for (SDL_Event event, next; SDL_PollEvent(&event);) {
    const bool more = SDL_PeepEvents(&next, 1, SDL_PEEKEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT) == 1;
    if (event.type != SDL_MOUSEMOTION || !more || next.type != SDL_MOUSEMOTION)
      take(event);  // of successive mouse moves only the last
    if (more && next.type == SDL_TEXTINPUT && isTypedShortcut(event))
      SDL_PollEvent(&next);  // drops the letter
  }
  const auto* field = input().edited().orNull();
  if (std::exchange(typedIn_, field) != field) {
    SDL_StopTextInput();  // else a half-spelled word of an input method goes on in the next field
    if (field) startTyping(*field);
  }
  if (field) tellPlaceOf(field->object());
}

// Chinese and Japanese words are composed from several keys. The input method itself shows these until the
// word is complete, but not in a password field, though some do it all the same.
void Window::startTyping(const InputField& field) {
  SDL_SetHint(SDL_HINT_IME_INTERNAL_EDITING, field.kind() == InputField::Kind::secret ? "0" : "1");
  SDL_StartTextInput();
}

void Window::take(const SDL_Event& event) {
  const auto finger = [&] { return unitsAt(event.tfinger.x * size().x, event.tfinger.y * size().y); };
  switch (event.type) {
    case SDL_QUIT:
      return device().askToClose();
    case SDL_WINDOWEVENT:
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) scene().tellFocus(true);
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) scene().tellFocus(false);
      if (event.window.event == SDL_WINDOWEVENT_EXPOSED) painter_->drawAgain();
      return;
    case SDL_KEYDOWN:
      if (event.key.keysym.sym == SDLK_F11) {
        const bool full = SDL_GetWindowFlags(window_) & SDL_WINDOW_FULLSCREEN_DESKTOP;
        if (!event.key.repeat) SDL_SetWindowFullscreen(window_, full ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
        return;
      }
      return input().keyDown(nameOfKey(event.key.keysym), hasControl(event.key.keysym),
                             event.key.keysym.mod & KMOD_SHIFT);
    case SDL_KEYUP:
      return input().keyUp(nameOfKey(event.key.keysym));
    case SDL_TEXTINPUT:
      return input().typed(event.text.text);
    case SDL_MOUSEMOTION:
      return input().pointerMoved(unitsAt(float(event.motion.x), float(event.motion.y)));
    case SDL_MOUSEBUTTONDOWN:
      if (event.button.button == SDL_BUTTON_LEFT)
        input().pointerDown(unitsAt(float(event.button.x), float(event.button.y)));
      return;
    case SDL_MOUSEBUTTONUP:
      if (event.button.button == SDL_BUTTON_LEFT)
        input().pointerUp(unitsAt(float(event.button.x), float(event.button.y)));
      return;
    case SDL_MOUSEWHEEL:
      return input().wheel(unitsAt(float(event.wheel.mouseX), float(event.wheel.mouseY)), event.wheel.y);
    case SDL_FINGERDOWN:
      return input().fingerDown(event.tfinger.fingerId, finger());
    case SDL_FINGERMOTION:
      return input().fingerMoved(event.tfinger.fingerId, finger());
    case SDL_FINGERUP:
      return input().fingerUp(event.tfinger.fingerId, finger());
  }
}

void Window::draw(bool patient) {
  painter_->begin(background, patient);
  drawScene(*painter_);
  painter_->end();
}

std::vector<uint32_t> Window::pixels() const { return painter_->pixels(); }
void Window::save(const std::string& path) const { painter_->save(path); }

}  // namespace engine
