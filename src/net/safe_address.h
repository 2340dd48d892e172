// safe_address.h
// Who may be told a password.
#pragma once

#include <string_view>

namespace net {

// An address whose way is encrypted, or this device itself.
bool MayHearPasswords(std::string_view address);
// The same for one that stands in a list from `source`. Anybody on the way may have written a list
// that came in the clear: it is believed about its own host alone, which the player has named.
bool MayHearPasswords(std::string_view address, std::string_view source);

}  // namespace net
