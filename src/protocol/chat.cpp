#include "protocol/chat.h"

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "protocol/constants.h"

namespace protocol {

using base::Value;

std::string LoginCheck(std::string_view uid, std::string_view name, std::string_view proof) {
  constexpr std::size_t kDigits = 10;  // of five bytes
  const std::string digest = base::Md5Bytes(std::string(uid) + base::EncodeBase64(name) +
                                            std::string(proof) + std::string(MD5_CHARS_Encode));
  return base::FromHex(digest.substr(0, kDigits));
}

std::string ChatPayload::Write() const {
  const Value payload = voice ? Value::Record({{"type", "sound"}, {"id", *voice}, {"time", time}})
                              : Value::Record({{"type", "text"}, {"msg", msg}});
  return base::WriteJson(payload).value();
}

ChatPayload ChatPayload::Read(std::string_view message) {
  const Value payload = base::ParseJson(message);
  if (!payload.isRecord()) return {.msg = std::string(message)};
  if (payload["type"].text() != "sound") return {.msg = payload["msg"].textOr("")};
  return {.voice = payload["id"].textOr(""), .time = payload["time"].toNumber()};
}

}  // namespace protocol
