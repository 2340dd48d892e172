/*
 * Turns a data notice into a call on the matching proxy, or applies an update to the player.
 * Questions for tables and for player records carry names and a callback, and the proxy's findings
 * go back through that callback. Other types are ignored.
 */
#include "shell/data/cmd_data.h"

#include "core/names.h"
#include "core/player/player.h"
#include "shell/data/proxy_con_data.h"
#include "shell/data/proxy_usr_data.h"

namespace shell {

using base::Value;
using namespace core::ConstShell;

namespace {

std::vector<std::string> NamesIn(const Value& question) {
  std::vector<std::string> names;
  for (const Value& name : question["nameArr"].items()) names.push_back(name.toText());
  return names;
}

// Data hears the names again, and whose record it is.
base::Callback<const std::vector<Value>&> AnswerOf(const Value& question) {
  // The question is captured by value, so its callback, names and uid are still there if the
  // answer comes after the event has ended.
  return [question](const std::vector<Value>& found) {
    const Value values = Value::ListOf({found.begin(), found.end()});
    question["callBackFun"]({question["nameArr"], values, question["uid"]});
  };
}

}  // namespace

void CmdData::execute(core::NoticeEvent& event) {
  const Value body = event.body;  // the answer may bring the next question
  const std::string_view type = body["type"].text();
  if (type == cmdDataTypeGetConData) {
    GetProxy<ProxyConData>()->GetConDataByName(NamesIn(body), AnswerOf(body));
  } else if (type == cmdDataTypeGetUsrData) {
    GetProxy<ProxyUsrData>()->GetUsrDataByPathArr(body["uid"].toText(), NamesIn(body),
                                                  AnswerOf(body));
  } else if (type == cmdDataTypeUpdata && body["uid"].toText() == game.session.uid) {
    // Reached only for the uid of this session; updates for another player are dropped.
    game.player.Apply(body["updataArr"]);
  }
}

}  // namespace shell
