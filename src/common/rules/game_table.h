// game_table.h
// The configuration tables as a server gives them and a device keeps them.
#pragma once

#include <string_view>

#include "base/value/value.h"

namespace common {

// Tables of this version or a lower one are asked for when somebody first needs them, and never
// kept on the device.
inline constexpr int kNeverKept = -10'000;

// The record of a JSON text, with its version and the mark that it is whole. The version follows
// from the bytes, so that an edited table is fetched again. None when the text is no record.
base::Value GameTable(std::string_view name, std::string_view text);

}  // namespace common
