#pragma once

#include <cstddef>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "data/xson_object.h"

namespace game {

// Thrown for bytes that cannot be a frame: the link must be closed.
class BadFrame : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// One message of the command link or the world-map link: a header in plain JSON and an encoded body.
struct Frame {
  XSONObject header;
  std::string body;
};

// Puts the length of `bytes` in front of them: 4 bytes, big-endian.
std::string withLength(std::string_view bytes);

// Parses a JSON object. Returns nothing for any other text; `wellFormedObject` also for one with a slip.
std::optional<XSONObject> parsedObject(std::string_view json);
std::optional<XSONObject> wellFormedObject(std::string_view json);

// Removes tabs and line feeds, as messages are sent in a single line.
std::string oneLine(std::string_view text);

constexpr size_t leastFrame = 9;
constexpr size_t frameCap = 32 << 20;   // bytes of a frame, and of its body unpacked
constexpr size_t requestCap = 4 << 20;  // bytes of a request's body, unpacked

// 4 bytes length (big-endian), header, eight bytes 0x0F, body.
std::string encodeFrame(const XSONObject& header, std::string_view body);

// Splits a stream into parts, each with its length in front (4 bytes, big-endian). The stream may arrive in
// pieces of any size.
class LengthCutter {
 public:
  LengthCutter(size_t least, size_t cap) : least_(least), cap_(cap) {}
  void feed(std::string_view bytes);
  // The next complete part, valid until the next `feed`. Throws `BadFrame` for an impossible length.
  std::optional<std::string_view> next();

 private:
  size_t least_, cap_;
  std::string waiting_;
  size_t begin_ = 0;  // bytes before it have been returned already
};

// Splits a stream into frames. Throws `BadFrame` for an impossible length; a frame with an unreadable header
// has a header without a node.
class FrameReader {
 public:
  explicit FrameReader(size_t cap = frameCap) : cutter_(leastFrame, cap) {}
  void feed(std::string_view bytes) { cutter_.feed(bytes); }
  std::optional<Frame> next();

 private:
  LengthCutter cutter_;
};

// Adds random members, so that no two headers are alike.
void addRandomSegment(BSONObject& object);

// A body is JSON text, gzipped, then enciphered under the session key.
std::string encodeBody(std::string_view json, std::string_view sessionKey);
std::string encodeBody(const std::same_as<XSONObject> auto& body, std::string_view sessionKey) {
  return encodeBody(std::string_view(body.ToString()), sessionKey);
}
std::optional<XSONObject> decodeBody(std::string_view body, std::string_view sessionKey,
                                     size_t cap = frameCap);
// A request must be well formed: the server would store a half-read one.
std::optional<XSONObject> decodeRequest(std::string_view body, std::string_view sessionKey);

}  // namespace game
