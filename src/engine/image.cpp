#include "engine/image.h"

namespace engine {

COMPONENT(Image);
PROPERTIES(Image, {"sprite", static_cast<void (Image::*)(const Sprite&)>(&Image::setSprite)},
           {"tint", &Image::setTint}, {"fill", &Image::setFill}, {"fillWay", &Image::setFillWay},
           {"dissolve", &Image::setDissolve});

bool readValue(std::string_view text, FillWay& way) {
  constexpr std::string_view names[] = {"right", "left", "up", "down", "clockwise", "counterclockwise"};
  const auto found = std::find(std::begin(names), std::end(names), text);
  if (found == std::end(names)) return false;
  way = FillWay(found - std::begin(names));
  return true;
}

bool readValue(std::string_view text, Sprite& sprite) {
  sprite = engine::sprite(text);
  return true;
}

void Image::setSprite(const Sprite& sprite) {
  if (sprite == sprite_) return;
  const bool sameRoom = sprite.size() == sprite_.size();
  sprite_ = sprite;
  if (!sameRoom) layoutChanged();
}

Colour Image::drawnTint() const {
  constexpr Colour unavailable{0, 1, 1, 1};
  if (!available_ || look_.tint == unavailable) return unavailable;
  return look_.tint * Colour{shade_, shade_, shade_, 1};
}

void Image::draw(const Canvas& canvas) {
  if (sprite_.empty()) return;
  PictureLook look = look_;
  look.tint = drawnTint();
  canvas.painter.picture(sprite_, object().size(), canvas.place, look, canvas.opacity);
}

}  // namespace engine
