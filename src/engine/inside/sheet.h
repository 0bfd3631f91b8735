#pragma once

#include <SDL.h>

#include "engine/inside/shapes.h"

namespace engine {

// Collects what a frame draws. At its end the software renderer redraws only what differs from the frame
// before, which is little or nothing; a graphics card redraws everything, or nothing.
//
// Each square of the window has a hash of all that is drawn on it, in order; where it is that of the last
// frame, nothing is redrawn. So everything that affects a pixel must be part of the hash. An upright
// rectangle stays one when clipped: corners top left, top right, bottom right, bottom left, indices 0 1 2 0 2
// 3; the software renderer draws anything else ten times slower.
class Sheet {
 public:
  explicit Sheet(SDL_Renderer* renderer);

  void begin();
  // Draws `part` of the rectangle `whole`, which the texture fills; without a texture, in a plain colour.
  // `solid` means opaque: copied instead of blended.
  void rectangle(SDL_Texture* texture, const Rect& whole, const Rect& part, Colour colour, bool solid);
  void shape(SDL_Texture* texture, const Outline& outline, bool solid = false);  // convex
  void end();

  void drawAll();  // the last frame again, as the window may have lost it

  bool processorDraws() const { return processorDraws_; }
  SDL_Point size() const { return size_; }  // in pixels

 private:
  struct Stroke {
    SDL_Texture* texture;
    bool solid;
    SDL_Rect area;           // the pixels that it touches
    SDL_Point from;          // pixel of the texture, when it is copied pixel by pixel
    SDL_Color colour;        // for a stroke without corners
    size_t corner, corners;  // first and number in `corners_`, when stretched or turned
  };

  void add(const Stroke& stroke);
  std::vector<SDL_Rect> changes() const;
  void include(std::vector<SDL_Rect>& areas, SDL_Rect area) const;
  void draw(const SDL_Rect& area) const;
  void draw(const Stroke& stroke) const;

  SDL_Renderer* renderer_;
  bool processorDraws_;
  SDL_Point size_{}, squares_{};  // the window in pixels and in squares
  std::vector<Stroke> strokes_;
  std::vector<SDL_Vertex> corners_;
  // The hash of each square: in this frame, and in the one that the window shows.
  std::vector<uint64_t> hashes_, last_;
};

}  // namespace engine
