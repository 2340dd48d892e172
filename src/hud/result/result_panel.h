// result_panel.h
// One part of a result: it plays, shows its last picture for 15 seconds, and is over. A tap completes
// it at once, the next one ends it, and while it waits for that it says so. Everything counts frames
// of the screen, so it plays while the fight stands still.
#pragma once

#include "base/life/holds.h"
#include "hud/sheet.h"

namespace hud {

class ResultPanel : public base::Counted {
 public:
  virtual void stopFunFrame();  // a tap
  // Takes its pieces down. May be called twice.
  void Release();

 protected:
  enum class Afterwards { Stays, Leaves };  // until somebody releases it, or by itself
  // `done` is called once, when it is over; not after a `Release` from outside.
  ResultPanel(Sheet& sheet, Afterwards afterwards, base::Callback<> done);
  ~ResultPanel() override { pieces_->Dispose(); }

  void Play();
  // Frames count from 1. False: this was the last one.
  virtual bool Step(int frame) = 0;
  virtual void Complete() = 0;              // the last picture
  static constexpr int kWaits = 450;
  virtual int hold() const { return kWaits; }  // frames for which it is shown
  virtual void OnRelease() {}

  template <class T>
  Ref<T> Piece(const Ref<T>& node, double x, double y, bool visible = true) const {
    node->SetPosition(x, y);
    node->SetVisible(visible);
    pieces_->Add(node);
    return node;
  }

  Sheet& sheet_;
  const Ref<Container> pieces_;

 private:
  enum class Phase { Waits, Plays, Holds, Over };
  void OnFrame();
  void Hold();
  void End();

  Ref<Image> sign_;  // that it goes on by a tap
  const Afterwards afterwards_;
  const base::Callback<> done_;
  Phase phase_ = Phase::Waits;
  int frame_ = 0;
  base::Scope frames_, watched_;  // while it is seen, and while it plays
};

// Shows a node at this scale with its lower right corner at a fixed place: one that shrinks so from
// frame to frame drops onto the board.
void Stamp(Node& node, double scale, platform::draw2d::Point corner);

}  // namespace hud
