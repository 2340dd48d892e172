// Older formats of characters, brought up to the present one step by step.
#include <algorithm>

#include "ai/character/characters.h"
#include "ai/character/reading.h"
#include "protocol/fight_names.h"

namespace ai {
namespace {

using base::Value;

Value Part(const Value& record, const char* name, int i) {
  return record[fmt::format("{}{}", name, i)];
}

// Combos once named a list of steps that stood apart.
void TakeInLists(const Value& character, Value combo) {
  const Value& list = character["ctrlListGroup"][combo["ctrlList"].textOr("")];
  const Value copy = list.Clone();
  for (const auto& [key, value] : copy.entries()) combo.Set(key, value);
}

void AddWeight(const Value&, Value combo) {
  if (!combo.has("weight")) combo.Set("weight", 1);
  if (!combo.has("coolDown")) combo.Set("coolDown", 0);
}

bool TermNeedsEnemy(const Value& term) {
  const std::string type = term["type"].textOr("");
  const auto words = term["reKey"].items();
  return type == "disFEnemyLess" || type == "disFEnemyMore" ||
         std::any_of(words.begin(), words.end(), [](const Value& word) {
           return word.text() == protocol::kAiWords[4];  // the distance
         });
}

bool StepNeedsEnemy(const Value& step) {
  const Value& direct = step["direct"];
  const std::string coord = direct["coord"].textOr("");
  return direct["type"].text() == "farFE" ||
         (direct["type"].text() == "faceCd" &&
          coord.find(protocol::kAiPlaces[Coordinate::ENEMY_V3D]) != coord.npos);
}

// What is aimed at an enemy waits for one.
void AskForEnemy(const Value&, Value combo) {
  Value term = combo["term"];
  if (!term.isRecord()) return;
  const int terms = CountOf(term, "termNum");
  bool needsEnemy = false;
  for (int i = 0; i < terms; ++i) needsEnemy |= TermNeedsEnemy(Part(term, "term", i));
  for (int i = 0; i < CountOf(combo, "ctrlNum"); ++i) {
    needsEnemy |= StepNeedsEnemy(Part(combo, "ctrl", i));
  }
  if (!needsEnemy) return;
  for (int i = terms; i > 0; --i) term.Set(fmt::format("term{}", i), Part(term, "term", i - 1));
  term.Set("term0", Value::Record({{"type", "enemyExist"}}));
  term.Set("termNum", terms + 1);
}

// The last step ends the combo; a step that is followed at once only turns the fighter.
void MarkEnd(const Value&, Value combo) {
  int count = CountOf(combo, "ctrlNum");
  for (int i = 0; i < count; ++i) {
    if (!Part(combo, "ctrl", i).isRecord()) return;
  }
  if (count == 0) return;
  Value last = Part(combo, "ctrl", count - 1);
  const auto keys = last.keys();
  const bool pressesNothing = std::all_of(keys.begin(), keys.end(), [](const std::string& key) {
    return key == "direct" || key == "delay" || key == "jumpNext" || key == "end";
  });
  if (pressesNothing) {
    last.Set("end", 1);
  } else {
    const int next = last["delay"].toInt() + 1;
    combo.Set(fmt::format("ctrl{}", count), Value::Record({{"delay", next}, {"end", 1}}));
    combo.Set("ctrlNum", ++count);
  }
  for (int i = 0; i + 1 < count; ++i) {
    const Value step = Part(combo, "ctrl", i);
    Value direct = step["direct"];
    const int pause = Part(combo, "ctrl", i + 1)["delay"].toInt() - step["delay"].toInt();
    if (direct.isRecord() && pause == 1) direct.Set("justTurnDirect", 1);
  }
}

using Step = void (*)(const Value& character, Value combo);
constexpr struct {
  const char* version;
  Step toNext;
} kVersions[] = {
    {"1.0", TakeInLists}, {"1.1", AddWeight}, {"1.2", AskForEnemy},
    {"1.3", MarkEnd},     {"1.4", nullptr},
};

}  // namespace

Value LatestVersion(const Value& original) {
  if (original["charNum"].toInt() <= 0) throw CharacterError("性格数量为0,注意检查性格配置");
  const Value& ver = original["ver"];
  const std::string version = ver.toBool() ? std::string(ver.text()) : "1.0";
  auto from = std::find_if(std::begin(kVersions), std::end(kVersions),
                           [&](const auto& row) { return version == row.version; });
  if (from == std::end(kVersions)) {
    throw CharacterError("版本出错啦啊啊啊啊啊啊啊啊啊啊 version is " + ver.toText());
  }
  if (!from->toNext) return original;
  const Value group = original.Clone();
  for (; from->toNext; ++from) {
    for (int i = 0; i < CountOf(group, "charNum"); ++i) {
      const Value character = Part(group, "char", i);
      const Value& combos = character["actCombineGroup"];
      for (int k = 0; k < CountOf(combos, "actCombineNum"); ++k) {
        const Value combo = Part(combos, "actCombine", k);
        if (combo.isRecord()) from->toNext(character, combo);
      }
    }
  }
  return group;
}

}  // namespace ai
