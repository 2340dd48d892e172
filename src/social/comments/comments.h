// comments.h
// Brings the comments into the fights: those of the level and of players before this one, the panel
// to write another, and the captions that slide across the screen. Made once, with the fights.
#pragma once

#include "social/comments/dan_mu_fun.h"
#include "social/comments/send_dan_mu_message.h"
#include "social/comments/titles_effect.h"

namespace stage {
class GameCopyBase;
class MainWorldFun;
}  // namespace stage

namespace social {

class Comments : public base::Counted {
 public:
  Comments(ui::SLUIMaker& maker, stage::MainWorldFun& fights);
  ~Comments() override;

  DanMuFun danMu;
  Captions captions;

 private:
  void Open(stage::GameCopyBase& stage);
  void Close();
  void Write(stage::GameCopyBase& stage, std::function<void()> done);
  void OnWritten(const base::Value& comment, const std::function<void()>& done);

  ui::SLUIMaker& maker_;
  stage::MainWorldFun& fights_;
  base::Ref<sendDanMuMessage> panel_;
};

}  // namespace social
