#include "engine/sprites.h"

#include <pugixml.hpp>
#include <sstream>

#include "engine/files.h"
#include "engine/inside/asset_xml.h"
#include "engine/inside/picture.h"
#include "engine/log.h"
#include "engine/words.h"

namespace engine {
namespace {

constexpr const char* listFile = "sprites.xml";
constexpr size_t mostNames = 10'000;  // that one <sprite> may define

std::vector<std::string> splitChoices(std::string_view text) {
  std::vector<std::string> parts(1);
  for (char c : text) {
    if (c == '|')
      parts.emplace_back();
    else
      parts.back() += c;
  }
  return parts;
}

std::optional<int> wholeNumber(const std::string& text) {
  if (text.empty() || text.size() > 4 ||
      !std::all_of(text.begin(), text.end(), [](char c) { return c >= '0' && c <= '9'; }))
    return std::nullopt;
  return std::stoi(text);
}

// The choices that "{a|b}", "{1..6}" or "{AA}" stands for.
std::vector<std::string> choicesOf(const std::string& inside) {
  std::vector<std::string> choices;
  if (inside == "AA") {
    for (char a = 'A'; a <= 'Z'; ++a)
      for (char b = 'A'; b <= 'Z'; ++b) choices.push_back({a, b});
    return choices;
  }
  if (const auto dots = inside.find(".."); dots != inside.npos) {
    const auto from = wholeNumber(inside.substr(0, dots)), to = wholeNumber(inside.substr(dots + 2));
    if (from && to && *from <= *to) {
      for (int k = *from; k <= *to; ++k) choices.push_back(std::to_string(k));
      return choices;
    }
  }
  return splitChoices(inside);
}

// The text of an attribute: fixed parts, and between them groups in braces. Each group stands for one of its
// choices.
struct Pattern {
  std::vector<std::string> fixed{1};
  std::vector<std::vector<std::string>> groups;

  explicit Pattern(std::string_view text) {
    while (!text.empty()) {
      const size_t open = text.find('{'), close = text.find('}', std::min(open, text.size()));
      if (close == text.npos) break;
      fixed.back() += text.substr(0, open);
      groups.push_back(choicesOf(std::string(text.substr(open + 1, close - open - 1))));
      fixed.emplace_back();
      text.remove_prefix(close + 1);
    }
    fixed.back() += text;
  }

  std::string with(const std::vector<size_t>& choices) const {
    std::string text = fixed[0];
    for (size_t k = 0; k < groups.size(); ++k) text += groups[k][choices[k]] + fixed[k + 1];
    return text;
  }
};

std::string flagOf(std::string_view nation) {
  std::string letters;
  for (char c : nation) letters += std::string("\xF0\x9F\x87") + char(0xA6 + (c - 'A'));
  return letters;
}

// One <sprite> of the file, which may define many names. For each name, a group in another attribute takes
// the choice at the same position as a group of the name: the first group with equally many choices that no
// earlier group of that attribute follows.
class Line {
 public:
  explicit Line(pugi::xml_node node) : node_(node), name_(node.attribute("name").as_string()) {
    size_t names = 1;
    for (const auto& group : name_.groups)
      if ((names *= group.size()) > mostNames) throw std::invalid_argument("these are too many names");
    for (const auto attribute : node.attributes()) {
      const std::string key = attribute.name();
      if (key == "name") continue;
      Other other{key, Pattern(attribute.as_string()), {}};
      std::vector<bool> taken(name_.groups.size());
      for (const auto& group : other.pattern.groups) {
        size_t follows = 0;
        while (follows < name_.groups.size() &&
               (taken[follows] || name_.groups[follows].size() != group.size()))
          ++follows;
        if (follows == name_.groups.size())
          throw std::invalid_argument(key + " has other choices than the name");
        taken[follows] = true;
        other.follows.push_back(follows);
      }
      others_.push_back(std::move(other));
    }
  }

  pugi::xml_node node() const { return node_; }
  bool isRule() const { return !name_.groups.empty(); }

  template <class Use>
  void eachName(Use use) const {
    std::vector<size_t> choices(name_.groups.size());
    while (true) {
      use(name_.with(choices), choices);
      size_t k = choices.size();
      while (k > 0 && ++choices[k - 1] == name_.groups[k - 1].size()) choices[--k] = 0;
      if (k == 0) return;
    }
  }

