// properties_builder.h
// How a property table is written: for the files that write one.
#pragma once

#include <algorithm>
#include <cmath>
#include <functional>
#include <numbers>
#include <string>

#include "base/properties/properties.h"

namespace base {
namespace detail {

inline constexpr double kDegree = std::numbers::pi / 180;

// Reads a member or calls a getter.
template <auto Get, class T>
decltype(auto) Read(const T& self) {
  // std::invoke accepts members, getters and functions that take the object first. decltype(auto)
  // passes a reference on as a reference, so reading a member makes no copy here.
  return std::invoke(Get, self);
}

// Writes through a setter, or into the member when there is none.
template <auto Get, auto Set, class T, class V>
void Write(T& self, V&& value) {
  if constexpr (!std::is_null_pointer_v<decltype(Set)>) {
    std::invoke(Set, self, std::forward<V>(value));
  } else {
    // Compiles only when Get points to a data member. The rows call Write only where kWritable
    // holds, which guarantees that whenever Set is missing.
    self.*Get = std::forward<V>(value);
  }
}

template <auto Get>
inline constexpr bool kReadable = !std::is_null_pointer_v<decltype(Get)>;
// A data member listed without a setter is writable, while a getter function without one is
// read-only.
template <auto Get, auto Set>
inline constexpr bool kWritable =
    !std::is_null_pointer_v<decltype(Set)> || std::is_member_object_pointer_v<decltype(Get)>;

template <class T>
inline constexpr bool kIsRef = false;
template <class T>
inline constexpr bool kIsRef<Ref<T>> = true;

// What an argument is while the method runs: a text that is only looked at must stand somewhere.
template <class T>
using Held = std::conditional_t<std::is_same_v<std::remove_cvref_t<T>, std::string_view>,
                                std::string, std::remove_cvref_t<T>>;

// Picks the conversion at compile time from the plain type of the parameter. The order of the
// branches matters: bool and uint32_t are integral too, and the general integral branch would send
// them through toInt.
template <class T>
T Argument(std::span<const Value> arguments, std::size_t index) {
  const Value& value = index < arguments.size() ? arguments[index] : Value::None();
  using Plain = std::remove_cvref_t<T>;
  if constexpr (std::is_same_v<Plain, Value>) {
    return value;
  } else if constexpr (std::is_convertible_v<std::span<const Value>, Plain>) {
    // subspan must not start behind the end, hence the min: with 2 arguments and index 3 it starts
    // at 2 and is empty.
    return arguments.subspan(std::min(index, arguments.size()));
  } else if constexpr (kIsRef<Plain>) {
    // The class to ask for is taken from what the Ref gives when dereferenced. Inside decltype
    // nothing is evaluated, so the empty Ref is not touched.
    return value.hostAs<std::remove_reference_t<decltype(*Plain())>>();
  } else if constexpr (std::is_same_v<Plain, bool>) {
    return value.toBool();
  } else if constexpr (std::is_same_v<Plain, std::uint32_t>) {
    return value.toUInt32();
  } else if constexpr (std::is_integral_v<Plain>) {
    return static_cast<Plain>(value.toInt());
  } else if constexpr (std::is_floating_point_v<Plain>) {
    return static_cast<Plain>(value.toNumber());
  } else {
    // What is left must be constructible from a text; a value that is not a text arrives as "".
    return Plain(value.textOr(""));
  }
}

// Only declared, so a pointer that fits neither specialization below, such as one to a free
// function, does not compile.
template <class Method>
struct Caller;
template <class R, class C, class... Args>
struct Caller<R (C::*)(Args...)> {
  template <auto M, class T>
  static Value Call(T& self, std::span<const Value> arguments) {
    // The index sequence numbers the parameters, so that With can pair each type in Args with the
    // argument at the same position.
    return With<M>(self, arguments, std::index_sequence_for<Args...>());
  }
  template <auto M, class T, std::size_t... I>
  static Value With(T& self, [[maybe_unused]] std::span<const Value> arguments,
                    std::index_sequence<I...>) {
    if constexpr (std::is_void_v<R>) {
      (self.*M)(Argument<Held<Args>>(arguments, I)...);
      return Value();
    } else {
      // The converted arguments are temporaries that live until this whole expression ends. A
      // string_view parameter can thus look into its Held string during the call, and a returned
      // view is still valid when the Value is built from it. The method must not keep such a view
      // for later.
      return Value((self.*M)(Argument<Held<Args>>(arguments, I)...));
    }
  }
};
// Inherits Call and With. M keeps its own const type as a template argument, so the same body can
// call it.
template <class R, class C, class... Args>
struct Caller<R (C::*)(Args...) const> : Caller<R (C::*)(Args...)> {};

}  // namespace detail

// Collects the rows of one table in a single chained expression. The steps work on a temporary
// builder and return a reference to it, so the chain must end in the conversion to PropertyTable
// before that temporary dies. The rows cast their Host to T without a check: a table may serve
// only objects that are a T or derive from it.
template <class T>
struct PropertyTable::Builder {
  PropertyTable table;

  operator PropertyTable() && { return std::move(table); }

