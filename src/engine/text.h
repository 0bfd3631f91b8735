#pragma once

#include <functional>

#include "engine/control.h"

namespace engine {

// A text on the screen.
class Text : public Control {
 public:
  const std::string& text() const { return text_; }
  void setText(std::string_view text);
  // Sets the text by its key. The key is looked up again each time the object is shown, until `setText`.
  const std::string& textKey() const { return key_; }
  void setTextKey(std::string_view key);

  Colour colour() const { return colour_; }
  void setColour(Colour colour) { colour_ = limited(colour); }
  float fontSize() const { return look_.size; }
  void setFontSize(float size);
  bool bold() const { return look_.bold; }
  void setBold(bool bold);
  bool serif() const { return look_.serif; }  // for titles
  void setSerif(bool serif);
  Align align() const { return look_.align; }
  void setAlign(Align align) { look_.align = align; }
  bool top() const { return look_.top; }  // stands at the top of a higher room, else in its middle
  void setTop(bool top) { look_.top = top; }
  bool wrap() const { return look_.wrap; }
  void setWrap(bool wrap);
  float edge() const { return look_.edge; }  // a thin dark outline, for texts over pictures
  void setEdge(float width);

  bool leftward() const;                              // its lines run from right to left
  float wantedWidth() const { return measure(0).x; }  // without wrapping
  float wantedHeight() const;                         // at its present width

  Vec2 measure(float width) const;  // wrapped at `width`; 0: not wrapped

  void shown() override;
  void draw(const Canvas& canvas) override;

 private:
  void setLook(const TextLook& look);
  void put(std::string_view text);

  std::string text_, key_;
  Colour colour_;
  TextLook look_;
  mutable std::optional<Vec2> natural_, wrapped_;
  mutable float wrappedAt_ = 0;
};

// `source` returns the text of a key.
void setTextSource(std::function<std::string(std::string_view key)> source);
std::string textOf(std::string_view key);

// Sets the language of all texts: Chinese characters look different in China, Taiwan and Japan, and lines of
// Arabic run from right to left. Until this is called, characters look as in the device's language.
void setTextLanguage(const std::string& language);  // "zh-CN"; empty: the system's

bool readValue(std::string_view text, Align& align);
template <>
inline constexpr std::string_view formOf<Align> = "left, centre, right or start";

}  // namespace engine
