// start_files.h
// The files that ship with the program and without which it cannot begin.
#pragma once

#include <string>
#include <vector>

#include "base/value/value.h"
#include "core/game_manager.h"

namespace platform::storage {
class Files;
class Folder;
}  // namespace platform::storage

namespace shell {

// What is read before anything can be shown.
std::vector<std::string> FilesToRead();
// What others read later: only to be sure that it is there.
bool isComplete(const platform::storage::Files& files);

// Of what ships with the program and is needed before anybody has signed in: the downloaded copies
// that nobody can use, and that no later download could mend. Safe on all threads.
std::vector<std::string> DamagedDownloads(const platform::storage::Folder& shipped,
                                          const platform::storage::Folder& downloaded);

// Texts, version and channel, from the files that were read: {path: {value: bytes}}. Throws when
// one of them is broken.
void TakeConfiguration(core::GameManager& game, const base::Value& read);

}  // namespace shell
