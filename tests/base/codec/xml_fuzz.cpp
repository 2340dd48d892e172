// seeds: pictures/built/digits/*.fnt
#include "base/codec/xml.h"
#include "tests/support/fuzz.h"

FUZZ(input) {
  base::ParseXml(input);
  base::ParseXml(Patched(
      "<?xml version='1.0' encoding='utf-8'?><!DOCTYPE a><a b='&lt;c&#x4e2d;' d=\"\"> text <e/>"
      "<![CDATA[ x ]]><!-- y --><f><g h='1'>i</g></f></a>",
      input));
}
