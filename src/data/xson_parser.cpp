// Parser for the text form of value trees, also for malformed texts. Texts and names keep their escape
// sequences.
#include <glib.h>

#include <bit>
#include <charconv>
#include <cstring>

#include "data/node.h"
#include "data/numbers.h"
#include "engine/owned.h"
#include "engine/utf16.h"

namespace game {
namespace {

using Node = XSONObject::Node;
using Type = XSONObject::Type;

constexpr int deepest = 1000;

// Zero bytes, which a crash can leave in a file, are no text either.
bool isUtf8(std::string_view text) { return g_utf8_validate(text.data(), gssize(text.size()), nullptr); }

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

// Words that other systems write for infinity and NaN.
bool isNonFinite(std::string_view text) {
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
  return number(roundedOrThrow(value));
}

// In malformed text, quotes may stand within a text, or half an escape sequence at its end. Printed like
// that, the whole tree could not be read again.
std::string printable(std::string_view inner) {
  std::string text;
  for (size_t at = 0; at < inner.size(); ++at) {
    if (inner[at] == '\\' && at + 1 == inner.size()) break;
    if (inner[at] == '\\')
      text += inner[at++];
    else if (inner[at] == '"')
      text += '\\';
    text += inner[at];
  }
  return text;
}

XSONObject readScalar(std::string_view text) {
  if (text.empty() || isWord(text, "null")) return XSONObject::nullJO();
  if (isWord(text, "true")) return XSONObject(true);
  if (isWord(text, "false")) return XSONObject(false);
  if (text.front() != '"') return readNumber(text);
  const auto end = engine::characterBefore(text, text.size());
  const auto inner = text.substr(1, std::max<size_t>(end, 1) - 1);
  if (isNonFinite(inner) && text.back() == '"') return number(0);
  return XSONObject(printable(inner));
}

[[noreturn]] void refuseDepth() { throw std::out_of_range("a text nested too deeply"); }

// Searches eight bytes at a time.
const char* nextQuoteOrBackslash(const char* at, const char* end) {
  constexpr uint64_t ones = 0x0101010101010101, tops = ones << 7;
  const auto marks = [](uint64_t bytes, uint64_t c) {
    bytes ^= ones * c;
    return (bytes - ones) & ~bytes & tops;
  };
  for (; end - at >= 8; at += 8) {
    uint64_t bytes;
    std::memcpy(&bytes, at, 8);
    if (const auto found = marks(bytes, '"') | marks(bytes, '\\')) return at + std::countr_zero(found) / 8;
  }
  while (at < end && *at != '"' && *at != '\\') ++at;
  return at;
}

// Reads well-formed text in one pass. Returns a handle without a node at anything unusual; with `exact`, also
// at a word that is no value.
class QuickReader {
 public:
  explicit QuickReader(std::string_view text, bool exact = false)
      : at_(text.data()), end_(at_ + text.size()), exact_(exact), blocks_(text.size() / 16) {}

  XSONObject read(int level) {
    auto made = value(level);
    return at_ == end_ ? made : XSONObject();
  }
  const char* at() const { return at_; }  // where the reader stopped

 private:
  XSONObject value(int level) {
    if (at_ == end_) return {};
    switch (*at_) {
      case '{':
        return container(Type::object, '}', level);
      case '[':
        return container(Type::array, ']', level);
      case '"':
        return text();
      default:
        return plain();
    }
  }

  XSONObject container(Type type, char close, int level) {
    if (level >= deepest) refuseDepth();
    auto made = blocks_.make(type);
    auto& node = *Node::of(made);
    ++at_;
    skipSpaces();
    if (next(close)) return made;
    const size_t first = open_.size();
    for (;;) {
      Key key;
      if (type == Type::object && !readKey(key)) return {};
      auto child = value(level + 1);
      if (!Node::of(child)) return {};
      Node::of(child)->parent = &node;
      open_.push_back({std::move(key), std::move(child)});
      skipSpaces();
      if (next(close)) break;
      if (!next(',')) return {};
      skipSpaces();
    }
    const auto begin = open_.begin() + ptrdiff_t(first);
    node.members.all.assign(std::move_iterator(begin), std::move_iterator(open_.end()));
    open_.erase(begin, open_.end());
    return made;
  }

  bool readKey(Key& key) {
    std::string_view name;
    if (!quoted(name)) return false;
    key = Key(Name(name));
    skipSpaces();
    if (!next(':')) return false;
    skipSpaces();
    return true;
  }

  XSONObject text() {
    std::string_view inner;
    if (!quoted(inner)) return {};
    if (isNonFinite(inner)) return number(0);
    auto made = blocks_.make(Type::string);
    Node::of(made)->str.assign(inner);
    return made;
  }

  // Reads a text in quotes into `inner`; false when a quote is missing.
  bool quoted(std::string_view& inner) {
    if (!next('"')) return false;
    const char* begin = at_;
    while ((at_ = nextQuoteOrBackslash(at_, end_)) < end_ && *at_ == '\\') at_ += 2;
    if (at_ >= end_) return false;
    inner = {begin, size_t(at_++ - begin)};
    return true;
  }

