// new_player_guide.h
// The tutorial. Its guides are data, the record "guide_new" of the table "localPubinfo":
//
//   {order: ["first"], first: {startDemand, endDemand, step: [
//     {state: 16, setState: {type: 0}, list: {main_battle: {nextIndex: 1}}},  points at it
//     {state: 4, result1: {nextIndex: 2}, result0: {nextIndex: 0, msg: "…"}}  waits for its end
//   ]}}
//
// The hub (8), the map (16), a hero's two screens (128, 4096) and fights (4) take part.
//
// A guide begins as soon as its demand is met by the player's record. Each step leads to a screen,
// whose state record has the step as `guideCfg`. The screen measures the targets, gives them their
// `rect` and the step its `clickCall`, and says that it is ready (`ShowMask`). What the player taps
// is done by that call, and the screen tells the outcome (`ClickResult`).
#pragma once

#include <string>

#include "core/game_manager.h"
#include "core/guide/guide_mask.h"

namespace core {

struct NoticeEvent;

class NewPlayerGuide : public base::Counted {
 public:
  static constexpr double kPatienceMs = 10'000;  // with a screen, and with the server

  explicit NewPlayerGuide(GameManager& game);

  // Goes on where the player stands; stops.
  void GuideStart();
  void GuideRelease();
  bool isGuide() const { return !curGuideKey_.empty(); }
  // The player is led just now; else it waits for his record, for him to come, or for what he does.
  bool isShown() const { return mask_->shown(); }

  // What screens tell.
  void ShowMask(const base::Value& step);
  void ClickResult(const std::string& key, bool ok);

 private:
  enum class Wait { Nothing, Record, State, Screen, Player, Outcome, Server };

  void Select();
  void DoGuide();
  void Highlight(const base::Value& step, int state);
  void LosePatience();
  bool HasPlace(const base::Value& targets) const;
  base::Value step() const;
  void OnGesture(const std::string& key);
  void LeaveScreen();
  void GoOn(const base::Value& next);
  void GiveUp();

  void Save(std::string guide);

  void OnChange();
  void OnState(NoticeEvent& event);

  GameManager& game_;
  const base::Ref<GuideMask> mask_;
  base::Value guides_;  // a copy, into which steps are written
  std::string curGuideKey_;
  Wait wait_ = Wait::Nothing;
  int tries_ = 0;            // to have the player do something, since he last did
  std::string needShowMsg_;  // held back during a fight
  bool shutDown_ = false;    // a screen never answered: no tutorial any more in this run
  base::Scope run_;          // what ends with `GuideRelease`
  base::TimerHandle patience_;
};

}  // namespace core
