#include "engine/image.h"
#include "game/hubs.h"

namespace game {
namespace {

// A picture that fills, fades and begins anew, without end. Shown again it is empty, and goes on with what it
// did.
class ImageVeticalAnim : public engine::Component {
 public:
  SCENE(float, fillSpeed) = 0.03f;   // of the whole, a fixed step
  SCENE(float, transSpeed) = 0.03f;  // of its opacity
  void shown() override { get<Image>()->setFill(0); }
  void fixedStep() override;

 private:
  bool isFading_ = false;
};
COMPONENT(ImageVeticalAnim);

void ImageVeticalAnim::fixedStep() {
  const auto image = get<Image>();
  Colour tint = image->tint();
  if (!isFading_ && image->fill() < 1) return image->setFill(image->fill() + fillSpeed);
  isFading_ = tint.a > 0;
  tint.a = isFading_ ? tint.a - transSpeed : 1;
  if (!isFading_) image->setFill(0);
  image->setTint(tint);
}

}  // namespace
}  // namespace game
