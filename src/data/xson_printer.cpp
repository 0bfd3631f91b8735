// Prints the text form of value trees. Texts and names are printed as they are in memory, with their escape
// sequences.
#include "data/xson_printer.h"

#include <charconv>
#include <chrono>

#include "data/node.h"
#include "data/secrets.h"

namespace game {
namespace {

using Node = XSONObject::Node;
using Type = XSONObject::Type;

constexpr size_t deepestPrinted = 100;

enum class Form { compact, pretty, masked };

// Prints a tree step by step, so that the caller may pause after each node. When the tree changes meanwhile,
// the rest is printed as it is then. Levels beyond `deepestPrinted` are left out.
class Printer {
 public:
  explicit Printer(Form form) : pretty_(form == Form::pretty), masked_(form == Form::masked) {}

  void begin(const XSONObject& value) {
    if (open_.size() > deepestPrinted) return;
    const auto& node = *Node::of(value);
    switch (node.type) {
      case Type::null:
        text += "null";
        return;
      case Type::boolean:
        text += node.b ? "true" : "false";
        return;
      case Type::baked:
        if (masked_) return begin(XSONObject::Parse(node.str));
        text += node.str;
        return;
      case Type::string:
        quoted(node.str);
        return;
      case Type::number:
        number(node.n);
        return;
      case Type::object:
      case Type::array:
        text += node.type == Type::object ? '{' : '[';
        open_.push_back({value, node.type == Type::object});
    }
  }

  // Prints the next child, or closes a container that has none left; false when everything is printed.
  bool next() {
    if (open_.empty()) return false;
    auto& container = open_.back();
    const auto& node = *Node::of(container.value);
    while (node.holdsMembers() && container.place < node.members.all.size()) {
      const auto& member = node.members.all[container.place++];
      if (!container.object && !member.child.exists()) continue;
      if (std::exchange(container.any, true)) text += ',';
      if (pretty_) newLine();
      if (container.object) {
        quoted(member.key.text());
        text += ':';
      }
      if (masked_ && container.object && isSecret(member.key.text()))
        text += "\"***\"";
      else
        begin(member.child);
      return true;
    }
    const auto [object, any] = std::pair(container.object, container.any);
    open_.pop_back();
    if (any && pretty_) newLine();
    text += object ? '}' : ']';
    return true;
  }

  std::string all(const XSONObject& tree) {
    begin(tree);
    while (next()) continue;
    return std::move(text);
  }

  std::string text;

 private:
  struct Container {
    XSONObject value;
    bool object;
    bool any = false;
    size_t place = 0;
  };

  void quoted(std::string_view inner) {
    text += '"';
    text += inner;
    text += '"';
  }

  void number(int64_t value) {
    char digits[20];
    text.append(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
  }

  void newLine() {
    text += '\n';
    text.append(open_.size(), '\t');
  }

  const bool pretty_, masked_;
  std::vector<Container> open_;
};

}  // namespace

std::string XSONObject::ToString(bool pretty) const {
  there();
  return Printer(pretty ? Form::pretty : Form::compact).all(*this);
}

std::string forLog(const XSONObject& tree) {
  return tree.exists() ? Printer(Form::masked).all(tree) : "null";
}

class SpreadPrint::Work : public Printer {
 public:
  using Printer::Printer;
};

SpreadPrint::SpreadPrint(const XSONObject& tree, bool pretty)
    : work_(std::make_unique<Work>(pretty ? Form::pretty : Form::compact)) {
  work_->begin(tree);
}
SpreadPrint::SpreadPrint(SpreadPrint&&) noexcept = default;
SpreadPrint::~SpreadPrint() = default;

bool SpreadPrint::step() {
  constexpr auto budget = std::chrono::milliseconds(8);
  const auto end = std::chrono::steady_clock::now() + budget;
  while (work_->next())
    if (std::chrono::steady_clock::now() > end) return false;
  return true;
}

const std::string& SpreadPrint::text() const { return work_->text; }

}  // namespace game
