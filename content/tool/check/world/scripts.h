// scripts.h
// Can the scripts be read, and do they name what is there?
#pragma once

#include "content/tool/check/findings.h"
#include "content/tool/check/vocabulary.h"

namespace content {

// Those that are files, and those that stand in levels, characters, cameras and panels.
void CheckScripts(const Folder& sources, const Folder& target, const Vocabulary& vocabulary,
                  Findings& findings);

// What a level's script gives as its description; none when it cannot be read.
base::Value LevelOfScript(std::string_view text);

}  // namespace content
