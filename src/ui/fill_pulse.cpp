#include "engine/image.h"
#include "game/hubs.h"

namespace game {
namespace {

// An image that fills, fades out and starts again, without end. Shown again it is empty, but continues a fade
// that had begun.
class ImageVeticalAnim : public engine::Component {
 public:
  SCENE(float, fillSpeed) = 0.03f;   // fraction of the image per fixed step
  SCENE(float, transSpeed) = 0.03f;  // opacity lost per fixed step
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
