/*
 * Builds a group of characters from its description, brought to the latest format first. Each
 * record is read field by field, with its combos, script and jumps.
 */
#include "ai/character/characters.h"

#include <algorithm>

#include "ai/character/reading.h"
#include "protocol/fight_names.h"

namespace ai {
namespace {

using base::Value;

// A missing mode counts as normal. An unknown one gives None, for which the AI neither runs a
// script nor presses keys.
RChar::Mode ReadMode(const Value& mode) {
  if (!mode.toBool() || mode.text() == protocol::kAiNormal) return RChar::Mode::Normal;
  return mode.text() == protocol::kAiCustomScript ? RChar::Mode::CustomScript : RChar::Mode::None;
}

}  // namespace

RChar RChar::Read(const Value& record, int index) {
  RChar character;
  base::ReadInto(character, record);
  character.maxEnergy = std::max(character.maxEnergy, 0.0);
  character.energyRate = std::max(character.energyRate, 0.0);
  character.ctrlMode = ReadMode(record["ctrlMode"]);
  character.custScript = base::Read<CustScript>(record);
  character.combos = ReadParts<base::Ref<ActCmb>>(
      record["actCombineGroup"], "actCombineNum", "actCombine", [&](const Value& combo, int i) {
        // Numbers stay distinct across the group while i is below kMostParts; ActCmb::canStart
        // looks up a combo's uses by them.
        return base::MakeRef<ActCmb>(combo, index * kMostParts + i);
      });
  character.jumpChar = JumpGroup::Read(record["jumpChar"]);
  return character;
}

AcdCharGroup::AcdCharGroup(const Value& group)
    : chars_(ReadParts<RChar>(LatestVersion(group), "charNum", "char", RChar::Read)) {}

}  // namespace ai
