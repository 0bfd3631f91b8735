#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "data/value.h"

namespace game {

// Thrown when a value is read through a handle without a node; the text names the missing path.
class MissingField : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// A small handle on one node of a value tree: null, text, whole number, object, array, bool, or JSON text
// that is kept unparsed. Copying the handle shares the node, `clone` copies it. A tree belongs to one thread
// at a time.
class XSONObject {
 public:
  enum class Type : uint8_t { null, string, number, object, array, boolean, baked };
  class Node;

  XSONObject() = default;  // no node at all
  XSONObject(const XSONObject& other) : XSONObject(other.node_) {}
  XSONObject(XSONObject&& other) noexcept : node_(std::exchange(other.node_, nullptr)) {}
  XSONObject& operator=(XSONObject other) noexcept {
    std::swap(node_, other.node_);
    return *this;
  }
  ~XSONObject() {
    if (node_) letGo();
  }

  // Plain values are converted to nodes: SetField("gem", 5).
  XSONObject(std::same_as<bool> auto value) : XSONObject(ofBool(value)) {}
  XSONObject(std::integral auto value) requires(!std::same_as<decltype(value), bool>)
      : XSONObject(ofNumber(int64_t(value))) {}
  XSONObject(std::floating_point auto value) : XSONObject(ofFloat(value)) {}  // rounded, half to even
  XSONObject(Value value) : XSONObject(ofNumber(value)) {}
  XSONObject(std::string_view text) : XSONObject(ofText(text)) {}
  XSONObject(const std::string& text) : XSONObject(ofText(text)) {}
  XSONObject(const char* text) : XSONObject(ofText(text)) {}

  static XSONObject nullJO();
  static XSONObject obj(std::initializer_list<std::pair<std::string_view, XSONObject>> members = {});
  static XSONObject arr(std::initializer_list<XSONObject> elements = {});
  static XSONObject baked(std::string_view json);

  // Tolerant: reads what it can; bytes that are no UTF-8 become U+FFFD. Throws only for numbers out of range,
  // and for texts nested too deeply or malformed so badly that reading them would take minutes.
  // Levels below `maxDepth` are left out, or kept unparsed with `storeExcessLevels`; `strict` takes only
  // objects and arrays.
  static constexpr int noLimit = -2;
  static XSONObject Parse(std::string_view json, int maxDepth = noLimit, bool storeExcessLevels = false,
                          bool strict = false);
  // For files, which may be damaged or edited with a slip: no node when anything in the text is malformed.
  static XSONObject ParseWellFormed(std::string_view json);

  // False for a missing member and for JSON null.
  bool exists() const;
  explicit operator bool() const = delete;

  Type type() const;  // `null` for no node
  bool IsNull() const { return type() == Type::null; }
  bool IsString() const { return type() == Type::string; }
  bool IsNumber() const { return type() == Type::number; }
  bool IsBool() const { return type() == Type::boolean; }
  bool IsArray() const { return type() == Type::array; }
  bool IsObject() const { return type() == Type::object || type() == Type::baked; }

  // Reading a value throws `MissingField` when there is no node; the second form returns `unlessThere`
  // instead.
  const std::string& str() const;
  int64_t n() const;
  bool b() const;
  Value GetNumber() const { return Value(n()); }
  std::string str(std::string_view unlessThere) const;
  int64_t n(int64_t unlessThere) const;
  bool b(bool unlessThere) const;

  // A missing member gives a handle without a node, which remembers its path; so does an index past the end.
  // Reading through such a handle throws.
  XSONObject GetField(std::string_view name) const;
  XSONObject operator[](std::string_view name) const { return GetField(name); }
  XSONObject operator[](const char* name) const { return GetField(name); }
  XSONObject operator[](const std::string& name) const { return GetField(name); }
  XSONObject operator[](std::integral auto index) const { return at(int64_t(index)); }
  bool HasField(std::string_view name) const;
  bool HasFields(std::initializer_list<std::string_view> names) const;
  int Count() const;  // -1 unless this is an object or array

  // The members of an object, or the elements of an array, in their order.
  std::string keyAt(int index) const;
  std::vector<std::string> keys() const;
  class Iterator;
  Iterator begin() const;  // for (const auto& [key, child] : node); elements have an empty key
  Iterator end() const;

  // Each change is reported to the watcher of the tree, if it has one (`tree_watcher.h`).
  void SetField(std::string_view name, XSONObject child);
  void AddField(std::string_view name, XSONObject child);  // only when the name is new
  void RemoveField(std::string_view name);
  void Add(XSONObject element);
  void Set(int index, XSONObject element);
  void Remove(const XSONObject& element);  // the first one that equals `element`
  void RemoveAt(int index);
  void SetNumber(int64_t value);
  void SetNumber(Value value) { SetNumber(int64_t(value)); }
  void IncNumber(int64_t by);  // never below 0
  void IncNumber(Value by) { IncNumber(int64_t(by)); }
  void EnableMD5Check();  // the number guard watches this number
  void SetString(std::string_view text);
  void SetBool(bool value);
  void Merge(const XSONObject& other);
  void Absorb(const XSONObject& other);
  void AbsorbArray(const XSONObject& other);
  void Clear();

  XSONObject clone() const;
  std::string ToString(bool pretty = false) const;
  bool Equals(const XSONObject& other) const;  // by their texts
  bool isSame(const XSONObject& other) const { return node_ == other.node_; }
  size_t GetHashCode() const;  // equal for equal texts
  void Bake();                 // turns the node into unparsed JSON text, which prints fast
  // The texts, numbers and truth values of an object by their names; throws when two have the same.
  std::map<std::string, std::string> ToDictionary() const;

  // From the root of its tree: "$.playerInfo.money".
  std::string path() const;

 private:
  explicit XSONObject(Node* node) : node_(node) {
    if (node_) hold();
  }
  void hold() const;
  void letGo() const;
  Node& there() const;  // throws `MissingField` without a node
  Node& thereOrThrow() const;
  bool isNode() const;  // also for JSON null
  XSONObject missingMember(std::string_view name) const;
  static XSONObject ofBool(bool value);
  static XSONObject ofNumber(int64_t value);
  static XSONObject ofFloat(double value);
  static XSONObject ofText(std::string_view text);
  XSONObject at(int64_t index) const;

  Node* node_ = nullptr;
};

// Walks the members of an object in their order, or the elements of an array.
class XSONObject::Iterator {
 public:
  struct Entry {
    std::string key;
    XSONObject child;
  };

  Entry operator*() const;
  Iterator& operator++() {
    ++index_;
    return *this;
  }
  bool operator==(const Iterator& other) const { return index_ == other.index_; }

 private:
  friend class XSONObject;
  Iterator(const XSONObject& node, int index) : node_(node), index_(index) {}

  XSONObject node_;
  int index_;
};

// A tree that is not the player's: the body of a message, a parameter, an answer. Changing it marks no
// section.
using BSONObject = XSONObject;

}  // namespace game
