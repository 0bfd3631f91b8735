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

constexpr size_t frameCap = 32 << 20;  // bytes of a frame, and of its body unpacked

// 4 bytes length (big-endian), header, eight bytes 0x0F, body.
std::string encodeFrame(const XSONObject& header, std::string_view body);

// Cuts frames from a stream that arrives in pieces of any size. Throws `BadFrame` for a length that cannot be.
class FrameReader {
 public:
  explicit FrameReader(size_t cap = frameCap) : cap_(cap) {}
  void feed(std::string_view bytes) { waiting_.append(bytes); }
  std::optional<Frame> next();

 private:
  size_t cap_;
  std::string waiting_;
};

// A body is JSON text, gzipped, then enciphered under the session key.
std::string encodeBody(const XSONObject& body, std::string_view sessionKey);
std::string encodeBody(std::string_view json, std::string_view sessionKey);
std::optional<XSONObject> decodeBody(std::string_view body, std::string_view sessionKey, size_t cap = frameCap);

}  // namespace game
