#include "engine/particles.h"

#include "engine/device.h"
#include "engine/files.h"
#include "engine/inside/asset_xml.h"
#include "engine/random.h"

namespace engine {
namespace {

struct Range {
  float from = 0, to = 0;
};

bool readValue(std::string_view text, Range& range) {
  Vec3 numbers;
  if (!readValue(text, numbers)) return false;
  range = {numbers.x, text.find(' ') == text.npos ? numbers.x : numbers.y};
  return true;
}

Random& dice() {
  static Random dice;  // separate, so that effects never change the game's random numbers
  return dice;
}

float pick(Range range) { return float(dice().between(range.from, range.to)); }

// The factor for the number of particles: 1 at the default quality.
double plenty() { return (device().quality() + 1) / 6.0; }

constexpr float degree = float(M_PI) / 180;

Affine turned(Vec2 at, float degrees) {
  const float c = std::cos(degrees * degree), s = std::sin(degrees * degree);
  return {c, -s, s, c, at.x, at.y};
}

// Rounds a size to one of a few steps, as each size of a picture needs a texture of its own.
float stepped(float size) { return std::exp2(std::round(std::log2(std::max(size, 1.0f)) * 6) / 6); }

}  // namespace

static bool readValue(std::string_view text, std::vector<Sprite>& sprites) {
  sprites.clear();
  for (size_t at = 0; at < text.size();) {
    const auto end = std::min(text.find(' ', at), text.size());
    if (end > at) sprites.push_back(sprite(text.substr(at, end - at)));
    at = end + 1;
  }
  return !sprites.empty();
}

static bool readValue(std::string_view text, std::vector<Colour>& colours) {
  colours.clear();
  for (size_t at = 0; at < text.size();) {
    const auto end = std::min(text.find(' ', at), text.size());
    const auto colour = readColour(text.substr(at, end - at));
    if (!colour) return false;
    colours.push_back(*colour);
    at = end + 1;
  }
  return !colours.empty();
}

// An <effect> of assets/effects.xml; a range is one number or two.
struct ParticleEffect {
  std::vector<Sprite> sprite;            // each particle is one of these
  int burst = 0;                         // particles sent out at once
  float rate = 0, seconds = 0;           // particles a second, and for how many seconds; 0 is for ever
  Range life{1, 1};                      // seconds
  Range size{16, 16};                    // in units
  float grow = 1;                        // factor for the size at the end of its life
  Vec2 area;                             // particles begin in a rectangle of this size
  Range direction{0, 360}, speed;        // degrees from +x, units a second
  Vec2 pull;                             // acceleration: units a second, each second
  float drag = 0;                        // share of the speed that is lost in a second, roughly
  Range turn, spin;                      // degrees, and degrees a second
  bool along = false;                    // turned in the direction of flight
  bool stays = false;                    // particles stay behind when the object moves
  std::vector<Colour> colour{Colour()};  // blended from first to last during its life
};

namespace {

using Effects = std::map<std::string, ParticleEffect, std::less<>>;

Effects readEffects() {
  Effects effects;
  const AssetXml file("effects.xml");
  for (const auto node : file.root().children("effect")) {
    ParticleEffect effect;
    std::string name;
    std::vector<std::string_view> known;
    const auto read = [&](const char* attribute, auto& value) {
      known.push_back(attribute);
      file.read(node, attribute, value);
    };
    read("name", name);
    read("sprite", effect.sprite);
    read("burst", effect.burst);
    read("rate", effect.rate);
    read("seconds", effect.seconds);
    read("life", effect.life);
    read("size", effect.size);
    read("grow", effect.grow);
    read("area", effect.area);
    read("direction", effect.direction);
    read("speed", effect.speed);
    read("pull", effect.pull);
    read("drag", effect.drag);
    read("turn", effect.turn);
    read("spin", effect.spin);
    read("along", effect.along);
    read("stays", effect.stays);
    read("colour", effect.colour);
    file.expectOnly(node, known);
    if (effect.sprite.empty())
      file.report(node, "an effect needs a sprite");
    else
      effects.emplace(name, std::move(effect));
  }
  return effects;
}

const Effects& effects() { return readAssets<readEffects>(); }

}  // namespace

void Particles::setEffect(std::string_view name) {
  const auto found = effects().find(name);
  if (found == effects().end())
    throw std::invalid_argument("assets/effects.xml has no \"" + std::string(name) + "\"");
  effect_ = &found->second;
  if (isVisible()) shown();
}

bool Particles::ownAlive() const {
  if (!effect_ || !isVisible()) return false;
  return !particles_.empty() || (effect_->rate > 0 && (effect_->seconds <= 0 || time_ < effect_->seconds));
}

bool Particles::alive() const {
  const std::function<bool(const Object&)> anyIn = [&](const Object& object) {
    if (!object.isVisible()) return false;
    const auto own = object.maybe<Particles>();
    if (own && own->ownAlive()) return true;
    for (const auto& child : object.children())
      if (anyIn(*child)) return true;
    return false;
  };
  return anyIn(object());
}

void Particles::shown() {
  particles_.clear();
  time_ = due_ = 0;
  ended_ = false;
  last_ = object().position();
  if (effect_) send(int(std::ceil(effect_->burst * plenty())));
}

void Particles::hidden() { particles_.clear(); }

void Particles::advance(double seconds) {
  if (!effect_ || ended_) return;
  const auto& effect = *effect_;
  const auto step = float(seconds);
  for (auto& p : particles_) {
    p.age += step;
    p.speed = (p.speed + effect.pull * step) * std::exp(-effect.drag * step);
    p.at = p.at + p.speed * step;
    p.turn += p.spin * step;
  }
  std::erase_if(particles_, [](const Particle& p) { return p.age >= p.life; });

  const double before = time_;
  time_ += seconds;
  const double until = effect.seconds > 0 ? std::min<double>(time_, effect.seconds) : time_;
  due_ += std::max(0.0, until - before) * effect.rate * plenty();
  // After a long pause, send only the particles that would still be alive.
  due_ = std::min<double>(due_, effect.rate * effect.life.to + 1);
  const int now = int(due_);
  due_ -= now;
  send(now);
  last_ = object().position();
  if (alive()) return;
  ended_ = true;
  object().fire("end");
}

void Particles::send(int count) {
  for (int k = 0; k < count; ++k) {
    const auto& effect = *effect_;
    const float way = pick(effect.direction) * degree;
    const auto& sprites = effect.sprite;
    Particle p{sprites[size_t(dice().whole(0, int64_t(sprites.size())))],
               {pick({-0.5f, 0.5f}) * effect.area.x, pick({-0.5f, 0.5f}) * effect.area.y},
               Vec2{std::cos(way), std::sin(way)} * pick(effect.speed),
               0,
               std::max(0.01f, pick(effect.life)),
               pick(effect.size),
               pick(effect.turn),
               pick(effect.spin)};
    if (effect.stays) {
      const Vec3 here = lerp(last_, object().position(), dice().fraction());  // anywhere on this frame's path
      p.at = p.at + Vec2{here.x, here.y};
    }
    particles_.push_back(p);
  }
}

void Particles::draw(const Canvas& canvas) {
  if (!effect_) return;
  const auto& space = effect_->stays ? canvas.world : canvas.place;
  const auto& colours = effect_->colour;
  for (const auto& p : particles_) {
    const float age = p.age / p.life, stage = age * float(colours.size() - 1);
    const auto from = std::min(size_t(stage), colours.size() - 1),
               to = std::min(from + 1, colours.size() - 1);
    const float turn = effect_->along ? std::atan2(p.speed.y, p.speed.x) / degree : p.turn;
    const float size = stepped(p.size * lerp(1, effect_->grow, age));
    canvas.painter.picture(p.sprite, {size, size}, space * turned(p.at, turn),
                           {.tint = lerp(colours[from], colours[to], stage - float(from))}, canvas.opacity);
  }
}

COMPONENT(Particles);
PROPERTIES(Particles, {"effect", &Particles::setEffect}, {"end"});

}  // namespace engine
