// safe_view_3d.h
// Who stands under the lamp: one runs out, the next one runs in as soon as his model is there. He
// answers a touch, and gets bored when nobody does anything.
#pragma once

#include "hub/scene/hero_figure.h"
#include "hub/scene/safe_view_baby.h"
#include "hub/scene/safe_view_offline.h"
#include "hub/scene/safe_view_xsc.h"

namespace hub {

class SafeView3D : public Scene {
 public:
  SafeView3D(ui::SLUIMaker& maker, HouseData& data, const StageSize& stage,
             const HouseSourceManager& pictures, const Particles& particles);
  ~SafeView3D() override { disposeAll(); }

  void showPMKById(bool awake, const std::string& id, Side runOut, Side runIn) override;
  bool isAwake() const override { return isAwake_; }
  bool isPlayAct() const override { return isPlayAct_; }
  bool isRunning() const override { return run_.active() || baby_->isMoving(); }
  void ChangeAction() override;
  void babyGrowUp() override;

  void stopPMK() override;
  void restartPMK() override;
  void setPMKProperty(const Pose& pose) override;
  std::optional<Point> get3DPositionTo2D() const override { return hero_->OnSurface(); }

  void AddBook() override { book_->addToView(); }
  void openBook() override { book_->openBook(); }
  void CloseBook() override { book_->goStand(); }
  void AddChest() override { chest_->addToView(); }
  bool hasChest() const override { return chest_->state() == 1; }
  void showProps(bool visible) override {
    hasProps_ = visible;
    ShowBook();
    chest_->hideBaoxiang(visible);
  }
  void GetOfflineAward(base::Callback<> claim) override;

  void disposeAll() override;

 private:
  // The next one runs in; the present one runs out; he appears in place.
  enum class Move { In, Out, InPlace };

  // A change, step by step: each calls it again when it has come about.
  void viewHandler();
  void Load();
  void loadedCallBack(const std::string& result);
  void addToView();
  void delBabyView();
  void babyCallBackFun(SafeViewBaby::End end);

  void startMove(Side side);
  void runEvent();
  void endMove();
  void disposePMK();

  void ShowBook();  // who sleeps has no use for it

  void Stand();
  void Act(const hub::Act& act);
  void OnActEnd();

  void StartIdle();
  void StopIdle();
  void standTimerEvent();

  Site place_;
  const Value pemowaConfig_;  // "modelCon"
  const Particles& particles_;
  std::unique_ptr<HubSet> set_;
  const Ref<SafeLoad3D> loader_;
  const Ref<HeroFigure> hero_;
  const Ref<SafeViewBaby> baby_;
  const Ref<safeViewXSC> book_;
  const Ref<safeViewOffline> chest_;

  bool isAwake_ = false, isPlayAct_ = true, hasProps_ = true;
  std::string currentId_;
  Move moveType_ = Move::In;
  Side runOutDir_ = Side::None, runInDir_ = Side::None;
  Pose pose_;

  int endX_ = 0;
  base::Handle<> run_;

  std::size_t currentState_ = 0;  // the last answer to a touch
  std::size_t standFlag_ = 0;     // what he does when he is bored the next time
  base::TimerHandle standTimer_;
  base::Handle<> light_;
};

}  // namespace hub
