// revive.h
// The hero has fallen: for coins or diamonds he stands up again, as long as the heart counts. On
// some stages he does so by himself when it has counted, and what is paid spares the wait.
//
//   revive_ = MakeRef<Revive>(maker, order.brief.revival, {this, &Stage::OnRevive});
//   revive_->ShowUI();  // at each death; the answer may come inside the call
#pragma once

#include "platform/app/input/pointer.h"
#include "shell/dialog.h"
#include "world/fight_order.h"

namespace hud {

class Revive : public shell::Dialog {
 public:
  enum class Answer { Die, Relife, PaidRelife };  // the last: the server is to take the price

  Revive(ui::SLUIMaker& maker, const world::Revival& terms, base::Callback<Answer> callBack);

  // One answer for each call. What cannot be shown or paid is answered at once.
  void ShowUI();
  void HideUI();
  // Out of sight, and the heart stands still: the fight is paused, or a film plays.
  void Hold(bool held);
  bool isOffered() const { return isOffered_; }
  int Time() const { return saveTime_; }  // revivals so far

 private:
  void Load();
  void OnBuilt() override;
  void OnClick(std::string_view key) override;
  void Offer();
  void OnFrame();
  void OnFinger(platform::app::PointerEvent& event);
  void Tell(Answer answer);
  int cost() const;            // of this revival, in coins
  std::optional<int> price(int coins) const;  // in diamonds; none: they are not sold
  void Pay();

  const world::Revival terms_;
  const base::Callback<Answer> callBack_;
  int relifeNum_;  // that may still be paid for; -1: any number
  int saveTime_ = 0;

  // What he has left: the server's word comes later.
  int propNum_ = 0;
  std::int64_t userMoney_ = 0;
  bool isOffered_ = false, isBuilt_ = false, isHeld_ = false;
  int timeNum_ = 0, frame_ = 0;
  int appeared_ = 0, pressed_ = 0;  // frames in which the offer and the last finger came
  bool isMeant_ = false;            // that finger is an answer
  base::Scope offer_;
};

}  // namespace hud
