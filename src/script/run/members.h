// members.h
// What a script can do with a value by member name: records, lists, texts, host objects and script
// objects alike.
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

}  // namespace script
