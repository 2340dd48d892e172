#include "shell/data/cmd_data.h"

#include "core/names.h"
#include "core/player/player.h"
#include "shell/data/proxy_con_data.h"
#include "shell/data/proxy_usr_data.h"

namespace shell {

using namespace core::ConstShell;

void CmdData::execute(core::NoticeEvent& event) {
  const base::Value body = event.body;  // the answer may bring the next question
  const std::string_view type = body["type"].text();
  if (type == cmdDataTypeGetConData) {
    const auto tables = GetProxy<ProxyConData>();
    return tables->GetConDataByName(body["nameArr"], body["callBackFun"]);
  }
  const auto records = GetProxy<ProxyUsrData>();
  if (type == cmdDataTypeGetUsrData) {
    records->GetUsrDataByPathArr(body["uid"].toText(), body["nameArr"], body["callBackFun"]);
  } else if (type == cmdDataTypeUpdata && body["uid"].toText() == game.session.uid) {
    game.player.Apply(body["updataArr"]);
  }
}

}  // namespace shell
