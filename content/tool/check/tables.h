// tables.h
// Do the tables name what is there?
#pragma once

#include "content/tool/check/findings.h"

namespace content {

// Files, levels, items and outfits of the finished tables.
void CheckTables(const platform::storage::Folder& target, Findings& findings);

}  // namespace content
