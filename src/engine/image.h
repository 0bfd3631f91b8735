#pragma once

#include "engine/control.h"

namespace engine {

// A picture as large as its object.
class Image : public Control {
 public:
  const Sprite& sprite() const { return sprite_; }
  void setSprite(const Sprite& sprite);
  void setSprite(std::string_view name) { setSprite(engine::sprite(name)); }

  Colour tint() const { return look_.tint; }
  void setTint(Colour tint) { look_.tint = limited(tint); }
  // An image that is not available is drawn grey, whatever its tint; so is one with the tint (0, 1, 1, 1).
  void setAvailable(bool yes) { available_ = yes; }
  Colour drawnTint() const;
  float fill() const { return look_.fill; }  // 0..1: how much of the picture is drawn
  void setFill(double fill) { look_.fill = ratio(fill); }
  FillWay fillWay() const { return look_.fillWay; }
  void setFillWay(FillWay way) { look_.fillWay = way; }
  float dissolve() const { return look_.dissolve; }  // 0 whole .. 100 gone
  void setDissolve(double dissolve) { look_.dissolve = ratio(dissolve / 100) * 100; }

  // The brightness, 0..1: a button darkens its image while it is held.
  void setShade(float shade) { shade_ = shade; }

  void draw(const Canvas& canvas) override;

 private:
  Sprite sprite_;
  PictureLook look_;
  float shade_ = 1;
  bool available_ = true;
};

bool readValue(std::string_view text, FillWay& way);
template <>
inline constexpr std::string_view formOf<FillWay> = "right, left, up, down, clockwise or counterclockwise";
bool readValue(std::string_view text, Sprite& sprite);

}  // namespace engine
