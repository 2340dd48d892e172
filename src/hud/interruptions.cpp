// The player stops the fight, and perhaps leaves it. The world stands still until he has decided.
#include <algorithm>

#include "core/ground.h"
#include "core/mvc/facade.h"
#include "core/names.h"
#include "device/device.h"
#include "device/sound/sound_manager.h"
#include "hud/game_copy_fight_ui.h"

namespace hud {

using Answer = GamePause::Answer;

// On the very first level of a new installation.
bool GameCopyFightUI::TakeFirstPress() {
  // Both indexes must be 1, otherwise the cookie is not even read. There the mark "pause" tells
  // the first press from later ones.
  if (config()["globalIndex"].toInt() != 1 || config()["groupIndex"].toInt() != 1) return false;
  Value marks = desk.game.ground.cookie.baseCookie();
  if (!marks["fight"].isRecord()) marks.Set("fight", Value::Record());
  Value fight = marks["fight"];
  if (fight["pause"].toInt() == 1) return false;
  fight.Set("pause", 1);
  return true;
}

// GoOn undoes all of this. The flag goes up first, and from then on canPause refuses a second
// halt.
void GameCopyFightUI::Halt() {
  isPaused_ = true;
  HideUI();
  world.scene.Pause();
  auto& sounds = desk.game.ground.device.sounds;
  sounds.StopBgm();
  sounds.pauseState = true;
}

// A message or a panel of the server lies over the fight, which goes on when the last has gone.
void GameCopyFightUI::WatchOver() {
  const auto& open = desk.game.facade.curBaseUiList();
  // The progress bar alone does not count as a cover.
  const bool isCovered = std::ranges::any_of(
      open, [](const std::string& name) { return name != core::BaseUiName::progressbar; });
  // Clearing isCovered_ here lets the fight go on just once. A pause the player opened himself
  // leaves it false, so a vanishing message does not end that pause.
  if (!isCovered && std::exchange(isCovered_, false)) return GoOn();
  // While the cover stays, isPaused_ makes canPause false, and Halt is not repeated.
  if (!isCovered || !canPause()) return;
  isCovered_ = true;
  Halt();
}

bool GameCopyFightUI::canPause() const {
  return !isPaused_ && !isOver() && initOk() && !isInScript();
}

void GameCopyFightUI::PressPause() {
  // The order matters: a press that could not pause anyway must not use up the newcomer's first
  // one.
  if (canPause() && !TakeFirstPress()) OpenPause();
}

// The player has been called away.
void GameCopyFightUI::OnAway() {
  if (canPause()) OpenPause();
}

void GameCopyFightUI::OpenPause() {
  Halt();
  if (!gamePause_) {
    gamePause_ = MakeRef<GamePause>(maker_, order, bool(desk.writeComment),
                                    base::Callback<Answer>{this, &GameCopyFightUI::OnPause});
  }
  // This may answer Unavailable before it returns, and OnPause then uses gamePause_, so the member
  // has to be set by now.
  gamePause_->ShowUI();
}

// The key opens the pause, and closes it.
void GameCopyFightUI::BackKeyStop() {
  gamePause_ && gamePause_->isShown() ? OnPause(Answer::Goon) : PressPause();
}

// Withdraw leaves at once where the level has pauseQuit. Elsewhere it asks first, and so does
// Unavailable, since no pause screen could offer a choice. Tucao goes on once the comment panel
// calls back.
void GameCopyFightUI::OnPause(Answer answer) {
  gamePause_->HideUI();
  if (answer == Answer::Goon) return GoOn();
  if (answer == Answer::Withdraw && config()["pauseQuit"].toBool()) return Leave();
  if (answer != Answer::Tucao) return AskToLeave();
  // The stage may be gone when the panel calls back, hence the weak reference.
  desk.writeComment(*this, [self = base::Weak<GameCopyFightUI>(this)] {
    if (const auto stage = self.Lock()) stage->GoOn();
  });
}

void GameCopyFightUI::AskToLeave() {
  desk.game.AddMsg({.info = "你确定要退出本关卡吗？",
                    .title = "提示",
                    .btns = {{"确定", "取消"}},
                    .callBackFun = {this, [this](const core::MsgAnswer& answer) {
                                      constexpr int kStays = -2;
                                      // Button 0 leaves. With kStays the fight remains halted, and
                                      // any other answer lets it go on.
                                      if (answer.button == 0) return Leave();
                                      if (answer.button != kStays) GoOn();
                                    }}});
}

void GameCopyFightUI::Leave() {
  // A second call, or one without a pause, ends here.
  if (!std::exchange(isPaused_, false)) return;
  desk.game.ground.device.sounds.pauseState = false;
  // With pauseQuit the stage quits with its scene still paused. Otherwise the scene is restored
  // and the fight ends as lost, with overType telling why.
  if (config()["pauseQuit"].toBool()) return Quit();
  world.scene.Restore();
  overType = kPauseQuit;
  GameOver(false);
}

void GameCopyFightUI::GoOn() {
  if (!std::exchange(isPaused_, false)) return;
  ShowUI();
  desk.game.ground.device.sounds.pauseState = false;
  world.scene.Restore();
  desk.game.ground.device.sounds.PlayBgm();
}

}  // namespace hud
