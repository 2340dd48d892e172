// check.h
// Is everything there that the program asks for by name? `needs.json` among the sources lists it,
// each row with the milestone that first needs it. Rows are checked for the milestones in "on":
//
//   files     paths
//   sheet     with pictures, and the size of plates for them
//   library   pictures made by name
//   sounds    sounds made by name
//   table     with keys, dotted
//   model     with clips
//   roles     with actions that each has
//
// Until a picture is drawn, its sheet shows a plate in its place: that counts as missing. So does
// every file that a table names. Roles, characters, levels, cut-scenes and panels are read through,
// too, and all of them word by word.
#pragma once

#include <string>
#include <vector>

namespace content {

// One line for each thing that is missing or wrong.
std::vector<std::string> Check(const std::string& sources, const std::string& target);

}  // namespace content
