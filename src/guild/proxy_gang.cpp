#include "guild/proxy_gang.h"

#include "guild/const_gang.h"
#include "protocol/request.h"

namespace guild {

using base::Value;
using core::Request;
using core::Text;
using namespace ConstGang;

struct ProxyGang::Wish {
  struct Field {
    const char *told, *asked;  // its name in the order, and in the payload
  };
  Text type;
  Request request;
  int action = -1;  // of requests that have several
  std::vector<Field> fields = {};
  Text success = "";         // the text of it
  bool unlessTold = false;   // the server may have said so itself
  Text view = "";            // what the answer changes
  bool alsoRefused = false;  // what was shown before the answer has to go back
};

const ProxyGang::Wish ProxyGang::kWishes[] = {
    {.type = cmdTypeCreateGang,
     .request = Request::GUILD_CREATE,
     .fields = {{"name", "name"}, {"pic", "pic"}},
     .success = "createSuccessTip"},
    {.type = cmdTypeRequestGang,
     .request = Request::GUILD_APPLY,
     .fields = {{"gang_id", "gang_id"}, {"joinText", "apMsg"}},
     .success = "requstSuccessTip",
     .unlessTold = true},
    {.type = cmdTypeAppointElders,
     .request = Request::GUILD_APPOINT,
     .fields = {{"uid", "uid"}, {"job", "job"}},
     .success = "appointEldersSuccessTip",
     .view = gangMemberList,
     .alsoRefused = true},
    {.type = cmdTypeProcessingApplication,
     .request = Request::GUILD_ANSWER_APPLICATION,
     .fields = {{"auid", "auid"}, {"dt", "dt"}},
     .view = gangDetailInfoList},
    {.type = cmdTypeTMember,
     .request = Request::GUILD_EXPEL,
     .fields = {{"auid", "auid"}},
     .success = "TmanSuccessTip",
     .unlessTold = true,
     .view = gangMemberList},
    {.type = cmdTypeExitGang, .request = Request::GUILD_LEAVE, .success = "exitGangSuccessTip"},
    {.type = cmdTypeDissolveGang,
     .request = Request::GUILD_DISSOLVE,
     .success = "dissolveSuccessTip"},
    {.type = cmdTypeEditGangInfo,
     .request = Request::GUILD_EDIT,
     .fields = {{"gangNode", "ekey"}, {"gangChildNode", "kt"}, {"value", "info"}},
     .success = "editSuccessTip",
     .view = gangDetialEidtInfo,
     .alsoRefused = true},
    {.type = cmdTypeGangCuanWei,
     .request = Request::GUILD_SEIZE,
     .success = "cuanweiSuccessTip",
     .view = gangMemberList,
     .alsoRefused = true},
    {.type = cmdTypeGangWelfare,
     .request = Request::GUILD_WELFARE,
     .fields = {{"welfareLevel", "ft"}},
     .success = "welfareSuccessTip"},
    {.type = cmdTypeSendGangEmail,
     .request = Request::GUILD_ACTION,
     .action = 0,
     .fields = {{"title", "title"}, {"msg", "msg"}},
     .success = "sendEmailSuccess"},
    {.type = gangLvlUp,
     .request = Request::GUILD_ACTION,
     .fields = {{"Channel", "ht"}},
     .view = gangWhole},
    {.type = gangPWZGift, .request = Request::GUILD_ACTION, .action = 7},
    {.type = gangXY,
     .request = Request::GUILD_ACTION,
     .action = 5,
     .fields = {{"publicCheck", "publicCheck"}}},
};

void ProxyGang::Ask(Text type, const Value& order) {
  for (const Wish& wish : kWishes) {
    if (wish.type != type) continue;
    Value payload = Value::Record();
    if (wish.action >= 0) payload.Set("ht", wish.action);
    for (const auto& [told, asked] : wish.fields) payload.Set(asked, order[told]);
    const auto failed = [this] {
      if (!game.server.late()) AddMsg(text("phpFailedTip"));
    };
    Call(wish.request, payload, {this, [this, &wish](const Value& reply) { OnReply(wish, reply); }},
         {.tip = "", .failed = {this, failed}});
    return;
  }
}

void ProxyGang::OnReply(const Wish& wish, const Value& reply) {
  if (game.server.late()) return;
  if (!reply.isRecord()) return AddMsg(text("phpFailedTip"));
  const bool isTold = reply["act"].size() > 0;  // carrying them out empties the list
  const bool isDone = reply["msg"].text() == "ok";
  ReturnAct(reply["act"]);
  ReturnUpdata(reply["update"]);
  const std::string error = reply["error"].textOr("");
  if (!isDone && !isTold && !error.empty()) AddMsg(error);
  if (isDone && !(wish.unlessTold && isTold)) TellSuccess(wish, reply);
  const Value record = isDone ? reply["returndata"]["bang_obj"] : Value();
  const bool hasNews = record.isRecord() || wish.view == gangWhole;
  if (!wish.view.empty() && (isDone ? hasNews : wish.alsoRefused)) TellChange(wish.view, record);
}

void ProxyGang::TellSuccess(const Wish& wish, const Value& reply) {
  if (wish.success.empty()) return;
  const std::string more = reply["returndata"]["takeInfo"][0].textOr("");
  AddMsg(text(wish.success) + (more.empty() ? "" : "," + more));
}

void ProxyGang::TellChange(Text view, const Value& record) {
  Value body = record.isRecord() ? record : Value::Record();
  body.Set("moduleKey", view);
  DispatchEvent(core::ModuleConfige::gang, gangDetailDataChange, body);
}

}  // namespace guild
