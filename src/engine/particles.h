#pragma once

#include "engine/control.h"
#include "engine/sprites.h"

namespace engine {

struct ParticleEffect;

// Sends out many small pictures when it is shown: smoke, sparks, coins. The effects stand in
// assets/effects.xml; device().quality scales their number.
class Particles : public Control {
 public:
  void setEffect(std::string_view name);

  // Whether this object, or a visible one below it, has particles left or still to send out.
  bool alive() const;

  void shown() override;
  void hidden() override;
  void advance(double seconds) override;
  void draw(const Canvas& canvas) override;

 private:
  // `at` counts from the object's middle, or in the scene's units when the effect `stays`.
  struct Particle {
    Sprite sprite;
    Vec2 at, speed;
    float age, life, size, turn, spin;
  };

  bool ownAlive() const;
  void send(int count);

  const ParticleEffect* effect_ = nullptr;
  std::vector<Particle> particles_;
  Vec3 last_;  // where the object was a frame ago
  double time_ = 0, due_ = 0;
  bool ended_ = true;
};

}  // namespace engine
