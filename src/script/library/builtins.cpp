/*
 * Builds the values a script starts with: host classes, whose includes and construct rules are
 * small functions, and plain functions. Builtins answers them as pairs of name and value;
 * MathClass answers one class whose members mostly wrap C++ math functions. Most arguments are
 * read through At, so a missing one arrives as none and is converted like the rest.
 */
#include "script/library/builtins.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

#include "base/text/text.h"
#include "script/library/functions.h"

namespace script {
namespace {

using base::Value;

base::Ref<HostClass> Type(const char* name, std::function<bool(const Value&)> includes,
                          std::function<Value(Arguments)> construct) {
  auto type = base::MakeRef<HostClass>(name);
  type->includes = std::move(includes);
  type->construct = std::move(construct);
  return type;
}

bool isNumber(const Value& value) { return value.isNumber(); }
// NaN fails the comparison, since it equals nothing, and so does 2.5, which no whole number
// equals.
bool isWhole(const Value& value) { return value.isNumber() && value.toNumber() == value.toInt(); }
bool isText(const Value& value) { return value.isText(); }

// The units are gathered before the conversion, so that a surrogate pair given as two codes meets
// in one text.
Value FromCharCode(Arguments codes) {
  std::u16string units;
  for (const Value& code : codes) units += static_cast<char16_t>(code.toInt());
  return base::ToUtf8(units);
}

// The greatest number, or with sign -1 the least.
template <int sign>
Value Extreme(Arguments numbers) {
  // For the least, the numbers are negated, the greatest is kept and negated back: min(3, 5)
  // compares -3 and -5, keeps -3 and answers 3. Without arguments max gives minus infinity and min
  // plus infinity.
  double extreme = -std::numeric_limits<double>::infinity();
  for (const Value& number : numbers) {
    const double value = sign * number.toNumber();
    // std::max would pass over a NaN here, because comparing with it is false, so NaN ends the
    // search at once.
    if (std::isnan(value)) return value;
    extreme = std::max(extreme, value);
  }
  return sign * extreme;
}

}  // namespace

std::vector<std::pair<std::string, Value>> Builtins() {
  const auto text =
      Type("String", isText, [](Arguments a) { return Value(a.empty() ? "" : a[0].toText()); });
  text->members.Set("fromCharCode", Value::FunctionOf(FromCharCode));
  return {
      {"Number", Type("Number", isNumber,
                      [](Arguments a) { return Value(a.empty() ? 0 : a[0].toNumber()); })},
      {"int", Type("int", isWhole, [](Arguments a) { return Value(At(a, 0).toInt()); })},
      {"String", text},
      {"parseInt", Value::FunctionOf([](Arguments a) -> Value {
         return base::ParseInt(At(a, 0).toText(), At(a, 1).toInt());
       })},
      {"parseFloat",
       Value::FunctionOf([](Arguments a) -> Value { return base::ParseReal(At(a, 0).toText()); })},
  };
}

base::Ref<HostClass> MathClass(std::function<double()> random) {
  struct Function {
    const char* name;
    double (*rule)(double);
  };
  // A half is rounded upwards: -2.5 gives -2, where std::round would give -3.
  constexpr Function functions[] = {
      {"abs", std::fabs},    {"ceil", std::ceil},
      {"floor", std::floor}, {"round", [](double x) { return std::floor(x + 0.5); }},
      {"sqrt", std::sqrt},   {"sin", std::sin},
      {"cos", std::cos},     {"tan", std::tan},
  };
  struct PairFunction {
    const char* name;
    double (*rule)(double, double);
  };
  constexpr PairFunction pairFunctions[] = {
      {"atan2", std::atan2},
      {"pow", std::pow},
  };
  auto math = base::MakeRef<HostClass>("Math");
  math->members.Set("PI", std::numbers::pi);
  math->members.Set("min", Value::FunctionOf(Extreme<-1>));
  math->members.Set("max", Value::FunctionOf(Extreme<1>));
  // The lambda copies the function pointer, so the member does not depend on this local table.
  for (const auto& [name, rule] : functions) {
    math->members.Set(name, Value::FunctionOf([rule](Arguments a) -> Value {
                        return rule(At(a, 0).toNumber());
                      }));
  }
  for (const auto& [name, rule] : pairFunctions) {
    math->members.Set(name, Value::FunctionOf([rule](Arguments a) -> Value {
                        return rule(At(a, 0).toNumber(), At(a, 1).toNumber());
                      }));
  }
  if (random) {
    math->members.Set("random",
                      Value::FunctionOf([random](Arguments) -> Value { return random(); }));
  }
  return math;
}

}  // namespace script
