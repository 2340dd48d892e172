// safe_view_baby.h
// A hero who still sleeps, in a lantern that turns. It slides in and out; when he has just woken
// up, it bursts open and is gone.
#pragma once

#include "hub/scene/hub_set.h"
#include "hub/scene/particles.h"

namespace hub {

class SafeViewBaby : public base::Counted {
 public:
  // What has ended: it has come (or could not), or it has gone.
  enum class End { In, Out };
  using CallBack = base::Callback<End>;

  SafeViewBaby(const Site& place, HubSet& set, SafeLoad3D& loader, const Particles& particles)
      : place_(place), set_(set), loader_(loader), particles_(particles) {}

  bool isShown() const { return bool(model_); }
  bool isMoving() const { return run_.active() || opening_.active(); }
  bool isLeaving() const { return opening_.active() || (run_.active() && end_ == End::Out); }

  // `picture`: that of the hero.
  void addToView(const std::string& picture, Side runIn, CallBack callBack);
  void moveOutView(Side runOut);
  // The hero has woken up. True when there was something to open.
  bool Open();
  // At once: to its place, or away.
  void Arrive();
  void removeToView();

 private:
  void OnEffects();
  void OnModel(const std::string& result);
  void startMove(int target, End end);
  void OnFrame();
  void Place3D(int x);

  const Site& place_;
  HubSet& set_;
  SafeLoad3D& loader_;
  const Particles& particles_;

  Value babyObj_;  // what the loader needs
  CallBack callBackFun_;
  Side runInDir_ = Side::None;
  Ref<ModelItem> model_;
  const Ref<platform::draw3d::Node> sparks_ = MakeRef<platform::draw3d::Node>();  // go along with it
  std::function<void()> stopSparks_;
  int startX_ = 0, endX_ = 0;
  End end_ = End::In;
  int turn_ = 0;  // counts those that were shown, for answers that come too late
  base::Handle<> run_;
  base::TimerHandle opening_;
};

}  // namespace hub
