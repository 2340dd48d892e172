// pieces.h
// What the screen of a sleeping hero is made of, beside its description.
#pragma once

#include "heroes/shared/parts.h"

namespace heroes {

// One thing that the next step wants: its picture, how many of it, and whether they are missing.
class imageIcon : public Container {
 public:
  explicit imageIcon(ui::SLUIMaker& maker);
  void Show(const std::string& url, int num, bool enough);

 private:
  const Ref<UrlImage> picture_;
  const Ref<TextField> num_;
  const Ref<Container> lacking_ = MakeRef<Container>();
};

// What such a thing is, while a finger lies on it.
class PropInfo : public Container {
 public:
  explicit PropInfo(ui::SLUIMaker& maker);
  void Show(const std::string& text);
  void Hide() { SetVisible(false); }

 private:
  const Ref<TextField> text_;
};

// What a step has brought, "+20%": it waits, flies up to the percentage, blinks, and is gone.
class FlyObj : public Container {
 public:
  FlyObj(ui::SLUIMaker& maker, const std::string& text);

 private:
  void Fly();
  void Blink();

  ui::SLUIMaker& maker_;
  int blinks_ = 0;
  base::Scope steps_;
};

}  // namespace heroes
