/*
 * Checks how frames are written as bytes, how they are cut out of a stream again, and how their
 * payloads are read as texts and as chat messages. FrameOf makes well-formed bytes, Bytewise
 * spells out the odd ones, and Cut feeds them to a cutter and joins what comes out. The cutter
 * keeps an unfinished frame between calls, so a test that reuses one relies on each round ending
 * where a frame ends.
 */
#include "protocol/frames.h"

#include <gtest/gtest.h>

#include "protocol/chat.h"

namespace protocol {
namespace {

using base::Bytes;

// Each number becomes one char, so zeros and values up to 255 can be written.
std::string Bytewise(std::initializer_list<int> bytes) { return {bytes.begin(), bytes.end()}; }

std::string FrameOf(std::uint32_t code, std::string_view payload) {
  Bytes bytes;
  const Frame frame{
      .packageID = 7, .seconds = 9, .code = code, .payload = base::MakeRef<Bytes>(payload)};
  EXPECT_TRUE(BuildFrame(bytes, frame));
  return std::string(bytes.view());
}

// "1:hi " for each frame that comes of these pieces.
std::string Cut(FrameCutter& cutter, std::initializer_list<std::string_view> pieces) {
  std::string frames;
  for (const std::string_view piece : pieces) {
    cutter.Room().Write(piece);
    while (const auto frame = cutter.Next()) {
      frames += std::to_string(frame->code) + ":" + std::string(frame->payload->view()) + " ";
    }
  }
  return frames;
}

TEST(Frames, AreWrittenShort) {
  // The length counts the whole frame: 1 byte of kind, 2 of length, 4 and 4 for packageID and
  // seconds, 1 of code and 3 of payload make 15.
  EXPECT_EQ(FrameOf(1, {"hi\0", 3}), Bytewise({6, 0, 15, 0, 0, 0, 7, 0, 0, 0, 9, 1, 'h', 'i', 0}));
  EXPECT_EQ(FrameOf(0, "").size(), 12u);
  Bytes bytes;
  // With the 12 bytes around it this payload fills a frame to the limit. One byte more is refused.
  const auto payload = base::MakeRef<Bytes>(std::string(PACKAGMAXSIZE - 12, 'x'));
  EXPECT_TRUE(BuildFrame(bytes, {.code = 1, .payload = payload}));
  payload->WriteU8(0);
  EXPECT_FALSE(BuildFrame(bytes, {.code = 1, .payload = payload}));
  EXPECT_FALSE(BuildFrame(bytes, {.code = 128}));
  // A refusal also empties the buffer, which held the largest frame until then.
  EXPECT_EQ(bytes.size(), 0u);
}

TEST(Frames, AreCutWhereverThePiecesEnd) {
  // The form with kind 7 has a length of four bytes: 1 + 4 + 4 + 4 + 1 and six letters make 20.
  const std::string extended =
      Bytewise({7, 0, 0, 0, 20, 0, 0, 0, 1, 0, 0, 0, 2, 12, 'l', 'o', 'n', 'g', 'e', 'r'});
  const std::string all = FrameOf(1, "hi") + FrameOf(0, "") + extended + FrameOf(3, "end");
  const std::string expected = "1:hi 0: 12:longer 3:end ";
  FrameCutter cutter;
  // Includes both ends, where one of the two pieces is empty.
  for (std::size_t i = 0; i <= all.size(); ++i) {
    EXPECT_EQ(Cut(cutter, {all.substr(0, i), all.substr(i)}), expected) << i;
  }
  std::string frames;
  for (const char& byte : all) frames += Cut(cutter, {{&byte, 1}});
  EXPECT_EQ(frames, expected);
  // Its length would be negative as a signed number.
  const std::string large(40'000, 'x');
  // With its head this frame has 40,012 bytes, more than the 32,767 that a signed 16-bit number
  // can hold.
  EXPECT_EQ(Cut(cutter, {FrameOf(1, large)}), "1:" + large + " ");
}

// What is damaged takes with it what waits behind it; the next piece is a new beginning.
TEST(Frames, DamagedOnesDoNoHarm) {
  const std::string good = FrameOf(1, "hi");
  // Fills the two fields of four bytes that follow the length.
  const std::string head(8, '\0');
  const std::string damaged[] = {
      "A" + good,
      Bytewise({6, 0, 11}) + head + good,                         // shorter than its head
      Bytewise({7, 0, 0, 0, 13}) + head + good,                   //
      Bytewise({7, 255, 255, 255, 255}) + head + good,            // negative
      Bytewise({6, 0, 13}) + head + Bytewise({130, 130}) + good,  // its code has no end
  };
  for (const std::string& bytes : damaged) {
    FrameCutter cutter;
    // The good frame is sent twice and comes out once: the one in the damaged piece is dropped,
    // the one in the next piece is read.
    EXPECT_EQ(Cut(cutter, {bytes, good}), "1:hi ");
    EXPECT_FALSE(cutter.tooLong());
  }
  FrameCutter cutter;
  // The four length bytes say 1,048,577. The frame before it still comes out, and then the cutter
  // reports tooLong.
  EXPECT_EQ(Cut(cutter, {good + Bytewise({7, 0, 16, 0, 1}) + head}), "1:hi ");
  EXPECT_TRUE(cutter.tooLong());
}

TEST(Frames, ATextWithoutItsEndIsMissing) {
  // Four bytes: "a" with its end, an empty text with its end, and a "b" without one. The last
  // gives nothing, however often it is asked for.
  Bytes payload(std::string_view("a\0\0b", 4));
  EXPECT_EQ(ReadText(payload), "a");
  EXPECT_EQ(ReadText(payload), "");
  EXPECT_EQ(ReadText(payload), std::nullopt);
  EXPECT_EQ(ReadText(payload), std::nullopt);
}

TEST(ChatPayload, WhatIsNoPayloadIsAText) {
  // A payload with a voice shows its id, any other its msg, so one string tells which way a
  // message was read.
  const auto read = [](const char* message) {
    const auto payload = ChatPayload::Read(message);
    return payload.voice ? "voice " + *payload.voice : payload.msg;
  };
  EXPECT_EQ(read(R"({"type":"text","msg":"hi"})"), "hi");
  EXPECT_EQ(read(R"({"type":"sound","id":"a1","time":750})"), "voice a1");
  EXPECT_EQ(read(R"({"type":"other","msg":"hi"})"), "hi");
  EXPECT_EQ(read(R"({"type":"text"})"), "");
  EXPECT_EQ(read("{hi"), "{hi");
  // Valid JSON, but no record, so it is taken as the text that somebody typed.
  EXPECT_EQ(read("12"), "12");
  EXPECT_EQ(ChatPayload::Read(ChatPayload{.voice = "a1", .time = 750}.Write()).time, 750);
}

}  // namespace
}  // namespace protocol
