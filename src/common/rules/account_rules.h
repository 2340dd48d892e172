// account_rules.h
// What an account and its password may look like. The client asks before it sends, the server
// again.
#pragma once

#include <string_view>

namespace common {

// An e-mail address. Takes time proportional to the length, whatever is typed.
bool isAccount(std::string_view text);
// 4 to 20 letters or digits.
bool isPassword(std::string_view text);

}  // namespace common
