#include "base/codec/object_codec.h"
#include "tests/support/fuzz.h"

FUZZ(input) {
  const base::Value value = base::ReadObject(base::Bytes(input));
  const auto bytes = base::WriteObject(value);
  if (!bytes) return;  // as deep as can be read, but lists became records
  const auto again = base::WriteObject(base::ReadObject(*bytes));
  Require(again && again->view() == bytes->view());
}
