#include "base/codec/codec.h"
#include "tests/support/fuzz.h"

struct Sample {
  explicit Sample(std::string_view method) : method(method) {
    std::string text;
    for (int i = 0; i < 300; ++i) text += std::to_string(i * i);
    base::Bytes bytes(text);
    base::Deflate(bytes, method);
    packed = bytes.view();
  }
  std::string_view method;
  std::string packed;
};

FUZZ(input) {
  constexpr std::size_t limit = 1 << 20;
  static const Sample samples[] = {Sample("zlib"), Sample("deflate"), Sample("lzma")};
  for (const auto& [method, packed] : samples) {
    for (const std::string& broken : {std::string(input), Patched(packed, input)}) {
      base::Bytes bytes(broken);
      const bool whole = base::Inflate(bytes, method, limit);
      Require(whole ? bytes.size() <= limit : bytes.view() == broken);
    }
  }
  const std::string decoded = base::DecodeBase64(input);
  Require(base::DecodeBase64(base::EncodeBase64(decoded)) == decoded);
}
