// seeds: tables/*.json
#include "base/codec/json.h"
#include "tests/support/fuzz.h"

// Whatever could be read reads the same after writing it.
FUZZ(input) {
  base::JsonError error;
  const base::Value value = base::ParseJsonStrict(input, error);
  if (!error.text.empty()) return;
  const auto text = base::WriteJson(value);
  Require(text && base::WriteJson(base::ParseJson(*text)) == text);
}
