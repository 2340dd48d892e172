#include "localserver/forms.h"

#include <algorithm>
#include <charconv>
#include <chrono>

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "base/text/text.h"
#include "protocol/constants.h"

namespace localserver {
namespace {

constexpr std::chrono::seconds kLongestPost(10);  // until the whole form is here

bool IsDeeperThan(const base::Value& tree, int levels) {
  if (!tree.isContainer()) return false;
  const auto within = [&](const base::Value& part) { return IsDeeperThan(part, levels - 1); };
  return levels == 0 || std::any_of(tree.items().begin(), tree.items().end(), within);
}

}  // namespace

bool ReadBody(const httplib::ContentReader& read, std::string& body) {
  const auto end = std::chrono::steady_clock::now() + kLongestPost;
  return read([&](const char* data, std::size_t size) {
    if (body.size() + size > kLargestForm) return false;
    body.append(data, size);
    return std::chrono::steady_clock::now() < end;
  });
}

Form ReadForm(std::string_view body) {
  Form form;
  for (const std::string_view field : base::Split(body, "&")) {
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
