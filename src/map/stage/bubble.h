// bubble.h
// A speech bubble over an icon of the stage's panel, which goes by itself.
#pragma once

#include "map/parts/image_icon.h"
#include "platform/draw2d/motion/tween.h"

namespace map {

class Bubble : public Container {
 public:
  Bubble(baseMap& panel, const char* key);
  // A new one, hidden, which is an item of the panel under `key`. `touches`: it can be tapped.
  static Ref<Bubble> Make(baseMap& panel, const char* key, bool touches);
  ~Bubble() override;

  // Takes the place of what it said before.
  void Say(const Ref<Node>& what);
  // With its tail on the icon; from the fourth of a row it looks the other way.
  void ShowOver(const imageIcon& icon, int column);
  // Behind the last icon of a row that has the title above it.
  void ShowBehind(const imageIcon& last);
  void Hide();
  bool isShown() const { return visible() && alpha() > 0; }

 private:
  void ShowAt(double x, double y);

  baseMap& panel_;
  const char* const key_;
  const Ref<Image> back_;
  Ref<Node> what_;
  Ref<platform::draw2d::Tween> fade_;
};

}  // namespace map
