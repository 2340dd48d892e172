// change_icon.h
// The change of the head picture: the present one, the new one and the price. A new one comes from
// the heads of the house or from the camera, which the owner opens.
#pragma once

#include <string>

#include "shell/dialog.h"

namespace shell {

class ChangeIcon : public Dialog {
 public:
  enum Answer { TYPE_OK, TYPE_CANCLE, TYPE_SYSTEM, TYPE_SHOOT };

  explicit ChangeIcon(ui::SLUIMaker& maker);

  // Nothing is chosen yet.
  void show(const std::string& present, int cost);
  base::Callback<Answer> callback;

  // The new one: a head of the house, or the photo that the server has now.
  void SystemIconChange(const std::string& url, int id = 0);
  const std::string& curUrl() const { return curUrl_; }  // "": none is chosen
  int headID() const { return headID_; }

 private:
  void OnBuilt() override;
  void OnClick(std::string_view key) override;

  std::string present_, curUrl_;
  int headID_ = 0, userHeadCost_ = 0;
};

}  // namespace shell
