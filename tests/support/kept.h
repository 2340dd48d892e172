// kept.h
// What the game server keeps of its players, for a test to read.
#pragma once

#include "base/codec/json.h"
#include "platform/storage/kept_files.h"

// None when no version of the file is whole.
inline base::Value ReadKept(const platform::storage::Folder& folder, const std::string& file) {
  base::Value content;
  const auto take = [&](std::string_view text) {
    content = base::ParseJson(text);
    return content.isContainer();
  };
  platform::storage::KeptFiles(folder).Read(file, take);
  return content;
}
