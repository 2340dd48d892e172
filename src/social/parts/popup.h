// popup.h
// What lies over a screen for a moment, on the classic layer. While it stands nothing below it
// hears of fingers. It is a child of the screen, and goes when that is left; the back key closes it
// alone.
//
//   class Faces : public Popup {
//     explicit Faces(ui::SLUIMaker& maker) : Popup(maker) { panel->Add(…); }
//   };
//   Add(faces_ = MakeRef<Faces>(maker));
#pragma once

#include "social/parts/pictures.h"

namespace social {

class Popup : public Container {
 public:
  // `shade`: how dark the screen becomes below it, 0 to 1.
  explicit Popup(ui::SLUIMaker& maker, double shade = 0);

  const Ref<Container> panel;  // all that doesn't count as "beside"
  base::Callback<> onBeside;   // a tap beside it

 protected:
  void OnAdded() override;
  void OnRemoved() override;

  static constexpr double kArrowOverlap = 6;  // of an arrow and its plate: their outlines join

  // A symbol of the library in the panel; an empty node when there is none.
  Ref<Node> AddSymbol(std::string_view name, double x, double y);
  // The plate of all bubbles, in any size.
  Ref<Node> AddPlate(double width, double height);

  ui::SLUIMaker& maker_;

 private:
  base::Handle<> back_;
};

}  // namespace social
