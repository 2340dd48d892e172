// read_json.h
// A source that people write. Throws with file, line and column of what is wrong.
#pragma once

#include <string>

#include "base/value/value.h"
#include "platform/storage/folder.h"

namespace content {

base::Value ReadJson(const platform::storage::Folder& sources, const std::string& file);

}  // namespace content
