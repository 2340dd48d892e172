/*
 * Finds members of an object by name and follows dotted names across values and other objects.
 * Each call by name resolves its first part in the object's PropertyTable, with the caller's
 * reach, and then uses the function pointers of that row. When a step lands on another Host, the
 * work is handed to that object's own methods with the same reach, so its table decides what is
 * visible there.
 */
#include "base/properties/properties.h"

#include "base/properties/properties_builder.h"

namespace base {
namespace {

constexpr std::size_t kMostArguments = 16;

// "totalData.playerControlMove": a property and, behind the first dot, a place in its value.
struct Path {
  // "totalData.life.max" gives first "totalData" and rest "life.max"; without a dot, first is the
  // whole text. The parts are views, so the text must outlive the Path. `dotted` is computed from
  // `first`, which must therefore stay declared before it.
  explicit Path(std::string_view full)
      : first(full.substr(0, full.find('.'))), dotted(first.size() < full.size()) {
    if (dotted) rest = full.substr(first.size() + 1);
  }
  std::string_view first, rest;
  bool dotted;
};

// Into records, lists and objects; an object shows what its own table lists.
Value GetBelow(Value value, Path path, Reach who) {
  for (;; path = Path(path.rest)) {
    // The Ref keeps the object alive while `value`, perhaps its last other holder, is overwritten.
    if (const Ref<Host> host = value.host()) {
      value = host->GetProperty(path.first, who);
    } else {
      value = Value(value[path.first]);
    }
    if (!path.dotted) return value;
  }
}

}  // namespace

std::uint32_t ColourOf(const Value& value) {
  if (value.kind() == Kind::Text) {
    const std::string_view text = value.text();
    if (text.starts_with('#')) return Value("0x" + std::string(text.substr(1))).toUInt32();
  }
  return value.toUInt32();
}

const PropertyTable& Host::properties() const {
  static const PropertyTable none = PropertyTable::Of<Host>("object");
  return none;
}

const Property* Host::Resolve(std::string_view name, Reach who) const {
  // Known looks the text up without adding it, so unknown names from data do not make the shared
  // set of names grow.
  return properties().Find(Name::Known(name), who);
}

bool Host::HasProperty(std::string_view name, Reach who) const {
  const Path path(name);
  if (!Resolve(path.first, who)) return false;
  return !path.dotted || !GetProperty(name, who).isNone();
}

Value Host::GetProperty(std::string_view name, Reach who) const {
  const Path path(name);
  const Property* row = Resolve(path.first, who);
  if (!row || !row->get) return {};
  Value value = row->get(*this);
  return path.dotted ? GetBelow(std::move(value), Path(path.rest), who) : value;
}

bool Host::SetProperty(std::string_view name, const Value& value, Reach who) {
  // Splits at the last dot, unlike Path: for "a.b.c" the value of "a.b" is read and "c" is set in
  // it.
  const std::size_t dot = name.rfind('.');
  if (dot == name.npos) {
    const Property* row = Resolve(name, who);
    return row && row->set && row->set(*this, value);
  }
  Value place = GetProperty(name.substr(0, dot), who);
  const std::string_view last = name.substr(dot + 1);
  const Ref<Host> host = place.host();
  return host ? host->SetProperty(last, value, who) : place.Set(last, value);
}

Value Host::CallMethod(std::string_view name, std::span<const Value> arguments, Reach who) {
  const Property* row = Resolve(name, who);
  if (!row || !row->call || arguments.size() > kMostArguments) return {};
  return row->call(*this, arguments);
}

Value Host::GetMethod(std::string_view name, Reach who) {
  const Property* row = Resolve(name, who);
  if (!row || !row->call) return {};
  // The function holds the object weakly, so a stored callback does not keep it alive, and takes
  // the name from the row because the caller's view may be gone by then. Going through CallMethod
  // applies the checks of reach and argument count on every call.
  return Value::FunctionOf(
      [object = Weak<Host>(this), name = row->name, who](std::span<const Value> arguments) {
        const Ref<Host> host = object.Lock();
        return host ? host->CallMethod(name.text(), arguments, who) : Value();
      });
}

void PropertyTable::Add(Property property) {
  // emplace leaves an existing row alone, so a name enters `order_` once. Parents are not
  // searched, which lets a class redefine an inherited name.
  if (rows_.emplace(property.name, property).second) {
    order_.push_back(property.name);
    return;
  }
  throw std::logic_error(className_ + " names " + property.name.text() + " twice");
}

const Property* PropertyTable::Find(Name name, Reach who) const {
  for (const PropertyTable* table = this; table; table = table->parent_) {
    const auto found = table->rows_.find(name);
    if (found != table->rows_.end()) {
      return (found->second.reach & who) ? &found->second : nullptr;
    }
  }
  return nullptr;
}

std::vector<Name> PropertyTable::names(Reach who) const {
  std::vector<Name> names;
  for (const PropertyTable* table = this; table; table = table->parent_) {
    for (const Name name : table->order_) {
      if (table->rows_.at(name).reach & who) names.push_back(name);
    }
  }
  return names;
}

}  // namespace base
