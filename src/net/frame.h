#pragma once

#include <cstddef>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "data/xson_object.h"

namespace game {

// The other side sent what no frame can be: the link must close.
class BadFrame : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// One message of the command and the world-map link: a header in plain JSON and a body as it travels.
struct Frame {
  XSONObject header;
  std::string body;
};

// 4 bytes length (big-endian) before what it counts.
std::string withLength(std::string_view bytes);

// Nothing for a text that is no object.
std::optional<XSONObject> parsedObject(std::string_view json);

// Without tabs and line feeds: what travels is a single line.
std::string oneLine(std::string_view text);

constexpr size_t leastFrame = 9;
constexpr size_t frameCap = 32 << 20;   // bytes of a frame, and of its body unpacked
constexpr size_t requestCap = 4 << 20;  // bytes of what a client asks, unpacked

// 4 bytes length (big-endian), header, eight bytes 0x0F, body.
std::string encodeFrame(const XSONObject& header, std::string_view body);

// Cuts a stream that arrives in pieces of any size at the lengths (4 bytes, big-endian) that stand before
// each part.
class LengthCutter {
 public:
  LengthCutter(size_t least, size_t cap) : least_(least), cap_(cap) {}
  void feed(std::string_view bytes);
  // Valid until the next `feed`. Throws `BadFrame` for a length that cannot be.
  std::optional<std::string_view> next();

 private:
  size_t least_, cap_;
  std::string waiting_;
  size_t begin_ = 0;  // what stands before it was given out
};

// Cuts frames from a stream. Throws `BadFrame` for a length that cannot be; a frame whose header cannot be
// read has a header that does not exist.
class FrameReader {
 public:
  explicit FrameReader(size_t cap = frameCap) : cutter_(leastFrame, cap) {}
  void feed(std::string_view bytes) { cutter_.feed(bytes); }
  std::optional<Frame> next();

 private:
  LengthCutter cutter_;
};

// Adds members without meaning, so that no two headers are alike.
void addRandomSegment(BSONObject& object);

// A body is JSON text, gzipped, then enciphered under the session key.
std::string encodeBody(std::string_view json, std::string_view sessionKey);
std::string encodeBody(const std::same_as<XSONObject> auto& body, std::string_view sessionKey) {
  return encodeBody(std::string_view(body.ToString()), sessionKey);
}
std::optional<XSONObject> decodeBody(std::string_view body, std::string_view sessionKey,
                                     size_t cap = frameCap);

}  // namespace game
