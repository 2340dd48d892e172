// game_pause.h
// What a paused fight shows: the stage's name, and the ways on. It only tells which one was chosen.
#pragma once

#include "hud/overlays/flying_name.h"

namespace hud {

class GamePause : public base::Counted {
 public:
  // Unavailable: there is nothing that could be shown.
  enum class Answer { Withdraw, Goon, Tucao, Unavailable };

  // `canComment`: there is a panel to write a comment in.
  GamePause(ui::SLUIMaker& maker, const world::FightOrder& order, bool canComment,
            base::Callback<Answer> callBack);
  ~GamePause() override { Release(); }

  void ShowUI();
  void HideUI();
  void Release();

  bool isShown() const { return shown_; }

 private:
  void Load();
  void Build(const Ref<Texture>& name);
  void AddButton(Answer answer, const char* back, const char* word, double x, double y);
  void OnFrame();
  void MoveTitle();

  ui::SLUIMaker& maker_;
  const world::FightOrder& order_;  // of the stage, which has this
  const bool canComment_;
  const base::Callback<Answer> callBack_;
  bool shown_ = false, loading_ = false;
  Ref<Sheet> sheet_;
  std::unique_ptr<FlyingName> name_;
  Ref<Container> buttonSp_, title_;
  int stopFrame_ = 0, titleFrame_ = 0;
  base::Handle<> frames_;
};

}  // namespace hud
