#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <string_view>
#include <thread>

#include "data/xson_object.h"

namespace game {

// One part of the player's tree, kept in files of its own.
struct Section {
  std::string_view name;
  std::string_view encipheredFile;
  std::string_view plainFile;
  bool playerData;  // the player's own state, not a static table
  bool forcedOnly;  // ordinary changes do not mark it
};

inline constexpr std::array<Section, 28> sections{{
    {"playerInfo", "pi.bytes", "pi.json", true, false},
    {"interact", "in.bytes", "in.json", true, false},
    {"units", "un.bytes", "un.json", true, false},
    {"bet", "be.bytes", "be.json", true, false},
    {"scrolls", "sc.bytes", "sc.json", true, false},
    {"brotherhood", "br.bytes", "br.json", true, false},
    {"campaigns", "ca.bytes", "ca.json", true, false},
    {"tasks", "ta.bytes", "ta.json", true, false},
    {"strategies", "st.bytes", "st.json", true, false},
    {"citiesCache", "ci.bytes", "ci.json", true, true},
    {"intel", "il.bytes", "il.json", true, false},
    {"compoundScrolls", "co.bytes", "co.json", true, false},
    {"missions", "mi.bytes", "mi.json", true, false},
    {"gameSettings", "ga.bytes", "ga.json", true, false},
    {"buildings", "bu.bytes", "bu.json", true, false},
    {"councils", "cu.bytes", "cu.json", true, false},
    {"battles", "ba.bytes", "ba.json", true, false},
    {"items", "it.bytes", "it.json", true, false},
    {"buff", "bf.bytes", "bf.json", true, false},
    {"civilizations", "cv.bytes", "cv.json", true, false},
    {"Strategies", "Str.bytes", "Str.json", false, true},
    {"CompoundScrolls", "Com.bytes", "Com.json", false, true},
    {"Civilizations", "Civ.bytes", "Civ.json", false, true},
    {"Tasks", "Tas.bytes", "Tas.json", false, true},
    {"Units", "Uni.bytes", "Uni.json", false, true},
    {"Campaigns", "Cam.bytes", "Cam.json", false, true},
    {"Scrolls", "Scr.bytes", "Scr.json", false, true},
    {"Buildings", "Bui.bytes", "Bui.json", false, true},
}};

// Remembers which sections of the player's tree changed since they were written. Any thread may mark and ask.
class SectionMarks {
 public:
  SectionMarks() = default;
  SectionMarks(const SectionMarks&) = delete;
  SectionMarks& operator=(const SectionMarks&) = delete;
  ~SectionMarks();

  // From now on every change in this tree marks its section, and only the thread that called may touch the
  // tree. The tree watched before is free again.
  void watch(const XSONObject& root);

  // A section by its name or by a path below it, "$.units.cavalry.own". Without force the static tables and
  // the cache of cities stay as they are.
  void setWritable(std::string_view path, bool force = false);
  void setAllWritable();
  void setPlayerDataWritable();

  bool isWritable(std::string_view section) const;

  // Lower a mark before the section is copied, so that no later change is lost.
  void resetWritable(std::string_view path);
  void resetAll();

  void checkThread() const;  // throws on another thread than the tree's

 private:
  std::atomic<uint32_t> marks_ = 0;  // a bit a section
  XSONObject root_;
  std::thread::id owner_;
};

}  // namespace game
