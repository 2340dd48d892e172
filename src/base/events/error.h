// error.h
// What is thrown for broken data from outside. Programming mistakes throw std::logic_error.
#pragma once

#include <stdexcept>

namespace base {

class DataError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

}  // namespace base
