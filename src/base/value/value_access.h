// value_access.h
// For the script interpreter alone, which works on values millions of times a second: reading and
// writing without the checks that `Value` makes. The caller has looked at the kind. And what values
// weigh, since scripts may hold only so much.
#pragma once

#include "base/properties/properties.h"
#include "base/value/value_node.h"

namespace base {

class ValueAccess {
 public:
  static double Number(const Value& value) { return value.cell_.as<double>(); }
  static bool Truth(const Value& value) { return value.cell_.as<bool>(); }
  static void SetNumber(Value& place, double number) {
    if (place.cell_.outside()) place = Value();
    place.cell_.Hold(Kind::Number, number);
  }
  static void SetBool(Value& place, bool truth) {
    if (place.cell_.outside()) place = Value();
    place.cell_ = {};
    place.cell_.Hold(Kind::Bool, truth);
  }
  // Frees what it holds, without more work when that is nothing.
  static void Free(Value& place) {
    if (place.cell_.outside()) {
      place = Value();
    } else {
      place.cell_.kind = Kind::None;
    }
  }
  // Gives back what it holds outside; a plain value may stay.
  static void Drop(Value& place) {
    if (place.cell_.outside()) place = Value();
  }
  static Host* HostOf(const Value& value) { return static_cast<Host*>(value.cell_.as<Counted*>()); }

  // The elements of a list or the values of a record.
  static std::vector<Value>& Items(const Value& container) {
    return container.cell_.as<Value::Node*>()->items;
  }

  // A record with the same keys, whose members are none.
  static Value RecordLike(const Value& record) {
    const Value::Node& like = *record.cell_.as<Value::Node*>();
    auto* node = new Value::Node;
    const Value made(Kind::Record, node);
    node->keys = like.keys;
    node->items.resize(like.items.size());
    return made;
  }

  // The member of a record, or null. `place` remembers where it stood last time.
  static Value* Member(const Value& record, const Value& key, std::uint32_t& place) {
    Value::Node& node = *record.cell_.as<Value::Node*>();
    if (place < node.items.size() && SameText(node.keys->texts()[place], key)) {
      return &node.items[place];
    }
    if (!node.keys) return nullptr;
    const std::size_t found = node.keys->Find(key.text());
    if (found == RecordKeys::kMissing) return nullptr;
    place = static_cast<std::uint32_t>(found);
    return &node.items[found];
  }
  // Changes whenever the record gets or loses a key; two records with one stamp have equal keys.
  static std::uint64_t KeysStamp(const Value& record) {
    const Value::Node& node = *record.cell_.as<Value::Node*>();
    return node.keys ? node.keys->stamp() : 0;
  }

  // Bytes that it takes outside of its own 16, about, and without those of its members. Texts and
  // keys that several hold weigh on each with a share.
  static std::size_t Weight(const Value& value);
  // Of a record; null when it has none.
  static const RecordKeys* Keys(const Value& record) {
    const Value::Node& node = *record.cell_.as<Value::Node*>();
    return node.keys ? &*node.keys : nullptr;
  }

  static bool SameText(const Value& a, const Value& b) {
    if (a.cell_.outside()) return a.text() == b.text();
    // As two words: compilers call a function for `memcmp`.
    std::uint64_t left[2], right[2];
    static_assert(sizeof left == sizeof a.cell_);
    std::memcpy(left, &a.cell_, sizeof left);
    std::memcpy(right, &b.cell_, sizeof right);
    return left[0] == right[0] && left[1] == right[1];
  }
};

}  // namespace base
