#include "net/safe_address.h"

#include "base/text/text.h"

namespace net {
namespace {

// Without its port; "" when there is none, or when not everybody would read the same.
std::string HostOf(std::string_view address) {
  constexpr std::string_view kBefore = "://";
  const std::size_t scheme = address.find(kBefore);
  if (scheme == address.npos) return "";
  std::string_view host = address.substr(scheme + kBefore.size());
  host = host.substr(0, host.find_first_of("/?#"));
  if (host.find_first_of("@\\") != host.npos) return "";
  const std::size_t name = host.starts_with('[') ? host.find(']') : 0;
  return base::ToLower(host.substr(0, host.find(':', name)));
}

}  // namespace

bool MayHearPasswords(std::string_view address) {
  const std::string lower = base::ToLower(address);
  if (lower.starts_with("https://")) return true;
  const std::string host = lower.starts_with("http://") ? HostOf(lower) : "";
  return host == "127.0.0.1" || host == "localhost" || host == "[::1]";
}

bool MayHearPasswords(std::string_view address, std::string_view source) {
  const std::string host = HostOf(address);
  const bool isNamed = !host.empty() && host == HostOf(source);
  return MayHearPasswords(address) && (isNamed || MayHearPasswords(source));
}

}  // namespace net
