// password.h
// Passwords that are only ever compared: what is stored is a slow, salted hash.
#pragma once

#include <string>

namespace platform::storage {

std::string HashPassword(const std::string& password);
bool MatchesPassword(const std::string& password, const std::string& hash);
// Hard to guess: hexadecimal digits for tokens of a session.
std::string RandomToken(std::size_t digits = 32);

}  // namespace platform::storage
