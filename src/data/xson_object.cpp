#include "data/xson_object.h"

#include <unordered_map>

#include "data/node.h"
#include "data/numbers.h"

namespace game {
namespace {

const std::string noText;

}  // namespace

void XSONObject::hold() const { ++node_->refs; }

void XSONObject::letGo() const {
  if (--node_->refs == 0) Node::remove(node_);
}

XSONObject::Node& XSONObject::there() const {
  if (node_ && node_->place == Node::Place::tree) [[likely]]
    return *node_;
  return thereOrThrow();
}

XSONObject::Node& XSONObject::thereOrThrow() const {
  if (!node_) throw MissingField("a value was read that is nowhere");
  if (node_->place == Node::Place::nowhere) throw MissingField("missing: " + node_->path());
  node_->checkThread();
  return *node_;
}

bool XSONObject::isNode() const { return node_ && node_->place != Node::Place::nowhere; }

XSONObject XSONObject::missingMember(std::string_view name) const {
  auto* node = new Node(Type::null);
  node->place = Node::Place::nowhere;
  node->str = name;
  node->parent = node_;
  hold();
  return XSONObject(node);
}

XSONObject XSONObject::ofBool(bool value) {
  auto* node = new Node(Type::boolean);
  node->b = value;
  return XSONObject(node);
}

XSONObject XSONObject::ofNumber(int64_t value) {
  auto* node = new Node(Type::number);
  node->n = value;
  return XSONObject(node);
}

XSONObject XSONObject::ofFloat(double value) { return ofNumber(roundedOrThrow(value)); }

XSONObject XSONObject::ofText(std::string_view text) {
  auto* node = new Node(Type::string);
  node->str = text;
  return XSONObject(node);
}

XSONObject XSONObject::baked(std::string_view json) {
  auto* node = new Node(Type::baked);
  node->str = json;
  return XSONObject(node);
}

XSONObject XSONObject::nullJO() { return XSONObject(new Node(Type::null)); }

XSONObject XSONObject::obj(std::initializer_list<std::pair<std::string_view, XSONObject>> members) {
  XSONObject object(new Node(Type::object));
  for (const auto& [name, child] : members) object.SetField(name, child);
  return object;
}

XSONObject XSONObject::arr(std::initializer_list<XSONObject> elements) {
  XSONObject array(new Node(Type::array));
  for (const auto& element : elements) array.Add(element);
  return array;
}

bool XSONObject::exists() const { return node_ && node_->type != Type::null; }

XSONObject::Type XSONObject::type() const { return node_ ? node_->type : Type::null; }

const std::string& XSONObject::str() const {
  const auto& node = there();
  return node.holdsMembers() ? noText : node.str;
}
int64_t XSONObject::n() const {
  const auto& node = there();
  if (node.isWatched) [[unlikely]]
    numberGuard().check(&node, node.n);
  return node.n;
}
bool XSONObject::b() const { return there().b; }

std::string XSONObject::str(std::string_view unlessThere) const {
  return exists() ? str() : std::string(unlessThere);
}
int64_t XSONObject::n(int64_t unlessThere) const { return exists() ? n() : unlessThere; }
bool XSONObject::b(bool unlessThere) const { return exists() ? b() : unlessThere; }

XSONObject XSONObject::GetField(std::string_view name) const {
  auto& node = there();
  if (node.type == Type::baked) return Parse(node.str)[name];
  if (node.type != Type::object) return missingMember(name);
  const int found = node.members.find(Name(name));
  return found < 0 ? missingMember(name) : node.childAt(size_t(found));
}

bool XSONObject::HasFields(std::initializer_list<std::string_view> names) const {
  return IsObject() && std::ranges::all_of(names, [this](auto name) { return HasField(name); });
}

XSONObject XSONObject::at(int64_t index) const {
  auto& node = there();
  if (!node.holdsMembers() || index < 0 || index >= int64_t(node.members.all.size()))
    return missingMember(std::to_string(index));
  return node.childAt(size_t(index));
}

bool XSONObject::HasField(std::string_view name) const {
  const auto& node = there();
  if (node.type == Type::baked) return Parse(node.str).HasField(name);
  return node.type == Type::object && node.members.find(Name(name)) >= 0;
}

int XSONObject::Count() const {
  const auto& node = there();
  return node.holdsMembers() ? int(node.members.all.size()) : -1;
}

std::string XSONObject::keyAt(int index) const {
  const auto& node = there();
  if (!node.holdsMembers() || index < 0 || size_t(index) >= node.members.all.size())
    throw MissingField("missing: name " + std::to_string(index) + " of " + node.path());
  return std::string(node.members.all[size_t(index)].key.text());
}

std::vector<std::string> XSONObject::keys() const {
  std::vector<std::string> keys;
  const auto& node = there();
  if (node.type == Type::object)
    for (const auto& member : node.members.all) keys.emplace_back(member.key.text());
  return keys;
}

XSONObject::Iterator XSONObject::begin() const { return {*this, 0}; }
XSONObject::Iterator XSONObject::end() const { return {*this, std::max(Count(), 0)}; }
XSONObject::Iterator::Entry XSONObject::Iterator::operator*() const {
  return {node_.keyAt(index_), node_[index_]};
}

void XSONObject::SetField(std::string_view name, XSONObject child) {
  auto& node = there();
  if (!child.isNode()) return;
  node.becomeObject();
  const Name sought(name);
  const int found = node.members.find(sought);
  if (found < 0)
    node.append(Key(sought), std::move(child));
  else
    node.replace(size_t(found), std::move(child));
  node.changed(name);
}

void XSONObject::AddField(std::string_view name, XSONObject child) {
  auto& node = there();
  if (!child.isNode()) return;
  node.becomeObject();
  const Name sought(name);
  if (node.members.find(sought) < 0) node.append(Key(sought), std::move(child));
  node.changed(name);
}

void XSONObject::RemoveField(std::string_view name) {
  auto& node = there();
  const int found = node.type == Type::object ? node.members.find(Name(name)) : -1;
  if (found < 0) return;
  node.removeAt(size_t(found));
  node.changed(name);
}

void XSONObject::Add(XSONObject element) {
  auto& node = there();
  if (!element.isNode()) return;
  node.become(Type::array);
  node.append({}, std::move(element));
  node.changed();
}

void XSONObject::Set(int index, XSONObject element) {
  auto& node = there();
  if (!element.isNode() || !node.holdsMembers() || index < 0 || size_t(index) >= node.members.all.size())
    return;
  node.replace(size_t(index), std::move(element));
  node.changed();
}

void XSONObject::Remove(const XSONObject& element) {
  auto& node = there();
  if (!element.exists() || node.type != Type::array) return;
  const auto& all = node.members.all;
  const auto text = element.ToString();
  const auto found =
      std::find_if(all.begin(), all.end(), [&](const Member& m) { return m.child.ToString() == text; });
  if (found == all.end()) return;
  node.removeAt(size_t(found - all.begin()));
  node.changed();
}

void XSONObject::RemoveAt(int index) {
  auto& node = there();
  if (!node.holdsMembers() || index < 0 || size_t(index) >= node.members.all.size()) return;
  node.removeAt(size_t(index));
  node.changed();
}

void XSONObject::SetNumber(int64_t value) {
  auto& node = there();
  node.n = value;
  node.changed();
}

void XSONObject::IncNumber(int64_t by) { SetNumber(std::max<int64_t>(added(n(), by), 0)); }

void XSONObject::SetString(std::string_view text) {
  auto& node = there();
  if (!node.holdsMembers()) node.str = text;
  node.changed();
}

void XSONObject::EnableMD5Check() {
  auto& node = there();
  node.isWatched = true;
  numberGuard().seal(&node, node.n);
}

void XSONObject::SetBool(bool value) {
  auto& node = there();
  node.b = value;
  node.changed();
}

void XSONObject::Absorb(const XSONObject& other) {
  auto& node = there();
  const auto& from = other.there();
  node.become(from.type);
  if (from.holdsMembers())
    AbsorbArray(other);
  else
    node.str = from.str;
  node.n = from.n;
  node.b = from.b;
  node.changed();
}

void XSONObject::AbsorbArray(const XSONObject& other) {
  auto& node = there();
  const auto& from = other.there();
  if (!node.holdsMembers() || !from.holdsMembers()) return;
  const size_t count = from.members.all.size();  // `other` may be this very node
  for (size_t k = 0; k < count; ++k) node.append(from.members.all[k].key.copy(), from.members.all[k].child);
  node.changed();
}

void XSONObject::Merge(const XSONObject& other) {
  if (IsNull()) return Absorb(other);
  if (type() != other.type() || !there().holdsMembers()) return;
  if (IsArray() && Count() < other.Count()) return;
  for (int k = 0; k < other.Count(); ++k) {
    const auto theirs = other[k];
    const bool container = theirs.there().holdsMembers();
    if (IsArray()) {
      if (container && theirs.type() == (*this)[k].type())
        (*this)[k].Merge(theirs);
      else if (theirs.type() == (*this)[k].type())
        Set(k, theirs);
    } else {
      const auto name = other.keyAt(k);
      if (container && HasField(name))
        GetField(name).Merge(theirs);
      else
        SetField(name, theirs);
    }
  }
}

void XSONObject::Clear() {
  auto& node = there();
  node.become(Type::null);
  node.str.clear();
  node.n = 0;
  node.b = false;
  node.changed();
}

XSONObject XSONObject::clone() const {
  // The first block is sized by the root's members, so that the copy of a small tree does not keep a large
  // block allocated.
  NodeBlocks blocks(there().holdsMembers() ? 2 * there().members.all.size() : 1);
  // Only a node with several references can occur at several places.
  std::unordered_map<const Node*, XSONObject> shared;
  const auto copy = [&](const auto& self, const Node& from) -> XSONObject {
    if (from.refs > 1)
      if (const auto found = shared.find(&from); found != shared.end()) return found->second;
    auto made = blocks.make(from.type);
    auto& node = *made.node_;
    node.n = from.n;
    node.b = from.b;
    if (from.holdsMembers()) {
      node.members.all.reserve(from.members.all.size());
      for (const auto& member : from.members.all)
        node.append(member.key.copy(), self(self, *member.child.node_));
    } else {
      node.str = from.str;
    }
    if (from.refs > 1) shared.emplace(&from, made);
    return made;
  };
  return copy(copy, there());
}

bool XSONObject::Equals(const XSONObject& other) const {
  if (!exists() || !other.exists()) return exists() == other.exists();
  return ToString() == other.ToString();
}

size_t XSONObject::GetHashCode() const { return std::hash<std::string>()(ToString()); }

void XSONObject::Bake() {
  auto& node = there();
  if (node.type == Type::baked) return;
  auto text = ToString();
  node.become(Type::baked);
  node.str = std::move(text);
}

std::map<std::string, std::string> XSONObject::ToDictionary() const {
  std::map<std::string, std::string> texts;
  if (type() != Type::object) return texts;
  for (const auto& [key, child] : *this) {
    if (!child.IsString() && !child.IsNumber() && !child.IsBool()) continue;
    auto text = child.IsString()   ? child.str()
                : child.IsNumber() ? std::to_string(child.n())
                : child.b()        ? "True"
                                   : "False";
    if (!texts.emplace(key, std::move(text)).second) throw std::invalid_argument("two members named " + key);
  }
  return texts;
}

std::string XSONObject::path() const { return node_ ? node_->path() : std::string(); }

}  // namespace game
