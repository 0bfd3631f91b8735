#include "ui/particle_spark.h"

#include "engine/camera.h"
#include "engine/scene.h"

namespace game {

COMPONENT(ZevParticleSpark);

void ZevParticleSpark::pressed(Pointer pointer) {
  if (!allowClick) return;
  const auto spark = engine::make("Particles/FireSpark", *animationCanvas);
  spark->setPosition(particleCamera->toWorld({pointer.at.x, pointer.at.y, 0}));
  spark->show();
}

}  // namespace game
