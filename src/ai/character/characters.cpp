#include "ai/character/characters.h"

#include <algorithm>

#include "ai/character/reading.h"
#include "protocol/fight_names.h"

namespace ai {
namespace {

using base::Value;

RChar::Mode ReadMode(const Value& mode) {
  if (!mode.toBool() || mode.text() == protocol::kAiNormal) return RChar::Mode::Normal;
  return mode.text() == protocol::kAiCustomScript ? RChar::Mode::CustomScript : RChar::Mode::None;
}

}  // namespace

RChar RChar::Read(const Value& record, int index) {
  RChar character;
  character.reactionRate = record["reactionRate"].numberOr(0);
  character.rRateFloatRange = record["rRateFloatRange"].numberOr(0);
  character.bravery = record["bravery"].numberOr(0);
  character.reckless = record["reckless"].numberOr(0);
  character.bDAttBackPr = record["bDAttBackPr"].numberOr(0);
  character.bDShieldPr = record["bDShieldPr"].numberOr(0);
  character.aiPlusWorked = record["aiPlusWorked"].intOr(1) != 0;
  character.guardAreaScale = record["guardAreaScale"].numberOr(1);
  character.sneakAtt = record["sneakAtt"].toInt();
  character.maxEnergy = std::max(record["maxEnergy"].numberOr(0), 0.0);
  character.energyRate = std::max(record["energyRate"].numberOr(0), 0.0);
  character.ctrlMode = ReadMode(record["ctrlMode"]);
  character.custScript = CustScript::Read(record);
  character.combos = ReadParts<base::Ref<ActCmb>>(
      record["actCombineGroup"], "actCombineNum", "actCombine", [&](const Value& combo, int i) {
        return base::MakeRef<ActCmb>(combo, index * kMostParts + i);
      });
  character.jumpChar = JumpGroup::Read(record["jumpChar"]);
  return character;
}

AcdCharGroup::AcdCharGroup(const Value& group)
    : chars_(ReadParts<RChar>(LatestVersion(group), "charNum", "char", RChar::Read)) {}

}  // namespace ai
