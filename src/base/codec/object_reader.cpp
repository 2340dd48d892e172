#include <bit>

#include "base/codec/json.h"
#include "base/codec/node_limit.h"
#include "base/codec/object_codec.h"
#include "base/codec/object_marker.h"
#include "base/events/error.h"
#include "base/text/text.h"
#include "base/value/record_keys.h"

namespace base {
namespace {

[[noreturn]] void Fail(const char* why) { throw DataError(why); }

class ObjectReader {
 public:
  explicit ObjectReader(std::span<const std::uint8_t> bytes) : bytes_(bytes) {}

  Value Read() {
    Count();
    switch (static_cast<Marker>(Byte())) {
      case Marker::None:
        return {};
      case Marker::Null:
        return nullptr;
      case Marker::False:
        return false;
      case Marker::True:
        return true;
      case Marker::Integer:
        return static_cast<std::int32_t>(ReadU29() << 3) >> 3;
      case Marker::Real:
        return ReadReal();
      case Marker::Text:
        return ReadText();
      case Marker::XmlDocument:
      case Marker::Xml:
        return ReadNode([&](std::uint32_t size) { return Value(Utf8(Take(size))); });
      case Marker::Date:
        return ReadNode([&](std::uint32_t) { return Value(ReadReal()); });
      case Marker::List:
        return ReadNode([&](std::uint32_t size) { return ReadList(size); });
      case Marker::Record:
        return ReadNode([&](std::uint32_t head) { return ReadMembers(ReadShape(head)); });
      case Marker::Bytes:
        return ReadNode([&](std::uint32_t size) { return Value(MakeRef<Bytes>(Take(size))); });
      case Marker::IntVector:
        return ReadVector(4, [&] { return static_cast<std::int32_t>(ReadWord()); });
      case Marker::UintVector:
        return ReadVector(4, [&] { return ReadWord(); });
      case Marker::RealVector:
        return ReadVector(8, [&] { return ReadReal(); });
      case Marker::ObjectVector:
        return ReadObjectVector();
      case Marker::Dictionary:
        return ReadDictionary();
    }
    Fail("an unknown marker");
  }

 private:
  void Count(std::size_t more = 1) {
    made_ += more;
    if (made_ > kMostNodes) Fail("too many values");
  }

  // The keys of records that follow each other.
  struct Shape {
    std::vector<Value> fixed;
    bool open = false;
  };

  std::span<const std::uint8_t> Take(std::size_t size) {
    if (size > bytes_.size()) Fail("the data ends too early");
    const auto taken = bytes_.first(size);
    bytes_ = bytes_.subspan(size);
    return taken;
  }
  std::uint8_t Byte() { return Take(1)[0]; }

  std::uint32_t ReadU29() {
    std::uint32_t number = 0;
    for (int i = 0; i < 3; ++i) {
      const std::uint32_t byte = Byte();
      number = number << 7 | (byte & 0x7F);
      if (byte < 0x80) return number;
    }
    return number << 8 | Byte();
  }

  std::uint32_t ReadWord() {
    std::uint32_t word = 0;
    for (const std::uint8_t byte : Take(4)) word = word << 8 | byte;
    return word;
  }
  double ReadReal() {
    const std::uint64_t high = ReadWord();
    return std::bit_cast<double>(high << 32 | ReadWord());
  }

  static Value Utf8(std::span<const std::uint8_t> bytes) {
    const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    return IsUtf8(text) ? Value(text) : Value(CleanUtf8(text));
  }

  Value ReadText() {
    const std::uint32_t head = ReadU29();
    if (!(head & 1)) {
      if (head / 2 >= texts_.size()) Fail("a text that was not there");
      return texts_[head / 2];
    }
    Value text = Utf8(Take(head / 2));
    if (head / 2 > 0) texts_.push_back(text);
    return text;
  }

  // Something that later parts may refer back to. `read` gets the number in its head. What is not
  // finished yet cannot be meant: no tree contains itself.
  template <class Read>
  Value ReadNode(Read read) {
    const std::uint32_t head = ReadU29();
    if (!(head & 1)) return Earlier(head / 2);
    if (++depth_ > kDeepestObject) Fail("too deep");
    const std::size_t index = nodes_.size();
    nodes_.emplace_back();
    Value node = read(head / 2);
    nodes_[index] = node;
    --depth_;
    return node;
  }

  Value Earlier(std::size_t index) const {
    if (index >= nodes_.size() || nodes_[index].isNone()) Fail("a node that was not there");
    return nodes_[index];
  }

