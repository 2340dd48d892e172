// head_plate.h
// What hangs over a fighter's head, on the 2D layer above the scene: his name, and the bar of his
// life on top of it.
#pragma once

#include <string>

#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/container.h"
#include "platform/draw2d/tree/image.h"

namespace world {

struct LifeBar {
  base::Ref<platform::draw2d::Texture> bar, back;
  base::Ref<platform::draw2d::Container> container;
  // Life of the stage's weakest and strongest plain monster: bars are as long as theirs compare.
  double smallest = 0, largest = 0;
};

class HeadPlate {
 public:
  ~HeadPlate() { Release(); }

  void SetName(const std::string& html, const base::Ref<platform::draw2d::Container>& container);
  void ShowLife(bool show, const LifeBar& bar, double maxLife);
  void ShowShare(double life, double maxLife);
  bool lifeShown() const { return lifeShown_; }
  bool shown() const { return name_ || lifeShown_; }

  void Place(platform::draw2d::Point onSurface);
  void Hide();  // while he is out of sight
  void Release();

 private:
  base::Ref<platform::draw2d::TextField> name_;
  base::Ref<platform::draw2d::Image> back_, bar_;
  bool lifeShown_ = false;
};

}  // namespace world
