// shade.h
// Fades one thing in or out; a second one must wait.
#pragma once

#include "platform/draw2d/tree/node.h"

namespace core {

class Shade {
 public:
  enum Direction { In, Out };
  // False while another one fades.
  bool ShadeShow(const base::Ref<platform::draw2d::Node>& target, Direction direction, int ms,
                 base::Callback<> callBack = {});

 private:
  base::Handle<> fade_;
};

}  // namespace core
