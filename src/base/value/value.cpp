/*
 * Carries out the making, reading, writing, copying and comparing of values. Numbers and short
 * texts stand in the value's own cell; long texts, lists, records and objects stand outside and
 * are counted by Keep and Drop. Lists and records use the same node, but a record also has keys,
 * and item i belongs to key i, so a write that adds or removes a member must change both. Reads
 * answer none for a missing step; Set, Push and Remove answer false where the kind does not fit.
 */
#include "base/value/value.h"

#include <limits>
#include <new>
#include <unordered_map>

#include "base/properties/properties.h"
#include "base/text/bytes.h"
#include "base/text/text.h"
#include "base/value/value_access.h"

namespace base {
namespace {

constexpr std::size_t kMostElements = 1'000'000;

// "0", "12", not "01": the place in a list, or past every end.
std::size_t IndexOf(std::string_view key) {
  constexpr auto none = std::numeric_limits<std::size_t>::max();
  // Nine digits at most keep the number at or below 999,999,999, so it cannot overflow; the answer
  // for other keys is larger than a list can be.
  if (key.empty() || key.size() > 9 || (key[0] == '0' && key.size() > 1)) return none;
  std::size_t index = 0;
  for (const char digit : key) {
    if (digit < '0' || digit > '9') return none;
    index = index * 10 + static_cast<std::size_t>(digit - '0');
  }
  return index;
}

class NativeFunction : public Function {
 public:
  explicit NativeFunction(std::function<Value(std::span<const Value>)> call)
      : call_(std::move(call)) {}
  Value Call(std::span<const Value> arguments) override {
    return call_ ? call_(arguments) : Value();
  }

 private:
  std::function<Value(std::span<const Value>)> call_;
};

}  // namespace

// The head of a long text; the letters follow it in the same piece of memory, without a closing
// zero. `users` is a plain count, and `size` must not exceed `room`.
struct Value::LongText {
  std::uint32_t users;
  std::uint32_t size;
  std::uint32_t room;       // for texts that grow
  std::uint32_t units = 0;  // UTF-16 units, once somebody has asked

  char* letters() { return reinterpret_cast<char*>(this + 1); }