  Sprite::Picture picture(const std::vector<size_t>& choices) const {
    Sprite::Picture picture;
    picture.name = name_.with(choices);
    bool sized = false;
    for (const auto& [key, pattern, follows] : others_) {
      std::vector<size_t> own;
      for (size_t group : follows) own.push_back(choices[group]);
      const std::string value = pattern.with(own);
      if (key == "emoji") {
        picture.emoji = value == "flag" ? flagOf(nation(choices)) : value;
      } else if (key == "svg") {
        picture.svg = value;
      } else if (key == "back") {
        for (const auto word : wordsOf(value)) {
          if (auto colour = readColour(word))
            picture.backTint = *colour;
          else
            picture.back = word, picture.backTint = {};
        }
      } else if (key == "tint") {
        picture.tint = colour(key, value);
      } else if (key == "badge") {
        picture.badge = value;
      } else if (key == "words") {
        picture.words = value;
      } else if (key == "border") {
        const auto numbers = this->numbers(key, value);
        if (numbers.size() != 1 && numbers.size() != 4)
          throw std::invalid_argument("border needs one number or four");
        for (size_t k = 0; k < 4; ++k) picture.border[k] = numbers[numbers.size() == 4 ? k : 0];
      } else if (key == "size") {
        const auto numbers = this->numbers(key, value);
        if (numbers.empty() || numbers.size() > 2)
          throw std::invalid_argument("size needs one number or two");
        picture.size = {numbers.front(), numbers.back()};
        sized = true;
      } else {
        throw std::invalid_argument("unknown attribute " + key);
      }
    }
    for (const auto& svg : {picture.svg, picture.back})
      if (!svg.empty() && svgSize(svg) == Vec2{})
        throw std::invalid_argument("there is no sprites/" + svg + ".svg");
    if (!sized) picture.size = !picture.svg.empty() ? svgSize(picture.svg) : Vec2{64, 64};
    return picture;
  }

 private:
  struct Other {
    std::string key;
    Pattern pattern;
    std::vector<size_t> follows;
  };

  std::string nation(const std::vector<size_t>& choices) const {
    for (size_t k = 0; k < choices.size(); ++k)
      if (name_.groups[k].size() == 26 * 26) return name_.groups[k][choices[k]];
    throw std::invalid_argument("a flag needs {AA} in its name");
  }
  static Colour colour(const std::string& key, const std::string& value) {
    if (auto colour = readColour(value)) return *colour;
    throw std::invalid_argument(key + " is no colour: " + value);
  }
  static std::vector<float> numbers(const std::string& key, const std::string& value) {
    std::istringstream in(value);
    std::vector<float> numbers;
    for (float number; in >> number;) numbers.push_back(number);
    if (!in.eof()) throw std::invalid_argument(key + " needs numbers: " + value);
    return numbers;
  }

  pugi::xml_node node_;
  Pattern name_;
  std::vector<Other> others_;
};

// All pictures of assets/sprites.xml, each made when it is first asked for.
class Collection {
 public:
  Collection() {
    for (const auto node : file_.root().children("sprite"))
      reporting(node, [&] { lines_.push_back(std::make_unique<Line>(node)); });
    for (bool rules : {false, true})
      for (const auto& line : lines_)
        if (line->isRule() == rules)
          line->eachName([&](std::string name, const std::vector<size_t>& choices) {
            known_.try_emplace(std::move(name), Entry{line.get(), choices, nullptr});
          });
  }

  bool has(std::string_view name) const {
    const auto found = known_.find(name);
    return found != known_.end() && found->second.line;
  }

  const Sprite::Picture* get(std::string_view name) {
    auto found = known_.find(name);
    if (found == known_.end()) {
      reportFault(listFile, "there is no sprite named \"" + std::string(name) + "\"");
      found = known_.emplace(std::string(name), Entry{}).first;
    }
    Entry& entry = found->second;
    if (!entry.picture) {
      entry.picture = std::make_unique<Sprite::Picture>();
      if (!entry.line ||
          !reporting(entry.line->node(), [&] { *entry.picture = entry.line->picture(entry.choices); })) {
        entry.picture->name = name;
        entry.picture->size = {64, 64};
        entry.picture->missing = true;
      }
    }
    return entry.picture.get();
  }

  std::vector<std::string> names() const {
    std::vector<std::string> names;
    for (const auto& [name, entry] : known_)
      if (entry.line) names.push_back(name);
    return names;
  }

 private:
  struct Entry {
    const Line* line = nullptr;  // null when the file does not define the name
    std::vector<size_t> choices;
    std::unique_ptr<Sprite::Picture> picture;
  };

  template <class Read>
  bool reporting(pugi::xml_node node, Read read) const {
    try {
      read();
      return true;
    } catch (const std::invalid_argument& fault) {
      file_.report(node, fault.what());
      return false;
    }
  }

  AssetXml file_{listFile};
  std::vector<std::unique_ptr<Line>> lines_;
  std::map<std::string, Entry, std::less<>> known_;
};

Collection& collection() {
  static std::map<std::filesystem::path, Collection> collections;  // tests have assets of their own
  return collections[assetFolder()];
}

}  // namespace

const std::string& Sprite::name() const {
  static const std::string none;
  return picture_ ? picture_->name : none;
}

Vec2 Sprite::size() const { return picture_ ? picture_->size : Vec2{}; }

Sprite sprite(std::string_view name) {
  Sprite sprite;
  if (!name.empty() && name != "none") sprite.picture_ = collection().get(name);
  return sprite;
}

bool hasSprite(std::string_view name) { return collection().has(name); }

std::vector<std::string> spriteNames() { return collection().names(); }

}  // namespace engine
