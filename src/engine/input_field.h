#pragma once

#include <map>
#include <tuple>

#include "engine/control.h"
#include "engine/inside/page.h"

namespace engine {

// Where the person types.
class InputField : public Control {
 public:
  enum class Kind { any, number, secret };

  const std::string& text() const { return text_; }
  void setText(std::string_view text);
  void type(std::string_view text);  // as the person's hand: fires `edited`, and `full` when some is cut off
  bool edited() const;               // the person types in it just now
  void edit();                       // what he types goes here from now on

  void setHint(std::string_view hint) { hint_ = hint; }  // shown while it is empty
  void setHintKey(std::string_view key);
  int limit() const { return limit_; }  // in UTF-16 units; 0 is none
  void setLimit(int limit);
  Kind kind() const { return kind_; }  // a secret shows dots and cannot be copied
  void setKind(Kind kind) { kind_ = kind; }
  void setLines(int lines) { lines_ = lines; }
  bool usable() const { return usable_; }
  void setUsable(bool usable);
  Colour colour() const { return colour_; }
  void setColour(Colour colour) { colour_ = limited(colour); }
  void setHintColour(Colour colour) { hintColour_ = limited(colour); }
  void setFontSize(float size) { look_.size = size; }
  void setBold(bool bold) { look_.bold = bold; }
  void setAlign(Align align) { look_.align = align; }

  // While it is edited.
  void key(std::string_view name, bool control, bool shift);
  void insert(std::string_view text);  // in place of what is selected
  void selectAll();

  bool wheelBy(int steps);  // false when all of its text is in sight

  void pressed(Pointer pointer) override;
  void dragged(Pointer pointer) override;
  void shown() override;
  void hidden() override;
  void advance(double seconds) override;
  void draw(const Canvas& canvas) override;

 private:
  Ref<InputField> neighbour(int way) const;  // in the same screen, as they are read; none beyond the ends
  std::string allowed(std::string_view text) const;  // what its kind takes
  std::string seen() const;                          // the text as it is drawn
  // By their places in the text, from the left end of a single line. Remembered, as each takes a while.
  const std::map<size_t, float>& carets() const;
  Page::Place placeAt(const Pointer& pointer) const;
  void moveTo(Page::Place place, bool select);
  size_t next(bool forward) const;  // place beside the caret
  std::pair<size_t, size_t> wordAt(size_t place) const;
  float shift(float room) const;
  void drawCaret(const Canvas& canvas, Vec2 at) const;
  void drawLine(const Canvas& canvas) const;

  // Several lines.
  bool isPage() const { return lines_ > 1 && kind_ != Kind::secret; }
  const Page& page() const;  // remembered, too
  float past() const;        // how much of it has moved out above
  void showCaret();
  void drawPage(const Canvas& canvas) const;

  std::string text_, hint_, hintKey_;
  int limit_ = 0, lines_ = 1;
  Kind kind_ = Kind::any;
  bool usable_ = true;
  Colour colour_{0.13f, 0.13f, 0.13f, 1}, hintColour_{0.45f, 0.45f, 0.45f, 1};
  TextLook look_;
  size_t caret_ = 0, anchor_ = 0;  // in bytes; what lies between is selected
  bool follows_ = false;           // as in `Page::Place`
  std::optional<float> column_;    // that the keys up and down keep
  float past_ = 0;
  mutable float shift_ = 0;
  bool isDragged_ = false, isChosen_ = false;  // by the press, which no dragging changes
  double pressedAt_ = 0;
  std::string pressed_;  // the text then
  mutable struct {
    std::tuple<std::string, Kind, TextLook> of;
    std::map<size_t, float> places;
  } carets_;
  mutable struct {
    std::tuple<std::string, TextLook, float> of;
    Page page;
  } page_;
};

bool readValue(std::string_view text, InputField::Kind& kind);
template <>
inline constexpr std::string_view formOf<InputField::Kind> = "any, number or secret";

}  // namespace engine
