#pragma once

#include <SDL.h>

#include "engine/inside/shapes.h"

namespace engine {

// What a frame draws, collected first. At its end the processor draws only where something differs from the
// frame before, which is in a few places or nowhere; a graphics card draws all of it, or nothing.
//
// Each square of the window has a number made of all that touches it, in its order; where these numbers are
// those of the last frame, nothing is drawn. Whatever decides over a pixel must therefore stand in the
// number. An upright rectangle stays one when clipped: corners top left, top right, bottom right, bottom
// left, indices 0 1 2 0 2 3; the software renderer draws anything else ten times slower.
class Sheet {
 public:
  explicit Sheet(SDL_Renderer* renderer);

  void begin();
  // `whole` is where all of the texture would stand, a plain colour without one. What is solid lets nothing
  // through that lies below.
  void rectangle(SDL_Texture* texture, const Rect& whole, const Rect& part, Colour colour, bool solid);
  void shape(SDL_Texture* texture, const Outline& outline, bool solid = false);  // convex
  void end();

  void drawAll();  // the last frame once more, as the window may have lost it

  bool processorDraws() const { return processorDraws_; }
  SDL_Point size() const { return size_; }  // in pixels

 private:
  struct Stroke {
    SDL_Texture* texture;
    bool solid;
    SDL_Rect area;           // all that it touches
    SDL_Point from;          // of the texture, when it is copied pixel by pixel
    SDL_Color colour;        // when it has no corners
    size_t corner, corners;  // when it is stretched or turned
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
  // Of each square what touches it, in this order, as a number: in this frame, and as the window shows it.
  std::vector<uint64_t> marks_, last_;
};

}  // namespace engine
