#include "shell/settings/cmd_game_set.h"

#include "core/ground.h"
#include "core/states/state_records.h"
#include "platform/app/application.h"
#include "shell/settings/proxy_game_set.h"

namespace shell {

using base::Value;
using namespace core::ConstGameSet;

const CmdGameSet::Type CmdGameSet::kTypes[] = {
    {cmdTypeClose, &CmdGameSet::Close},
    {cmdTypeCopyId, &CmdGameSet::CopyId},
    {cmdTypeBoundEmail, &CmdGameSet::BindEmail},
    {cmdTypeChangeHeadSystem, &CmdGameSet::ChangeHeadSystem},
    {cmdTypeChangeHeadCustom, &CmdGameSet::ChangeHeadCustom},
    {cmdTypeNickName, &CmdGameSet::ChangeName},
    {getRandomUserName, &CmdGameSet::ProposeName},
};

void CmdGameSet::execute(core::NoticeEvent& event) {
  const Value body = event.body;
  for (const Type& type : kTypes) {
    if (type.name == body["type"].text()) (this->*type.run)(body);
  }
}

base::Ref<ProxyGameSet> CmdGameSet::proxy() {
  return GetProxy<ProxyGameSet>(core::ModuleConfige::gameSet, proxyGameSet);
}

// Back to where the screen was opened from.
void CmdGameSet::Close(const Value&) {
  const int back = std::exchange(GetStateItem<core::StateSet>().closeToOpenModule, -1);
  SetState(back == -1 ? core::STATE_HOUSE : back);
}

void CmdGameSet::CopyId(const Value&) {
  game.ground.app.device.SetClipboard(game.session.uid);
  AddMsg(game.configuration.text("gameSet", "copySuccess"));
}

void CmdGameSet::BindEmail(const Value& body) {
  proxy()->bindingAndChange(body["Account"].textOr(""), body["passWord"].textOr(""),
                            body["oldpassWord"]);
}

void CmdGameSet::ChangeHeadSystem(const Value& body) {
  proxy()->ChangeHeadSystem(body["headId"].toInt());
}

void CmdGameSet::ChangeHeadCustom(const Value& body) {
  proxy()->ChangeHeadCustom(body["headBmd"].hostAs<platform::draw2d::Bitmap>());
}

void CmdGameSet::ChangeName(const Value& body) {
  const std::string name = body["nickName"].textOr("");
  body["setName"].toBool() ? proxy()->setNickName(name) : proxy()->ChangeNickName(name);
}

void CmdGameSet::ProposeName(const Value& body) {
  proxy()->getRandomNickName(body["sex"].toInt());
}

}  // namespace shell
