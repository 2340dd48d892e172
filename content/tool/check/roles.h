// roles.h
// Can the fighters do what their roles and characters say?
#pragma once

#include "content/tool/check/findings.h"
#include "content/tool/check/names.h"

namespace content {

void CheckRoles(const platform::storage::Folder& target, const Names& names, Findings& findings);
void CheckCharacters(const Names& names, Findings& findings);

}  // namespace content
