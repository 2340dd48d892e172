/*
 * Reads, writes, tests, calls and lists members of a value by name. The kind of the value picks
 * the way: lists and records answer from their own entries, host objects through their properties
 * with the access `base::kScript`. CallMember starts from ReadMember, so a function stored as a
 * member comes before a host object's method. A `Value` copy of a container still reaches the same
 * container, and writing relies on that.
 */
#include "script/run/members.h"

#include "base/properties/properties.h"
#include "script/run/budget.h"

namespace script {
namespace {

using base::Kind;
using base::Value;

// A member's name as text.
class Word {
 public:
  // Text names are only borrowed, so a Word must not outlive its name. Other kinds are turned into
  // text in `made_`, which has to be declared before `text_`, because `text_` views it.
  explicit Word(const Value& name)
      : made_(name.isText() ? std::string() : name.toText()),
        text_(name.isText() ? name.text() : std::string_view(made_)) {}
  operator std::string_view() const { return text_; }
  bool operator==(std::string_view other) const { return text_ == other; }

 private:
  std::string made_;
  std::string_view text_;
};

base::Host* HostOf(const Value& value) { return value.host().get(); }

}  // namespace

Value ReadMember(const Value& object, const Value& name) {
  if (object.isList() && name.isNumber()) {
    // A number goes straight to the item without a detour through text. With 3 items, 2 gives the
    // last one; -1, 3, 1.5 and NaN give none.
    const double index = name.toNumber();
    const std::span<const Value> items = object.items();
    const bool inside = index >= 0 && index < static_cast<double>(items.size());
    return inside && index == std::floor(index) ? items[static_cast<std::size_t>(index)] : Value();
  }
  const Word word(name);
  switch (object.kind()) {
    case Kind::Record:
      return object[word];
    case Kind::List:
      return word == "length" ? Value(object.size()) : object[word];
    case Kind::Text:
      return word == "length" ? Value(object.size()) : Value();
    case Kind::Host:
      return HostOf(object)->GetProperty(word, base::kScript);
    default:
      return {};
  }
}

void WriteMember(const Value& object, const Value& name, const Value& value) {
  const Word word(name);
  bool written = false;
  Value place = object;
  if (object.isList() && word == "length") {
    // NaN fails both comparisons, so it is refused along with negative and too large lengths
    // before anything is resized.
    written = value.toNumber() >= 0 && value.toNumber() <= Budget::kLongestList;
    if (written) place.Resize(static_cast<std::size_t>(value.toInt()));
  } else if (object.isContainer()) {
    written = place.Set(word, value);
  } else if (object.kind() == Kind::Host) {
    written = HostOf(object)->SetProperty(word, value, base::kScript);
  }
  if (!written) throw ScriptError("cannot write " + name.toText() + " of " + object.toText());
}

bool HasMember(const Value& object, const Value& name) {
  const Word word(name);
  if (object.kind() == Kind::Host) return HostOf(object)->HasProperty(word, base::kScript);
  return object.isContainer() && object.has(word);
}

// An empty optional means nothing was called, which differs from a call that answered none.
std::optional<Value> CallMember(const Value& object, const Value& name,
                                std::span<const Value> arguments) {
  if (!object.isContainer() && object.kind() != Kind::Host) return std::nullopt;
  const Value member = ReadMember(object, name);
  if (member.kind() == Kind::Function) return member(arguments);
  if (object.kind() != Kind::Host) return std::nullopt;
  const Word word(name);
  const base::Property* row = HostOf(object)->Resolve(word, base::kScript);
  if (!row || !row->call) return std::nullopt;
  return HostOf(object)->CallMethod(word, arguments, base::kScript);
}

// Values without members give an empty list, not an error.
Value MemberNames(const Value& object) {
  Value names = Value::List();
  if (object.isContainer()) {
    for (const std::string& key : object.keys()) names.Push(key);
  } else if (object.kind() == Kind::Host) {
    for (const base::Name name : HostOf(object)->properties().names(base::kScript)) {
      names.Push(name.text());
    }
  }
  return names;
}

}  // namespace script
