/*
 * Reads, writes and calls the members of an object by name, by way of the PropertyTable of its
 * class. A dotted name is split into a row of that table and the steps to take inside the value
 * which the row's getter returns. The search runs from the object's own table through its parents,
 * and the caller's reach is tested on the row that is found, not on the steps behind it.
 */
#include "base/properties.h"

#include "base/text.h"

namespace base {
namespace {

constexpr std::size_t kMostArguments = 16;

// "totalData.playerControlMove" names a property and a place in its value.
struct Dotted {
  explicit Dotted(Name full) : property(full) {
    // The steps are views into the text of the name, which stays in the shared set of names, not
    // into a temporary. "a.b.c" gives the property "a" and the steps "b" and "c".
    const std::string_view text = full.text();
    const auto dot = text.find('.');
    if (dot == text.npos) return;
    property = Name::Known(text.substr(0, dot));
    steps = Split(text.substr(dot + 1), ".");
  }
  Name property;
  std::vector<std::string_view> steps;
};

}  // namespace

std::uint32_t ColourOf(const Value& value) {
  if (value.kind() == Kind::Text) {
    const std::string_view text = value.text();
    // "#FF8800" becomes "0xFF8800", so both spellings end in the same conversion.
    if (text.starts_with('#')) return Value("0x" + std::string(text.substr(1))).toUInt32();
  }
  return value.toUInt32();
}

const PropertyTable& Host::properties() const {
  static const PropertyTable none = PropertyTable::Of<Host>("object");
  return none;
}

bool Host::HasProperty(Name name, Reach who) const {
  const Dotted path(name);
  if (!properties().Find(path.property, who)) return false;
  return path.steps.empty() || !GetProperty(name, who).isNone();
}

Value Host::GetProperty(Name name, Reach who) const {
  const Dotted path(name);
  const Property* row = properties().Find(path.property, who);
  if (!row || !row->get) return {};
  Value value = row->get(*this);
  for (const auto step : path.steps) value = Value(value[step]);
  return value;
}

bool Host::SetProperty(Name name, const Value& value, Reach who) {
  const Dotted path(name);
  const Property* row = properties().Find(path.property, who);
  if (!row) return false;
  if (path.steps.empty()) return row->set && row->set(*this, value);
  if (!row->get) return false;
  Value place = row->get(*this);
  // Stops before the last step, which is the one to set: for "a.b.c" it reads "b" in the value of
  // "a" and then sets "c" there.
  for (std::size_t i = 0; i + 1 < path.steps.size(); ++i) place = Value(place[path.steps[i]]);
  return place.Set(path.steps.back(), value);
}

Value Host::CallMethod(Name name, std::span<const Value> arguments, Reach who) {
  const Property* row = properties().Find(name, who);
  if (!row || !row->call || arguments.size() > kMostArguments) return {};
  return row->call(*this, arguments);
}

void PropertyTable::Add(Property property) {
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
      // The nearest table that holds the name decides. A row out of reach ends the search with
      // null, so a class can close a name that its parent leaves open.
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
