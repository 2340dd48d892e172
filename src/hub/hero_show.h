// hero_show.h
// Which hero stands in the hub and what he wears: the player turns from one to the next, and what
// changes in his record shows at once.
#pragma once

#include "hub/calls/doors.h"
#include "hub/data/hero_list.h"
#include "hub/overlay/overlay.h"
#include "hub/scene/scene.h"
#include "net/packs/res_loader.h"

namespace hub {

class HeroShow : public base::Counted, private core::GameCalls {
 public:
  HeroShow(core::GameManager& game, base::Ref<Overlay> overlay, base::Ref<Scene> scene);

  // By his key in "roleCon". Nothing when he is there already; one that is not known gives way to
  // the first of the list.
  void showRole(const std::string& key);
  // Nothing for a clothing that nobody knows.
  void changeDress(const std::string& clothing, Side runOut, Side runIn);
  // To the next hero (1) or back (-1). While something is done it waits for the end of it; while
  // somebody runs it is not heard.
  void Turn(int step);
  // He takes the place, without a run.
  void PutThere(const std::string& key);
  // If he sleeps, somebody who is awake does.
  void ShowAwake();
  void DropTurn() { historyChangeRole_.clear(); }
  void OnModelClick();  // the hero was touched
  void OnComeHome();    // from another screen
  bool isStanding() const { return !isFirst_ && !scene_->isPlayAct(); }

  // After a change of the record.
  void Refresh();

  // The key of who is on show, or of who will be.
  const std::string& role() const {
    return historyChangeRole_.empty() ? curRole_ : historyChangeRole_;
  }
  Value RoleStateObject(std::string_view key = "") const;
  std::string KeyInRecord(std::string_view key) const;
  const HeroList& list() const { return list_; }

  // What the scene tells.
  void OnHideLoadTip();
  void OnMoveOver();
  void AwakeSprVisbie(bool on);

 private:
  void CheckRes();
  void OnFiles(const net::ResResult& result);
  void EndChange();
  void ShowAgain();

  Doors doors_;
  const base::Ref<Overlay> overlay_;
  const base::Ref<Scene> scene_;
  const HeroList list_;

  std::string curRole_, historyChangeRole_;  // on show; to come when something has ended
  Side runOut_ = Side::Right, runIn_ = Side::Left;
  bool roleChange_ = true;              // the head picture is that of another one
  bool isFirst_ = true;                 // nobody has come yet
  bool isMissing_ = false;              // his files could not be had
  std::string changePropid_, modelId_;  // the clothing that he shows, and its model
  base::Ref<RoleVo> shown_;             // as the player sees him
  int checks_ = 0;                      // counts the requests for files: the last one matters
  base::Scope scope_;
};

}  // namespace hub
