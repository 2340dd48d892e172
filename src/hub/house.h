// house.h
// One life of the hub, from its opening to its end: gathers what it needs, puts flat and deep parts
// together, and keeps both in step with the player's record and with the other screens. What is
// still on its way when it ends reaches nobody.
#pragma once

#include "hub/button_router.h"
#include "hub/guide_step.h"
#include "hub/hero_show.h"
#include "hub/parts.h"

namespace hub {

class House : public base::Counted, private core::GameCalls {
 public:
  House(core::GameManager& game, const Parts& parts, const StageSize& stage);

  base::Callback<> built;  // the first hero was called

  void Open();
  void refresh();
  void Close();

  bool isBuilt() const { return isInitComp_; }
  // Null until the files are there.
  HeroShow* heroes() const { return heroes_.get(); }
  Scene* scene() const { return scene_.get(); }
  std::optional<Rect> PlaceOf(std::string_view button) const {
    return overlay_ ? overlay_->getRectangle(button) : std::nullopt;
  }
  // Another screen takes the hero, or gives him back.
  void Borrow(bool on) { roleModuleOpend_ = on; }

 private:
  // Steps of the opening; each waits for the one before.
  void OnFiles();
  void FirstShow();

  // Notices of other rooms.
  struct Heard {
    core::Text module, name;
    void (House::*call)(core::NoticeEvent& event);
  };
  static const Heard kHeard[];
  void OnMenuTip(core::NoticeEvent& event);
  void OnActivities(core::NoticeEvent&);
  void OnState(core::NoticeEvent&);
  void OnChat(core::NoticeEvent& event);
  void OnRoleModule(core::NoticeEvent& event);
  void OnLifeWin(core::NoticeEvent&);

  int Chest() const;
  void RefreshOverlay();
  void RefreshActivities();
  void RefreshNews();
  void StateChangeHandler();
  void AwaitBook();
  void TellOfBook();
  void Wake();
  void Rest();

  const Parts& parts_;
  const StageSize stage_;
  const base::Ref<HouseData> data_;
  const base::Ref<CHouseDB> files_;
  HouseSourceManager pictures_;
  base::Ref<Overlay> overlay_;
  base::Ref<Scene> scene_;
  base::Ref<HeroShow> heroes_;
  base::Ref<ButtonRouter> router_;
  base::Ref<GuideStep> guide_;

  bool isInitComp_ = false;       // the first hero was called
  bool isHome_ = false;           // no other screen lies over it
  bool roleModuleOpend_ = false;  // another screen has taken the hero
  base::TimerHandle touches_;     // of the cards, a moment after the hub is back
  base::TimerHandle book_;        // that it holds the lessons
  base::Scope scope_;
};

}  // namespace hub
