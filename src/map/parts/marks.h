// marks.h
// What stands on a chapter's picture and moves by itself: a stage with its grade, and marks that
// point the way. They have no timers of their own; the page tells them how far their time has come.
#pragma once

#include "map/parts/container.h"

namespace map {

// One stage. The next one to play breathes.
class newNumRec : public Container {
 public:
  enum State { TYPE_NORMAL, TYPE_NOW, TYPE_LOCK };
  enum StageType { PLAIN, FUN, BOSS };

  // `grade`: "s" to "c"; empty: none.
  newNumRec(ui::SLUIMaker& maker, Text grade, Text label, int stageType, State state);
  void Move(double ms);

 private:
  Ref<Node> glow_;
};

// Pulses at the edge, bobs to and fro, or turns slowly behind a gift.
class shine : public Container {
 public:
  enum Kind { ARROW, LEVEL, GUIDE, GIFT };

  explicit shine(ui::SLUIMaker& maker, Kind kind = ARROW);
  void Move(double ms);

 private:
  const Kind kind_;
  Ref<Node> picture_;
  double from_ = 0;  // where a guide's way begins
};

}  // namespace map
