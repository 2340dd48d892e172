// cross_object.h
// A flat piece of scenery shown twice, crosswise: a bush, a tree.
#pragma once

#include "world/objects/display/display_object.h"

namespace world {

class CrossObject : public DisplayObject {
 public:
  using DisplayObject::DisplayObject;
  bool Update() override;
  void Release(double keepSeconds) override;

 protected:
  void ParseResourcePlayOK() override;

 private:
  base::Ref<DisplayObject> second_;
};

}  // namespace world
