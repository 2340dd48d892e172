// fights.h
// Do roles, characters and levels fit together?
#pragma once

#include "content/tool/check/findings.h"

namespace content {

// Everything that a role, a character or a level names and that nobody has: actions, clips, sounds,
// effects, roles, scenes, placements, lines and conditions.
void CheckFights(const platform::storage::Folder& target, Findings& findings);

}  // namespace content
