#pragma once

#include <map>
#include <tuple>

#include "engine/control.h"
#include "engine/inside/page.h"

namespace engine {

// A field in which the player types.
class InputField : public Control {
 public:
  enum class Kind { any, number, secret };

  const std::string& text() const { return text_; }
  void setText(std::string_view text);
  void type(std::string_view text);  // as if the player typed it: fires `edited`, and `full` if it is cut
  bool edited() const;               // the player is typing in this field
  void edit();                       // what the player types goes here from now on

  void setHint(std::string_view hint) { hint_ = hint; }  // shown while the field is empty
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

  // Called while the player is typing in this field.
  void key(std::string_view name, bool control, bool shift);
  void insert(std::string_view text);  // in place of what is selected
  void selectAll();

  bool wheelBy(int steps);  // scrolls its lines; false when all are in sight

  void pressed(Pointer pointer) override;
  void dragged(Pointer pointer) override;
  void shown() override;
  void hidden() override;
  void advance(double seconds) override;
  void draw(const Canvas& canvas) override;

 private:
  Ref<InputField> neighbour(int way) const;          // next or previous field of the screen, for Tab
  std::string allowed(std::string_view text) const;  // without what its kind does not take
  std::string seen() const;                          // the text as it is drawn
  // The x of the caret before each character of a single line and behind the last one, from the line's left
  // end, by the byte in the text. Cached, as measuring is slow.
  const std::map<size_t, float>& carets() const;
  Page::Place placeAt(const Pointer& pointer) const;
  void moveTo(Page::Place place, bool select);
  size_t next(bool forward) const;  // the next place for the caret, or the one before
  std::pair<size_t, size_t> wordAt(size_t place) const;
  float shift(float room) const;
  void drawCaret(const Canvas& canvas, Vec2 at) const;
  void drawLine(const Canvas& canvas) const;

  // Several lines.
  bool isPage() const { return lines_ > 1 && kind_ != Kind::secret; }
  const Page& page() const;  // the lines as laid out; cached, too
  float past() const;        // units by which the lines are scrolled up
  void showCaret();
  void drawPage(const Canvas& canvas) const;

  std::string text_, hint_, hintKey_;
  int limit_ = 0, lines_ = 1;
  Kind kind_ = Kind::any;
  bool usable_ = true;
  Colour colour_{0.13f, 0.13f, 0.13f, 1}, hintColour_{0.45f, 0.45f, 0.45f, 1};
  TextLook look_;
  size_t caret_ = 0, anchor_ = 0;  // in bytes; the text between them is selected
  bool follows_ = false;           // as in `Page::Place`
  std::optional<float> column_;    // x that the keys up and down keep
  float past_ = 0;
  mutable float shift_ = 0;
  bool isDragged_ = false, isTextChosen_ = false;  // chosen: the press selected text, which dragging keeps
  double pressedAt_ = 0;
  std::string pressed_;  // the text at that press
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
