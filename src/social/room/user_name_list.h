// user_name_list.h
// The panel beside the buttons for followed and blocked players: their names, in a column.
#pragma once

#include "social/chat/user_data.h"
#include "social/parts/popup.h"

namespace social {

class UserNameList : public Popup {
 public:
  // Its arrow points right, at `anchor`. `picked` hears whose name was tapped.
  UserNameList(ui::SLUIMaker& maker, const std::vector<UserNameItem>& players,
               platform::draw2d::Point anchor, base::Callback<const UserNameItem&> picked);

 private:
  void OnPress(base::Event& event);
  void OnClick(base::Event& event);

  const std::vector<UserNameItem> userDataArr_;
  const base::Callback<const UserNameItem&> picked_;
  const Ref<Container> rows_ = MakeRef<Container>();
  platform::draw2d::Point pressed_;  // on the stage
};

}  // namespace social
