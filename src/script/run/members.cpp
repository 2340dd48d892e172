#include "script/run/members.h"

#include "base/properties/properties.h"
#include "script/run/budget.h"

namespace script {
namespace {

using base::Kind;
using base::Value;

base::Host* HostOf(const Value& value) { return value.host().get(); }

}  // namespace

Value ReadMember(const Value& object, const Value& name) {
  switch (object.kind()) {
    case Kind::Record:
      return name.isText() ? object[name.text()] : object[name.toText()];
    case Kind::List:
      if (name.isNumber()) {
        const double index = name.toNumber();
        return index == std::floor(index) ? object[static_cast<std::int64_t>(index)] : Value();
      }
      if (name.toText() == "length") return object.size();
      return object[name.toText()];
    case Kind::Text:
      return name.toText() == "length" ? Value(object.size()) : Value();
    case Kind::Host:
      return HostOf(object)->GetProperty(name.toText(), base::kScript);
    default:
      return {};
  }
}

void WriteMember(const Value& object, const Value& name, const Value& value) {
  bool written = false;
  Value place = object;
  if (object.isList()) {
    if (name.toText() == "length") {
      written = value.toNumber() >= 0 && value.toNumber() <= Budget::kLongestList;
      if (written) place.Resize(static_cast<std::size_t>(value.toInt()));
    } else {
      written = place.Set(name.toText(), value);
    }
  } else if (object.isRecord()) {
    written = place.Set(name.isText() ? std::string(name.text()) : name.toText(), value);
  } else if (object.kind() == Kind::Host) {
    written = HostOf(object)->SetProperty(name.toText(), value, base::kScript);
  }
  if (!written) throw ScriptError("cannot write " + name.toText() + " of " + object.toText());
}

bool HasMember(const Value& object, const Value& name) {
  if (object.kind() == Kind::Host) {
    return HostOf(object)->HasProperty(name.toText(), base::kScript);
  }
  return object.isContainer() && object.has(name.toText());
}

std::optional<Value> CallMember(const Value& object, const Value& name,
                                std::span<const Value> arguments) {
  const Value member = ReadMember(object, name);
  if (member.kind() == Kind::Function) return member(arguments);
  if (object.kind() != Kind::Host) return std::nullopt;
  const std::string word = name.toText();
  const base::Property* row = HostOf(object)->Resolve(word, base::kScript);
  if (!row || !row->call) return std::nullopt;
  return HostOf(object)->CallMethod(word, arguments, base::kScript);
}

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
