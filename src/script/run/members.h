// members.h
// What a script can do with a value by member name: records, lists, texts, numbers, host objects
// and script objects alike. Lists and texts have the few members that scripts know them by.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "base/value/value.h"

namespace script {

// None when there is no such member.
base::Value ReadMember(const base::Value& object, const base::Value& name);
// Throws ScriptError where nothing can be written.
void WriteMember(const base::Value& object, const base::Value& name, const base::Value& value);
bool HasMember(const base::Value& object, const base::Value& name);
// Calls the member; nothing when it is no function.
std::optional<base::Value> CallMember(const base::Value& object, const base::Value& name,
                                      std::span<const base::Value> arguments);
// Names for "for in", in the object's order.
base::Value MemberNames(const base::Value& object);

// The program's own functions of lists, texts and numbers; null when there is none.
using Native = base::Value (*)(const base::Value& self, std::span<const base::Value> arguments);
Native FindNative(const base::Value& self, std::string_view name);

}  // namespace script
