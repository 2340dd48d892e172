// veil.h
// Darkens the screen but for some holes, and lets fingers through only there: a press elsewhere never
// reaches the fight.
#pragma once

#include <vector>

#include "hud/sheet.h"
#include "platform/app/input/pointer.h"

namespace hud {

class Veil : public Container {
 public:
  explicit Veil(core::Ground& ground);

  // One more hole round a target, in surface units. `kind`: "drawCircle", "drawRect" or
  // "drawRoundRect"; any other makes none.
  void AddHole(std::string_view kind, const platform::draw2d::Rect& target);
  // Fingers reach this, too, though it is dark. In surface units.
  void LetThrough(const platform::draw2d::Rect& target) { open_.push_back(target); }
  // False without a hole, which would lock the player out.
  bool Start();
  void Close();  // and forgets the holes
  bool isShown() const { return blackImage_ != nullptr; }

 private:
  struct Hole {
    platform::draw2d::Point middle, half;  // pixels of the mask
    double round;                          // radius of its corners
    double Outside(double x, double y) const;
  };
  Ref<platform::draw2d::Bitmap> DrawMask() const;
  void OnPointer(platform::app::PointerEvent& event);

  core::Ground& ground_;
  std::vector<Hole> holes_;
  std::vector<platform::draw2d::Rect> open_;
  Ref<platform::draw2d::Bitmap> mask_;
  Ref<Image> blackImage_;
  std::vector<Ref<Node>> rings_;  // round what is to be touched
  base::Handle<> fingers_;
};

}  // namespace hud
