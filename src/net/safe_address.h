// safe_address.h
// Who may be told a password.
#pragma once

#include <string_view>

namespace net {

// An address whose way is encrypted, or this device itself.
bool MayHearPasswords(std::string_view address);

}  // namespace net
