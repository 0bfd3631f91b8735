// The text form of value trees: a parser that reads what it can and a printer. Texts and names keep their
// escape sequences in memory and are printed as they stand.
#include <charconv>
#include <cstring>

#include "data/node.h"
#include "data/numbers.h"

namespace game {
namespace {

using Node = XSONObject::Node;
using Type = XSONObject::Type;

constexpr int deepestRead = 1000, deepestPrinted = 100;

bool isSpace(char c) { return c == ' ' || c == '\n' || c == '\r' || c == '\t'; }

std::string_view trimmed(std::string_view text) {
  constexpr std::string_view mark = "\uFEFF";
  while (!text.empty())
    if (isSpace(text.front()))
      text.remove_prefix(1);
    else if (text.starts_with(mark))
      text.remove_prefix(mark.size());
    else
      break;
  while (!text.empty())
    if (isSpace(text.back()))
      text.remove_suffix(1);
    else if (text.ends_with(mark))
      text.remove_suffix(mark.size());
    else
      break;
  return text;
}

bool isWord(std::string_view text, std::string_view lower) {
  return std::equal(text.begin(), text.end(), lower.begin(), lower.end(),
                    [](char a, char b) { return (a >= 'A' && a <= 'Z' ? a + 32 : a) == b; });
}

// What other systems write for floats that no whole number can hold.
bool isNoNumber(std::string_view text) {
  return text == "INFINITY" || text == "NEGINFINITY" || text == "NaN";
}

XSONObject number(int64_t value) { return XSONObject(value); }

// Null for what is no number, and for an exponent without a decimal point.
XSONObject readNumber(std::string_view text) {
  const auto digits = text.starts_with('+') ? text.substr(1) : text;
  const char *begin = digits.data(), *end = begin + digits.size();
  const auto first = digits.find_first_not_of('-');
  if (first > 1 || !(std::isdigit(uint8_t(digits[first])) || digits[first] == '.'))
    return XSONObject::nullJO();
  if (text.find('.') == text.npos) {
    int64_t value = 0;
    const auto [stop, error] = std::from_chars(begin, end, value);
    if (stop != end) return XSONObject::nullJO();
    if (error != std::errc()) throw std::out_of_range("a number beyond 64 bits");
    return number(value);
  }
  double value = 0;
  const auto [stop, error] = std::from_chars(begin, end, value);
  if (stop != end) return XSONObject::nullJO();
  const bool tiny = error != std::errc() && digits.find("e-") + digits.find("E-") != 2 * digits.npos;
  if (error != std::errc() && !tiny) throw std::out_of_range("a number beyond 64 bits");
  return number(wholeOrThrow(value));
}

XSONObject readScalar(std::string_view text) {
  if (text.empty() || isWord(text, "null")) return XSONObject::nullJO();
  if (isWord(text, "true")) return XSONObject(true);
  if (isWord(text, "false")) return XSONObject(false);
  if (text.front() != '"') return readNumber(text);
  const auto inner = text.substr(1, text.size() < 2 ? 0 : text.size() - 2);
  if (isNoNumber(inner) && text.back() == '"') return number(0);
  return XSONObject(inner);
}

XSONObject read(std::string_view text, int level);

// Reads any text, well formed or not: splits a container at its commas and reads each piece.
XSONObject readTolerantly(std::string_view text, int level) {
  XSONObject made = text.front() == '[' ? XSONObject::arr() : XSONObject::obj();
  auto& node = *Node::of(made);
  const bool object = node.type == Type::object;
  std::string_view key;
  bool inText = false, afterColon = false;
  int depth = 0;
  for (size_t at = 1, start = 1; at < text.size(); ++at) {
    const char c = text[at];
    if (c == '\\') {
      ++at;
      continue;
    }
    if (c == '"') {
      if (!inText && depth == 0 && object) start = at;
      if (inText && depth == 0 && object && !afterColon) key = text.substr(start + 1, at - start - 1);
      inText = !inText;
      continue;
    }
    if (inText) continue;
    if (c == ':' && depth == 0 && object) {
      start = at + 1;
      afterColon = true;
    }
    if (c == '[' || c == '{') ++depth;
    if (c == ']' || c == '}') --depth;
    if (depth < 0 || (depth == 0 && c == ',')) {
      if (const auto piece = trimmed(text.substr(start, at - start)); !piece.empty())
        node.append(object ? Key(Name(key)) : Key(), read(piece, level + 1));
      start = at + 1;
      afterColon = false;
    }
  }
  return made;
}

XSONObject read(std::string_view text, int level) {
  text = trimmed(text);
  if (text.empty() || (text.front() != '[' && text.front() != '{')) return readScalar(text);
  if (level >= deepestRead) throw std::out_of_range("a text nested too deeply");
  return readTolerantly(text, level);
}

// Writes a tree; what lies too deep is left out.
class Printer {
 public:
  explicit Printer(bool pretty) : pretty_(pretty) {}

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
        members(node, depth);
    }
  }

  std::string text;

 private:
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
      print(*Node::of(member.child), depth + 1);
    }
    if (any && pretty_) newLine(depth);
    text += object ? '}' : ']';
  }

  void newLine(int tabs) {
    text += '\n';
    text.append(size_t(tabs), '\t');
  }

  const bool pretty_;
};

}  // namespace

XSONObject XSONObject::Parse(std::string_view json) { return read(json, 0); }

std::string XSONObject::ToString(bool pretty) const {
  Printer printer(pretty);
  printer.print(there(), 0);
  return std::move(printer.text);
}

}  // namespace game
