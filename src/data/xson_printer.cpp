// The text form of value trees. Texts and names are printed as they stand in memory, where they keep their
// escapes.
#include <charconv>

#include "data/debug_log.h"
#include "data/node.h"
#include "data/secrets.h"

namespace game {
namespace {

using Node = XSONObject::Node;
using Type = XSONObject::Type;

constexpr int deepestPrinted = 100;

enum class Form { compact, pretty, masked };

// Writes a tree; what lies too deep is left out.
class Printer {
 public:
  explicit Printer(Form form) : pretty_(form == Form::pretty), masked_(form == Form::masked) {}

  void print(const Node& node, int depth) {
    if (depth > deepestPrinted) return;
    switch (node.type) {
      case Type::null:
        text += "null";
        return;
      case Type::boolean:
        text += node.b ? "true" : "false";
        return;
      case Type::baked:
        return baked(node, depth);
      case Type::string:
        quoted(node.str);
        return;
      case Type::number:
        number(node.n);
        return;
      case Type::object:
      case Type::array:
        members(node, depth);
    }
  }

  std::string text;

 private:
  void baked(const Node& node, int depth) {
    if (masked_)
      print(*Node::of(XSONObject::Parse(node.str)), depth);
    else
      text += node.str;
  }

  void quoted(std::string_view inner) {
    text += '"';
    text += inner;
    text += '"';
  }

  void number(int64_t value) {
    char digits[20];
    text.append(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
  }

  void members(const Node& node, int depth) {
    const bool object = node.type == Type::object;
    text += object ? '{' : '[';
    bool any = false;
    for (const auto& member : node.members.all) {
      if (!object && !member.child.exists()) continue;
      if (std::exchange(any, true)) text += ',';
      if (pretty_) newLine(depth + 1);
      if (object) {
        quoted(member.key.text());
        text += ':';
      }
      if (masked_ && object && isSecret(member.key.text()))
        text += "\"***\"";
      else
        print(*Node::of(member.child), depth + 1);
    }
    if (any && pretty_) newLine(depth);
    text += object ? '}' : ']';
  }

  void newLine(int tabs) {
    text += '\n';
    text.append(size_t(tabs), '\t');
  }

  const bool pretty_, masked_;
};

}  // namespace

std::string XSONObject::ToString(bool pretty) const {
  Printer printer(pretty ? Form::pretty : Form::compact);
  printer.print(there(), 0);
  return std::move(printer.text);
}

std::string forLog(const XSONObject& tree) {
  if (!tree.exists()) return "null";
  Printer printer(Form::masked);
  printer.print(*Node::of(tree), 0);
  return std::move(printer.text);
}

}  // namespace game
