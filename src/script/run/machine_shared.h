// machine_shared.h
// Shared by the files of the machine.
#pragma once

#include <typeinfo>

#include "base/value/value_access.h"
#include "script/error.h"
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

// The arguments stand in the first registers already.
inline void Machine::Enter(DY& self, Code& code, base::Value* registers, std::size_t arguments,
                           base::Value* result) {
  if (frames_.size() >= deepest_ || registers + code.registers >= registers_.get() + kRegisters) {
    throw LimitError("the script calls too deeply");
  }
  for (std::size_t i = std::min<std::size_t>(arguments, code.parameters); i < code.locals; ++i) {
    base::ValueAccess::Free(registers[i]);
  }
  frames_.push_back({&code, code.instructions.data(), registers, result, &self, false, false});
}

inline void Machine::Leave() {
  const Frame& frame = frames_.back();
  for (std::size_t i = 0; i < frame.code->registers; ++i) {
    base::ValueAccess::Drop(frame.registers[i]);
  }
  frames_.pop_back();
}

// For messages.
inline std::string Joined(std::span<const base::Value> values) {
  std::string text;
  for (const base::Value& value : values) {
    if (&value != values.data()) text += ',';
    text += value.textOr("");
  }
  return text;
}

// `value` as a script object, or null.
inline DY* AsScript(const base::Value& value) {
  if (value.kind() != base::Kind::Host) return nullptr;
  base::Host* host = base::ValueAccess::HostOf(value);
  return typeid(*host) == typeid(DY) ? static_cast<DY*>(host) : nullptr;
}

}  // namespace script
