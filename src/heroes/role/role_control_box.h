// role_control_box.h
// The forge: what one more stroke costs, and how far the clothing has come. It stays open from
// stroke to stroke, and the bar runs. A level that is reached is announced in it; skills are raised
// in it as well.
#pragma once

#include "device/screen/click_manager.h"
#include "heroes/role/role_bar.h"
#include "heroes/role/wardrobe.h"
#include "heroes/shared/partical_player.h"
#include "shell/dialog.h"

namespace heroes {

class RoleControlBox : public shell::Dialog {
 public:
  struct Work {
    std::string title;    // its picture
    int level = 0;        // as it is shown; 0: none
    Experience exp = {};  // of this level; where none is needed there is no bar
    std::string intro;
    std::vector<NeedProp> props = {};  // what it costs
    bool isFull = false;               // no more of it: the red button only closes
  };

  explicit RoleControlBox(ui::SLUIMaker& maker);

  base::Callback<> sure;         // the red button; asked only when all is there
  base::Callback<> callBackFun;  // the player has read what a level brings
  base::Callback<> shown;        // it stands, and the tutorial may point into it

  void show(Work work);
  void refreshUI(Work work);           // nothing while it is closed
  void ShowLevelup(LevelGains gains);  // in place of the work
  bool showsLevelup() const { return gains_.has_value(); }
  void hide();

  // For the tutorial: where something stands, in game units, and a tap on it.
  std::optional<Rect> getKeyArea(std::string_view key) const;
  void DispatchBoxEvent(std::string_view key) { OnClick(key); }

 private:
  void OnBuilt() override;
  void OnClick(std::string_view key) override;
  void OnPress(std::string_view key) override;
  void OnLift(const device::Click& click);
  void OnShown() override;
  bool enough() const;

  void Draw();
  void ShowSure(bool live, const char* word);
  void ShowNeed(int index);
  void ShowGains();

  // The bar runs from what it showed.
  void RunFrom(int former);
  void OnFrame();
  void StopRun();

  Work work_;
  std::optional<LevelGains> gains_;
  bool stands_ = false;
  Ref<ExperienceBar> bar_;

  ParticalPlayer ring_;
  int runsFrom_ = 0, frame_ = 0;
  base::Handle<> run_;
  std::string sound_;  // its key
};

}  // namespace heroes
