// gold.h
// A coin. Coins that are picked up one after the other ring upwards.
#pragma once

#include "world/objects/things/prop_object.h"

namespace world {

class Gold : public PropObject {
 public:
  using PropObject::PropObject;
  void Hited(const Blow& blow) override;
};

}  // namespace world
