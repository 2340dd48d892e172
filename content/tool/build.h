// build.h
// Builds the content by `plan.json` among the sources, which says where each thing goes:
//
//   files     file: source; folders end with "/"
//   sheets    pictures packed into one, with the names under which the program finds them
//   library   pictures and sounds that are made by name, with their catalogue
//   fonts     a bitmap font: the names under which the program asks for it
//   lists     resource lists: which files belong to a list
//   packs     archives that clients download
//   copies    what else a finished file or folder is called
//
// Folders among the sources that need no plan:
//
//   files/    keep their path
//   objects/  keep their path and are written in the object form
//   world/    levels, roles and rules of fights, written out in full below res/world/; what
//             several of them share stands in world/pieces/
//   tables/   configuration tables
//   particles/NAME.json  an effect, packed with its pictures
#pragma once

#include <string>

namespace content {

// The number of files that had to be made. Throws with the name of what is wrong.
int Build(const std::string& sources, const std::string& target);

}  // namespace content
