#include "engine/animation.h"

#include "engine/files.h"
#include "engine/inside/asset_xml.h"

namespace engine {

// A <state> of assets/animations.xml. <state name="open" seconds="0.3"> holds keys:
//   <key at="0.1" offset="0 10" turn="0 0 5" scale="1.1" opacity="0.5"/>
// What a key leaves out is as without animation. Between keys the values ease in and out, or change evenly
// with even="true".
struct AnimationState {
  struct Key {
    double at = 0;
    Overlay look;
  };
  std::string name;
  double seconds = 0;
  bool loop = false, even = false;
  std::vector<Key> keys;

  Overlay at(double time) const {
    if (keys.empty()) return {};
    const auto next = std::find_if(keys.begin(), keys.end(), [&](const Key& key) { return key.at > time; });
    if (next == keys.begin()) return next->look;
    const auto& from = *std::prev(next);
    if (next == keys.end()) return from.look;
    double way = (time - from.at) / (next->at - from.at);
    if (!even) way = way * way * (3 - 2 * way);
    const auto &a = from.look, &b = next->look;
    return {lerp(a.offset, b.offset, way), lerp(a.turn, b.turn, way), lerp(a.scale, b.scale, way),
            lerp(a.opacity, b.opacity, way)};
  }
};

struct AnimationSet {
  std::vector<AnimationState> states;
  bool again = false;  // starts again each time the object is shown

  const AnimationState* find(std::string_view name) const {
    const auto found =
        std::find_if(states.begin(), states.end(), [&](auto& state) { return state.name == name; });
    return found == states.end() ? nullptr : &*found;
  }
};

namespace {

using Sets = std::map<std::string, AnimationSet, std::less<>>;

AnimationState readState(const AssetXml& file, pugi::xml_node node) {
  AnimationState state;
  file.expectOnly(node, {"name", "seconds", "loop", "even"});
  file.read(node, "name", state.name);
  file.read(node, "loop", state.loop);
  file.read(node, "even", state.even);
  for (const auto child : node.children("key")) {
    AnimationState::Key key;
    file.expectOnly(child, {"at", "offset", "turn", "scale", "opacity"});
    file.read(child, "at", key.at);
    file.read(child, "offset", key.look.offset);
    if (float inPlane; readValue(child.attribute("turn").value(), inPlane))
      key.look.turn = {0, 0, inPlane};
    else
      file.read(child, "turn", key.look.turn);
    file.read(child, "scale", key.look.scale);
    file.read(child, "opacity", key.look.opacity);
    if (!state.keys.empty() && key.at < state.keys.back().at)
      file.report(child, "keys stand in the order of time");
    state.keys.push_back(key);
  }
  state.seconds = state.keys.empty() ? 0 : state.keys.back().at;
  file.read(node, "seconds", state.seconds);
  return state;
}

Sets readSets() {
  Sets sets;
  const AssetXml file("animations.xml");
  for (const auto node : file.root().children("animation")) {
    AnimationSet set;
    std::string name;
    file.expectOnly(node, {"name", "again"});
    file.read(node, "name", name);
    file.read(node, "again", set.again);
    for (const auto child : node.children("state")) set.states.push_back(readState(file, child));
    if (set.states.empty())
      file.report(node, "an animation needs a state");
    else
      sets.emplace(name, std::move(set));
  }
  return sets;
}

const Sets& sets() { return readAssets<readSets>(); }

}  // namespace

void Animation::setStates(std::string_view set) {
  const auto found = sets().find(set);
  if (found == sets().end())
    throw std::invalid_argument("assets/animations.xml has no \"" + std::string(set) + "\"");
  set_ = &found->second;
  begin(set_->states.front());
}

void Animation::play(std::string_view state) {
  if (this->state() != state) restart(state);
}

void Animation::restart(std::string_view state) {
  const auto* found = set_ ? set_->find(state) : nullptr;
  if (!found) throw std::invalid_argument("no animation state \"" + std::string(state) + "\" here");
  begin(*found);
}

const std::string& Animation::state() const {
  static const std::string none;
  return state_ ? state_->name : none;
}

void Animation::shown() {
  if (set_ && set_->again) begin(set_->states.front());
}

void Animation::advance(double seconds) {
  if (over_) return;
  time_ += seconds;
  if (state_->loop && state_->seconds > 0) time_ = std::fmod(time_, state_->seconds);
  over_ = !state_->loop && time_ >= state_->seconds;
  lay();
  if (over_) object().fire("end");
}

void Animation::begin(const AnimationState& state) {
  state_ = &state;
  time_ = 0;
  over_ = false;
  lay();
}

void Animation::lay() const { object().setOverlay(state_->at(time_)); }

COMPONENT(Animation);
PROPERTIES(Animation, {"animation", &Animation::setStates}, {"end"});

}  // namespace engine
