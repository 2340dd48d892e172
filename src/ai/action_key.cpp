/*
 * Sorts what a fighter does into a few kinds. KeyOfAction searches a clip's name for known parts,
 * while KeyNamed translates the words that character descriptions use, so that both can be
 * compared as the same enum.
 */
#include "ai/action_key.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "protocol/fight_names.h"

namespace ai {
namespace {

using Key = ActionNameKey;

// The first part that occurs in the clip's name gives the answer.
constexpr std::pair<std::string_view, Key> kParts[] = {
    {"ready", Key::READY},      {"standBy", Key::READY}, {"rest", Key::READY},
    {"attack", Key::ATTACK},    {"K", Key::ATTACK},      {"rush", Key::ATTACK},
    {"wushuang", Key::ATTACK},  {"gather", Key::ATTACK}, {"step", Key::ATTACK},
    {"back", Key::ATTACK},      {"left", Key::ATTACK},   {"right", Key::ATTACK},
    {"defence", Key::ATTACK},   {"stun0", Key::ATTACK},  {"yun", Key::ATTACK},
    {"run", Key::MOVE},         {"walk", Key::MOVE},     {"fastRun", Key::MOVE},
    {"skating", Key::MOVE},     {"skated", Key::MOVE},   {"hit", Key::BEATEN},
    {"pickUp", Key::BE_THROWN},
};

}  // namespace

// The order of the table decides, not the place in the name: "hit_back" is ATTACK, since "back" is
// listed before "hit". Case counts too, so "run" does not match "fastRun".
ActionNameKey KeyOfAction(std::string_view clip) {
  for (const auto& [part, key] : kParts) {
    if (clip.find(part) != clip.npos) return key;
  }
  return ActionNameKey::CAN_DO_NOTHING;
}

// The position in kAiActionKeys becomes the enum's value, so both must keep the same order.
std::optional<ActionNameKey> KeyNamed(std::string_view text) {
  const auto& names = protocol::kAiActionKeys;
  const auto found = std::find(std::begin(names), std::end(names), text);
  if (found == std::end(names)) return std::nullopt;
  return static_cast<ActionNameKey>(found - std::begin(names));
}

}  // namespace ai
