// lessons.h
// Teaches the controls of a fight. While a tip of the hero's controls stands, all is dark but what
// the player is to use; a line names its key, or two thumbs show its button, as his last input was.
// Opponents wait until he has done it. What he can't use yet is only named.
#pragma once

#include "hud/tutorial/lesson_line.h"
#include "hud/tutorial/mission_guide.h"
#include "stage/game_copy_base.h"

namespace hud {

class Lessons : public base::Counted {
 public:
  Lessons(ui::SLUIMaker& maker, stage::GameCopyBase& stage,
          const Ref<control::GameUserInputDevice>& hand, const Ref<control::Button>& pause);
  ~Lessons() override;

  void SetShown(bool shown);  // none over a pause, nor over what the player is asked
  void SetByKeys(bool byKeys);
  bool byKeys() const { return byKeys_; }  // his last input

 private:
  void Refresh();
  void Show(const std::string& tip);
  void ShowLine(const std::string& tip);
  void ShowKey(std::string_view picture, const platform::draw2d::Rect& button);
  void LetOpponentsWait(bool wait);
  void LetHeroStand(bool stand);

  ui::SLUIMaker& maker_;
  stage::GameCopyBase& stage_;
  const Ref<control::GameUserInputDevice> hand_;
  const Ref<control::Button> pause_;  // always answers
  bool isShown_ = false, canUse_ = false, byKeys_ = false, opponentsWait_ = false,
       heroStands_ = false;
  Ref<MissionGuide> guide_;  // from the first tip on
  Ref<LessonLine> line_;
  Ref<Image> key_;
  base::Scope scope_;
};

}  // namespace hud
