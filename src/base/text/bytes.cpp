/*
 * Reads and writes numbers and text in a growing vector of bytes, independent of the byte order of
 * the machine. The reads all go through ReadSpan, the one place that checks the length and moves
 * the position; the helpers then assemble the value by shifting. Writes split a value into single
 * bytes and append them. Floating-point numbers travel as the integer with the same bits.
 */
#include "base/text/bytes.h"

#include <algorithm>
#include <bit>

#include "base/text/text.h"

namespace base {
namespace {

template <class T>
T BigEndian(std::span<const std::uint8_t> bytes) {
  T value = 0;
  // The bytes 12 34 (hex) give first 0x12, then 0x1234. The cast is there because the shift of a
  // narrow type is done in int.
  for (const std::uint8_t byte : bytes) value = static_cast<T>(value << 8 | byte);
  return value;
}

template <class T>
T LittleEndian(std::span<const std::uint8_t> bytes) {
  T value = 0;
  // Runs from the last byte to the first; testing before the decrement keeps the unsigned index
  // from wrapping at 0.
  for (std::size_t i = bytes.size(); i-- > 0;) value = static_cast<T>(value << 8 | bytes[i]);
  return value;
}

}  // namespace

void Bytes::SetPosition(std::size_t position) { position_ = std::min(position, size()); }

std::span<const std::uint8_t> Bytes::ReadSpan(std::size_t bytes) {
  // Comparing with left() avoids a sum of position and length that could overflow. The returned
  // span points into `data_`, so a later write, Clear or Compact may invalidate it.
  if (bytes > left()) throw DataError("the data ends too early");
  const auto read = span().subspan(position_, bytes);
  position_ += bytes;
  return read;
}

std::uint8_t Bytes::ReadU8() { return ReadSpan(1)[0]; }
std::uint16_t Bytes::ReadU16() { return BigEndian<std::uint16_t>(ReadSpan(2)); }
std::uint32_t Bytes::ReadU32() { return BigEndian<std::uint32_t>(ReadSpan(4)); }
float Bytes::ReadF32() { return std::bit_cast<float>(ReadU32()); }
double Bytes::ReadF64() { return std::bit_cast<double>(BigEndian<std::uint64_t>(ReadSpan(8))); }
std::uint16_t Bytes::ReadLeU16() { return LittleEndian<std::uint16_t>(ReadSpan(2)); }
std::uint32_t Bytes::ReadLeU32() { return LittleEndian<std::uint32_t>(ReadSpan(4)); }
float Bytes::ReadLeF32() { return std::bit_cast<float>(ReadLeU32()); }

std::string Bytes::ReadText(std::size_t bytes) {
  const auto read = ReadSpan(bytes);
  return CleanUtf8({reinterpret_cast<const char*>(read.data()), read.size()});
}

void Bytes::WriteU16(std::uint16_t value) {
  WriteU8(static_cast<std::uint8_t>(value >> 8));
  WriteU8(static_cast<std::uint8_t>(value));
}

void Bytes::WriteU32(std::uint32_t value) {
  WriteU16(static_cast<std::uint16_t>(value >> 16));
  WriteU16(static_cast<std::uint16_t>(value));
}

void Bytes::WriteF32(float value) { WriteU32(std::bit_cast<std::uint32_t>(value)); }

void Bytes::WriteF64(double value) {
  const auto bits = std::bit_cast<std::uint64_t>(value);
  // The high half goes first to keep the whole big-endian: 1.0 is written as 3F F0 and six zero
  // bytes.
  WriteU32(static_cast<std::uint32_t>(bits >> 32));
  WriteU32(static_cast<std::uint32_t>(bits));
}

void Bytes::WriteLeU16(std::uint16_t value) {
  WriteU8(static_cast<std::uint8_t>(value));
  WriteU8(static_cast<std::uint8_t>(value >> 8));
}

void Bytes::WriteLeU32(std::uint32_t value) {
  WriteLeU16(static_cast<std::uint16_t>(value));
  WriteLeU16(static_cast<std::uint16_t>(value >> 16));
}

void Bytes::WriteLeF32(float value) { WriteLeU32(std::bit_cast<std::uint32_t>(value)); }

void Bytes::Write(std::span<const std::uint8_t> bytes) {
  // vector::insert does not accept a range of the vector itself, so `bytes` must not come from
  // this object's own span.
  data_.insert(data_.end(), bytes.begin(), bytes.end());
}
void Bytes::Write(std::string_view text) { data_.insert(data_.end(), text.begin(), text.end()); }

void Bytes::Clear() {
  data_.clear();
  position_ = 0;
}

Ref<Bytes> Bytes::Clone() const { return MakeRef<Bytes>(data_); }

void Bytes::Compact() {
  data_.erase(data_.begin(), data_.begin() + static_cast<std::ptrdiff_t>(position_));
  // The unread bytes have moved to the front: of 10 bytes with position 4, 6 remain and reading
  // goes on at 0.
  position_ = 0;
}

}  // namespace base
