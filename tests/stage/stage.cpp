#include "tests/stage/stage.h"

#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/input_field.h"
#include "engine/inside/hit.h"
#include "engine/inside/input.h"
#include "engine/inside/plan.h"
#include "engine/inside/seen.h"
#include "engine/inside/window.h"
#include "engine/log.h"
#include "engine/main_thread.h"
#include "engine/mixer.h"
#include "engine/program.h"
#include "engine/scene.h"
#include "engine/scroll.h"
#include "engine/text.h"

namespace engine {
namespace {

constexpr double frameTime = 1.0 / 30;

Vec2 usualWindow() {
  int width = 960, height = 640;
  if (const char* asked = std::getenv("WINDOW")) std::sscanf(asked, "%dx%d", &width, &height);
  return {float(width), float(height)};
}

}  // namespace

Stage::Fail Stage::fail = nullptr;

Stage::Stage(std::string_view scene, Where where) : Stage(scene, usualWindow(), where) {}

Stage::Stage(std::string_view scene, Vec2 window, Where where) : begun_(where), size_(window) {
  setenv("SDL_VIDEODRIVER", "dummy", 0);
  setenv("SDL_AUDIODRIVER", "dummy", 0);
  becomeMainThread();
  gameClock() = {};
  device() = {};
  audio().setPaused(false);
  audio().setVolume(1);
  input().reset();
  errors().connect(this, [this](const Fault& fault) { faults_.push_back(fault.text + "\n" + fault.stack); });
  fitScreen(window);
  renewLibrary();
  engine::scene().enter(scene);
}

Stage::~Stage() {
  scene().clear();
  dropMainThreadQueue();
  checkFaults(begun_);
  for (const auto& part : expected_) failAt(begun_, "expected an error with \"" + part + "\", but none came");
}

void Stage::failAt(const Where& where, const std::string& text) {
  if (!fail) throw std::runtime_error(text);
  fail(where.file_name(), int(where.line()), text);
}

void Stage::checkFaults(const Where& where) {
  for (const auto& fault : std::exchange(faults_, {})) {
    const auto expected = std::find_if(expected_.begin(), expected_.end(),
                                       [&](auto& part) { return fault.find(part) != std::string::npos; });
    if (expected != expected_.end())
      expected_.erase(expected);
    else
      failAt(where, fault);
  }
}

void Stage::expectError(std::string_view partOfText) { expected_.emplace_back(partOfText); }

void Stage::frame(const std::function<void()>& events) { runFrame(frameTime, events); }

void Stage::step(int frames, Where where) {
  for (int k = 0; k < frames; ++k) frame();
  checkFaults(where);
}

void Stage::pass(double seconds, Where where) {
  runFrame(seconds, {});
  checkFaults(where);
}

void Stage::stepUntil(const std::function<bool()>& condition, double seconds, Where where) {
  using namespace std::chrono;
  const auto end = steady_clock::now() + duration<double>(seconds);
  while (!condition()) {
    if (steady_clock::now() > end)
      return failAt(where, "this did not happen in " + std::to_string(seconds) + " s");
    step(1, where);
    std::this_thread::sleep_for(milliseconds(5));
  }
}

Ref<Object> Stage::find(std::string_view name, Where where) {
  const auto slash = std::min(name.find('/'), name.size());
  auto found = scene().find(name.substr(0, slash));
  int onShow = 0;
  for (const auto& object : scene().findAll(name.substr(0, slash)))
    if (object->isVisible() && ++onShow) found = object;
  if (onShow > 1)
    failAt(where, "there are " + std::to_string(onShow) + " \"" + std::string(name) + "\" on show");
  if (found && slash < name.size()) found = found->find(name.substr(slash + 1));
  if (!found) failAt(where, "there is no object \"" + std::string(name) + "\"");
  return found;
}

// The object, when a finger on its middle reaches it; otherwise the test fails.
Object* Stage::touchable(std::string_view name, const Where& where) {
  auto* object = find(name, where).orNull();
  return object ? touchable(object, name, where) : nullptr;
}

Object* Stage::touchable(Object* object, std::string_view name, const Where& where) {
  const auto refuse = [&](const std::string& why) {
    failAt(where, "\"" + std::string(name) + "\" cannot be touched: " + why);
    return nullptr;
  };
  if (!object->isVisible()) {
    const auto* off = object;
    while (off->isOn() && off->parent()) off = off->parent().orNull();
    return refuse("\"" + off->name() + "\" is hidden");
  }
  if (!isUsable(*object)) return refuse("it is not usable");
  const auto place = middleOnScreen(*object);
  if (!place) return refuse("it is in no layer");
  const Vec2 screen = screenSize();
  if (place->x < 0 || place->y < 0 || place->x > screen.x || place->y > screen.y)
    return refuse("it is outside the screen");
  const auto hit = hitAt(*place);
  for (const auto* one : hit)
    for (const auto* up = one; up; up = up->parent().orNull())
      if (up == object) return object;
  if (hit.empty()) return refuse("the pointer goes through it");
  return refuse("\"" + hit.back()->name() + "\" covers it");
}

void Stage::tap(std::string_view name, Where where) { hold(name, 0, where); }

void Stage::tapAt(Vec2 screen, Where where) { hold(screen, 0, where); }

void Stage::tapRow(std::string_view list, size_t row, std::string_view part, Where where) {
  const auto rows = find(list, where)->children();
  const auto name = std::string(list) + " " + std::to_string(row) + " " + std::string(part);
  const auto object = row >= rows.size() ? nullptr : part.empty() ? rows[row] : rows[row]->find(part);
  if (!object) return failAt(where, "there is no " + name);
  for (auto up = object->parent(); up; up = up->parent())
    if (const auto scroll = up->maybe<Scroll>()) scroll->scrollTo(*object);
  if (touchable(object.orNull(), name, where)) hold(*middleOnScreen(*object), 0, where);
}

void Stage::hold(std::string_view name, double seconds, Where where) {
  if (const auto* object = touchable(name, where)) hold(*middleOnScreen(*object), seconds, where);
}

void Stage::hold(Vec2 at, double seconds, const Where& where) {
  frame([&] { input().fingerDown(1, at); });
  for (double held = frameTime; held < seconds; held += frameTime) frame();
  frame([&] { input().fingerUp(1, at); });
  checkFaults(where);
}

void Stage::drag(std::string_view name, float x, float y, Where where) {
  const auto* object = touchable(name, where);
  if (!object) return;
  constexpr int steps = 5;
  const Vec2 from = *middleOnScreen(*object);
  frame([&] { input().fingerDown(1, from); });
  for (int k = 1; k <= steps; ++k)
    frame([&] { input().fingerMoved(1, from + Vec2{x, y} * (float(k) / steps)); });
  frame([&] { input().fingerUp(1, from + Vec2{x, y}); });
  checkFaults(where);
}

void Stage::type(std::string_view name, std::string_view text, Where where) {
  auto* object = touchable(name, where);
  if (!object) return;
  const auto field = object->maybe<InputField>();
  if (!field) return failAt(where, "\"" + std::string(name) + "\" is no input field");
  tap(name, where);
  frame([&] {
    field->selectAll();
    input().typed(text);
    input().edit(nullptr);
  });
  checkFaults(where);
}

void Stage::wheel(Vec2 screen, int steps, Where where) {
  frame([&] { input().wheel(screen, steps); });
  checkFaults(where);
}

std::string Stage::text(std::string_view name, Where where) {
  const auto found = find(name, where);
  if (!found) return {};
  if (const auto text = found->maybe<Text>()) return text->text();
  if (const auto field = found->maybe<InputField>()) return field->text();
  failAt(where, "\"" + std::string(name) + "\" has no text");
  return {};
}

void Stage::save(const std::string& path) {
  if (!window_) window_ = std::make_unique<Window>("", false, size_);
  scene().catchUp();
  window_->draw(false);
  window_->save(path);
}

void Stage::picture(const std::string& name) {
  const char* folder = std::getenv("PICTURES");
  if (!folder) return;
  std::filesystem::create_directories(folder);
  save(std::string(folder) + "/" + name + ".png");
}

}  // namespace engine
