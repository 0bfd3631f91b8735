#pragma once

#include <deque>
#include <map>
#include <string>
#include <vector>

#include "data/xson_object.h"

namespace game::server {

class Schedule;

// What clients must hear of the world map, section by section. A section is a part of the tree with a version
// of its own: the battlefield's control record, a city, a player. News come one after the other, each once;
// the section itself is sent as it stands now.
class MapJournal {
 public:
  explicit MapJournal(const Schedule& schedule) : schedule_(schedule) {}

  // The section changed; `news` are what `notice` makes, in their order.
  void changed(const std::string& name, const XSONObject& section, std::string_view version,
               std::initializer_list<XSONObject> news = {});

  void forget(const std::string& name) { news_.erase(name); }  // its versions begin anew

  // What somebody misses who knows the section at version `known`; no node when he is up to date. `more` are
  // records that somebody else keeps, with their versions.
  XSONObject missing(const std::string& name, const XSONObject& section, std::string_view version,
                     int64_t known, std::vector<XSONObject> more = {}) const;

 private:
  const Schedule& schedule_;
  std::map<std::string, std::deque<XSONObject>> news_;
};

// Something that players are told of.
XSONObject notice(std::string_view type, const std::string& uaid, const XSONObject& members);

}  // namespace game::server
