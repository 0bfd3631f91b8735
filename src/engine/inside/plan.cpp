#include "engine/inside/plan.h"

#include "engine/files.h"
#include "engine/inside/asset_xml.h"
#include "engine/words.h"

namespace engine {
namespace {

struct Element {
  std::string_view tag;
  Shape shape;
  std::vector<std::string_view> controls;
};
const std::vector<Element>& elements() {
  static const std::vector<Element> elements = {
      {"panel", Shape::panel, {}},
      {"layer", Shape::layer, {"Layer"}},
      {"camera", Shape::panel, {"Camera"}},
      {"column", Shape::column, {}},
      {"row", Shape::row, {}},
      {"grid", Shape::grid, {}},
      {"scroll", Shape::panel, {"Scroll"}},
      {"scrollbar", Shape::panel, {"ScrollBar"}},
      {"text", Shape::words, {"Text"}},
      {"image", Shape::picture, {"Image"}},
      {"button", Shape::picture, {"Image", "Text", "Button"}},
      {"slider", Shape::panel, {"Slider"}},
      {"input", Shape::panel, {"InputField"}},
      {"particles", Shape::panel, {"Particles"}},
      {"trail", Shape::panel, {"Trail"}},
      {"speaker", Shape::panel, {"Speaker"}},
  };
  return elements;
}

// Attributes that add a control to any element.
constexpr std::pair<std::string_view, std::string_view> controlsByAttribute[] = {
    {"sprite", "Image"}, {"animation", "Animation"}, {"footprint", "Footprint"}};

bool readMeasure(std::string_view text, Measure& measure) {
  if (text == "rest") {
    measure = {Measure::Kind::rest};
    return true;
  }
  measure = {Measure::Kind::set};
  const auto percent = text.find('%');
  if (percent == std::string_view::npos) return readValue(text, measure.units);
  if (!readValue(text.substr(0, percent), measure.part)) return false;
  measure.part /= 100;
  const auto rest = text.substr(percent + 1);
  return rest.empty() || readValue(rest, measure.units);
}

// "top left": each word sets x or y.
bool readCorner(std::string_view text, Vec2& corner) {
  static const std::map<std::string_view, std::pair<float Vec2::*, float>> words = {
      {"left", {&Vec2::x, -1}}, {"right", {&Vec2::x, 1}},   {"centre", {&Vec2::x, 0}},
      {"top", {&Vec2::y, 1}},   {"bottom", {&Vec2::y, -1}}, {"middle", {&Vec2::y, 0}}};
  for (const auto& word : wordsOf(text)) {
    const auto found = words.find(word);
    if (found == words.end()) return false;
    corner.*found->second.first = found->second.second;
  }
  return true;
}

bool readMargins(std::string_view text, Margins& margins) {
  int numbers[4];
  const auto words = wordsOf(text);
  if (words.size() != 1 && words.size() != 4) return false;
  for (size_t k = 0; k < 4; ++k)
    if (!readValue(words[words.size() == 1 ? 0 : k], numbers[k])) return false;
  margins = {numbers[0], numbers[1], numbers[2], numbers[3]};
  return true;
}

bool readTouching(std::string_view text, Touching& touching) {
  if (text != "pass" && text != "see") return false;
  touching = text == "pass" ? Touching::pass : Touching::see;
  return true;
}

// A single number is a turn about z.
bool readTurn(std::string_view text, Vec3& turn) {
  float single;
  if (readValue(text, single))
    turn = {0, 0, single};
  else if (!readValue(text, turn))
    return false;
  turn = {wholeTurn(turn.x), wholeTurn(turn.y), wholeTurn(turn.z)};
  return true;
}

// Reads an attribute that every element takes.
struct Reader {
  std::string_view form;
  bool (*read)(std::string_view text, Plan& plan);
};
const std::map<std::string_view, Reader>& readers() {
  using T = std::string_view;
  constexpr T measure = "a number, 50%, 100%-20 or rest", corner = "words like top left";
  static const std::map<std::string_view, Reader> readers = {
      {"name", {"", [](T text, Plan& plan) { return readValue(text, plan.name); }}},
      {"hidden", {formOf<bool>, [](T text, Plan& plan) { return readValue(text, plan.hidden); }}},
      {"x", {formOf<float>, [](T text, Plan& plan) { return readValue(text, plan.place.x); }}},
      {"y", {formOf<float>, [](T text, Plan& plan) { return readValue(text, plan.place.y); }}},
      {"z", {formOf<float>, [](T text, Plan& plan) { return readValue(text, plan.place.z); }}},
      {"turn", {formOf<Vec3>, [](T text, Plan& plan) { return readTurn(text, plan.turn); }}},
      {"scale", {formOf<Vec3>, [](T text, Plan& plan) { return readValue(text, plan.scale); }}},
      {"width", {measure, [](T text, Plan& plan) { return readMeasure(text, plan.box.width); }}},
      {"height", {measure, [](T text, Plan& plan) { return readMeasure(text, plan.box.height); }}},
      {"at", {corner, [](T text, Plan& plan) { return readCorner(text, plan.box.at); }}},
      {"margins",
       {"one or four whole numbers", [](T text, Plan& plan) { return readMargins(text, plan.box.margins); }}},
      {"spacing", {formOf<int>, [](T text, Plan& plan) { return readValue(text, plan.box.spacing); }}},
      {"align", {corner, [](T text, Plan& plan) { return readCorner(text, plan.box.align); }}},
      {"columns", {formOf<int>, [](T text, Plan& plan) { return readValue(text, plan.box.columns); }}},
      {"cell", {formOf<Vec2>, [](T text, Plan& plan) { return readValue(text, plan.box.cell); }}},
      {"clip", {formOf<bool>, [](T text, Plan& plan) { return readValue(text, plan.box.clip); }}},
      {"pointer", {"pass or see", [](T text, Plan& plan) { return readTouching(text, plan.touching); }}},
  };
  return readers;
}

bool isEvent(std::string_view name) {
  return name == "press" || name == "release" || name == "click" || name == "drag";
}

}  // namespace

std::string ScenePlace::read(pugi::xml_attribute attribute) const {
  std::string_view rest = attribute.value();
  std::string text;
  while (parameters) {
    const auto open = rest.find('{'), close = rest.find('}', open);
    if (close == std::string_view::npos) break;
    const auto name = rest.substr(open + 1, close - open - 1);
    const auto found = parameters->find(name);
    if (found == parameters->end()) report("the template has no parameter \"" + std::string(name) + "\"");
    text.append(rest.substr(0, open)).append(found == parameters->end() ? "" : found->second);
    rest.remove_prefix(close + 1);
  }
  return text.append(rest);
}

void ScenePlace::report(std::string_view fault) const { file->report(node, fault); }

// An object while its attributes are gathered from the element, its templates and its styles.
struct Library::Draft {
  std::string_view tag = "panel";
  std::vector<Plan::Value> attributes;  // each name once, the last one given
  std::vector<std::pair<std::string, ScenePlace>> components;
  std::vector<Plan::Child> children;
  int templates = 0;

