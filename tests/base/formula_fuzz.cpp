// Formulas and changes of the player record come from the server as texts: "hit*2-def", and
// "0|gameMoney|500". Whatever they say, they are reckoned and stored, or nothing happens.
#include "base/codec/json.h"
#include "base/numbers/expression.h"
#include "base/text/text.h"
#include "base/value/value_path.h"
#include "tests/support/fuzz.h"

static void Reckon(std::string_view formula) {
  const std::string names[] = {"hit", "hitRate", "def"};
  const double values[] = {3, -0.5, 1e300};
  const auto bound = base::Expression::Compile(formula, names);
  bound.Evaluate(values);
  bound.Evaluate();
  base::Evaluate(formula);
}

static void Change(std::string_view update) {
  const std::size_t end = update.rfind('|');
  if (end == update.npos) return;
  const std::string path = base::path::ToLocal(update.substr(0, end));
  const base::Value value = base::ParseJson(update.substr(end + 1));
  const auto record = [] { return base::ParseJson(R"({"0":{"a":[1,{"b":2}]},"2":{"p1":{}}})"); };
  base::path::Merge(record(), value, path);
  base::path::Replace(record(), value, path);
  base::path::Delete(record(), path);
  const base::Value overlaid = record();
  base::path::Overlay(overlaid, value);
  Require(base::WriteJson(overlaid).has_value());
}

FUZZ(input) {
  for (const std::string_view line : base::Split(input, "\n")) {
    Reckon(line);
    Change(line);
  }
}
