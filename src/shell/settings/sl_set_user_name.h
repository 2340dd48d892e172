// sl_set_user_name.h
// Asks a new player what he wants to be called, before others see him: in the chat, in a guild, in
// a list of players. It proposes a name, and closes when the server has taken one; then he goes on
// to what he wanted.
//
//   if (profile["nickName"].isNothing()) return shell.setUserName->init({this, &Chat::Open});
#pragma once

#include "core/mvc/notice.h"
#include "shell/dialog.h"

namespace shell {

class SLSetUserName : public Dialog {
 public:
  explicit SLSetUserName(ui::SLUIMaker& maker);

  void init(base::Callback<> named = {});  // nothing while it is open
  bool hasInit() const { return hasInit_; }
  void closeMe();

 private:
  void OnBuilt() override;
  void OnClick(std::string_view key) override;
  void AskForName();
  void OnName(core::NoticeEvent& event);
  void OnTaken(core::NoticeEvent&);
  void Tell(base::Value order);

  bool hasInit_ = false;
  int userSex_ = 0;
  base::Callback<> named_;
};

}  // namespace shell
