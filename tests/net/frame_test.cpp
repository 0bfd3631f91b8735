#include "net/frame.h"

#include <gtest/gtest.h>

#include "data/ciphers.h"

namespace game {
namespace {

const std::string key = "ABCDEFGHIJKLMNOP";
const std::string delimiter(8, '\x0F');

std::vector<Frame> framesOf(FrameReader& reader) {
  std::vector<Frame> frames;
  while (auto frame = reader.next()) frames.push_back(std::move(*frame));
  return frames;
}

TEST(Frame, CutAtEveryByteArrivesWhole) {
  const auto body =
      encodeBody(BSONObject::obj({{"request", "success"}, {"text", "a\tb\nc"}}), key) + delimiter;
  const auto stream = encodeFrame(BSONObject::obj({{"c", "valor"}, {"n", 1}}), body) +
                      encodeFrame(BSONObject::obj({{"c", "mia"}, {"n", 2}}), "");
  for (size_t cut = 0; cut <= stream.size(); ++cut) {
    FrameReader reader;
    reader.feed(stream.substr(0, cut));
    auto frames = framesOf(reader);
    reader.feed(stream.substr(cut));
    for (auto& frame : framesOf(reader)) frames.push_back(std::move(frame));
    ASSERT_EQ(frames.size(), 2u) << cut;
    EXPECT_EQ(frames[0].header.ToString(), R"({"c":"valor","n":1})");
    EXPECT_EQ(frames[0].body, body);
    EXPECT_EQ(frames[1].header["n"].n(), 2);
    EXPECT_EQ(frames[1].body, "");
  }
}

TEST(Frame, LengthCountsWhatFollowsIt) {
  const auto header = BSONObject::obj({{"v", std::string(92, 'x')}});  // a text of 100 bytes
  const auto frame = encodeFrame(header, "");
  EXPECT_EQ(frame.size(), 112u);
  EXPECT_EQ(frame.substr(0, 4), std::string("\0\0\0\x6C", 4));
}

TEST(Frame, RefusesImpossibleLengths) {
  for (const std::string& length : {std::string(4, '\0'), std::string("\0\0\0\x08", 4),
                                    std::string("\0\0\x01\x01", 4), std::string("\xFF\xFF\xFF\xFF", 4)}) {
    FrameReader reader(256);
    reader.feed(length);
    EXPECT_THROW(reader.next(), BadFrame);
  }
}

TEST(Frame, AnUnreadableHeaderDoesNotExist) {
  for (const std::string& inside : {std::string("{\"c\":\"mia\"} no end"), "[1]" + delimiter,
                                    "{\"n\":99999999999999999999}" + delimiter}) {
    FrameReader reader;
    reader.feed(withLength(inside));
    const auto frame = reader.next();
    ASSERT_TRUE(frame);
    EXPECT_FALSE(frame->header.exists()) << inside;
  }
}

TEST(Frame, ABodyIsDecodedOnlyWithItsKey) {
  const auto body = encodeBody(BSONObject::obj({{"text", "a\tb\nc 引"}}), key);
  EXPECT_EQ(decodeBody(body, key).value()["text"].str(), "abc 引");
  EXPECT_FALSE(decodeBody(body, "PONMLKJIHGFEDCBA"));
}

TEST(Frame, GarbledBodiesAreRefused) {
  const auto whole = encodeBody(BSONObject::obj({{"units", std::string(500, 'u')}}), key);
  for (size_t at = 0; at < whole.size(); ++at) {
    auto garbled = whole;
    garbled[at] = char(garbled[at] ^ 0x55);
    EXPECT_FALSE(decodeBody(garbled, key)) << at;
    EXPECT_FALSE(decodeBody(whole.substr(0, at), key)) << at;
  }
  EXPECT_FALSE(decodeBody(encodeBody(std::string_view("[1,2]"), key), key));
  EXPECT_FALSE(
      decodeBody(encodeBody("{\"zeros\":\"" + std::string(1 << 20, '0') + "\"}", key), key, 1 << 16));
}

}  // namespace
}  // namespace game
