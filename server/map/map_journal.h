#pragma once

#include <deque>
#include <map>
#include <string>
#include <vector>

#include "data/xson_object.h"

namespace game::server {

class Schedule;

// Changes of the world map for clients that pull them, section by section. A section is a part of the tree
// with a version of its own: the battlefield's control record, a city, a player. Each notice is sent once, in
// order; the section itself is sent as it is now.
class MapJournal {
 public:
  explicit MapJournal(const Schedule& schedule) : schedule_(schedule) {}

  // Called after a section has changed; `news` are made by `notice`, in their order.
  void changed(const std::string& name, const XSONObject& section, std::string_view version,
               std::initializer_list<XSONObject> news = {});

  void forget(const std::string& name) { news_.erase(name); }  // its versions begin anew

  // What a client lacks that knows version `known` of the section; no node when it is up to date. `more` are
  // records that are kept elsewhere, with their versions.
  XSONObject missing(const std::string& name, const XSONObject& section, std::string_view version,
                     int64_t known, std::vector<XSONObject> more = {}) const;

 private:
  const Schedule& schedule_;
  std::map<std::string, std::deque<XSONObject>> news_;
};

// A notice for players.
XSONObject notice(std::string_view type, const std::string& uaid, const XSONObject& members);

}  // namespace game::server
