/*
 * Packs and unpacks byte buffers with zlib and liblzma, and turns bytes into digests, check sums,
 * Base64 and hex. Inflate and Deflate set up a coder for the named method and leave the loop to
 * Run, which grows the output up to a limit. Both change the caller's bytes only on success; on
 * false these are as they were. The text functions are independent of each other, except that the
 * digests come out through ToHex.
 */
#include "base/codec/codec.h"

#include <lzma.h>
#include <openssl/evp.h>
#include <zlib.h>

#include <array>
#include <limits>
#include <stdexcept>

#include "base/text/text.h"

namespace base {
namespace {

// A header that asks for more makes the decoder fail, which LzmaStep counts as Broken.
constexpr std::uint64_t kLzmaMemory = 192 << 20;  // for the dictionary that a header asks for
constexpr int kLevel = 6;

// More also covers a step that got nowhere; Run decides whether that is the end.
enum class Step { More, End, Broken };

// Drives a coder of zlib or liblzma over the bytes. `code` does one step.
template <class Stream, class Code>
bool Run(Stream& stream, Bytes& bytes, std::size_t limit, Code code) {
  constexpr std::size_t kFirst = 4096;
  // The input count of zlib has 32 bits, so a longer buffer would be cut.
  if (bytes.size() > std::numeric_limits<std::uint32_t>::max()) return false;
  stream.next_in = bytes.vector().data();
  stream.avail_in = static_cast<std::uint32_t>(bytes.size());
  std::vector<std::uint8_t> result;
  std::size_t done = 0;
  while (true) {
    if (done > limit) return false;
    if (done == result.size()) {
      // The buffer may grow one byte past the limit, which is how an overrun shows. For 100 bytes
      // and a limit of 10000 it grows to 4096, 8192 and 10001; filling the last one means failure.
      result.resize(std::min(limit + 1, std::max({kFirst, bytes.size(), done * 2})));
    }
    // Keeps the room within the coder's 32-bit count; a larger buffer is filled in several steps.
    const std::size_t room = std::min<std::size_t>(result.size() - done, 1 << 30);
    const auto before = stream.avail_in;
    // Set anew each time, since resize may have moved the buffer.
    stream.next_out = result.data() + done;
    stream.avail_out = static_cast<std::uint32_t>(room);
    const Step step = code();
    const std::size_t made = room - stream.avail_out;
    done += made;
    if (step == Step::End) break;
    // No output and no input used means that the data ends too early. Without this test the loop
    // would never end, because a buffer error counts as More.
    if (step == Step::Broken || (made == 0 && stream.avail_in == before)) return false;
  }
  // The last step can both end the stream and pass the limit.
  if (done > limit) return false;
  result.resize(done);
  result.shrink_to_fit();
  bytes.vector() = std::move(result);
  bytes.SetPosition(0);
  return true;
}

Step ZlibStep(int answer) {
  if (answer == Z_STREAM_END) return Step::End;
  // Z_BUF_ERROR only says that this call could make no progress; it doesn't spoil the stream.
  return answer == Z_OK || answer == Z_BUF_ERROR ? Step::More : Step::Broken;
}

Step LzmaStep(lzma_ret answer) {
  if (answer == LZMA_STREAM_END) return Step::End;
  return answer == LZMA_OK || answer == LZMA_BUF_ERROR ? Step::More : Step::Broken;
}

struct LzmaStream : lzma_stream {
  LzmaStream() : lzma_stream(LZMA_STREAM_INIT) {}
  // Frees the coder on every way out, also when setting it up failed.
  ~LzmaStream() { lzma_end(this); }
};

// zlib's sign for a stream without header and check sum.
int WindowBits(std::string_view method) { return method == "zlib" ? MAX_WBITS : -MAX_WBITS; }

std::string Digest(std::string_view bytes, const EVP_MD* method) {
  std::array<unsigned char, EVP_MAX_MD_SIZE> digest;
  unsigned size = 0;
  EVP_Digest(bytes.data(), bytes.size(), digest.data(), &size, method, nullptr);
  // Only the first `size` bytes are filled: 16 for MD5, which gives 32 hex digits.
  return ToHex({reinterpret_cast<const char*>(digest.data()), size});
}

// Place of the padding sign in an alphabet, right behind the 64 digits.
constexpr std::size_t kPadding = 64;

}  // namespace

bool Inflate(Bytes& bytes, std::string_view method, std::size_t limit) {
  if (method == "lzma") {
    LzmaStream stream;
    if (lzma_alone_decoder(&stream, kLzmaMemory) != LZMA_OK) return false;
    return Run(stream, bytes, limit, [&] { return LzmaStep(lzma_code(&stream, LZMA_RUN)); });
  }
  z_stream stream{};
  if (method != "zlib" && method != "deflate") return false;
  if (inflateInit2(&stream, WindowBits(method)) != Z_OK) return false;
  const bool whole =
      Run(stream, bytes, limit, [&] { return ZlibStep(inflate(&stream, Z_NO_FLUSH)); });
  // Has to run whether or not the data was whole, or the coder's memory would leak.
  inflateEnd(&stream);
  return whole;
}

bool Deflate(Bytes& bytes, std::string_view method) {
  // Packing can make bytes longer when they don't compress. 8000 bytes may become 8000 + 1000 +
  // 1024 = 10024.
  const std::size_t limit = bytes.size() + bytes.size() / 8 + 1024;
  if (method == "lzma") {
    LzmaStream stream;
    lzma_options_lzma options;
    // This function answers true when the preset is not supported.
    if (lzma_lzma_preset(&options, kLevel)) return false;
    if (lzma_alone_encoder(&stream, &options) != LZMA_OK) return false;
    // All input is there from the start, so the coder is told to finish with the first call.
    return Run(stream, bytes, limit, [&] { return LzmaStep(lzma_code(&stream, LZMA_FINISH)); });
  }
  z_stream stream{};
  if (method != "zlib" && method != "deflate") return false;
  constexpr int kMemory = 8;
  if (deflateInit2(&stream, kLevel, Z_DEFLATED, WindowBits(method), kMemory, Z_DEFAULT_STRATEGY) !=
      Z_OK) {
    return false;
  }
  const bool whole =
      Run(stream, bytes, limit, [&] { return ZlibStep(deflate(&stream, Z_FINISH)); });
  deflateEnd(&stream);
  return whole;
}

std::string Md5(std::string_view text) {
  const Utf16 units(text);
  std::string low;
  // Takes the low byte of each UTF-16 unit, not the UTF-8 bytes: U+00E9 goes in as the single byte
  // E9, and U+0141 as 41. Md5Bytes therefore gives another digest for text beyond ASCII.
  for (const char16_t unit : units.units()) low += static_cast<char>(unit);
  return Md5Bytes(low);
}

std::string Md5Bytes(std::string_view bytes) { return Digest(bytes, EVP_md5()); }
std::string Sha256Bytes(std::string_view bytes) { return Digest(bytes, EVP_sha256()); }

std::uint32_t Crc32(std::span<const std::uint8_t> bytes) {
  return static_cast<std::uint32_t>(crc32_z(0, bytes.data(), bytes.size()));
}

std::string EncodeBase64(std::string_view bytes, std::string_view alphabet) {
  if (alphabet.size() <= kPadding) throw std::logic_error("a Base64 alphabet has 65 characters");
  std::string text;
  text.reserve((bytes.size() + 2) / 3 * 4);
  for (std::size_t i = 0; i < bytes.size(); i += 3) {
    const auto byte = [&](std::size_t at) {
      // Bytes past the end count as zero, so that the last group is full.
      return at < bytes.size() ? static_cast<unsigned char>(bytes[at]) : 0u;
    };
    const unsigned group = byte(i) << 16 | byte(i + 1) << 8 | byte(i + 2);
    const bool two = i + 1 < bytes.size(), three = i + 2 < bytes.size();
    text += alphabet[group >> 18];
    text += alphabet[group >> 12 & 63];
    // One byte left over gives two digits and two padding signs: "M" is 4D, the group 4D0000, the
    // digits 19 and 16, so "TQ==" in the usual alphabet.
    text += alphabet[two ? group >> 6 & 63 : kPadding];
    text += alphabet[three ? group & 63 : kPadding];
  }
  return text;
}

std::string DecodeBase64(std::string_view text, std::string_view alphabet) {
  std::array<std::int8_t, 256> values;
  values.fill(-1);
  for (std::size_t i = 0; i < alphabet.size(); ++i) {
    values[static_cast<unsigned char>(alphabet[i])] = static_cast<std::int8_t>(i);
  }
  std::string bytes;
  bytes.reserve(text.size() / 4 * 3 + 2);
  unsigned bits = 0;
  int count = 0;
  for (const char c : text) {
    const int value = values[static_cast<unsigned char>(c)];
    // Signs outside the alphabet, such as line breaks, are skipped.
    if (value < 0) continue;
    if (value == kPadding) break;
    // Old bits run out at the top, which does no harm: at most the lowest 12 are still needed.
    bits = bits << 6 | static_cast<unsigned>(value);
    count += 6;
    if (count < 8) continue;
    count -= 8;
    // The cast keeps the low eight bits. What remains at the end is less than a byte and is
    // dropped: "TQ" brings 12 bits, one byte and 4 bits over.
    bytes += static_cast<char>(bits >> count);
  }
  return bytes;
}

std::string ToHex(std::string_view bytes) {
  constexpr std::string_view digits = "0123456789abcdef";
  std::string text;
  text.reserve(bytes.size() * 2);
  for (const char c : bytes) {
    const auto byte = static_cast<unsigned char>(c);
    text += {digits[byte >> 4], digits[byte & 15]};
  }
  return text;
}

std::string FromHex(std::string_view text) {
  // An empty answer stands for an odd length or a wrong digit, and can't be told from that for an
  // empty text.
  if (text.size() % 2) return {};
  std::string bytes;
  bytes.reserve(text.size() / 2);
  for (std::size_t i = 0; i < text.size(); i += 2) {
    const int high = DigitOf(text[i]), low = DigitOf(text[i + 1]);
    if (high > 15 || low > 15) return {};
    bytes += static_cast<char>(high << 4 | low);
  }
  return bytes;
}

}  // namespace base
