#include "base/codec/codec.h"
#include "tests/support/fuzz.h"

static std::string Sample(std::string_view method) {
  std::string text;
  for (int i = 0; i < 300; ++i) text += std::to_string(i * i);
  base::Bytes bytes(text);
  base::Deflate(bytes, method);
  return std::string(bytes.view());
}

FUZZ(input) {
  constexpr std::size_t limit = 1 << 20;
  for (const std::string_view method : {"zlib", "deflate", "lzma"}) {
    for (const std::string& broken : {std::string(input), Patched(Sample(method), input)}) {
      base::Bytes bytes(broken);
      const bool whole = base::Inflate(bytes, method, limit);
      Require(whole ? bytes.size() <= limit : bytes.view() == broken);
    }
  }
  const std::string decoded = base::DecodeBase64(input);
  Require(base::DecodeBase64(base::EncodeBase64(decoded)) == decoded);
}
