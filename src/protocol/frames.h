// frames.h
// What travels between the players of the chat and its server: frames of a small header and a
// payload, all numbers big-endian.
//
//   flag 6, length 2 bytes | flag 7, length 4 bytes · package id 4 · seconds since 1970 4 · code
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "base/text/bytes.h"

namespace protocol {

inline constexpr std::uint8_t PACKAGEFLAG_QLN = 6, PACKAGEFLAG_QLNE = 7;
inline constexpr std::size_t PACKAGMAXSIZE = 65535;    // of a frame that is built here
inline constexpr std::size_t kLongestFrame = 1 << 20;  // of one that is taken from outside

struct Frame {
  std::uint32_t packageID = 0;
  std::int32_t seconds = 0;  // since 1970, by the sender's clock
  std::uint32_t code = 0;
  base::Ref<base::Bytes> payload = {};
};

// Puts one frame in the place of what `into` holds. False, and `into` empty, when it is too long or
// its code is none of those below 128.
bool BuildFrame(base::Bytes& into, const Frame& frame);

// Cuts what comes in into frames, wherever the pieces end.
class FrameCutter {
 public:
  // Where the next piece goes: `tcp.ReadAll(cutter.Room())`.
  base::Bytes& Room();
  // The next whole frame; nothing until more has come. What cannot be a frame goes with all that
  // waits behind it, and the next piece counts as a beginning.
  std::optional<Frame> Next();
  // Somebody announced a frame that is longer than any may be: hang up.
  bool tooLong() const { return tooLong_; }
  // Something has come that cannot be a frame.
  bool broken() const { return broken_; }
  void Clear();  // another connection begins

 private:
  base::Bytes bytes_;
  bool tooLong_ = false, broken_ = false;
};

// A text in a payload ends with a zero byte. One without it is missing, and so is all behind it.
void WriteText(base::Bytes& payload, std::string_view text);
std::optional<std::string> ReadText(base::Bytes& payload);

}  // namespace protocol
