// inventory.h
// What the scripts of all stages need, read from their steps: for those who load it beforehand, and
// for the check that it is all there.
#pragma once

#include <string>
#include <vector>

#include "platform/storage/files.h"

namespace cutscene {

// Of every level of the program.
std::vector<std::string> ScriptFolders(const platform::storage::Files& files);
// Every effect and every model that their steps name, each once.
std::vector<std::string> getSoureceList(const platform::storage::Files& files);
// Adds where these folders' models and effects lie. What is listed is not listed again.
void addFgtParToArr(const platform::storage::Files& files, const std::vector<std::string>& folders,
                    std::vector<std::string>& roles, std::vector<std::string>& particles);

}  // namespace cutscene
