// print_fields.h
// The writer's page of all fields, made from the tables by which the game reads them.
#pragma once

#include <string>
#include <vector>

namespace content {

// Everything that levels, roles, characters, rules and cut-scenes are written with. With names, those
// things alone: "setRoad", "placement".
std::string PrintFields(const std::vector<std::string>& names);

}  // namespace content
