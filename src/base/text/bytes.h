// bytes.h
// A row of bytes with a read position, shared by reference. Numbers are big-endian unless the name
// says Le. Reading past the end throws DataError and leaves the position.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/events/error.h"
#include "base/life/ref.h"

namespace base {

class Bytes : public Counted {
 public:
  Bytes() = default;
  explicit Bytes(std::vector<std::uint8_t> data) : data_(std::move(data)) {}
  explicit Bytes(std::span<const std::uint8_t> data) : data_(data.begin(), data.end()) {}
  explicit Bytes(std::string_view text) : data_(text.begin(), text.end()) {}

  std::size_t size() const { return data_.size(); }
  const std::uint8_t* data() const { return data_.data(); }
  std::span<const std::uint8_t> span() const { return data_; }
  std::string_view view() const { return {reinterpret_cast<const char*>(data()), size()}; }
  std::vector<std::uint8_t>& vector() { return data_; }

  std::size_t position() const { return position_; }
  void SetPosition(std::size_t position);  // held at the end
  std::size_t left() const { return data_.size() - position_; }

  std::uint8_t ReadU8();
  std::int8_t ReadI8() { return static_cast<std::int8_t>(ReadU8()); }
  std::uint16_t ReadU16();
  std::uint32_t ReadU32();
  std::int32_t ReadI32() { return static_cast<std::int32_t>(ReadU32()); }
  float ReadF32();
  double ReadF64();
  std::uint16_t ReadLeU16();
  std::uint32_t ReadLeU32();
  float ReadLeF32();
  std::string ReadText(std::size_t bytes);  // UTF-8; broken bytes become U+FFFD
  std::string ReadText() { return ReadText(left()); }
  std::span<const std::uint8_t> ReadSpan(std::size_t bytes);

  // Writing appends at the end and leaves the read position.
  void WriteU8(std::uint8_t value) { data_.push_back(value); }
  void WriteU16(std::uint16_t value);
  void WriteU32(std::uint32_t value);
  void WriteF32(float value);
  void WriteF64(double value);
  void WriteLeU16(std::uint16_t value);
  void WriteLeU32(std::uint32_t value);
  void WriteLeF32(float value);
  void Write(std::span<const std::uint8_t> bytes);
  void Write(std::string_view text);

  void Clear();
  Ref<Bytes> Clone() const;  // position 0
  void Compact();            // drops what has been read

 private:
  std::vector<std::uint8_t> data_;
  std::size_t position_ = 0;
};

}  // namespace base
