#include "ui/badges.h"

#include <algorithm>
#include <array>

#include "engine/words.h"
#include "game/hubs.h"

namespace game {
namespace {

struct Named {
  std::string_view name;
  bool Badges::*flag;
};

#define FLAG(name) \
  Named { #name, &Badges::name }
constexpr std::array flags{FLAG(newTaskDone),      FLAG(newMsgReceieved),    FLAG(newAttackReport),
                           FLAG(newDefenseReport), FLAG(newInventoryAdded),  FLAG(newBroChatReceived),
                           FLAG(newBroApplicant),  FLAG(isChestReadyToOpen), FLAG(newChestAdded)};
#undef FLAG

}  // namespace

Badges::Flags Badges::named(std::string_view names) {
  Flags wanted;
  for (const auto name : engine::wordsOf(names)) {
    const auto found = std::ranges::find(flags, name, &Named::name);
    if (found == flags.end()) throw std::invalid_argument("there is no badge " + std::string(name));
    wanted.push_back(found->flag);
  }
  return wanted;
}

bool Badges::isUp(const Flags& flags) const {
  return std::ranges::any_of(flags, [this](auto flag) { return this->*flag; });
}

void Badges::lower(const Flags& flags) {
  for (const auto flag : flags) this->*flag = false;
}

namespace {

// Shows a red mark while one of its flags is raised.
class Badge : public GameComponent {
 public:
  SCENE(std::string, flags);
  SCENE(Object, mark);

  void created() override { flags_ = Badges::named(flags); }
  void eachFrame() override { mark->show(u->badges->isUp(flags_)); }

 private:
  Badges::Flags flags_;
};
COMPONENT(Badge);

// For a screen or a page of one: lowers its flags while it is open.
class Seen : public GameComponent {
 public:
  SCENE(std::string, flags);

  void created() override { flags_ = Badges::named(flags); }
  void eachFrame() override { u->badges->lower(flags_); }

 private:
  Badges::Flags flags_;
};
COMPONENT(Seen);

}  // namespace

}  // namespace game
