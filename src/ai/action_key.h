// action_key.h
// What a fighter is doing, told by the name of the clip that it plays.
#pragma once

#include <optional>
#include <string_view>

namespace ai {

enum class ActionNameKey { READY, ATTACK, MOVE, BEATEN, BE_THROWN, CAN_DO_NOTHING };

ActionNameKey KeyOfAction(std::string_view clip);
// By the text that characters use for it; empty for any other text.
std::optional<ActionNameKey> KeyNamed(std::string_view text);

}  // namespace ai
