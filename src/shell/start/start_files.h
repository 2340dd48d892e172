// start_files.h
// The files that ship with the program and without which it cannot begin.
#pragma once

#include <string>
#include <vector>

#include "base/value/value.h"
#include "core/game_manager.h"

namespace platform::storage {
class Files;
}

namespace shell {

// What is read before anything can be shown.
std::vector<std::string> FilesToRead();
// What others read later: only to be sure that it is there.
bool isComplete(const platform::storage::Files& files);

// Texts, version and channel, from the files that were read: {path: {value: bytes}}. A downloaded
// copy that is broken gives way to the shipped one; throws when that is broken too.
void TakeConfiguration(core::GameManager& game, const base::Value& read);

}  // namespace shell
