// sample_fights.h
// The fights of docs/scripts.md. All three are played on the level that Duel.as is:
//
//   duel    against three, to its end
//   coward  they are cowards
//   above   the camera looks down
#pragma once

#include "base/codec/json.h"
#include "base/text/text.h"
#include "platform/storage/files.h"
#include "tests/support/fight/samples.h"
#include "world/fight_order.h"

// Lays the level down, and tells the fight what it needs. In the JSON files beside the scripts a
// script's name stands for its text.
inline void BringSampleFight(std::string_view name, platform::storage::Files& files,
                             world::FightOrder& order,
                             const std::string& folder = "showroom/scripts") {
  using base::Value;
  const auto read = [&](const char* file) { return base::ParseJson(Sample(file, folder)); };
  std::string level = Sample("Duel.as", folder);
  order.level = "duel";
  if (name == "coward") {
    Value coward = read("coward.json");
    Value(coward["char0"]).Set("custScriptStr", Sample("Coward.as", folder));
    order.brief.rules.characters = Value::Record({{"coward", coward}});
    level = base::ReplaceAll(level, R"(character: "grunt")", R"(character: "coward")");
  }
  if (name == "above") {
    Value camera = read("fromAbove.json");
    camera.Set("script", Sample("FromAbove.as", folder));
    const Value scene = Value::Record({{"strong", Value::Record({{"camera", camera}})}});
    order.brief.changes = Value::Record({{"gameLevel", Value::Record({{"scene", scene}})}});
  }
  files.storage().Write("res/world/gamelevel/duel/data", level);
}