  template <auto Get, auto Set = nullptr>
  Builder&& Number(Name name, Reach reach = kAll) && {
    return Numeric<Get, Set, PropertyKind::Number>(name, reach);
  }
  // The member is in radians, data speaks of degrees.
  template <auto Get, auto Set = nullptr>
  Builder&& Degrees(Name name, Reach reach = kAll) && {
    return Numeric<Get, Set, PropertyKind::Degrees>(name, reach);
  }
  template <auto Get, auto Set = nullptr>
  Builder&& Whole(Name name, Reach reach = kAll) && {
    return Row<Get, Set>(name, PropertyKind::Whole, reach,
                         [](const base::Value& value) { return value.toInt(); });
  }
  template <auto Get, auto Set = nullptr>
  Builder&& Bool(Name name, Reach reach = kAll) && {
    return Row<Get, Set>(name, PropertyKind::Bool, reach,
                         [](const base::Value& value) { return value.toBool(); });
  }
  template <auto Get, auto Set = nullptr>
  Builder&& Text(Name name, Reach reach = kAll) && {
    return Row<Get, Set>(name, PropertyKind::Text, reach,
                         [](const base::Value& value) { return std::string(value.textOr("")); });
  }
  template <auto Get, auto Set = nullptr>
  Builder&& Colour(Name name, Reach reach = kAll) && {
    return Row<Get, Set>(name, PropertyKind::Colour, reach,
                         [](const base::Value& value) { return ColourOf(value); });
  }
  template <auto Get, auto Set = nullptr>
  Builder&& Value(Name name, Reach reach = kAll) && {
    return Row<Get, Set>(name, PropertyKind::Value, reach,
                         [](const base::Value& value) -> const base::Value& { return value; });
  }
  // Arguments are converted to the types of the method's parameters; missing ones are none. A last
  // parameter that is made of a `std::span<const Value>` takes the rest.
  template <auto M>
  Builder&& Method(Name name, Reach reach = kAll) && {
    Property row{.name = name, .kind = PropertyKind::Method, .reach = reach};
    // M and T are part of the lambda's type and nothing is captured, which is what lets it become
    // the plain function pointer that Property stores.
    row.call = [](Host& host, std::span<const base::Value> arguments) {
      return detail::Caller<decltype(M)>::template Call<M>(static_cast<T&>(host), arguments);
    };
    table.Add(row);
    return std::move(*this);
  }

 private:
  template <auto Get, auto Set, PropertyKind kKind>
  Builder&& Numeric(Name name, Reach reach) {
    // Data times kUnit gives the member's unit: 180 degrees are stored as about 3.14159, and `get`
    // divides to return 180. For Number the factor is 1.
    static constexpr double kUnit = kKind == PropertyKind::Degrees ? detail::kDegree : 1;
    Property row{.name = name, .kind = kKind, .reach = reach};
    if constexpr (detail::kReadable<Get>) {
      row.getNumber = [](const Host& host) -> double {
        return detail::Read<Get>(static_cast<const T&>(host));
      };
      row.get = [](const Host& host) {
        return base::Value(double(detail::Read<Get>(static_cast<const T&>(host))) / kUnit);
      };
    }
    if constexpr (detail::kWritable<Get, Set>) {
      if constexpr (detail::kReadable<Get>) {
        // Writes the number unscaled, to match getNumber: half a turn is about 3.14159 here but
        // 180 for `set`.
        row.setNumber = [](Host& host, double number) {
          detail::Write<Get, Set>(static_cast<T&>(host), number);
        };
      }
      row.set = [](Host& host, const base::Value& value) {
        const double number = value.toNumber();
        // Tested before the write, so the member or setter does not see a NaN that comes from
        // data.
        if (std::isnan(number)) return false;
        detail::Write<Get, Set>(static_cast<T&>(host), number * kUnit);
        return true;
      };
    }
    table.Add(row);
    return std::move(*this);
  }

  // The converter is passed for its type alone. A lambda without captures can be
  // default-constructed, so the row's function makes its own with Convert() and needs no capture.
  template <auto Get, auto Set, class Convert>
  Builder&& Row(Name name, PropertyKind kind, Reach reach, Convert) {
    Property row{.name = name, .kind = kind, .reach = reach};
    if constexpr (detail::kReadable<Get>) {
      row.get = [](const Host& host) {
        return base::Value(detail::Read<Get>(static_cast<const T&>(host)));
      };
    }
    if constexpr (detail::kWritable<Get, Set>) {
      row.set = [](Host& host, const base::Value& value) {
        // Nothing is refused here, unlike in Numeric: a value of another kind is converted, then
        // written, and the answer is true. A Text row given a value that is no text writes "".
        detail::Write<Get, Set>(static_cast<T&>(host), Convert()(value));
        return true;
      };
    }
    table.Add(row);
    return std::move(*this);
  }
};

template <class T>
PropertyTable::Builder<T> PropertyTable::Of(std::string_view className,
                                            const PropertyTable* parent) {
  Builder<T> builder;
  builder.table.className_ = className;
  // Keeps only the address, so the parent must outlive this table. A function-local static fetched
  // while this table is being built does, since it is finished first and destroyed later.
  builder.table.parent_ = parent;
  return builder;
}

}  // namespace base
