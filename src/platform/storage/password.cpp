/*
 * Hashes and checks passwords and draws random tokens with libsodium, which each function starts
 * first; starting it again does nothing.
 */
#include "platform/storage/password.h"

#include <sodium.h>

#include <stdexcept>
#include <vector>

#include "base/codec/codec.h"

namespace platform::storage {

std::string HashPassword(const std::string& password) {
  char hash[crypto_pwhash_STRBYTES];
  if (sodium_init() < 0 ||
      crypto_pwhash_str(hash, password.data(), password.size(), crypto_pwhash_OPSLIMIT_INTERACTIVE,
                        crypto_pwhash_MEMLIMIT_INTERACTIVE) != 0) {
    throw std::runtime_error("the password cannot be hashed");
  }
  return hash;
}

// Salt and cost are read from `hash` itself. When libsodium cannot start, nothing matches.
bool MatchesPassword(const std::string& password, const std::string& hash) {
  return sodium_init() >= 0 &&
         crypto_pwhash_str_verify(hash.c_str(), password.data(), password.size()) == 0;
}

std::string RandomToken(std::size_t digits) {
  if (sodium_init() < 0) throw std::runtime_error("no source of chance for keys");
  // One byte gives two digits, rounded up: 5 digits take 3 bytes, whose 6 digits are cut to 5.
  std::string bytes((digits + 1) / 2, '\0');
  randombytes_buf(bytes.data(), bytes.size());
  return base::ToHex(bytes).substr(0, digits);
}

}  // namespace platform::storage
