// host_class.h
// A class of the program that scripts may name: what it can make, what counts as one of its
// objects, and its static members.
#pragma once

#include <functional>
#include <string>

#include "base/properties/properties.h"

namespace script {

class HostClass : public base::Host {
 public:
  using Arguments = std::span<const base::Value>;

  explicit HostClass(std::string name) : name(std::move(name)) {}

  base::Value GetProperty(std::string_view member, base::Reach who) const override;
  bool HasProperty(std::string_view member, base::Reach who) const override;

  std::string name;
  std::function<base::Value(Arguments)> construct;   // empty: no object can be made
  std::function<bool(const base::Value&)> includes;  // for "is" and "as"
  base::Value members = base::Value::Record();       // functions and constants
};

}  // namespace script
