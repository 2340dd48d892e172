// environment_maps.h
// The surroundings that the objects of a stage mirror: one picture for all of them, and further ones
// for single classes.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "base/life/scope.h"
#include "platform/draw3d/material/method.h"
#include "world/objects/display/display_object.h"
#include "world/resources/config.h"

namespace stage {

class EnvironmentMaps {
 public:
  // Reads what `data`, the level, names; then calls `done`. One broken picture takes all away.
  void Load(const world::Config& level, const base::Value& data, base::Workers& workers,
            std::function<void()> done);
  // `record`: the object's class, or the hero's entry.
  void Dress(world::DisplayObject& object, const base::Value& record) const;

 private:
  using Method = base::Ref<platform::draw3d::EnvironmentMap>;
  Method CreateEnvMapMethod(const base::Value& record) const;

  std::map<std::string, base::Ref<platform::draw2d::Texture>> envMapTexture_;  // by file
  Method globalEnvMapMethod_;
  base::Scope loading_;
};

}  // namespace stage
