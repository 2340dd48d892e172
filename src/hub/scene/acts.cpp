/*
 * Reads a hero's row of the table into three lists of acts, in the order of the rows. Fields that
 * are absent fall back to defaults, so the figure can play an act without looking at the table
 * again. The effects named in the lists can then be gathered for loading ahead.
 */
#include "hub/scene/acts.h"

namespace hub {

using base::Value;

namespace {

Act ReadAct(const Value& row) {
  Act act{.name = row["name"].textOr(""), .sound = row["soundUrl"].textOr("")};
  // A record "sound" overrides the plain "soundUrl" and brings its own frame. Without it the frame
  // stays 1, the first that HeroFigure counts.
  if (const Value& sound = row["sound"]; sound.isRecord()) {
    act.sound = sound["url"].textOr("");
    act.soundFrame = sound["startPos"].toInt();
  }
  const Value& effect = row["partucle"];
  // Without an effect, partucle stays empty, and that is what effects() and HeroFigure::OnFrame
  // test.
  if (!effect.isRecord()) return act;
  act.partucleFrame = effect["startFrame"].toInt();
  act.partucle = {.className = effect["name"].textOr("")};
  platform::draw3d::Placement& place = act.partucle->place;
  place.SetPosition({effect["x"].toInt(), effect["y"].toInt(), effect["z"].toInt()});
  place.SetScale(static_cast<float>(effect["scale"].numberOr(1)));
  place.rotationY = static_cast<float>(effect["rot"].numberOr(0));
  return act;
}

std::vector<Act> ReadActs(const Value& rows) {
  std::vector<Act> acts;
  for (const Value& row : rows.items()) acts.push_back(ReadAct(row));
  return acts;
}

}  // namespace

Acts::Acts(const Value& row)
    : touchAct(ReadActs(row["touchAct"])),
      standAct(ReadActs(row["standAct"])),
      runAct(ReadActs(row["runAct"])) {}

Particles::Names Acts::effects() const {
  Particles::Names names;
  // Names from runAct are not gathered, and a name used by two acts is listed twice.
  for (const auto* acts : {&touchAct, &standAct}) {
    for (const Act& act : *acts) {
      if (act.partucle) names.push_back(act.partucle->className);
    }
  }
  return names;
}

}  // namespace hub
