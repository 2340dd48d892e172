// machine_target.h
// Shared by the files of the machine.
#pragma once

#include <typeinfo>

#include "base/value_access.h"
#include "script/run/machine.h"
#include "script/run/members.h"

namespace script {

// Where a name that is assigned lives: in a local's register, or as a member of a container.
struct Machine::Target {
  base::Value* local = nullptr;
  base::Value container;

  bool found() const { return local || !container.isNothing(); }
  base::Value Read(const base::Value& name) const {
    return local ? *local : ReadMember(container, name);
  }
};

// `value` as a script object, or null.
inline DY* AsScript(const base::Value& value) {
  if (value.kind() != base::Kind::Host) return nullptr;
  base::Host* host = base::ValueAccess::HostOf(value);
  return typeid(*host) == typeid(DY) ? static_cast<DY*>(host) : nullptr;
}

}  // namespace script
