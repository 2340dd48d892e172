/*
 * Builds the shared rows of keys from JSON text. In each, ctrlNum counts the ctrl entries, which
 * are numbered from 0.
 */
#include "ai/state/small_combos.h"

#include "base/codec/json.h"

namespace ai {
namespace {

base::Ref<ActCmb> Combo(const char* text) {
  return base::MakeRef<ActCmb>(base::ParseJson(text), -1);
}

}  // namespace

const SmallCombos& SmallCombos::Get() {
  // Parsed once, at the first call; later calls get the same object, so its lists are shared by
  // all fighters.
  static const SmallCombos combos = {
      .idleCtrlList = Combo(R"({"ctrlNum":2,
          "ctrl0":{"delay":0,"direct":{"type":"faceCd","coord":"moveAreaCd"}},
          "ctrl1":{"delay":30}})"),
      .turnRoundToEnemy = Combo(R"({"ctrlNum":2,
          "ctrl0":{"delay":0,"direct":{"type":"faceCd","coord":"enemyCd","justTurnDirect":1}},
          "ctrl1":{"delay":1}})"),
      // Monsters strike with "a", the hero with "attack".
      .attDirCtrlList = Combo(R"({"ctrlNum":3,
          "ctrl0":{"delay":0,"direct":{"type":"faceCd","coord":"enemyCd","justTurnDirect":1}},
          "ctrl1":{"delay":1,"a":1,"attack":1},
          "ctrl2":{"delay":10}})"),
  };
  return combos;
}

}  // namespace ai
