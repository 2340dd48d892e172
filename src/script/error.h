// error.h
// What scripts throw at the program.
#pragma once

#include <stdexcept>

namespace script {

// A script that cannot be read, or that failed while running.
class ScriptError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// A bound was passed (steps, depth, memory). A script cannot catch it.
class LimitError : public ScriptError {
 public:
  using ScriptError::ScriptError;
};

}  // namespace script
