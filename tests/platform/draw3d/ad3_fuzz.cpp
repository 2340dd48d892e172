// Whatever the bytes are, a model is read or a DataError is thrown. The bytes are taken as a row of
// chunks, each a number for its kind, its length and its content, behind a header that fits.
#include <algorithm>
#include <array>
#include <string_view>

#include "base/codec/codec.h"
#include "base/text/bytes.h"
#include "platform/draw3d/model/ad3.h"
#include "platform/draw3d/model/ad3_format.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  using namespace platform::draw3d;
  constexpr std::array<std::string_view, 3> kKinds = {ad3::kMesh, ad3::kSkeleton, ad3::kClip};
  base::Bytes input(std::span(data, size)), body, file;
  std::uint16_t chunks = 0;
  while (input.left() > 3) {
    body.Write(kKinds[input.ReadU8() % kKinds.size()]);
    const std::size_t length = std::min<std::size_t>(input.ReadLeU16(), input.left());
    body.WriteLeU32(static_cast<std::uint32_t>(length));
    body.Write(input.ReadSpan(length));
    ++chunks;
  }
  file.Write(ad3::kMark);
  file.WriteLeU16(0);
  file.WriteLeU16(chunks);
  file.WriteLeU32(static_cast<std::uint32_t>(body.size()));
  file.WriteLeU32(base::Crc32(body.span()));
  file.Write(body.span());
  try {
    ReadAd3(file.span());
  } catch (const base::DataError&) {
  }
  return 0;
}
