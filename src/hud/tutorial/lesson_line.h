// lesson_line.h
// What the player is to do, on a bar: words, and between them the keys or the button to press.
#pragma once

#include "hud/sheet.h"

namespace hud {

class LessonLine : public Container {
 public:
  // "@" in the text stands for the pictures. Markup may give a word another colour.
  LessonLine(ui::SLUIMaker& maker, std::string_view text,
             const std::vector<std::string_view>& pictures = {});

 private:
  void AddWord(ui::SLUIMaker& maker, std::string_view word);
  void AddPicture(const Ref<Texture>& picture);
  void AddBar();

  const double tall_;
  double end_ = 0;  // of what stands on it so far
};

}  // namespace hud
