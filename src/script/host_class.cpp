/*
 * Answers lookups on the class itself from its static members, whoever asks.
 */
#include "script/host_class.h"

namespace script {

base::Value HostClass::GetProperty(std::string_view member, base::Reach) const {
  return members[member];
}

bool HostClass::HasProperty(std::string_view member, base::Reach) const {
  return members.has(member);
}

}  // namespace script
