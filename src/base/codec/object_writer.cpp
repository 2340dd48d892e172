#include <algorithm>
#include <array>
#include <cmath>
#include <unordered_map>

#include "base/codec/object_codec.h"
#include "base/codec/object_marker.h"

namespace base {
namespace {

constexpr double kIntegerEnd = 1 << 28;
constexpr std::size_t kLongest = 1 << 28;  // more than that no length can say

class ObjectWriter {
 public:
  // False for a tree that is too deep or contains itself.
  bool Write(const Value& value) {
    switch (value.kind()) {
      case Kind::None:
        Put(Marker::None);
        return true;
      case Kind::Bool:
        Put(value.toBool() ? Marker::True : Marker::False);
        return true;
      case Kind::Number:
        WriteNumber(value.toNumber());
        return true;
      case Kind::Text:
        Put(Marker::Text);
        WriteText(value.text());
        return true;
      case Kind::Bytes:
        return WriteBytes(value);
      case Kind::List:
        return WriteList(value);
      case Kind::Record:
        return WriteRecord(value);
      default:
        Put(Marker::Null);
        return true;
    }
  }

  Bytes& bytes() { return bytes_; }

 private:
  void Put(Marker marker) { bytes_.WriteU8(static_cast<std::uint8_t>(marker)); }

  void WriteU29(std::uint32_t number) {
    if (number >= 1 << 21) {
      for (const int shift : {22, 15, 8}) Put7(number >> shift);
      return bytes_.WriteU8(static_cast<std::uint8_t>(number));
    }
    if (number >= 1 << 14) Put7(number >> 14);
    if (number >= 1 << 7) Put7(number >> 7);
    bytes_.WriteU8(number & 0x7F);
  }
  void Put7(std::uint32_t bits) { bytes_.WriteU8(static_cast<std::uint8_t>(bits | 0x80)); }

  void WriteNumber(double number) {
    const bool whole = std::trunc(number) == number && number >= -kIntegerEnd &&
                       number < kIntegerEnd && !(number == 0 && std::signbit(number));
    if (whole) {
      Put(Marker::Integer);
      return WriteU29(static_cast<std::uint32_t>(static_cast<std::int32_t>(number)) & 0x1FFFFFFF);
    }
    Put(Marker::Real);
    bytes_.WriteF64(number);
  }

  // Gives its place among the texts. The empty text has none.
  std::uint32_t WriteText(std::string_view text) {
    if (text.empty()) {
      WriteU29(1);
      return 0;
    }
    const auto [known, isNew] = texts_.emplace(text, static_cast<std::uint32_t>(texts_.size()));
    if (!isNew) {
      WriteU29(known->second * 2);
    } else {
      WriteU29(static_cast<std::uint32_t>(text.size()) * 2 + 1);
      bytes_.Write(text);
    }
    return known->second;
  }

  // The rows of a table share their keys, so most keys are known by their address.
  void WriteKey(std::string_view key) {
    KnownKey& slot =
        keys_[reinterpret_cast<std::uintptr_t>(key.data()) / sizeof(Value) % keys_.size()];
    if (slot.text == key.data()) return WriteU29(slot.place * 2);
    slot = {key.data(), WriteText(key)};
  }

  // Writes one list, record or bytes: a reference when it stands earlier already, else what `write`
  // writes.
  template <class Write>
  bool WriteNode(Marker marker, const Value& node, Write write) {
    Put(marker);
    if (node.holders() != 1) {  // else nobody can refer to it
      const auto [known, isNew] = nodes_.emplace(node.identity(), count_);
      if (!isNew) {
        WriteU29(known->second * 2);
        return std::find(open_.begin(), open_.end(), node.identity()) == open_.end();
      }
    }
    ++count_;
    if (open_.size() == kDeepestObject) return false;
    open_.push_back(node.identity());
    const bool whole = write();
    open_.pop_back();
    return whole;
  }

  bool WriteBytes(const Value& value) {
    return WriteNode(Marker::Bytes, value, [&] {
      const Ref<Bytes> bytes = value.bytes();
      WriteU29(static_cast<std::uint32_t>(bytes->size()) * 2 + 1);
      bytes_.Write(bytes->span());
      return true;
    });
  }

  bool WriteList(const Value& list) {
    return WriteNode(Marker::List, list, [&] {
      WriteU29(static_cast<std::uint32_t>(list.size()) * 2 + 1);
      WriteText("");  // no named members
      return std::all_of(list.items().begin(), list.items().end(),
                         [&](const Value& item) { return Write(item); });
    });
  }

  bool WriteRecord(const Value& record) {
    return WriteNode(Marker::Record, record, [&] {
      WriteShape();
      for (const auto& [key, value] : record.entries()) {
        if (key.empty()) continue;
        WriteKey(key);
        if (!Write(value)) return false;
      }
      WriteText("");  // the end
      return true;
    });
  }

  // All records are of the one shape without class and fixed members.
  void WriteShape() {
    constexpr std::uint32_t kNewOpenShape = 11, kFirstShape = 1;
    if (std::exchange(shapeWritten_, true)) return WriteU29(kFirstShape);
    WriteU29(kNewOpenShape);
    WriteText("");  // no class
  }

  struct KnownKey {
    const char* text = nullptr;
    std::uint32_t place = 0;
  };

  Bytes bytes_;
  bool shapeWritten_ = false;
  std::vector<const void*> open_;  // the nodes around the one being written
  std::uint32_t count_ = 0;        // of nodes so far
  std::unordered_map<std::string_view, std::uint32_t> texts_;
  std::unordered_map<const void*, std::uint32_t> nodes_;
  std::array<KnownKey, 1024> keys_;
};

}  // namespace

Ref<Bytes> WriteObject(const Value& value) {
  ObjectWriter writer;
  if (!writer.Write(value) || writer.bytes().size() >= kLongest) return nullptr;
  return MakeRef<Bytes>(std::move(writer.bytes().vector()));
}

}  // namespace base
