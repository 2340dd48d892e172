// roles.h
// Can the fighters do what their roles, their characters and the rules of fights say?
#pragma once

#include "content/tool/check/findings.h"
#include "content/tool/check/world/names.h"

namespace content {

void CheckRoles(const platform::storage::Folder& target, const Names& names, Findings& findings);
// Characters, skills and buffers.
void CheckRules(const Names& names, Findings& findings);

}  // namespace content
