// side_buttons.h
// What goes on at the moment: the activity at the upper right, the task at the right edge. The
// server brings their pictures.
#pragma once

#include "hub/overlay/board.h"
#include "hub/overlay/image_btn.h"

namespace hub {

class SideButtons : public base::Counted {
 public:
  // `areSeen`: whether the other buttons show at the moment.
  SideButtons(Board& board, std::function<bool()> areSeen)
      : board_(board), areSeen_(std::move(areSeen)) {}

  void refreshActivBtn(const std::string& url);
  void refreshTaskBtn(const Value& task);  // {ico, act} or null
  const Value& task() const { return taskBtnObj_; }
  void ShowTaskCount(int num);  // of missions that wait for the player
  void SetAlpha(double alpha);
  void disposeAll();

 private:
  void OnActivity();
  void OnTask(ImageBtn::Code code);
  void ShowTaskSign();
  void Enter(std::string_view key, const Ref<ImageBtn>& button, double x, double y);
  // Some activities call for the player.
  void TweenActvSpr(bool fades);

  Board& board_;
  const std::function<bool()> areSeen_;
  Ref<ImageBtn> actvSpr_, taskBtnSpr_;
  std::string activBtnUrl_;
  Value taskBtnObj_ = nullptr;
  int taskNum_ = 0;
  Ref<Image> taskSign_;
  base::Handle<> pulse_;
};

}  // namespace hub
