#include "shell/settings/cmd_game_set.h"

#include "core/names.h"
#include "shell/settings/proxy_game_set.h"

namespace shell {

using namespace core::ConstGameSet;

void CmdGameSet::execute(core::NoticeEvent& event) {
  const base::Value body = event.body;
  const std::string_view type = body["type"].text();
  const auto proxy = GetProxy<ProxyGameSet>(core::ModuleConfige::gameSet, proxyGameSet);
  if (!proxy) return;
  if (type == getRandomUserName) proxy->getRandomNickName(body["sex"].toInt());
  if (type != cmdTypeNickName) return;
  const std::string name = body["nickName"].textOr("");
  body["setName"].toBool() ? proxy->setNickName(name) : proxy->ChangeNickName(name);
}

}  // namespace shell
