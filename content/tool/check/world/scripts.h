// scripts.h
// Can the scripts be read, and do they name what is there?
#pragma once

#include "content/tool/check/findings.h"

namespace content {

// Those that are files, and those that stand in levels, characters, cameras and panels.
void CheckScripts(const platform::storage::Folder& sources,
                  const platform::storage::Folder& target, Findings& findings);

// What a level's script gives as its description; none when it cannot be read.
base::Value LevelOfScript(std::string_view text);

}  // namespace content
