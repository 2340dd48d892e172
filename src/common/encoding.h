// encoding.h
// Texts and payloads as the server wants them. The game's classes `Base64v3`, `BASE64` and `MD5`
// are the functions of base/codec/codec.h. A picture becomes text with
// `Base64Encode(EncodeJpeg(bitmap)->view())` and a picture again with `StrToByteArr` and
// `DecodePicture`; see platform/draw2d/texture/picture.h.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "base/codec/codec.h"
#include "base/value/value.h"
#include "protocol/constants.h"

namespace common {

// Payloads are written in the game's own alphabet, nicknames in the standard one.
inline std::string Base64Encode(std::string_view text,
                                std::string_view alphabet = protocol::BASE64_CHARS_Encode) {
  return alphabet.empty() ? std::string() : base::EncodeBase64(text, alphabet);
}
std::string Base64Decode(std::string_view text, std::string_view alphabet = base::kBase64);
// The bytes of pictures and the like, in the game's own alphabet.
base::Ref<base::Bytes> StrToByteArr(std::string_view text);

// The digest of text and key; empty for an empty text.
std::string MD5Encode(std::string_view text, std::string_view key);
// The signed payload of a game call: the digest, then the payload's JSON in Base64. Nothing for a
// tree that contains itself.
std::optional<std::string> PhpStringify(const base::Value& payload);
// The reply to a game call, which is consumed; null when it is not deflated JSON.
base::Value PhpParse(base::Bytes& reply);

// Drops byte-order marks at the start, however many.
void KillBom(base::Bytes& bytes);

}  // namespace common
