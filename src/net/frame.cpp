#include "net/frame.h"

#include <algorithm>

#include "data/ciphers.h"
#include "engine/random.h"

namespace game {
namespace {

constexpr std::string_view delimiter("\x0F\x0F\x0F\x0F\x0F\x0F\x0F\x0F", 8);

std::optional<XSONObject> objectFrom(auto parse) {
  try {
    auto object = parse();
    if (object.IsObject()) return object;
  } catch (const std::exception&) {  // a number or a nesting that no message has
  }
  return std::nullopt;
}

std::optional<std::string> unpacked(std::string_view body, std::string_view sessionKey, size_t cap) {
  const auto packed = aesDecrypt(body, sessionKey);
  return packed ? gunzip(*packed, cap) : std::nullopt;
}

}  // namespace

std::optional<XSONObject> parsedObject(std::string_view json) {
  return objectFrom([json] { return XSONObject::Parse(json); });
}

// Answers leave tabs and line feeds out, so a text must be well formed without them, too.
std::optional<XSONObject> wellFormedObject(std::string_view json) {
  return objectFrom([json] { return XSONObject::ParseWellFormed(oneLine(json)); });
}

std::string oneLine(std::string_view text) {
  std::string line;
  line.reserve(text.size());
  std::copy_if(text.begin(), text.end(), std::back_inserter(line),
               [](char c) { return c != '\t' && c != '\n'; });
  return line;
}

void addRandomSegment(BSONObject& object) {
  thread_local engine::Random random;  // not `engine::chance()`, whose sequence must not depend on headers
  const auto word = [] {
    constexpr std::string_view glyphs = "ABCDEFGHIJKLMNOPQRSTUVWXYZABCabcdefghijklmnopqrstuvwxyz0123456789";
    std::string word(size_t(random.whole(6, 10)), '\0');
    for (auto& letter : word) letter = glyphs[size_t(random.whole(0, int64_t(glyphs.size())))];
    return word;
  };
  for (int64_t count = random.whole(2, 5); count > 0; --count) object.AddField(word(), word());
}

std::string withLength(std::string_view bytes) {
  const auto length = bytes.size();
  std::string all{char(length >> 24), char(length >> 16), char(length >> 8), char(length)};
  all.reserve(all.size() + length);
  return all.append(bytes);
}

std::string encodeFrame(const XSONObject& header, std::string_view body) {
  return withLength(oneLine(header.ToString()).append(delimiter).append(body));
}

std::optional<Frame> FrameReader::next() {
  const auto bytes = cutter_.next();
  if (!bytes) return std::nullopt;
  const auto end = bytes->find(delimiter);
  if (end == bytes->npos) return Frame{};
  return Frame{parsedObject(bytes->substr(0, end)).value_or(XSONObject()),
               std::string(bytes->substr(end + delimiter.size()))};
}

std::optional<std::string_view> LengthCutter::next() {
  const auto rest = std::string_view(waiting_).substr(begin_);
  if (rest.size() < 4) return std::nullopt;
  size_t length = 0;
  for (const unsigned char byte : rest.substr(0, 4)) length = length << 8 | byte;
  if (length < least_ || length > cap_) throw BadFrame("a frame of " + std::to_string(length) + " bytes");
  if (rest.size() - 4 < length) return std::nullopt;
  begin_ += 4 + length;
  return rest.substr(4, length);
}

void LengthCutter::feed(std::string_view bytes) {
  waiting_.erase(0, begin_);
  begin_ = 0;
  waiting_.append(bytes);
}

std::string encodeBody(std::string_view json, std::string_view sessionKey) {
  return aesEncrypt(gzip(oneLine(json)), sessionKey);
}

std::optional<XSONObject> decodeBody(std::string_view body, std::string_view sessionKey, size_t cap) {
  const auto json = unpacked(body, sessionKey, cap);
  return json ? parsedObject(*json) : std::nullopt;
}

std::optional<XSONObject> decodeRequest(std::string_view body, std::string_view sessionKey) {
  const auto json = unpacked(body, sessionKey, requestCap);
  return json ? wellFormedObject(*json) : std::nullopt;
}

}  // namespace game