  void Expect(std::size_t count, std::size_t bytesEach) const {
    if (count > bytes_.size() / bytesEach) Fail("more elements than bytes");
  }

  template <class Element>
  Value ReadElements(std::size_t count, Element element) {
    const std::size_t first = open_.size();
    for (std::size_t i = 0; i < count; ++i) open_.push_back(element());
    return Close(first, [](std::span<Value> items) { return KeyPool::List(items); });
  }

  // Ends the list or record whose members stand in `open_` from `first` on.
  template <class Make>
  Value Close(std::size_t first, Make make) {
    Value made = make(std::span(open_).subspan(first));
    open_.resize(first);
    return made;
  }

  Value ReadList(std::uint32_t count) {
    Expect(count, 1);
    Value key = ReadText();
    if (key.text().empty()) return ReadElements(count, [&] { return Read(); });
    Count(count);
    Value record = Value::Record();
    for (std::uint32_t i = 0; i < count; ++i) record.Set(i, nullptr);  // they come first
    for (; !key.text().empty(); key = ReadText()) record.Set(key.text(), Read());
    for (std::uint32_t i = 0; i < count; ++i) record.Set(i, Read());
    return record;
  }

  template <class Element>
  Value ReadVector(std::size_t bytesEach, Element element) {
    return ReadNode([&](std::uint32_t count) {
      Byte();  // whether its length is fixed
      Expect(count, bytesEach);
      Count(count);
      return ReadElements(count, element);
    });
  }

  Value ReadObjectVector() {
    return ReadNode([&](std::uint32_t count) {
      Byte();
      ReadText();  // the class of its elements
      Expect(count, 1);
      return ReadElements(count, [&] { return Read(); });
    });
  }

  Value ReadDictionary() {
    return ReadNode([&](std::uint32_t count) {
      Byte();  // whether its keys are weak
      Expect(count, 2);
      Value record = Value::Record();
      for (std::uint32_t i = 0; i < count; ++i) {
        const Value key = Read();
        if (key.kind() > Kind::Text) Fail("a key that is no text");
        record.Set(key.toText(), Read());
      }
      return record;
    });
  }

  // Gives its place among the shapes: of an earlier one, or of one that follows here.
  std::size_t ReadShape(std::uint32_t head) {
    if (!(head & 1)) {
      if (head / 2 >= shapes_.size()) Fail("a class that was not there");
      return head / 2;
    }
    if (head & 2) Fail("a class with a form of its own");
    Shape shape;
    shape.open = head & 4;
    ReadText();  // the name of the class
    const std::uint32_t fixed = head / 8;
    Expect(fixed, 1);
    Count(fixed);
    for (std::uint32_t i = 0; i < fixed; ++i) shape.fixed.push_back(ReadText());
    shapes_.push_back(std::move(shape));
    return shapes_.size() - 1;
  }

  Value ReadMembers(std::size_t shape) {
    const std::size_t first = open_.size();
    KeyPool::Row row(keys_);
    for (std::size_t i = 0; i < shapes_[shape].fixed.size(); ++i) {
      ReadMember(row, first, shapes_[shape].fixed[i]);
    }
    if (shapes_[shape].open) {
      for (Value key = ReadText(); !key.text().empty(); key = ReadText()) {
        ReadMember(row, first, key);
      }
    }
    return Close(first, [&](std::span<Value> members) { return row.Finish(members); });
  }

  void ReadMember(KeyPool::Row& row, std::size_t first, const Value& key) {
    const std::size_t place = first + row.Place(key.text());
    if (place == open_.size()) open_.emplace_back();
    Value value = Read();
    open_[place] = std::move(value);
  }

  std::span<const std::uint8_t> bytes_;
  int depth_ = 0;
  std::size_t made_ = 0;
  std::vector<Value> open_;  // members of the lists and records that are still being read
  KeyPool keys_;
  // What later parts may refer back to.
  std::vector<Value> texts_;
  std::vector<Value> nodes_;
  std::vector<Shape> shapes_;
};

}  // namespace

Value ReadObject(const Bytes& bytes, std::size_t at) {
  if (at > bytes.size()) return {};
  try {
    return ObjectReader(bytes.span().subspan(at)).Read();
  } catch (const DataError&) {
    return {};
  }
}

Value DecodeTable(const Bytes& bytes) {
  if (Value table = ReadObject(bytes); table.isContainer()) return table;
  Value table = ParseJson(bytes.view());
  return table.isContainer() ? table : Value();
}

}  // namespace base
