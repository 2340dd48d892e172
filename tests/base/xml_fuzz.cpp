#include "base/xml.h"
#include "tests/support/fuzz.h"

FUZZ(input) { base::ParseXml(input); }