  void set(const Plan::Value& value) {
    for (auto& known : attributes)
      if (known.name == value.name) {
        known = value;
        return;
      }
    attributes.push_back(value);
  }
  const Plan::Value* find(std::string_view name) const {
    for (auto& known : attributes)
      if (known.name == name) return &known;
    return nullptr;
  }
  // Moves the attributes that are parameters of a template from the draft to these parameters.
  Parameters take(Parameters parameters) {
    std::erase_if(attributes, [&](const Plan::Value& given) {
      const auto found = parameters.find(given.name);
      if (found != parameters.end()) found->second = given.text;
      return found != parameters.end();
    });
    return parameters;
  }
};

Library::Library() {
  static const AssetXml own("the engine", "<template name='scrollbar'><scrollbar/></template>");
  addTemplate(own, own.root());
  readTemplates();
  readStyles();
}
Library::~Library() = default;

const AssetXml& Library::file(const std::string& name) {
  auto& file = files_[name];
  if (!file) file = std::make_unique<AssetXml>(name);
  return *file;
}

void Library::readTemplates() {
  const auto folder = assetFolder();
  if (!std::filesystem::is_directory(folder / "templates")) return;
  const Files assets(folder);
  for (const auto& name : assets.listAll("templates")) {
    if (!name.ends_with(".xml")) continue;
    const auto& read = file("templates/" + name);
    if (std::string_view(read.root().name()) == "template")
      addTemplate(read, read.root());
    else
      for (const auto node : read.root().children()) addTemplate(read, node);
  }
}

void Library::addTemplate(const AssetXml& file, pugi::xml_node node) {
  const std::string name = node.attribute("name").value();
  const auto root = node.first_child();
  if (name.empty() || !root || root.next_sibling())
    return file.report(node, "a template has a name and one element");
  Template made{&file, root, {}};
  for (const auto attribute : node.attributes())
    if (std::string_view(attribute.name()) != "name") made.parameters[attribute.name()] = attribute.value();
  if (!templates_.try_emplace(name, std::move(made)).second)
    file.report(node, "there are two templates \"" + name + "\"");
}

ScenePlace Library::inside(const Template& used, Parameters given) {
  return {used.file, used.root, given.empty() ? nullptr : &*parameters_.insert(std::move(given)).first};
}

void Library::readStyles() {
  if (!std::filesystem::exists(assetFolder() / "styles.xml")) return;
  const auto& read = file("styles.xml");
  for (const auto node : read.root().children()) {
    const std::string name = node.attribute("name").value(), kind = node.name();
    bool isNew;
    if (kind == "colour") {
      const auto value = readColour(node.attribute("value").value());
      if (!value) read.report(node, misfit(node.attribute("value").value(), "colour " + name, "#RRGGBB"));
      isNew = colours_.try_emplace(name, value.value_or(Colour{})).second;
    } else {
      isNew = styles_.try_emplace(name, ScenePlace{&read, node}).second;
    }
    if (!isNew) read.report(node, "there are two " + kind + "s \"" + name + "\"");
  }
}

std::optional<Colour> Library::findColour(std::string_view name) const {
  const auto found = colours_.find(name);
  return found == colours_.end() ? std::nullopt : std::optional(found->second);
}

bool Library::hasScene(std::string_view name) const {
  return name.find("..") == std::string_view::npos &&
         std::filesystem::exists(assetFolder() / "scenes" / (std::string(name) + ".xml"));
}

std::vector<std::string> Library::readScene(std::string_view name) {
  const auto& read = file("scenes/" + std::string(name) + ".xml");
  std::vector<std::string> included;
  struct Walker : pugi::xml_tree_walker {
    std::vector<std::string>& included;
    explicit Walker(std::vector<std::string>& included) : included(included) {}
    bool for_each(pugi::xml_node& node) override {
      if (std::string_view(node.name()) == "include") included.push_back(node.attribute("file").value());
      return true;
    }
  } walker(included);
  read.root().parent().traverse(walker);
  return included;
}

std::vector<Plan::Child> Library::plansOf(std::string_view scene) {
  const auto& read = file("scenes/" + std::string(scene) + ".xml");
  std::vector<Plan::Child> plans;
  addChildren({&read, read.root()}, 0, {read.root()}, plans);
  return plans;
}

// Adds the elements below a node, with those of the included file in place of each <include>.
void Library::addChildren(const ScenePlace& parent, int depth, const Open& open,
                          std::vector<Plan::Child>& children) {
  for (const auto node : parent.node.children()) {
    if (std::string_view(node.name()) != "include") {
      children.push_back({planOf({parent.file, node, parent.parameters}, open), depth});
      continue;
    }
    const std::string name = node.attribute("file").value(), path = "scenes/" + name + ".xml";
    if (!hasScene(name)) {
      parent.file->report(node, path + " is missing");
      continue;
    }
    const auto& included = file(path);
    if (open.has(included.root()))
      parent.file->report(node, path + " includes itself");
    else
      addChildren({&included, included.root()}, depth, {included.root(), &open}, children);
  }
}

const Plan* Library::findTemplate(std::string_view name) {
  const auto found = templates_.find(name);
  if (found == templates_.end()) return nullptr;
  const auto& made = found->second;
  return apart(*planOf(inside(made, made.parameters), {made.root}));
}

const Plan* Library::apart(const Plan& plan) {
  auto& made = apart_[&plan];
  if (!made) {
    made = std::make_unique<Plan>(plan);
    ++made->templates;
    for (auto& child : made->children) ++child.file;
  }
  return made.get();
}

void Library::addStyle(std::string_view name, const ScenePlace& where, Draft& draft) {
  const auto found = styles_.find(name);
  if (found == styles_.end()) return where.report("there is no style \"" + std::string(name) + "\"");
  for (const auto attribute : found->second.node.attributes())
    if (std::string_view(attribute.name()) != "name") draft.set({attribute.name(), attribute.value(), where});
}

// Adds an element to the draft. If it is the root of a template, the draft already has the attributes of the
// <use> that copies it, and these win over the element's own.
void Library::collect(const ScenePlace& element, Draft& draft, int depth, const Open& open) {
  const std::string_view tag = element.node.name();
  draft.templates = depth;
  const auto given = std::exchange(draft.attributes, {});
  for (const auto attribute : element.node.attributes()) {
    const std::string_view name = attribute.name();
    if (name != "component" && (tag != "use" || name != "template"))
      draft.set({attribute.name(), element.read(attribute), element});
  }
  for (const auto& value : given) draft.set(value);
  if (tag == "use") {
    const std::string name = element.read(element.node.attribute("template"));
    const auto found = templates_.find(name);
    if (found == templates_.end())
      element.report("there is no template \"" + name + "\"");
    else if (open.has(found->second.root))
      element.report("the template \"" + name + "\" uses itself");
    else
      collect(inside(found->second, draft.take(found->second.parameters)), draft, depth + 1,
              {found->second.root, &open});
  } else {
    draft.tag = tag;
  }
  const auto components = element.read(element.node.attribute("component"));
  for (const auto word : wordsOf(components)) draft.components.emplace_back(word, element);
  addChildren(element, depth, open, draft.children);
}

Plan* Library::planOf(const ScenePlace& element, const Open& open) {
  auto& made = plans_[{element.node.hash_value(), element.parameters}];
  if (made) return made.get();
  made = std::make_unique<Plan>();
  Plan& plan = *made;  // stays valid when the recursive calls below add to the map

  Draft own, draft;
  collect(element, own, 0, open);
  plan.where = element;
  plan.templates = own.templates;

  const auto& all = elements();
  auto kind = std::find_if(all.begin(), all.end(), [&](auto& known) { return known.tag == own.tag; });
  if (kind == all.end()) {
    element.report("there is no element <" + std::string(own.tag) + ">");
    kind = all.begin();
  }
  plan.box.shape = kind->shape;
  plan.box.clip = own.tag == "scroll";
  if (kind->shape == Shape::column) plan.box.align = {0, 1};
  if (kind->shape == Shape::row) plan.box.align = {-1, 0};
  if (kind->shape == Shape::grid) plan.box.align = {-1, 1};

  if (styles_.contains(own.tag)) addStyle(own.tag, element, draft);
  if (const auto* style = own.find("style"))
    for (const auto word : wordsOf(style->text)) addStyle(word, style->where, draft);
  for (const auto& attribute : own.attributes)
    if (attribute.name != "style") draft.set(attribute);

  const auto addClassNamed = [&](std::string_view name, const ScenePlace& where, bool first = false) {
    const auto* found = findClass(name);
    if (!found || !found->make) return where.report("there is no component " + std::string(name));
    if (std::find(plan.classes.begin(), plan.classes.end(), found) == plan.classes.end())
      plan.classes.insert(first ? plan.classes.begin() : plan.classes.end(), found);
  };
  for (const auto name : kind->controls) addClassNamed(name, element);
  for (const auto& [attribute, control] : controlsByAttribute)
    if (const auto* given = draft.find(attribute)) addClassNamed(control, given->where, control == "Image");
  for (const auto& [name, where] : own.components) addClassNamed(name, where);

  for (const auto& given : draft.attributes) {
    const auto found = [&]() -> std::pair<size_t, const Property*> {
      for (size_t k = 0; k < plan.classes.size(); ++k)
        for (const auto& property : plan.classes[k]->properties)
          if (property.name == given.name) return {k, &property};
      return {};
    }();
    if (found.second && found.second->set) {
      plan.settings.push_back({found.first, found.second, given.text, given.where});
    } else if (found.second || isEvent(given.name)) {
      plan.events.push_back({given.name, readActions(given.text, given.where), given.where});
    } else if (const auto reader = readers().find(given.name); reader != readers().end()) {
      if (!reader->second.read(given.text, plan))
        given.where.report(misfit(given.text, given.name, reader->second.form));
    } else {
      plan.values.push_back(given);
    }
  }
  plan.children = std::move(own.children);
  return &plan;
}

bool isOwnAttribute(const Plan& plan, std::string_view name) {
  if (readers().contains(name) || isEvent(name) || name == "style" || name == "component") return true;
  for (const auto* known : plan.classes)
    for (const auto& property : known->properties)
      if (property.name == name) return true;
  return false;
}

namespace {
std::unique_ptr<Library>& kept() {
  static std::unique_ptr<Library> library;
  return library;
}
}  // namespace

Library& library() {
  if (!kept()) kept() = std::make_unique<Library>();
  return *kept();
}
void renewLibrary() {
  static std::filesystem::path known;
  if (known != assetFolder()) kept().reset();
  known = assetFolder();
}

}  // namespace engine
