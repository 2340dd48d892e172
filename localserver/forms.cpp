#include "localserver/forms.h"

#include <algorithm>
#include <charconv>

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "base/text/text.h"
#include "protocol/constants.h"

namespace localserver {
namespace {

bool IsDeeperThan(const base::Value& tree, int levels) {
  if (!tree.isContainer()) return false;
  const auto within = [&](const base::Value& part) { return IsDeeperThan(part, levels - 1); };
  return levels == 0 || std::any_of(tree.items().begin(), tree.items().end(), within);
}

}  // namespace

Form ReadForm(std::string_view body) {
  constexpr std::size_t kMostFields = 100;
  Form form;
  while (!body.empty() && form.size() < kMostFields) {
    const std::string_view field = body.substr(0, body.find('&'));
    body.remove_prefix(std::min(field.size() + 1, body.size()));
    const auto end = std::min(field.find('='), field.size());
    const std::string_view value = field.substr(std::min(end + 1, field.size()));
    form.emplace(base::PercentDecode(field.substr(0, end), true), base::PercentDecode(value, true));
  }
  return form;
}

std::optional<int> NumberOf(std::string_view text) {
  int number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return number;
}

std::optional<base::Value> PayloadOf(const std::string& info) {
  constexpr std::size_t kDigest = 32;
  constexpr int kDeepest = 100;  // parts of it are kept in records, which must be read again
  const std::string text = info.substr(std::min(info.size(), kDigest));
  if (info.substr(0, kDigest) != base::Md5(text + std::string(protocol::MD5_CHARS_Encode))) {
    return std::nullopt;
  }
  const base::Value payload =
      base::ParseJson(base::DecodeBase64(text, protocol::BASE64_CHARS_Encode));
  if (!payload.isRecord() || IsDeeperThan(payload, kDeepest)) return std::nullopt;
  return payload;
}

}  // namespace localserver
