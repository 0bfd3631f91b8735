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

struct StoredTexture {
  SDL_Texture* texture;  // null when there is nothing to see
  Sharpness sharpness;
  int width, height;
  Vec2 middle;           // as in `Lettering`
  Rect solid;            // an opaque part, in the texture's pixels; may be empty
  int frame, lastFrame;  // when it was made, and last drawn
};

// The textures of one picture or text, one for each resolution.
struct TextureSet {
  struct Asked {
    Sharpness sharpness;
    int since, lastFrame;
  };
  std::vector<StoredTexture> made;
  std::vector<Asked> asked;  // wanted in the last frames, but not made yet
  bool isRemaking = false;   // another thread is making a texture
};

// A cache of the textures of pictures and texts. Those that were not drawn for a long time are deleted.
class TextureStore {
 public:
  explicit TextureStore(SDL_Renderer* renderer) : renderer_(renderer) {}
  ~TextureStore();

  // In a `patient` frame, some pictures may still be stretched from a texture of another size.
  void beginFrame(bool patient);
  void endFrame() { discardOld(); }

  TextureSet& of(const PictureKey& key) { return pictures_[key]; }
  TextureSet& of(const TextKey& key);

  // The texture for this resolution, or for now the nearest one that is no longer than `longest` pixels;
  // `draw` makes new ones.
  template <class Draw>
  const StoredTexture& get(TextureSet& sizes, Sharpness wanted, int longest, Draw draw) {
    StoredTexture* known = find(sizes, wanted, longest);
    const bool isEnough = known && (known->sharpness == wanted || !isSteady(sizes, wanted) || isFrameFull());
    return isEnough ? use(*known) : add(sizes, wanted, draw());
  }
  // As `get`, for a picture that `draw` may make on any thread. The new pictures of a frame are made in
  // parallel by `finish`. When a picture only needs another size, that is made in the background and no frame
  // waits.
  template <class Draw>
  const StoredTexture& getLater(TextureSet& sizes, Sharpness pixels, int longest, Draw draw) {
    StoredTexture* known = find(sizes, pixels, longest);
    if (!known) return addLater(sizes, pixels, std::move(draw));
    if (known->sharpness != pixels && isSteady(sizes, pixels)) remake(sizes, pixels, std::move(draw));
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
    TextureSet& sizes;
    size_t place;
    std::function<Pixels()> draw;
    Drawn drawn;
  };
  struct Remade {
    TextureSet& sizes;
    Sharpness pixels;
    std::future<Drawn> drawn;
  };

  static Drawn drawn(const std::function<Pixels()>& draw);
  StoredTexture* find(TextureSet& sizes, Sharpness wanted, int longest);
  const StoredTexture& use(StoredTexture& made) const;
  bool isSteady(TextureSet& sizes, Sharpness wanted) const;
  bool isFrameFull() const;
  void remake(TextureSet& sizes, Sharpness pixels, std::function<Pixels()> draw);
  void takeRemade();
  const StoredTexture& add(TextureSet& sizes, Sharpness sharpness, const Lettering& drawn);
  const StoredTexture& addLater(TextureSet& sizes, Sharpness pixels, std::function<Pixels()> draw);
  const StoredTexture& keep(TextureSet& sizes, const StoredTexture& made);
  SDL_Texture* newTexture(int width, int height) const;
  void discard(const StoredTexture& made);
  void discardOld();
  void eachTextureSet(const std::function<void(TextureSet&)>& use);

  SDL_Renderer* renderer_;
  int frame_ = 0;
  bool patient_ = true;
  int remade_ = 0;    // pixels made in this frame for what had a texture already
  int64_t kept_ = 0;  // pixels
  std::vector<Coming> newPictures_;
  std::list<Remade> remakes_;
  std::map<PictureKey, TextureSet> pictures_;
  std::unordered_map<TextKeyOf<std::string>, TextureSet, Hash, Equal> texts_;
};

}  // namespace engine
