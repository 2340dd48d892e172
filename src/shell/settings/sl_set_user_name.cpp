#include "shell/settings/sl_set_user_name.h"

#include "core/game_manager.h"
#include "core/mvc/facade.h"
#include "core/names.h"

namespace shell {

using base::Value;
using core::BaseUiName::setUserName;
using namespace core::ConstGameSet;

SLSetUserName::SLSetUserName(ui::SLUIMaker& maker)
    : Dialog(maker, std::string(setUserName), "res/cfg/uiConfig_changeName.cfg") {}

void SLSetUserName::init(base::Callback<> named) {
  if (std::exchange(hasInit_, true)) return;
  named_ = std::move(named);
  maker_.game.facade.SetBaseUiState(setUserName, true);
  const auto open = [this](const Value&, const Value& values) {
    if (!hasInit_) return;
    userSex_ = values[0]["userSex"].toInt();
    Open();
  };
  maker_.game.GetUsrData({"4"}, {this, open});
}

void SLSetUserName::OnBuilt() { AskForName(); }

void SLSetUserName::OnClick(std::string_view key) {
  if (key == "random") AskForName();
  if (key == "close") closeMe();
  if (key != "queding") return;
  maker_.game.notice.addEventListener(closeSetNickName, {this, &SLSetUserName::OnTaken});
  Tell(Value::Record({{"type", cmdTypeNickName}, {"nickName", TextOf("password")}, {"setName", 1}}));
}

void SLSetUserName::AskForName() {
  maker_.game.notice.addEventListener(nickNameGetOk, {this, &SLSetUserName::OnName});
  Tell(Value::Record({{"type", getRandomUserName}, {"sex", userSex_}}));
}

// The first one that comes; a later one only after the player has asked again.
void SLSetUserName::OnName(core::NoticeEvent& event) {
  maker_.game.notice.removeEventListener(nickNameGetOk, {this, &SLSetUserName::OnName});
  if (hasInit_) Set("password", "text", event.body["nickName"]);
}

void SLSetUserName::OnTaken(core::NoticeEvent&) {
  const base::Callback<> named = std::exchange(named_, {});
  closeMe();
  named();
}

void SLSetUserName::Tell(Value order) {
  maker_.game.facade.DispatchEvent(core::ModuleConfige::gameSet, cmdGameSet, std::move(order));
}

void SLSetUserName::closeMe() {
  if (!std::exchange(hasInit_, false)) return;
  named_ = {};
  maker_.game.notice.removeEventListener(closeSetNickName, {this, &SLSetUserName::OnTaken});
  maker_.game.notice.removeEventListener(nickNameGetOk, {this, &SLSetUserName::OnName});
  Close();
  maker_.game.facade.SetBaseUiState(setUserName, false);
}

}  // namespace shell
