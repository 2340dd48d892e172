// seeds: figures/built/[brs]*.ad3
// Whatever the bytes are, a model is read or a DataError is thrown. The body of a model file gets a
// header that fits; any other bytes are taken as a row of chunks, each a number for its kind, its
// length and its content.
#include <algorithm>
#include <array>
#include <string_view>

#include "base/codec/codec.h"
#include "base/text/bytes.h"
#include "platform/draw3d/model/ad3.h"
#include "platform/draw3d/model/ad3_format.h"

using namespace platform::draw3d;

static void Read(const base::Bytes& body, std::uint16_t chunks) {
  base::Bytes file;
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
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  constexpr std::array<std::string_view, 3> kKinds = {ad3::kMesh, ad3::kSkeleton, ad3::kClip};
  base::Bytes input(std::span(data, size)), body;
  std::uint16_t chunks = 0;
  if (constexpr std::size_t kHead = 16; size > kHead && data[0] == ad3::kMark[0]) {
    body.Write(input.span().subspan(kHead));
    if (data[4] & ad3::kPackedFlag) base::Inflate(body, "zlib", 1 << 20);
    Read(body, static_cast<std::uint16_t>(data[6] | data[7] << 8));
    return 0;
  }
  while (input.left() > 3) {
    body.Write(kKinds[input.ReadU8() % kKinds.size()]);
    const std::size_t length = std::min<std::size_t>(input.ReadLeU16(), input.left());
    body.WriteLeU32(static_cast<std::uint32_t>(length));
    body.Write(input.ReadSpan(length));
    ++chunks;
  }
  Read(body, chunks);
  return 0;
}