  static LongText* Make(std::string_view text, std::size_t room) {
    if (room > std::numeric_limits<std::uint32_t>::max()) {
      throw std::length_error("a text of more than 4 GiB");
    }
    void* place = ::operator new(sizeof(LongText) + room);
    auto* made = new (place)
        LongText{1, static_cast<std::uint32_t>(text.size()), static_cast<std::uint32_t>(room)};
    std::memcpy(made->letters(), text.data(), text.size());
    return made;
  }
};

// Making values.

Value::Value(std::nullptr_t) { cell_.kind = Kind::Null; }

Value::Value(std::string_view text) {
  if (text.size() > sizeof cell_.bytes) {
    cell_.Hold(Kind::Text, LongText::Make(text, text.size()));
    return;
  }
  cell_.kind = Kind::Text;
  cell_.length = static_cast<std::uint8_t>(text.size());
  std::copy(text.begin(), text.end(), cell_.bytes);
}

Value::Value(const Ref<Bytes>& bytes) { HoldObject(Kind::Bytes, bytes.get()); }
Value::Value(const Ref<Function>& function) { HoldObject(Kind::Function, function.get()); }
Value::Value(const Ref<Host>& host) { HoldObject(Kind::Host, host.get()); }

// An empty Ref becomes null. Otherwise Keep adds a count for this value, as the caller's Ref keeps
// its own.
void Value::HoldObject(Kind kind, Counted* object) {
  if (!object) {
    cell_.kind = Kind::Null;
    return;
  }
  cell_.Hold(kind, object);
  Keep();
}

Value Value::List(std::initializer_list<Value> items) { return ListOf(items); }

Value Value::ListOf(std::vector<Value> items) {
  auto* node = new Node;
  node->items = std::move(items);
  return Value(Kind::List, node);
}

Value Value::Record(std::initializer_list<std::pair<std::string_view, Value>> members) {
  Value record(Kind::Record, new Node);
  // Set keeps the first place of a repeated key and its last value: a = 1, b = 2, a = 3 gives a =
  // 3, then b = 2.
  for (const auto& [key, value] : members) record.Set(key, value);
  return record;
}

Value Value::FunctionOf(std::function<Value(std::span<const Value>)> function) {
  return Ref<Function>(MakeRef<NativeFunction>(std::move(function)));
}

const Value& Value::None() {
  static const Value none;
  return none;
}

// Counting what stands outside.

void Value::Keep() {
  // Only for values that stand outside: with a short text, the letters in the cell would be taken
  // for a pointer.
  if (isContainer()) {
    ++cell_.as<Node*>()->users;
  } else if (isText()) {
    ++cell_.as<LongText*>()->users;
  } else {
    new (cell_.bytes) Ref<Counted>(cell_.as<Counted*>());  // counts; Drop adopts it again
  }
}

void Value::Drop() {
  if (isContainer()) {
    Node* node = cell_.as<Node*>();
    if (--node->users == 0) FreeNode(node);
  } else if (isText()) {
    auto* text = cell_.as<LongText*>();
    if (--text->users == 0) ::operator delete(text);
  } else {
    // The temporary takes over the count that Keep made and gives it back at the end of the
    // statement.
    Ref<Counted>::Adopt(cell_.as<Counted*>());
  }
}

// A container met while another is being freed waits in a row, so that a deep tree takes no stack.
void Value::FreeNode(Node* node) {
  thread_local Node* waiting = nullptr;
  thread_local bool busy = false;
  node->nextFreed = std::exchange(waiting, node);
  // Deleting a list drops its members, which may lead back here; the inner call only queues its
  // node, and the loop of the outermost call deletes it.
  if (busy) return;
  busy = true;
  while (waiting) delete std::exchange(waiting, waiting->nextFreed);
  busy = false;
}

// Reading.

std::string_view Value::longText() const {
  auto* text = cell_.as<LongText*>();
  return {text->letters(), text->size};
}

const Value& Value::operator[](std::string_view key) const {
  const Node* here = node();
  if (!here) return None();
  const std::size_t place = isList()     ? IndexOf(key)
                            : here->keys ? here->keys->Find(key)
                                         : RecordKeys::kMissing;
  // IndexOf and Find both answer the largest size_t for a miss, so this one comparison covers
  // missing keys and places past the end.
  return place < here->items.size() ? here->items[place] : None();
}

const Value& Value::at(double index) const {
  if (isRecord()) return (*this)[NumberToText(index)];
  // Written so that NaN fails too. The end is then compared as a double, because casting a number
  // that is too large is undefined.
  if (!isList() || !(index >= 0)) return None();
  const std::vector<Value>& items = node()->items;
  return index < static_cast<double>(items.size()) ? items[static_cast<std::size_t>(index)]
                                                   : None();
}

bool Value::has(std::string_view key) const { return !(*this)[key].isNone(); }

std::size_t Value::size() const {
  if (isText()) {
    if (!cell_.outside()) return Utf16Length(text());
    std::uint32_t& units = cell_.as<LongText*>()->units;
    // Counted once and kept with the letters, so holders that share the text share the result; 0
    // stands for not yet counted.
    if (units == 0) units = static_cast<std::uint32_t>(Utf16Length(text()));
    return units;
  }
  if (kind() == Kind::Bytes) return bytes()->size();
  return items().size();
}

std::vector<std::string> Value::keys() const {
  std::vector<std::string> keys;
  keys.reserve(items().size());
  for (const Entry entry : entries()) keys.emplace_back(entry.key);
  if (!isList()) return keys;
  for (std::size_t i = 0; i < items().size(); ++i) keys.push_back(std::to_string(i));
  return keys;
}

std::span<const Value> Value::items() const {
  const Node* here = node();
  return here ? std::span<const Value>(here->items) : std::span<const Value>();
}

Value::Entries Value::entries() const {
  // A record without members may have no keys at all, so this test must come before they are used.
  if (!isRecord() || items().empty()) return {};
  return {node()->keys->texts(), items()};
}

Ref<Bytes> Value::bytes() const {
  if (kind() != Kind::Bytes) return nullptr;
  return Ref<Bytes>(static_cast<Bytes*>(cell_.as<Counted*>()));
}

Ref<Function> Value::function() const {
  if (kind() != Kind::Function) return nullptr;
  return Ref<Function>(static_cast<Function*>(cell_.as<Counted*>()));
}

Ref<Host> Value::host() const {
  if (kind() != Kind::Host) return nullptr;
  return Ref<Host>(static_cast<Host*>(cell_.as<Counted*>()));
}

Value Value::operator()(std::span<const Value> arguments) const {
  // This Ref keeps the function alive even if the call replaces the value it came from.
  const Ref<Function> callee = function();
  return callee ? callee->Call(arguments) : Value();
}

// Writing. A value that is replaced goes last: freeing it may run code that looks at this tree.

bool Value::Set(std::string_view key, Value value) {
  if (isList()) {
    const std::size_t index = IndexOf(key);
    return index < kMostElements && SetAt(static_cast<double>(index), std::move(value));
  }
  if (!isRecord()) return false;
  Node& here = *node();
  const std::size_t place = here.keys ? here.keys->Find(key) : RecordKeys::kMissing;
  if (place != RecordKeys::kMissing) {
    std::swap(here.items[place], value);
    return true;
  }
  here.items.push_back(std::move(value));
  // Own first copies keys that other records share, so only this record gains the member.
  here.keys.Own().Add(key);
  return true;
}

bool Value::SetAt(double index, Value value) {
  if (isRecord()) return Set(NumberToText(index), std::move(value));
  if (!isList() || !(index >= 0 && index < kMostElements)) return false;
  std::vector<Value>& items = node()->items;
  const auto place = static_cast<std::size_t>(index);
  // Writing place 5 of a list of 2 makes it 6 long, with none at 2, 3 and 4.
  if (place >= items.size()) items.resize(place + 1);
  std::swap(items[place], value);
  return true;
}

bool Value::Append(std::string_view more) {
  if (!isText()) return false;
  const std::size_t size = text().size() + more.size();
  if (size <= sizeof cell_.bytes) {
    *this = std::string(text()).append(more);
    return true;
  }
  LongText* own = cell_.outside() ? cell_.as<LongText*>() : nullptr;
  // A counted text stays counted, unless its last character is only now complete.
  const bool counted = own && own->units > 0 && (more.empty() || (more[0] & 0xC0) != 0x80);
  const std::size_t units = counted ? own->units + Utf16Length(more) : 0;
  Value grown;
  // Grows in place only when nobody else holds the text and the room suffices. Otherwise new
  // storage gets half as much again: 100 bytes get room for 150.
  if (!own || own->users > 1 || size > own->room) {
    own = LongText::Make(text(), size + size / 2);
    grown.cell_.Hold(Kind::Text, own);
  }
  // `more` may be part of this very text: old letters that are being replaced stay until the swap
  // below hands them to `grown`, which drops them on leaving.
  std::memcpy(own->letters() + own->size, more.data(), more.size());
  own->size = static_cast<std::uint32_t>(size);
  own->units = static_cast<std::uint32_t>(units);
  if (!grown.isNone()) std::swap(cell_, grown.cell_);
  return true;
}

bool Value::Push(Value value) {
  if (!isList()) return false;
  node()->items.push_back(std::move(value));
  return true;
}

bool Value::Remove(std::string_view key) {
  if (!isContainer()) return false;
  Node& here = *node();
  const std::size_t place = isList()    ? IndexOf(key)
                            : here.keys ? here.keys->Find(key)
                                        : RecordKeys::kMissing;
  if (place >= here.items.size()) return false;
  // Held until the return, so that code run by its destruction finds items and keys of equal
  // length again.
  const Value removed = std::move(here.items[place]);
  here.items.erase(here.items.begin() + static_cast<std::ptrdiff_t>(place));
  if (isRecord()) here.keys.Own().Remove(place);
  return true;
}

void Value::Clear() {
  if (!isContainer()) return;
  const std::vector<Value> removed = std::exchange(node()->items, {});
  node()->keys = {};
}

void Value::Resize(std::size_t size) {
  if (isList()) node()->items.resize(std::min(size, kMostElements));
}

Value Value::Clone() const {
  struct Copied {
    const Node* from;
    Node* to;
  };
  // A row of open work instead of recursion, so a deep tree takes no stack.
  std::vector<Copied> open;                    // containers whose members are still to be copied
  std::unordered_map<const void*, Value> met;  // what more than one holder shares
  const auto copy = [&](const Value& value) -> Value {
    if (value.isText()) return value.text();
    if (value.kind() == Kind::Bytes) {
      Value& known = met[value.bytes().get()];
      if (known.isNone()) known = value.bytes()->Clone();
      return known;
    }
    const Node* from = value.node();
    if (!from) return value;
    const bool shared = from->users > 1;
    if (shared) {
      if (const auto known = met.find(from); known != met.end()) return known->second;
    }
    auto* to = new Node;
    const Value made(value.kind(), to);
    // Noted before its members are copied, so a list that contains itself finds its own copy and
    // the loop ends.
    if (shared) met.emplace(from, made);
    open.push_back({from, to});
    return made;
  };

  const Value result = copy(*this);
  while (!open.empty()) {
    const auto [from, to] = open.back();
    open.pop_back();
    // Copy and original share the keys until one of them changes its own.
    to->keys = from->keys;
    to->items.reserve(from->items.size());
    for (const Value& item : from->items) to->items.push_back(copy(item));
  }
  return result;
}

bool Value::same(const Value& other) const {
  if (kind() != other.kind()) return false;
  switch (kind()) {
    case Kind::None:
    case Kind::Null:
      return true;
    case Kind::Bool:
      return cell_.as<bool>() == other.cell_.as<bool>();
    case Kind::Number:
      // NaN differs from itself here, while 0 and -0 count as the same.
      return cell_.as<double>() == other.cell_.as<double>();
    case Kind::Text:
      return text() == other.text();
    default:
      return identity() == other.identity();
  }
}

const void* Value::identity() const {
  return cell_.outside() && !isText() ? cell_.as<const void*>() : nullptr;
}

std::size_t Value::holders() const { return isContainer() ? node()->users : 0; }

std::size_t ValueAccess::Weight(const Value& value) {
  constexpr std::size_t kPlace = 16;  // what the memory itself keeps of each piece
  if (!value.cell_.outside()) return 0;
  if (value.isText()) {
    const auto* text = value.cell_.as<Value::LongText*>();
    // Each holder bears an equal part: room for 150 with 3 holders gives (16 + 16 + 150) / 3 = 60.
    return (kPlace + sizeof *text + text->room) / text->users;
  }
  if (!value.isContainer()) return 0;
  const Value::Node& node = *value.node();
  const std::size_t items = node.items.capacity() * sizeof(Value);
  const std::size_t keys = node.keys ? node.keys->weight() / node.keys->users() : 0;
  // Two pieces of memory, the node and its items. What the members themselves hold outside is not
  // included.
  return 2 * kPlace + sizeof node + items + keys;
}

}  // namespace base
