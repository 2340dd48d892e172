#include "shell/settings/cmd_game_set.h"

#include "shell/settings/game_set.h"
#include "shell/settings/proxy_game_set.h"

namespace shell {

using namespace core::ConstGameSet;

void CmdGameSet::execute(core::NoticeEvent& event) {
  const base::Value body = event.body;
  const std::string_view type = body["type"].text();
  if (type == cmdTypeClose) return GameSet::Leave(game);
  if (type == cmdTypeCopyId) return PlayerCard::CopyId(game);
  const auto proxy = GetProxy<ProxyGameSet>();
  const std::string name = body["nickName"].textOr("");
  if (type == cmdTypeBoundEmail) {
    proxy->bindingAndChange(body["Account"].textOr(""), body["passWord"].textOr(""),
                            body["oldpassWord"]);
  }
  if (type == cmdTypeChangeHeadSystem) proxy->ChangeHeadSystem(body["headId"].toInt());
  if (type == cmdTypeChangeHeadCustom) {
    proxy->ChangeHeadCustom(body["headBmd"].hostAs<platform::draw2d::Bitmap>());
  }
  if (type == cmdTypeNickName) {
    body["setName"].toBool() ? proxy->setNickName(name) : proxy->ChangeNickName(name);
  }
  if (type == getRandomUserName) proxy->getRandomNickName(body["sex"].toInt());
}

}  // namespace shell
