#include "protocol/frames.h"

#include <algorithm>

namespace protocol {
namespace {

// Up to the code, whose length is its own matter.
constexpr std::size_t kShortHead = 11, kLongHead = 13;
constexpr std::size_t kLeast = 12;  // bytes, before there is anything to read
constexpr std::uint8_t kGoesOn = 0x80;

// Reads the code; false when the frame ends within it.
bool ReadCode(base::Bytes& bytes, std::size_t end, std::uint32_t& code) {
  for (std::uint8_t part = kGoesOn; part & kGoesOn;) {
    if (bytes.position() == end) return false;
    part = bytes.ReadU8();
    code = code << 8 | part;
  }
  return true;
}

}  // namespace

bool BuildFrame(base::Bytes& into, const Frame& frame) {
  into.Clear();
  const std::size_t size = kShortHead + 1 + (frame.payload ? frame.payload->size() : 0);
  if (frame.code >= kGoesOn || size > PACKAGMAXSIZE) return false;
  into.WriteU8(PACKAGEFLAG_QLN);
  into.WriteU16(static_cast<std::uint16_t>(size));
  into.WriteU32(frame.packageID);
  into.WriteU32(static_cast<std::uint32_t>(frame.seconds));
  into.WriteU8(static_cast<std::uint8_t>(frame.code));
  if (frame.payload) into.Write(frame.payload->span());
  return true;
}

// What was read goes before the buffer grows; a frame that is still coming is moved once at most.
base::Bytes& FrameCutter::Room() {
  if (bytes_.position() > 0) bytes_.Compact();
  return bytes_;
}

std::optional<Frame> FrameCutter::Next() {
  const std::size_t start = bytes_.position(), left = bytes_.left();
  if (left == 0) return std::nullopt;
  const auto isBroken = [this] {
    bytes_.Clear();
    broken_ = true;
    return std::nullopt;
  };
  const std::uint8_t flag = bytes_.data()[start];
  if (flag != PACKAGEFLAG_QLN && flag != PACKAGEFLAG_QLNE) return isBroken();
  if (left < kLeast) return std::nullopt;

  bytes_.ReadU8();
  const bool isLong = flag == PACKAGEFLAG_QLNE;
  const std::size_t size = isLong ? bytes_.ReadU32() : bytes_.ReadU16();
  const std::size_t least = (isLong ? kLongHead : kShortHead) + 1;
  constexpr std::size_t kNegative = std::size_t(1) << 31;
  if (size < least || size >= kNegative) return isBroken();
  tooLong_ = tooLong_ || size > kLongestFrame;
  if (tooLong_ || size > left) {
    bytes_.SetPosition(start);
    return std::nullopt;
  }

  Frame frame;
  frame.packageID = bytes_.ReadU32();
  frame.seconds = bytes_.ReadI32();
  if (!ReadCode(bytes_, start + size, frame.code)) return isBroken();
  frame.payload = base::MakeRef<base::Bytes>(bytes_.ReadSpan(start + size - bytes_.position()));
  return frame;
}

void FrameCutter::Clear() {
  bytes_.Clear();
  tooLong_ = broken_ = false;
}

void WriteText(base::Bytes& payload, std::string_view text) {
  payload.Write(text.substr(0, text.find('\0')));
  payload.WriteU8(0);
}

std::optional<std::string> ReadText(base::Bytes& payload) {
  const auto rest = payload.span().subspan(payload.position());
  const auto end = std::find(rest.begin(), rest.end(), 0);
  if (end == rest.end()) return std::nullopt;
  std::string text = payload.ReadText(static_cast<std::size_t>(end - rest.begin()));
  payload.ReadU8();
  return text;
}

}  // namespace protocol
