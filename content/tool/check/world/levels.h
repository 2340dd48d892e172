// levels.h
// Can the levels be played, and won?
#pragma once

#include "content/tool/check/findings.h"
#include "content/tool/check/world/names.h"

namespace content {

void CheckLevels(const platform::storage::Folder& target, const Names& names, Findings& findings);

}  // namespace content
