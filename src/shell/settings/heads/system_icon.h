// system_icon.h
// The heads of the house: sixteen pictures on two tabs, one of which is framed.
#pragma once

#include <string>

#include "shell/dialog.h"

namespace shell {

class SystemIcon : public Dialog {
 public:
  explicit SystemIcon(ui::SLUIMaker& maker);

  // With this head framed, or the first one when there is no such head.
  void show(int id);
  base::Callback<int> callback;  // the player has taken this one

  static std::string UrlOf(int id);

  const base::PropertyTable& properties() const override;

 private:
  static constexpr int kCells = 8, kTabs = 2;

  void OnBuilt() override;
  void OnClick(std::string_view key) override;
  void changeTabCallBack(const std::string& bar, int tab);
  void clickPropHandler(int cell);

  int curSltId_ = 0;  // to begin with
  int curSelectIndex_ = 0, selectIndex_ = 0;  // the tab and the cell
};

}  // namespace shell
