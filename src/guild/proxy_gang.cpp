#include "guild/proxy_gang.h"

#include <algorithm>

#include "protocol/request.h"

namespace guild {

using base::Value;
using core::Reply, core::Request;
using namespace ConstGang;

struct ProxyGang::Wish {
  struct Field {
    const char *told, *asked;  // its name in the order, and in the payload
  };
  Text type;
  Request request;
  std::vector<std::pair<const char*, int>> fixed = {};  // what the payload always has
  std::vector<Field> fields = {};
  Text success = "";         // the text of it
  bool unlessTold = false;   // the server may have said so itself
  Text view = "";            // what the answer changes
  Text result = "";          // the notice that brings what came back
  bool alsoRefused = false;  // a refusal changes the view or is a result, too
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
     .fixed = {{"ht", 0}},
     .fields = {{"title", "title"}, {"msg", "msg"}},
     .success = "sendEmailSuccess"},
    {.type = gangLvlUp,
     .request = Request::GUILD_ACTION,
     .fields = {{"Channel", "ht"}},
     .view = gangWhole},
    {.type = gangPWZGift, .request = Request::GUILD_ACTION, .fixed = {{"ht", 7}}},
    {.type = gangXY,
     .request = Request::GUILD_ACTION,
     .fixed = {{"ht", 5}},
     .fields = {{"publicCheck", "publicCheck"}}},
    // Fights that are reckoned without being played; panels send these.
    {.type = gangPWZ,
     .request = Request::GUILD_ACTION,
     .fixed = {{"ht", 3}},
     .fields =
         {{"a_uid", "a_uid"}, {"a_index", "a_index"}, {"s_uid", "s_uid"}, {"s_index", "s_index"}},
     .result = gangPWZData},
    {.type = gangTG,
     .request = Request::FIGHT_TICKET,
     .fixed = {{"check", 1}, {"gameType", 3}},
     .fields = {{"gangId", "a_gang_id"}, {"roleId", "roleid"}},
     .result = gangTGData,
     .alsoRefused = true},
};

void ProxyGang::Ask(Text type, const Value& order, base::Callback<> failed) {
  const auto wish = std::ranges::find(kWishes, type, &Wish::type);
  if (wish == std::end(kWishes)) return;
  Value form = Value::Record();
  for (const auto& [name, value] : wish->fixed) form.Set(name, value);
  for (const auto& [told, asked] : wish->fields) form.Set(asked, order[told]);
  const auto answered = [this, wish, failed = std::move(failed)](const Reply& reply) {
    OnReply(*wish, reply);
    if (!reply.done()) failed();
  };
  game.Ask(wish->request, form, {this, answered},
           {.busy = "", .lost = text("phpFailedTip"), .wantsOk = true});
}

void ProxyGang::OnReply(const Wish& wish, const Reply& reply) {
  if (!reply.whole.isRecord()) return TellResult(wish, 0);
  const bool isDone = reply.done();
  if (isDone && !(wish.unlessTold && reply.told)) TellSuccess(wish, reply);
  if (isDone || wish.alsoRefused) TellResult(wish, 1, reply.data);
  const Value record = isDone ? reply.data["bang_obj"] : Value();
  const bool hasNews = record.isRecord() || wish.view == gangWhole;
  if (!wish.view.empty() && (isDone ? hasNews : wish.alsoRefused)) TellChange(wish.view, record);
}

void ProxyGang::TellSuccess(const Wish& wish, const Reply& reply) {
  if (wish.success.empty()) return;
  const std::string more = reply.data["takeInfo"][0].textOr("");
  AddMsg(text(wish.success) + (more.empty() ? "" : "," + more));
}

void ProxyGang::TellResult(const Wish& wish, int type, const Value& result) {
  if (wish.result.empty()) return;
  game.notice.dispatchEvent(wish.result, Value::Record({{"type", type}, {"returnData", result}}));
}

void ProxyGang::TellChange(Text view, const Value& record) {
  Value body = record.isRecord() ? record : Value::Record();
  body.Set("moduleKey", view);
  DispatchEvent(core::ModuleConfige::gang, gangDetailDataChange, body);
}

}  // namespace guild
