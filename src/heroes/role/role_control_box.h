// role_control_box.h
// The forge: what one more stroke costs, and how far the clothing has come. It stays open from stroke
// to stroke, and says so when a level is reached. Skills are raised in it as well.
#pragma once

#include "device/screen/click_manager.h"
#include "heroes/role/role_bar.h"
#include "heroes/role/wardrobe.h"
#include "shell/dialog.h"

namespace heroes {

class RoleControlBox : public shell::Dialog {
 public:
  struct Work {
    std::string title;        // its picture
    int level = 0;            // as it is shown; 0: none
    int exp = 0, maxExp = 0;  // of this level; without `maxExp` there is no bar
    std::string intro;
    std::vector<NeedProp> props;
  };

  explicit RoleControlBox(ui::SLUIMaker& maker);

  // What the red button means; asked only when all is there.
  base::Callback<> sure;

  void show(Work work);
  void refreshUI(Work work);  // nothing while it is closed
  void hide() { Close(); }

 private:
  void OnBuilt() override;
  void OnClick(std::string_view key) override;
  void OnPress(std::string_view key) override;
  void OnLift(const device::Click& click);
  bool enough() const;
  void Draw();
  void ShowNeed(int index);

  Work work_;
  Ref<FillBar> bar_;
  Ref<TextField> exp_;  // on the bar
};

}  // namespace heroes
