// codec.h
// Compression, digests and Base64.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>

#include "base/text/bytes.h"

namespace base {

inline constexpr std::size_t kInflateLimit = 64 << 20;

// In place; methods "zlib", "deflate" (raw) and "lzma" (13-byte header). False, and the bytes
// unchanged, on damage, a missing end, an unknown name or when the result passes the limit.
bool Inflate(Bytes& bytes, std::string_view method = "zlib", std::size_t limit = kInflateLimit);
bool Deflate(Bytes& bytes, std::string_view method = "zlib");

// 32 small hexadecimal digits. `Md5` digests the low byte of each UTF-16 unit, as the server does.
std::string Md5(std::string_view text);
std::string Md5Bytes(std::string_view bytes);
std::string Sha256Bytes(std::string_view bytes);  // 64 digits
std::uint32_t Crc32(std::span<const std::uint8_t> bytes);

// An alphabet has 65 characters, the last is the padding.
inline constexpr std::string_view kBase64 =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/=";
std::string EncodeBase64(std::string_view bytes, std::string_view alphabet = kBase64);
// Skips foreign characters, accepts missing padding and ends at the first padding character.
std::string DecodeBase64(std::string_view text, std::string_view alphabet = kBase64);

std::string ToHex(std::string_view bytes);
// "" for anything that is no hexadecimal text.
std::string FromHex(std::string_view text);

}  // namespace base
