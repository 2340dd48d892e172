// role_bar.h
// One property of a hero: how much he has himself, what his clothing adds, and a bar for both.
#pragma once

#include "heroes/shared/parts.h"
#include "ui/widgets/pictures/grid_image.h"

namespace heroes {

// A bar with round ends, on a ground that is a little larger.
class FillBar : public Container {
 public:
  FillBar(ui::SLUIMaker& maker, Text fill, bool groundFollows);
  void SetRatio(double ratio);  // 0 to 1; 0 is empty

 private:
  const Ref<ui::GridImage> ground_, fill_;
  const bool groundFollows_;
};

class RoleBar : public Container {
 public:
  RoleBar(ui::SLUIMaker& maker, Text fill, Text icon);

  struct Worth {
    double value = 0, bonus = 0;
  };
  // `start`: what a new hero has; `top`: by how much more the bar could show.
  void Show(const Worth& worth, double start, double top);
  // Counts from what it shows to that within a second.
  void CountTo(const Worth& worth, double start, double top);

 private:
  void Draw();
  void OnFrame(base::Event&);

  const Ref<FillBar> bar_;
  const Ref<TextField> value_, bonus_;
  Worth shown_, from_, to_;
  double start_ = 0, top_ = 0;
  int frame_ = 0;
  base::Handle<> frames_;  // while it counts
};

}  // namespace heroes
