// properties.h
// What data and scripts may name on an object: one table beside each class. It is the allow-list
// against data from outside; nothing is found by name except through it.
//
//   const PropertyTable& Clip::Properties() {
//     static const PropertyTable table = PropertyTable::Of<Clip>("clip", &Image::Properties())
//         .Number<&Clip::fps, &Clip::SetFps>("fps")
//         .Bool<&Clip::loop, &Clip::SetLoop>("loop")
//         .Method<&Clip::Play>("play", kScript);
//     return table;
//   }
//   const PropertyTable& Clip::properties() const { return Properties(); }
//
// Who writes a table includes properties_builder.h.
//
// Getters are `T get() const`, setters `void set(T)`; a public member serves as both. Functions
// that take the object first (`double Width(const Clip&)`) do as well. What is only written has the
// getter `nullptr`.
#pragma once

#include <span>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <vector>

#include "base/life/ref.h"
#include "base/text/name.h"
#include "base/value/value.h"

namespace base {

// Who may reach a property by its name. What a table lists is open to data and scripts, unless the
// row says less; kNobody leaves it to the program's own code.
enum Reach : std::uint8_t { kNobody = 0, kData = 1, kScript = 2, kAll = 3 };

enum class PropertyKind : std::uint8_t {
  Number,   // NaN leaves the property as it is and answers false
  Whole,    // toInt
  Bool,     // toBool
  Text,     // textOr("")
  Colour,   // a number, "0x…" or "#RRGGBB"; else 0
  Degrees,  // degrees in data, radians inside
  Value,    // unchanged
  Method,
};

// A colour as data writes it: a number, "0xRRGGBB" or "#RRGGBB" (also shorter); else 0.
std::uint32_t ColourOf(const Value& value);

class PropertyTable;
struct Property;

// An object that data can name. Its class overrides `properties()`; one whose members are not known
// to the program, such as a script's object, answers the calls by name itself.
class Host : public Counted {
 public:
  virtual const PropertyTable& properties() const;

  virtual bool HasProperty(std::string_view name, Reach who = kData) const;
  // None when the name is unknown. A dotted name goes on into the value, be it data or another
  // object: "totalData.life".
  virtual Value GetProperty(std::string_view name, Reach who = kData) const;
  // False when the name is unknown or read-only, or the value does not fit.
  virtual bool SetProperty(std::string_view name, const Value& value, Reach who = kData);
  // None when the method is unknown; at most 16 arguments.
  virtual Value CallMethod(std::string_view name, std::span<const Value> arguments,
                           Reach who = kData);
  // The method as a function, for callbacks that data names. It does nothing once the object is
  // gone. None when the method is unknown.
  virtual Value GetMethod(std::string_view name, Reach who = kData);
  // The row of the table itself, for tweens and whatever runs every frame: look it up once. Null
  // when the name is unknown or out of reach.
  const Property* Resolve(std::string_view name, Reach who = kData) const;
};

// One row of a table, good for the whole run. `get` and `set` speak the units of data and fit every
// kind; no call takes memory for a number.
struct Property {
  Name name;
  PropertyKind kind = PropertyKind::Value;
  Reach reach = kAll;
  double (*getNumber)(const Host&) = nullptr;  // Number, Degrees: in the member's own unit
  void (*setNumber)(Host&, double) = nullptr;  // null also when it cannot be read: nothing to lead
  Value (*get)(const Host&) = nullptr;         // null: only written, or a method
  bool (*set)(Host&, const Value&) = nullptr;  // null: read-only
  Value (*call)(Host&, std::span<const Value>) = nullptr;  // methods only
};

class PropertyTable {
 public:
  template <class T>
  struct Builder;

  // Starts the table of class T, behind it the table of its base class.
  template <class T>
  static Builder<T> Of(std::string_view className, const PropertyTable* parent = nullptr);

  const std::string& className() const { return className_; }
  // Null when the name is unknown or out of reach.
  const Property* Find(Name name, Reach who = kData) const;
  // All names within reach, this class's first.
  std::vector<Name> names(Reach who = kData) const;

 private:
  std::string className_;
  const PropertyTable* parent_ = nullptr;
  std::unordered_map<Name, Property> rows_;
  std::vector<Name> order_;
  void Add(Property property);
};

}  // namespace base
