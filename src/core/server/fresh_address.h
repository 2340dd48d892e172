// fresh_address.h
// An address that no cache on the way answers.
#pragma once

#include <string>

#include "base/numbers/random.h"
#include "base/value/value.h"

namespace core {

inline std::string FreshAddress(std::string address, base::Random& random) {
  return std::move(address) + "?k=" + base::NumberToText(random.next());
}

}  // namespace core
