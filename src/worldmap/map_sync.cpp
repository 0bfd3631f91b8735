#include "worldmap/map_sync.h"

#include <stdexcept>
#include <string_view>

#include "engine/log.h"

namespace game {
namespace {

// How the changes of a section are used. Those of `players` may also bring the player goods; of `told`, only
// the notifications count.
enum class Kind { shared, players, told };

struct Branch {
  XSONObject node;           // in the tree
  std::string_view version;  // the member of `node` with its version
  Kind kind = Kind::shared;
};

// Objects arrive as JSON text, with a backslash before each quote. A text that only looks like one, such as
// the name "[GH]Bob", stays a text, and so does whatever replaces a text or a number.
XSONObject unpacked(const XSONObject& value, const XSONObject& there) {
  if (!value.IsString() || (there.exists() && there.Count() < 0)) return value.clone();
  const auto& text = value.str();
  if (!text.starts_with('{') && !text.starts_with('[')) return value.clone();
  std::string json;
  for (size_t k = 0; k < text.size(); ++k)
    if (!text.substr(k, 2).starts_with("\\\"")) json += text[k];
  const auto parsed = XSONObject::ParseWellFormed(json);
  return parsed.exists() ? parsed : value.clone();
}

std::vector<std::string> segments(std::string_view key) {
  std::vector<std::string> all;
  for (size_t dot = 0; dot != key.npos; key.remove_prefix(dot + 1)) {
    dot = key.find('.');
    all.emplace_back(key.substr(0, dot));
    if (dot == key.npos) break;
  }
  return all;
}

// How far a path leads: the last node found, or the first name that is missing in `parent`.
struct Found {
  XSONObject parent, node;  // no node when the name is missing in `parent`
  std::string name;
  bool isLast = false;
};
Found walk(const XSONObject& section, const std::vector<std::string>& path) {
  Found found{section, section, "", false};
  for (size_t k = 0; k < path.size() && found.node.exists(); ++k) {
    if (!found.node.IsObject()) throw std::runtime_error("a path leads through " + found.name);
    found = {found.node, found.node[path[k]], path[k], k + 1 == path.size()};
  }
  return found;
}

bool isEqual(const XSONObject& a, const XSONObject& b) { return a.type() == b.type() && a.Equals(b); }

// Removes the first element whose member `name` equals `value`. Members that are lists or objects can't be
// compared.
void deleteElement(XSONObject array, const std::string& name, const XSONObject& value) {
  for (int k = 0; k < array.Count(); ++k) {
    const auto member = array[k].IsObject() ? array[k][name] : XSONObject();
    if (!member.exists()) continue;
    if (member.Count() >= 0) return engine::log().error("map: no list is searched by " + name);
    if (isEqual(member, value)) return array.RemoveAt(k);
  }
}

void change(const XSONObject& section, const BSONObject& command) {
  const auto cmd = command["cmd"].str(), key = command["key"].str();
  const auto value = command["value"];
  auto found = walk(section, segments(key));
  if (cmd == "set" || cmd == "update") {
    // If a level of the path is missing, the value goes there.
    found.parent.SetField(found.name, unpacked(value, found.node));
  } else if (!found.isLast || !found.node.exists()) {
    return;
  } else if (cmd == "arrayAdd") {
    if (value.exists()) found.node.Add(unpacked(value, {}));
  } else if (cmd == "remove" || cmd == "delete") {
    found.parent.RemoveField(found.name);
  } else if (cmd == "arrayDelete") {
    deleteElement(found.node, command["queryKey"].str(), command["queryValue"]);
  }
}

// Adds goods to the totals in the player's section.
void count(const XSONObject& player, const MapNews::Goods& goods) {
  if (goods.cmd != "inc") return;
  auto total = player[(goods.resource == "civilizationRes" ? "civRes" : goods.resource) + "Total"];
  if (total.exists()) total.IncNumber(goods.amount);
}

template <class Step>
void guarded(const BSONObject& what, Step step) {
  try {
    step();
  } catch (const std::exception& error) {
    engine::log().error("map: " + std::string(error.what()) + " in " + what.ToString());
  }
}

void carryOut(const Branch& section, const BSONObject& commands, MapNews& news) {
  for (const auto& [unused, command] : commands)
    guarded(command, [&, command = command] {
      if (command["key"].exists()) return change(section.node, command);
      if (section.kind != Kind::players || !command["descKey"].exists()) return;
      news.goods.push_back({command["descKey"].str(), command["cmd"].str(), command["value"].n()});
      count(section.node, news.goods.back());
    });
}

// Notifications begin, update and end the battles listed at a place.
void follow(const XSONObject& battlefield, const BSONObject& notice) {
  const auto type = notice["notifyType"].str();
  const bool begins = type == "newBattleStarted", ends = type == "arenaBattleEnded";
  if (!begins && !ends && type != "battleUpdate") return;
  auto place = battlefield["cities"][notice["cityKey"].str()];
  const auto battle = notice["unionKey"].str();
  if (begins) {
    place.AddField("battleKeys", BSONObject::obj());
    place["battleKeys"].SetField(battle, notice["info"].clone());
  }
  for (const char* list : {"battleKeys", "battleData"})
    if (ends && place[list].exists()) place[list].RemoveField(battle);
  if (type == "battleUpdate" && place["battleKeys"].exists() && place["battleKeys"][battle].exists())
    place["battleKeys"][battle].SetField("battlingData", notice.clone());
}

using IsFirst = std::function<bool(const std::string& key)>;

void apply(const XSONObject& battlefield, Branch section, const BSONObject& records, const IsFirst& isFirst,
           MapNews& news) {
  for (const auto& [unused, record] : records["versionsData"])
    guarded(record, [&, record = record] {
      const auto version = record["version"].n(), known = section.node[section.version].n();
      if (version <= known) return;
      const auto key = record["syncKey"];
      if (record["cmd"].str() == "crud" && section.kind != Kind::told &&
          (!key.exists() || isFirst(key.str())))
        carryOut(section, record["crudArray"], news);
      section.node.SetField(section.version, version);
      if (record["cmd"].str() != "notify") return;
      news.notices.push_back(record.clone());
      follow(battlefield, record);
    });
}

}  // namespace

void MapSections::add(const MapSections& other) {
  player |= other.player;
  brotherhood |= other.brotherhood;
  nation |= other.nation;
  allPlaces |= other.allPlaces;
  places.insert(other.places.begin(), other.places.end());
}

BSONObject knownVersions(const XSONObject& battlefield, const MapSections& sections) {
  const auto uaid = battlefield["ctl"]["uaid"].str();
  auto known = BSONObject::obj({{"uaid", uaid}, {"arenaVersion", battlefield["ctl"]["version"].n()}});
  if (sections.player) {
    known.SetField("playerPublicVersion", battlefield["player"]["publicVersion"].n());
    known.SetField("playerPrivateVersion", battlefield["player"]["privateVersion"].n());
  }
  if (sections.brotherhood && battlefield["brotherhood"].exists())
    known.SetField("broVersion", battlefield["brotherhood"]["version"].n());
  if (sections.nation && battlefield["nationVersion"].exists())
    known.SetField("nationVersion", battlefield["nationVersion"].n());
  if (!sections.allPlaces && sections.places.empty()) return known;
  auto places = BSONObject::obj();
  for (const auto& [key, place] : battlefield["cities"])
    if (sections.allPlaces || sections.places.contains(key))
      places.SetField(uaid + ":" + key + ":Version", place["version"].n());
  known.SetField("cityVersions", places);
  return known;
}

MapNews applyChanges(const XSONObject& battlefield, const BSONObject& answer, const IsFirst& isFirst) {
  MapNews news;
  if (answer["syncUAID"].str("") != battlefield["ctl"]["uaid"].str()) return news;
  const auto brotherhood = battlefield["brotherhood"];
  const std::pair<std::string_view, Branch> sections[] = {
      {"arenaData", {battlefield["ctl"], "version"}},
      {"playerPublicData", {battlefield["player"], "publicVersion", Kind::players}},
      {"playerPrivateData", {battlefield["player"], "privateVersion", Kind::players}},
      {"broData", {brotherhood, "version"}},
      {"nationData", {battlefield, "nationVersion", Kind::told}}};
  for (const auto& [name, section] : sections)
    if (answer[name].exists() && section.node.exists())
      apply(battlefield, section, answer[name], isFirst, news);
  if (!answer["citiesData"].exists()) return news;
  for (const auto& [key, records] : answer["citiesData"])
    if (const auto place = battlefield["cities"][key]; place.exists())
      apply(battlefield, {place, "version"}, records, isFirst, news);
  return news;
}

}  // namespace game
