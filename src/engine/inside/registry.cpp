#include "engine/inside/registry.h"

#include <charconv>

#include "engine/control.h"
#include "engine/inside/plan.h"

namespace engine {
namespace {

std::map<std::string_view, ComponentClass>& classes() {
  static std::map<std::string_view, ComponentClass> classes;
  return classes;
}

// The component that is being made right now: its constructor takes its object from here, and its fields are
// added to `undescribed` if its class has none listed yet.
struct Making {
  Object* object = nullptr;
  const ComponentClass* undescribed = nullptr;
};
Making making;

// Reads up to `count` numbers with spaces or commas between, and returns how many there are; 0 when there is
// anything else.
int readNumbers(std::string_view text, float* numbers, int count) {
  int found = 0;
  while (true) {
    while (!text.empty() && (text.front() == ' ' || text.front() == ',')) text.remove_prefix(1);
    if (text.empty()) return found;
    if (text.front() == '+') text.remove_prefix(1);
    if (found == count) return 0;
    const auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), numbers[found]);
    if (fault != std::errc() || !std::isfinite(numbers[found])) return 0;
    text.remove_prefix(size_t(end - text.data()));
    ++found;
  }
}

template <class Number>
bool readNumber(std::string_view text, Number& value) {
  const auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), value);
  return fault == std::errc() && end == text.data() + text.size() && !text.empty();
}

}  // namespace

const ComponentClass* findClass(std::string_view name) {
  const auto found = classes().find(name);
  return found == classes().end() ? nullptr : &found->second;
}

const ComponentClass& addClass(ComponentClass added) {
  const auto [known, isNew] = classes().try_emplace(added.name, std::move(added));
  if (!isNew) throw std::logic_error("there are two components " + std::string(known->first));
  return known->second;
}

Component::Component() : object_(making.object) {}
Component::~Component() = default;

std::unique_ptr<Component> makeComponent(const ComponentClass& entry, Object& object) {
  if (!entry.make) throw std::logic_error(std::string(entry.name) + " is only a base for other components");
  struct Restore {
    Making before = making;
    ~Restore() { making = before; }
  } restore;
  if (!entry.described) entry.fields.clear(), entry.actions.clear();
  making = {&object, entry.described ? nullptr : &entry};
  auto made = entry.make();
  made->class_ = &entry;
  made->control_ = dynamic_cast<Control*>(made.get());
  entry.described = true;
  return made;
}

bool describing() { return making.undescribed; }

void describeField(Component* owner, void* field, std::string_view name, const FieldKind& kind,
                   Needed needed) {
  const ptrdiff_t offset = static_cast<char*>(field) - reinterpret_cast<char*>(owner);
  making.undescribed->fields.push_back({name, &kind, offset, needed});
}

void describeAction(const SceneAction& action) { making.undescribed->actions.push_back(action); }

bool readValue(std::string_view text, bool& value) {
  if (text != "true" && text != "false") return false;
  value = text == "true";
  return true;
}
bool readValue(std::string_view text, int& value) { return readNumber(text, value); }
bool readValue(std::string_view text, int64_t& value) { return readNumber(text, value); }
bool readValue(std::string_view text, float& value) { return readNumbers(text, &value, 1) == 1; }
bool readValue(std::string_view text, double& value) {
  return readNumber(text, value) && std::isfinite(value);
}
bool readValue(std::string_view text, std::string& value) {
  value = text;
  return true;
}
bool readValue(std::string_view text, Colour& value) {
  auto read = readColour(text);
  if (!read) read = library().findColour(text);
  if (read) value = *read;
  return read.has_value();
}
bool readValue(std::string_view text, Vec2& value) {
  float numbers[2];
  const int count = readNumbers(text, numbers, 2);
  if (count > 0) value = {numbers[0], numbers[count - 1]};
  return count > 0;
}
bool readValue(std::string_view text, Vec3& value) {
  float numbers[3];
  const int count = readNumbers(text, numbers, 3);
  if (count == 0) return false;
  value = count == 1 ? Vec3{numbers[0], numbers[0], numbers[0]}
                     : Vec3{numbers[0], numbers[1], count == 3 ? numbers[2] : 0};
  return true;
}

std::string misfit(std::string_view text, std::string_view what, std::string_view form) {
  std::string fault = "\"" + std::string(text) + "\" cannot be the " + std::string(what);
  if (!form.empty()) fault += ", expected " + std::string(form);
  return fault;
}

}  // namespace engine
