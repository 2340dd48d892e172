#include "net/safe_address.h"

#include "base/text/text.h"

namespace net {

bool MayHearPasswords(std::string_view address) {
  constexpr std::string_view kPlain = "http://", kSafe = "https://";
  const std::string lower = base::ToLower(address);
  if (lower.starts_with(kSafe)) return true;
  if (!lower.starts_with(kPlain)) return false;
  std::string_view host = std::string_view(lower).substr(kPlain.size());
  host = host.substr(0, host.find_first_of("/?#\\"));
  if (host.find('@') != host.npos) return false;
  if (host.starts_with("[::1]")) return host.size() == 5 || host[5] == ':';
  host = host.substr(0, host.find(':'));
  return host == "127.0.0.1" || host == "localhost";
}

}  // namespace net