  XSONObject plain() {
    const char* begin = at_;
    const bool negative = next('-');
    constexpr int safeDigits = 18;
    const char* digits = at_;
    int64_t value = 0;
    while (at_ < end_ && *at_ >= '0' && *at_ <= '9' && at_ - digits < safeDigits)
      value = value * 10 + (*at_++ - '0');
    if (at_ > digits && atEndOfPlain()) {
      auto made = blocks_.make(Type::number);
      Node::of(made)->n = negative ? -value : value;
      return made;
    }
    while (!atEndOfPlain()) ++at_;
    if (at_ == begin) return {};
    const std::string_view word(begin, size_t(at_ - begin));
    auto made = readScalar(word);
    return exact_ && made.IsNull() && word != "null" ? XSONObject() : made;
  }

  bool atEndOfPlain() const {
    return at_ == end_ || *at_ == ',' || *at_ == '}' || *at_ == ']' || std::strchr(" \t\r\n:[{\"\\", *at_);
  }

  bool next(char c) {
    if (at_ == end_ || *at_ != c) return false;
    ++at_;
    return true;
  }
  void skipSpaces() {
    while (at_ != end_ && isSpace(*at_)) ++at_;
  }

  const char *at_, *end_;
  const bool exact_;
  NodeBlocks blocks_;
  std::vector<Member> open_;  // the children of containers that are not closed yet
};

// Reads any text, well formed or not. A container that `QuickReader` cannot read is split at its commas, and
// each piece is read by itself.
class TolerantReader {
 public:
  XSONObject read(std::string_view text, int level, int maxDepth, bool storeExcess = false);

 private:
  XSONObject split(std::string_view text, int level, int maxDepth, bool storeExcess);

  // Bytes that may still be scanned. Each level of a malformed text is scanned again, so a few kilobytes
  // could take minutes.
  size_t left_ = 64'000'000;
  const char* flaw_ = nullptr;  // `QuickReader` stopped here last; texts that contain it are split at once
};

XSONObject TolerantReader::split(std::string_view text, int level, int maxDepth, bool storeExcess) {
  if (text.size() > left_) throw std::out_of_range("a malformed text that takes too long to read");
  left_ -= text.size();
  XSONObject made = text.front() == '[' ? XSONObject::arr() : XSONObject::obj();
  auto& node = *Node::of(made);
  const bool object = node.type == Type::object;
  std::string_view key;
  bool inText = false, afterColon = false;
  int depth = 0;
  for (size_t at = 1, start = 1; at < text.size(); ++at) {
    const char c = text[at];
    if (isSpace(c)) continue;
    if (c == '\\') {
      ++at;
      continue;
    }
    if (c == '"' && !inText) {
      if (depth == 0 && object) start = at;
      inText = true;
      continue;
    }
    if (c == '"' && depth == 0 && object && !afterColon) key = text.substr(start + 1, at - start - 1);
    if (c != '"' && inText) continue;
    inText = false;
    if (c == ':' && depth == 0 && object) {
      start = at + 1;
      afterColon = true;
    }
    if (c == '[' || c == '{') ++depth;
    if (c == ']' || c == '}') --depth;
    if (depth < 0 || (depth == 0 && c == ',')) {
      const auto piece = trimmed(text.substr(start, at - start));
      if (!piece.empty() && (maxDepth != -1 || storeExcess))
        node.append(object ? Key(Name(key)) : Key(),
                    maxDepth == -1 ? XSONObject::baked(piece)
                                   : read(piece, level + 1, std::max(maxDepth - 1, XSONObject::noLimit)));
      start = at + 1;
      afterColon = false;
    }
  }
  return made;
}

XSONObject TolerantReader::read(std::string_view text, int level, int maxDepth, bool storeExcess) {
  text = trimmed(text);
  if (text.empty() || (text.front() != '[' && text.front() != '{')) return readScalar(text);
  if (level >= deepest) refuseDepth();
  const bool isFlawed = flaw_ && flaw_ >= text.data() && flaw_ < text.data() + text.size();
  if (maxDepth == XSONObject::noLimit && !isFlawed) {
    QuickReader reader(text);
    if (auto made = reader.read(level); Node::of(made)) return made;
    flaw_ = reader.at();
  }
  return split(text, level, maxDepth, storeExcess);
}

}  // namespace

XSONObject XSONObject::Parse(std::string_view json, int maxDepth, bool storeExcessLevels, bool strict) {
  const engine::Owned<char, g_free> mended(
      isUtf8(json) ? nullptr : g_utf8_make_valid(json.data(), gssize(json.size())));
  const auto text = trimmed(mended ? mended.get() : json);
  if (strict && !text.starts_with('[') && !text.starts_with('{')) return nullJO();
  return TolerantReader().read(text, 0, std::max(maxDepth, noLimit), storeExcessLevels);
}

XSONObject XSONObject::ParseWellFormed(std::string_view json) {
  return isUtf8(json) ? QuickReader(trimmed(json), true).read(0) : XSONObject();
}

}  // namespace game
