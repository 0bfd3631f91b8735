#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <string_view>
#include <thread>

#include "data/tree_watcher.h"

namespace game {

// One part of the player's tree, kept in files of its own.
struct Section {
  std::string_view name;
  std::string_view encipheredFile;
  std::string_view plainFile;
  bool forcedOnly = false;  // ordinary changes do not mark it
};

inline constexpr std::array<Section, 28> sections{{
    {"playerInfo", "pi.bytes", "pi.json"},
    {"interact", "in.bytes", "in.json"},
    {"units", "un.bytes", "un.json"},
    {"bet", "be.bytes", "be.json"},
    {"scrolls", "sc.bytes", "sc.json"},
    {"brotherhood", "br.bytes", "br.json"},
    {"campaigns", "ca.bytes", "ca.json"},
    {"tasks", "ta.bytes", "ta.json"},
    {"strategies", "st.bytes", "st.json"},
    {"citiesCache", "ci.bytes", "ci.json", true},
    {"intel", "il.bytes", "il.json"},
    {"compoundScrolls", "co.bytes", "co.json"},
    {"missions", "mi.bytes", "mi.json"},
    {"gameSettings", "ga.bytes", "ga.json"},
    {"buildings", "bu.bytes", "bu.json"},
    {"councils", "cu.bytes", "cu.json"},
    {"battles", "ba.bytes", "ba.json"},
    {"items", "it.bytes", "it.json"},
    {"buff", "bf.bytes", "bf.json"},
    {"civilizations", "cv.bytes", "cv.json"},
    {"Strategies", "Str.bytes", "Str.json", true},
    {"CompoundScrolls", "Com.bytes", "Com.json", true},
    {"Civilizations", "Civ.bytes", "Civ.json", true},
    {"Tasks", "Tas.bytes", "Tas.json", true},
    {"Units", "Uni.bytes", "Uni.json", true},
    {"Campaigns", "Cam.bytes", "Cam.json", true},
    {"Scrolls", "Scr.bytes", "Scr.json", true},
    {"Buildings", "Bui.bytes", "Bui.json", true},
}};

// Remembers which sections of the player's tree changed since they were written. Any thread may mark and ask.
class SectionMarks final : public TreeWatcher {
 public:
  // From now on every change in this tree marks its section, and only the thread that called may touch the
  // tree.
  void watch(const XSONObject& root);

  // Marks a section, given by its name or by a path below it, "$.units.cavalry.own". Only with `force` also
  // one that is `forcedOnly`: the static tables and the cache of cities.
  void setWritable(std::string_view path, bool force = false);
  void setAllWritable();

  bool isWritable(std::string_view section) const;

  // Remove the mark before you copy the section, so that no later change is lost.
  void resetWritable(std::string_view path);
  void resetAll();

 private:
  void changed(std::string_view section) override { setWritable(section); }
  void checkThread() const override;  // throws on another thread than the tree's

  std::atomic<uint32_t> marks_ = 0;  // one bit per section
  std::thread::id owner_;
};

}  // namespace game
