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

// The resolution that a texture was made for: of a picture the size in pixels, of a text only `across`: 1024
// times the pixels per unit.
struct Sharpness {
  int across, up;
  friend bool operator==(Sharpness, Sharpness) = default;
};

struct Made {
  SDL_Texture* texture;  // null when there is nothing to see
  Sharpness sharpness;
  int width, height;
  Vec2 middle;           // as in `Lettering`
  Rect solid;            // an opaque part, in the texture's pixels; may be empty
  int frame, lastFrame;  // when it was made, and last drawn
};

// The textures of one picture or text, one for each resolution.
struct Sizes {
  struct Asked {
    Sharpness sharpness;
    int since, lastFrame;
  };
  std::vector<Made> made;
  std::vector<Asked> asked;  // wanted in the last frames, but not made yet
  bool isRemade = false;     // another thread is making a texture
};

// A cache of the textures of pictures and texts. Those that were not drawn for a long time are deleted.
class TextureStore {
 public:
  explicit TextureStore(SDL_Renderer* renderer) : renderer_(renderer) {}
  ~TextureStore();

  // In a `patient` frame, some pictures may still be stretched from a texture of another size.
  void beginFrame(bool patient);
  void endFrame() { discardOld(); }

  Sizes& of(const PictureKey& key) { return pictures_[key]; }
  Sizes& of(const TextKey& key);

  // The texture for this resolution, or for now the nearest one that is no longer than `longest` pixels;
  // `draw` makes new ones.
  template <class Draw>
  const Made& get(Sizes& sizes, Sharpness wanted, int longest, Draw draw) {
    Made* known = find(sizes, wanted, longest);
    const bool will = known && (known->sharpness == wanted || !hasRested(sizes, wanted) || isFrameFull());
    return will ? use(*known) : add(sizes, wanted, draw());
  }
  // As `get`, for a picture that `draw` may make on any thread. The new pictures of a frame are made in
  // parallel by `finish`. When a picture only needs another size, that is made in the background and no frame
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
  int remade_ = 0;    // pixels made in this frame for texts that had a texture already
  int64_t kept_ = 0;  // pixels
  std::vector<Coming> coming_;
  std::list<Remade> onTheirWay_;
  std::map<PictureKey, Sizes> pictures_;
  std::unordered_map<TextKeyOf<std::string>, Sizes, Hash, Equal> texts_;
};

}  // namespace engine
