// The hero falls. As long as the player may bring him back nobody else hears of it; then he stands up,
// or his death goes its way through the level.
#include "hud/game_copy_fight_ui.h"
#include "hud/hud.h"

namespace hud {

void GameCopyFightUI::OnFallen(base::Event& event) {
  hero()->StopJumpVec();  // who was beaten in a high jump hasn't come down yet, and moves no more
  if (isLost_ || isOver()) return;
  event.Stop();
  if (!revive_) {
    revive_ = MakeRef<Revive>(maker_, order.brief.revival,
                              base::Callback<Revive::Answer>{this, &GameCopyFightUI::OnRevive});
  }
  if (lessons_) lessons_->SetShown(false);
  revive_->Hold(!contain->visible());
  revive_->ShowUI();
}

void GameCopyFightUI::OnRevive(Revive::Answer answer) {
  revive_->HideUI();
  if (answer == Revive::Answer::Die) {
    const Ref<world::Master> fallen = hero();
    isLost_ = true;
    following_.Clear();
    fallen->Dispatch(world::WorldEvent::DIE);
    return;
  }
  constexpr int kRevival = 0;
  if (answer == Revive::Answer::PaidRelife && desk.ask) desk.ask(kRevival, Value::Record(), {});
  house_.fights.Relife();
  ShowLessons();
  if (hud_) OnLife();
}

}  // namespace hud
