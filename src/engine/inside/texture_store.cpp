#include "engine/inside/texture_store.h"

#include <SDL.h>

#include "engine/log.h"

namespace engine {
namespace {

// Pixels of texts, and of pictures with letters, that one frame renders again; others wait.
constexpr int mostRemade = 20'000;
constexpr int framesOfRest = 8;
constexpr int64_t mostKept = 10'000'000;

// The opaque part of a picture: takes away its sides until none has a transparent pixel. A frame that is
// transparent in its middle has no such part.
Rect solidPart(const Pixels& pixels) {
  int left = 0, top = 0, right = widthOf(pixels), bottom = heightOf(pixels);
  const uint32_t* first = rowOf(pixels, 0);
  const auto shines = [first, stride = strideOf(pixels)](int x, int y) {
    return first[y * stride + x] >> 24 < 252;
  };
  const auto anyAcross = [&](int y) {
    for (int x = left; x < right; ++x)
      if (shines(x, y)) return true;
    return false;
  };
  const auto anyUp = [&](int x) {
    for (int y = top; y < bottom; ++y)
      if (shines(x, y)) return true;
    return false;
  };
  for (bool smaller = true; smaller && left < right && top < bottom;) {
    smaller = false;
    if (anyAcross(top)) ++top, smaller = true;
    if (top < bottom && anyAcross(bottom - 1)) --bottom, smaller = true;
    if (anyUp(left)) ++left, smaller = true;
    if (left < right && anyUp(right - 1)) --right, smaller = true;
  }
  for (int y = top; y < bottom; ++y)
    if (anyAcross(y)) return {};
  return {float(left), float(top), float(right), float(bottom)};
}

// Converts premultiplied colours to straight alpha, which the renderers expect.
void straighten(const Pixels& pixels) {
  uint32_t* const first = rowOf(pixels, 0);
  for (int y = 0; y < heightOf(pixels); ++y)
    for (uint32_t *at = first + y * strideOf(pixels), *end = at + widthOf(pixels); at != end; ++at) {
      const uint32_t p = *at, a = p >> 24;
      if (a == 0 || a == 255) continue;
      const auto channel = [&](int shift) {
        return std::min<uint32_t>(255, ((p >> shift & 0xff) * 255 + a / 2) / a) << shift;
      };
      *at = a << 24 | channel(16) | channel(8) | channel(0);
    }
}

void fill(SDL_Texture* texture, const Pixels& straight) {
  SDL_UpdateTexture(texture, nullptr, rowOf(straight, 0), int(strideOf(straight)) * 4);
}

}  // namespace

size_t TextureStore::Hash::operator()(const auto& key) const {
  const std::hash<float> number;
  return std::hash<std::string_view>()(key.text) ^ number(key.look.size) * 31 ^ number(key.room.x) * 131 ^
         number(key.colour.g) * 7;
}

bool TextureStore::Equal::operator()(const auto& a, const auto& b) const {
  return a.room.x == b.room.x && a.room.y == b.room.y && a.colour == b.colour && a.look == b.look &&
         std::string_view(a.text) == std::string_view(b.text);
}

TextureStore::~TextureStore() {
  eachTextureSet([&](TextureSet& sizes) {
    for (const auto& made : sizes.made) discard(made);
  });
}

void TextureStore::beginFrame(bool patient) {
  takeRemade();
  ++frame_;
  remade_ = 0;
  patient_ = patient;
}

TextureSet& TextureStore::of(const TextKey& key) {
  const auto known = texts_.find(key);
  if (known != texts_.end()) return known->second;
  return texts_[{std::string(key.text), key.look, key.room, key.colour}];
}

// The texture of the wanted resolution, or the nearest one that may replace it in this frame.
StoredTexture* TextureStore::find(TextureSet& sizes, Sharpness wanted, int longest) {
  StoredTexture* best = nullptr;
  const auto distance = [&](const StoredTexture& made) {
    return std::abs(made.sharpness.across - wanted.across);
  };
  for (auto& made : sizes.made) {
    if (made.sharpness == wanted) return &made;
    if (!patient_ || made.frame == frame_ || std::max(made.width, made.height) > longest) continue;
    if (!best || distance(made) < distance(*best)) best = &made;
  }
  return best;
}

const StoredTexture& TextureStore::use(StoredTexture& made) const {
  made.lastFrame = frame_;
  return made;
}

// Whether this resolution has been wanted for some frames in a row. While a camera zooms in, each frame wants
// another one.
bool TextureStore::isSteady(TextureSet& sizes, Sharpness wanted) const {
  std::erase_if(sizes.asked, [&](const auto& asked) { return asked.lastFrame < frame_ - 1; });
  for (auto& asked : sizes.asked)
    if (asked.sharpness == wanted) {
      asked.lastFrame = frame_;
      return frame_ - asked.since >= framesOfRest;
    }
  sizes.asked.push_back({wanted, frame_, frame_});
  return false;
}

bool TextureStore::isFrameFull() const { return remade_ > mostRemade; }

void TextureStore::remake(TextureSet& sizes, Sharpness pixels, std::function<Pixels()> draw) {
  static const size_t most = std::max(1u, std::thread::hardware_concurrency() / 2);
  if (sizes.isRemaking || remakes_.size() >= most) return;
  sizes.isRemaking = true;
  remakes_.push_back(
      {sizes, pixels, std::async(std::launch::async, [draw = std::move(draw)] { return drawn(draw); })});
}

// Takes over the textures that other threads have finished. Uploading a large one takes a few milliseconds,
// so the others then wait for the next frame.
void TextureStore::takeRemade() {
  constexpr int most = 100'000;  // pixels
  int taken = 0;
  std::erase_if(remakes_, [&](Remade& one) {
    if (taken > most || one.drawn.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
      return false;
    one.sizes.isRemaking = false;
    guarded("picture", [&] {
      const auto [pixels, solid] = one.drawn.get();
      const int width = widthOf(pixels), height = heightOf(pixels);
      taken += width * height;
      const auto& made =
          keep(one.sizes, {newTexture(width, height), one.pixels, width, height, {}, solid, frame_, frame_});
      fill(made.texture, pixels);
    });
    return true;
  });
}

const StoredTexture& TextureStore::keep(TextureSet& sizes, const StoredTexture& made) {
  kept_ += int64_t(made.width) * made.height;
  if (!sizes.made.empty()) remade_ += made.width * made.height;
  return sizes.made.emplace_back(made);
}

const StoredTexture& TextureStore::add(TextureSet& sizes, Sharpness sharpness, const Lettering& drawn) {
  StoredTexture made{nullptr, sharpness, 0, 0, drawn.middle, {}, frame_, frame_};
  if (drawn.pixels) {
    made.solid = solidPart(drawn.pixels);
    made.width = widthOf(drawn.pixels);
    made.height = heightOf(drawn.pixels);
    made.texture = newTexture(made.width, made.height);
    straighten(drawn.pixels);
    fill(made.texture, drawn.pixels);
  }
  return keep(sizes, made);
}

const StoredTexture& TextureStore::addLater(TextureSet& sizes, Sharpness pixels,
                                            std::function<Pixels()> draw) {
  const auto [width, height] = pixels;
  newPictures_.push_back({sizes, sizes.made.size(), std::move(draw), {}});
  return keep(sizes, {newTexture(width, height), pixels, width, height, {}, {}, frame_, frame_});
}

TextureStore::Drawn TextureStore::drawn(const std::function<Pixels()>& draw) {
  Pixels pixels = draw();
  const Rect solid = solidPart(pixels);
  straighten(pixels);
  return {std::move(pixels), solid};
}

void TextureStore::finish() {
  constexpr int pixelsPerThread = 50'000;
  int pixels = 0;
  for (const auto& one : newPictures_)
    pixels += one.sizes.made[one.place].width * one.sizes.made[one.place].height;
  std::atomic<size_t> next = 0;
  const auto work = [&] {
    for (size_t k; (k = next++) < newPictures_.size();)
      guarded("picture", [&one = newPictures_[k]] { one.drawn = drawn(one.draw); });
  };
  {
    const auto threads = std::min(
        {newPictures_.size(), size_t(pixels / pixelsPerThread), size_t(std::thread::hardware_concurrency())});
    std::vector<std::jthread> others;
    while (others.size() + 1 < threads) others.emplace_back(work);
    work();
  }
  for (const auto& one : newPictures_) {
    if (!one.drawn.pixels) continue;
    auto& made = one.sizes.made[one.place];
    made.solid = one.drawn.solid;
    fill(made.texture, one.drawn.pixels);
  }
  newPictures_.clear();
}

SDL_Texture* TextureStore::newTexture(int width, int height) const {
  SDL_Texture* texture =
      SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, width, height);
  if (!texture) throw std::runtime_error(std::string("no room for a picture: ") + SDL_GetError());
  SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
  SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
  return texture;
}

void TextureStore::discard(const StoredTexture& made) {
  kept_ -= int64_t(made.width) * made.height;
  if (made.texture) SDL_DestroyTexture(made.texture);
}

void TextureStore::eachTextureSet(const std::function<void(TextureSet&)>& use) {
  for (auto& [key, sizes] : pictures_) use(sizes);
  for (auto& [key, sizes] : texts_) use(sizes);
}

// Above `mostKept` pixels, deletes the textures that were not drawn for the longest time, until a third of
// that is free.
void TextureStore::discardOld() {
  if (kept_ <= mostKept) return;
  std::map<int, int64_t> pixelsOfFrame;
  eachTextureSet([&](TextureSet& sizes) {
    for (const auto& made : sizes.made)
      if (made.lastFrame != frame_) pixelsOfFrame[made.lastFrame] += int64_t(made.width) * made.height;
  });
  int64_t over = kept_ - mostKept * 2 / 3;
  int newest = 0;  // the last frame whose textures are deleted
  for (const auto& [frame, pixels] : pixelsOfFrame) {
    if (over <= 0) break;
    over -= pixels;
    newest = frame;
  }
  eachTextureSet([&](TextureSet& sizes) {
    std::erase_if(sizes.made, [&](const StoredTexture& made) {
      const bool goes = made.lastFrame <= newest;
      if (goes) discard(made);
      return goes;
    });
  });
  const auto empty = [](const auto& entry) { return entry.second.made.empty() && !entry.second.isRemaking; };
  std::erase_if(pictures_, empty);
  std::erase_if(texts_, empty);
}

}  // namespace engine
