/*
 * Changes who is on show and keeps him busy while he stands. showPMKById notes the wish, and
 * viewHandler takes one step toward it: the sleeper goes, the hero runs out or is dropped, the
 * next one is loaded or enters. A step that takes time ends in a callback that leads to
 * viewHandler again, with moveType_ telling the phase. Once he stands, the idle timer and touches
 * start acts, and the end of an act leads back to standing.
 */
#include "hub/scene/safe_view_3d.h"

#include <cmath>

#include "core/tables.h"

namespace hub {
namespace {

constexpr int kLeft = -170, kRight = 160, kClose = 10;  // where he leaves; so near he has arrived
constexpr double kStep = 0.2, kIdleMs = 5000;
constexpr std::size_t kRunsRight = 0, kRunsLeft = 1;

}  // namespace

SafeView3D::SafeView3D(ui::SLUIMaker& maker, HouseData& data, const StageSize& stage,
                       const HouseSourceManager& pictures, const Particles& particles)
    : place_{maker, data, stage},
      pemowaConfig_(maker.game.tables["modelCon"]),
      particles_(particles),
      set_(std::make_unique<HubSet>(place_, pictures)),
      loader_(MakeRef<SafeLoad3D>(place_.ground())),
      hero_(MakeRef<HeroFigure>(place_, *set_, particles)),
      baby_(MakeRef<SafeViewBaby>(place_, *set_, *loader_, particles)),
      book_(MakeRef<safeViewXSC>(place_, *set_)),
      chest_(MakeRef<safeViewOffline>(place_, *set_)) {
  hero_->onEnd = {this, &SafeView3D::OnActEnd};
  book_->onSeen = {this, [this](const Rect& area) { onBook(area); }};
}

void SafeView3D::disposeAll() {
  // set_ doubles as the mark that the scene is still open, so a second call, as from the
  // destructor, does nothing. The lantern must go before the loader, since its removal still uses
  // the mesh that the loader disposes. set_ goes last because the others hold references to it.
  if (!set_) return;
  StopIdle();
  run_.Cancel();
  hero_->Dispose();
  baby_->removeToView();
  book_->disposeAll();
  chest_->disposeAll();
  loader_->disposeAll();
  set_.reset();
}

// ---- Changes

void SafeView3D::showPMKById(bool awake, const std::string& id, Side runOut, Side runIn) {
  if (!set_) return;  // the hub has closed, and an answer was still on its way
  // A hero who is already the wanted one is not loaded or moved again; a sleeper goes through the
  // whole change each time.
  if (awake && !id.empty() && isAwake_ && id == currentId_) {
    isPlayAct_ = false;
    return onHideLoadTip();
  }
  loader_->stopLoader();
  if (!baby_->isShown()) baby_->removeToView();  // one that is still to come does not come
  isAwake_ = awake;
  currentId_ = id;
  runOutDir_ = runOut;
  runInDir_ = runIn;
  currentState_ = standFlag_ = 0;
  isPlayAct_ = true;
  ShowBook();
  viewHandler();
}

// Say A stands and B is wanted, with a side for both runs. The first pass sends A out and starts
// to load B. endMove drops A and comes back here; B enters if his model is there. If not, Load
// does nothing while the first load still runs, and its answer comes back here. Each pass must
// remove what it acted on, or the next would repeat it.
void SafeView3D::viewHandler() {
  if (baby_->isShown()) return delBabyView();
  if (hero_->isThere() && runOutDir_ != Side::None) {
    moveType_ = Move::Out;
    startMove(runOutDir_);
    if (isAwake_) Load();  // while he runs
    return;
  }
  if (hero_->isThere()) {
    moveType_ = Move::InPlace;
    disposePMK();
  }
  if (!isAwake_) {
    moveType_ = Move::In;
    baby_->addToView(currentId_, runInDir_, {this, &SafeView3D::babyCallBackFun});
  } else if (loader_->getModel(currentId_)) {
    addToView();
  } else {
    Load();
  }
}

void SafeView3D::Load() {
  if (!loader_->getModel(currentId_)) {
    loader_->load3D(pemowaConfig_["m" + currentId_], {this, &SafeView3D::loadedCallBack});
  }
}

// While somebody still runs out, the end of his run goes on from here.
void SafeView3D::loadedCallBack(const std::string& result) {
  // A failure during the run is not lost: when he is out, viewHandler finds no model and loads
  // again.
  if (moveType_ == Move::Out) return;
  // A file may bring somebody else.
  if (result == SafeLoad3D::LOAD_OK && loader_->getModel(currentId_)) return viewHandler();
  currentId_.clear();  // who asks for him again tries again
  isPlayAct_ = false;
  onHideLoadTip();
  onMoveOver();
}

void SafeView3D::addToView() {
  // Without a side he starts at home, so startMove finds him at his goal and finishes at once.
  const bool runs = moveType_ == Move::In && runInDir_ != Side::None;
  const int home = static_cast<int>(pose_.pos.x);
  hero_->Enter(loader_->getModel(currentId_), pemowaConfig_["m" + currentId_], pose_,
               !runs ? home : runInDir_ == Side::Right ? kRight : kLeft);
  onHideLoadTip();
  if (moveType_ == Move::In) return startMove(runInDir_);
  Stand();
  onMoveOver();
}

void SafeView3D::ShowBook() { book_->show(hasProps_ && isAwake_); }

void SafeView3D::GetOfflineAward(base::Callback<> claim) {
  chest_->GetOfflineAward({this, [this, claim] {
                             claim();
                             restartPMK();  // he may get bored again
                           }});
}

// ---- Who sleeps

void SafeView3D::delBabyView() {
  onAsleep(false);
  const bool wokeUp = moveType_ == Move::InPlace;
  if (wokeUp && baby_->Open()) return;
  if (!wokeUp && runOutDir_ != Side::None) return baby_->moveOutView(runOutDir_);
  baby_->removeToView();
  viewHandler();
}

void SafeView3D::babyCallBackFun(SafeViewBaby::End end) {
  if (end == SafeViewBaby::End::Out) return viewHandler();
  isPlayAct_ = false;
  onHideLoadTip();
  onMoveOver();
  onAsleep(true);
}

void SafeView3D::babyGrowUp() { moveType_ = Move::InPlace; }

// ---- Runs

void SafeView3D::startMove(Side side) {
  const bool out = moveType_ == Move::Out;
  endX_ = !out ? static_cast<int>(pose_.pos.x) : side == Side::Left ? kLeft : kRight;
  if (hero_->x() == endX_) {
    Stand();
    return onMoveOver();
  }
  StopIdle();
  isPlayAct_ = true;
  const auto& runs = hero_->acts().runAct;
  const std::size_t way = endX_ > hero_->x() ? kRunsRight : kRunsLeft;
  if (way < runs.size()) hero_->Play(runs[way], HeroFigure::Way::Round);
  set_->maskPMKVisible(true);
  // A run already under way is kept, since runEvent reads endX_ anew in each frame.
  if (!run_.active()) {
    run_ = place_.ground().app.time.frames.EveryFrame({this, &SafeView3D::runEvent});
  }
}

void SafeView3D::runEvent() {
  // A fifth of the remaining way per frame: from 0 to 160 he comes to 32, then 57. The cast cuts
  // off fractions, so at 156 the step of 0.8 would be lost and he would stay there; kClose ends
  // the run before that.
  const int x = static_cast<int>(hero_->x() + (endX_ - hero_->x()) * kStep);
  const bool arrived = std::abs(x - endX_) < kClose;
  hero_->MoveTo(arrived ? endX_ : x);
  if (arrived) endMove();
}

void SafeView3D::endMove() {
  if (moveType_ != Move::Out) {
    run_.Cancel();
    Stand();
    return onMoveOver();
  }
  disposePMK();
  moveType_ = Move::In;
  viewHandler();
}

// Only who is on show stays in memory.
void SafeView3D::disposePMK() {
  StopIdle();
  run_.Cancel();
  set_->maskPMKVisible(false);
  const std::string id = hero_->id();
  hero_->Leave();
  loader_->delModel(id);
}

// ---- Acts

void SafeView3D::Stand() {
  set_->maskPMKVisible(false);
  hero_->Stand();
  isPlayAct_ = false;
  StartIdle();
}

void SafeView3D::Act(const hub::Act& act) {
  // Timer and light stop for the act, so boredom counts anew from its end, or at once if the act
  // cannot be played.
  StopIdle();
  set_->maskPMKVisible(false);
  isPlayAct_ = hero_->Play(act, HeroFigure::Way::Once);
  if (!isPlayAct_) StartIdle();
}

void SafeView3D::OnActEnd() {
  Stand();
  onMoveOver();
}

void SafeView3D::ChangeAction() {
  if (!hero_->isThere()) return;
  const auto& acts = hero_->acts().touchAct;
  if (acts.empty()) return;
  // Act 0 answers just when it is the sole one: three acts give 1, 2, 1, 2, and a single one gives
  // 0 each time.
  if (++currentState_ >= acts.size()) currentState_ = acts.size() > 1 ? 1 : 0;
  Act(acts[currentState_]);
}

// ---- Nobody does anything

void SafeView3D::StartIdle() {
  if (isStop || hasChest() || !hero_->isThere() || hero_->acts().standAct.empty()) return;
  if (!standTimer_.active()) standTimer_ = place_.After(kIdleMs, {this, &SafeView3D::standTimerEvent});
  if (!light_.active()) {
    light_ = place_.ground().app.time.frames.EveryFrame({this, [this] { set_->LightMove(); }});
  }
}

void SafeView3D::StopIdle() {
  standTimer_.Cancel();
  light_.Cancel();
}

void SafeView3D::standTimerEvent() {
  const auto& acts = hero_->acts().standAct;
  // StartIdle has ruled out an empty list, on which the remainder would divide by zero. Two acts
  // come as 0, 1, 0.
  const std::size_t now = standFlag_ % acts.size();
  standFlag_ = now + 1;
  Act(acts[now]);
}

// ---- Other screens

void SafeView3D::stopPMK() {
  hero_->StopSound();
  StopIdle();
  if (place_.maker.game.facade.curState() != core::STATE_ROLE) {
    if (!run_.active() && hero_->isThere()) Stand();
    return;
  }
  // That screen shows him in the middle, at once.
  runInDir_ = Side::None;
  if (baby_->isMoving()) {
    if (!baby_->isLeaving()) return baby_->Arrive();
    // removeToView gives no answer, so the change has to be carried on from here.
    baby_->removeToView();
    return viewHandler();
  }
  if (!hero_->isThere()) return;
  run_.Cancel();
  if (moveType_ == Move::Out) return endMove();
  hero_->MoveTo(0);
  Stand();
}

void SafeView3D::restartPMK() {
  if (hasChest() || run_.active() || isPlayAct_) return;
  hero_->updateShadowPos();
  StartIdle();
}

void SafeView3D::setPMKProperty(const Pose& pose) {
  // Kept even when nobody is there: the next one enters with it, and its x is where a run in ends.
  pose_ = pose;
  set_->SetTilt(pose.camTiltAngle);
  if (!hero_->isThere()) return;
  hero_->SetPose(pose);
  hero_->updateShadowPos();
}

}  // namespace hub
