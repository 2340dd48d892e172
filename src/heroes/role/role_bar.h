// role_bar.h
// One property of a hero: how much he has himself, what his clothing adds, and a bar for both.
#pragma once

#include "heroes/shared/parts.h"
#include "ui/widgets/pictures/fill_bar.h"

namespace heroes {

using ui::FillBar;

// How much experience there is, and how much this level needs.
class ExperienceBar : public Container {
 public:
  ExperienceBar(ui::SLUIMaker& maker, double textSize);
  void Show(int has, int needs);
  // The bar alone, between two numbers.
  void ShowFill(double has, int needs);
  double end() const { return bar_->end(); }

 private:
  const Ref<FillBar> bar_;
  const Ref<TextField> text_;
};

class RoleBar : public Container {
 public:
  RoleBar(ui::SLUIMaker& maker, Text fill, Text icon);

  struct Worth {
    double value = 0, bonus = 0;
  };
  // `start`: what a new hero has; `top`: by how much more the bar could show.
  void Show(const Worth& worth, double start, double top);
  // Counts from what it shows to that within a second; one of them may be heard.
  void CountTo(const Worth& worth, double start, double top, bool withSound);

 private:
  void Draw();
  void OnFrame(base::Event&);
  void Finish();

  ui::SLUIMaker& maker_;
  const Ref<FillBar> bar_;
  const Ref<TextField> value_, bonus_;
  Worth shown_, from_, to_;
  double start_ = 0, top_ = 0;
  int frame_ = 0;
  bool withSound_ = false;
  base::Handle<> frames_;  // while it counts
};

}  // namespace heroes
