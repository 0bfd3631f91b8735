#pragma once

#include <cairo.h>

#include "engine/maths.h"
#include "engine/owned.h"

namespace engine {

using Pixels = Owned<cairo_surface_t, cairo_surface_destroy>;
using Pen = Owned<cairo_t, cairo_destroy>;

// A new, transparent picture; its pixels are premultiplied 0xAARRGGBB.
inline Pixels newPixels(int width, int height) {
  return Pixels(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
}
inline Pen penOn(const Pixels& pixels) { return Pen(cairo_create(pixels.get())); }

inline int widthOf(const Pixels& pixels) { return cairo_image_surface_get_width(pixels.get()); }
inline int heightOf(const Pixels& pixels) { return cairo_image_surface_get_height(pixels.get()); }

// The distance from a pixel to the one below it, in pixels.
inline ptrdiff_t strideOf(const Pixels& pixels) {
  return cairo_image_surface_get_stride(pixels.get()) / ptrdiff_t(sizeof(uint32_t));
}
// The pixels of a row. `cairo_surface_mark_dirty` must follow a change.
inline uint32_t* rowOf(const Pixels& pixels, int y) {
  cairo_surface_flush(pixels.get());
  return reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(pixels.get())) + y * strideOf(pixels);
}

inline void setInk(const Pen& pen, Colour c) { cairo_set_source_rgba(pen.get(), c.r, c.g, c.b, c.a); }

}  // namespace engine
