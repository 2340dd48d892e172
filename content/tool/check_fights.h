// check_fights.h
// Do roles, characters and levels fit together? Each line names the file and what is wrong in it.
#pragma once

#include <string>
#include <vector>

#include "platform/storage/folder.h"

namespace content {

// Everything that a role, a character or a level names and that nobody has: actions, clips, sounds,
// effects, roles, scenes, placements, lines and conditions.
std::vector<std::string> CheckFights(const platform::storage::Folder& target);

}  // namespace content
