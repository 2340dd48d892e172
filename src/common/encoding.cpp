/*
 * Packs payloads into signed text and unpacks replies, which are inflated first and then parsed.
 */
#include "common/encoding.h"

#include "base/codec/json.h"
#include "base/text/text.h"

namespace common {

std::string Base64Decode(std::string_view text, std::string_view alphabet) {
  return base::CleanUtf8(base::DecodeBase64(text, alphabet));
}

base::Ref<base::Bytes> StrToByteArr(std::string_view text) {
  // Empty text gives null, not an empty object, so callers must test for it.
  if (text.empty()) return nullptr;
  return base::MakeRef<base::Bytes>(base::DecodeBase64(text, protocol::BASE64_CHARS_Encode));
}

std::string MD5Encode(std::string_view text, std::string_view key) {
  // The key is appended: text ab with key k gives the digest of abk.
  return text.empty() ? std::string() : base::Md5(std::string(text).append(key));
}

std::optional<std::string> PhpStringify(const base::Value& payload) {
  const auto json = base::WriteJson(payload);
  if (!json) return {};
  const std::string text = Base64Encode(*json);
  // The digest covers the Base64 text, not the JSON.
  return MD5Encode(text, protocol::MD5_CHARS_Encode) + text;
}

base::Value PhpParse(base::Bytes& reply) {
  if (!base::Inflate(reply)) return nullptr;
  base::Value tree = base::ParseJson(reply.view());
  // Cleared only after parsing, which reads these bytes.
  reply.Clear();
  return tree;
}

void KillBom(base::Bytes& bytes) {
  // Grows by 3 for each mark, so two marks give 6.
  std::size_t start = 0;
  while (bytes.view().substr(start).starts_with("\xEF\xBB\xBF")) start += 3;
  bytes.SetPosition(start);
  bytes.Compact();
}

}  // namespace common
