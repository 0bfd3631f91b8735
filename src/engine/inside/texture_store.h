#pragma once

#include <functional>
#include <future>
#include <list>
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/inside/lettering.h"
#include "engine/inside/picture.h"
#include "engine/inside/shapes.h"

struct SDL_Renderer;
struct SDL_Texture;

namespace engine {

struct PictureKey {
  const Sprite::Picture* picture;
  int width, height;  // in quarters of a unit, for pictures whose border keeps its size
  int dissolved;
  bool grey, mirrored;
  auto operator<=>(const PictureKey&) const = default;
};

template <class String>
struct TextKeyOf {
  String text;
  TextLook look;
  Vec2 room;
  Colour colour;
};
using TextKey = TextKeyOf<std::string_view>;

// For how many pixels something was made.
struct Sharpness {
  int across, up;
  friend bool operator==(Sharpness, Sharpness) = default;
};

struct Made {
  SDL_Texture* texture;  // none: nothing to see
  Sharpness sharpness;
  int width, height;
  Vec2 middle;           // as in `Lettering`
  Rect solid;            // a part in which nothing shines through, in its pixels; perhaps empty
  int frame, lastFrame;  // when it was made, and last drawn
};

// One picture or text, as made for the sizes at which it is drawn.
struct Sizes {
  struct Asked {
    Sharpness sharpness;
    int since, lastFrame;
  };
  std::vector<Made> made;
  std::vector<Asked> asked;  // in each of the last frames, but not made yet
  bool isRemade = false;     // another one is on its way
};

// Pictures and texts as the renderer has them. Those that were not drawn for long are forgotten.
class TextureStore {
 public:
  explicit TextureStore(SDL_Renderer* renderer) : renderer_(renderer) {}
  ~TextureStore();

  // Of a patient frame some pictures may still have their last size.
  void beginFrame(bool patient);
  void endFrame() { discardOld(); }

  Sizes& of(const PictureKey& key) { return pictures_[key]; }
  Sizes& of(const TextKey& key);

  // The one made for this sharpness, or for now the nearest that is no longer than `longest`; `draw` makes
  // new ones.
  template <class Draw>
  const Made& get(Sizes& sizes, Sharpness wanted, int longest, Draw draw) {
    Made* known = find(sizes, wanted, longest);
    const bool will = known && (known->sharpness == wanted || !hasRested(sizes, wanted) || isFrameFull());
    return will ? use(*known) : add(sizes, wanted, draw());
  }
  // The same for a picture of that many pixels, which `draw` may make on any thread: the new ones of a frame
  // are made side by side, and are there after `finish`. For another size of one that is there no frame
  // waits.
  template <class Draw>
  const Made& getLater(Sizes& sizes, Sharpness pixels, int longest, Draw draw) {
    Made* known = find(sizes, pixels, longest);
    if (!known) return addLater(sizes, pixels, std::move(draw));
    if (known->sharpness != pixels && hasRested(sizes, pixels)) remake(sizes, pixels, std::move(draw));
    return use(*known);
  }
  void finish();

 private:
  struct Hash {
    using is_transparent = void;
    size_t operator()(const auto& key) const;
  };
  struct Equal {
    using is_transparent = void;
    bool operator()(const auto& a, const auto& b) const;
  };

  struct Drawn {
    Pixels pixels;
    Rect solid;
  };
  struct Coming {
    Sizes& sizes;
    size_t place;
    std::function<Pixels()> draw;
    Drawn drawn;
  };
  struct Remade {
    Sizes& sizes;
    Sharpness pixels;
    std::future<Drawn> drawn;
  };

  static Drawn drawn(const std::function<Pixels()>& draw);
  Made* find(Sizes& sizes, Sharpness wanted, int longest);
  const Made& use(Made& made) const;
  bool hasRested(Sizes& sizes, Sharpness wanted) const;
  bool isFrameFull() const;
  void remake(Sizes& sizes, Sharpness pixels, std::function<Pixels()> draw);
  void takeRemade();
  const Made& add(Sizes& sizes, Sharpness sharpness, const Lettering& drawn);
  const Made& addLater(Sizes& sizes, Sharpness pixels, std::function<Pixels()> draw);
  const Made& keep(Sizes& sizes, const Made& made);
  SDL_Texture* newTexture(int width, int height) const;
  void discard(const Made& made);
  void discardOld();
  void eachSizes(const std::function<void(Sizes&)>& use);

  SDL_Renderer* renderer_;
  int frame_ = 0;
  bool patient_ = true;
  int remade_ = 0;    // pixels of texts made in this frame though another size was there
  int64_t kept_ = 0;  // pixels
  std::vector<Coming> coming_;
  std::list<Remade> onTheirWay_;
  std::map<PictureKey, Sizes> pictures_;
  std::unordered_map<TextKeyOf<std::string>, Sizes, Hash, Equal> texts_;
};

}  // namespace engine
