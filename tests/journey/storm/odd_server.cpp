/*
 * Puts the replies of the test server into other words that still hold the same data. AnswerOddly
 * picks replies by their address: that of a sign-in goes whole through Oddly, that of a call goes
 * to OddCall, which treats updates, result and message each in its own way. Oddly builds a new
 * tree from the leaves up and gives lists of records gaps by WithGaps. OddUpdate does the same for
 * a tree that travels as JSON inside an update's text.
 */
#include "tests/journey/storm/odd_server.h"

#include <algorithm>

#include "base/text/text.h"
#include "protocol/constants.h"
#include "protocol/request.h"
#include "tests/support/net/reply.h"

namespace storm {

using base::Value;
using protocol::Request;

namespace {

constexpr const char* kGreeting = R"(crateUI|{"moduleName": "greeting",
  "mainConfig": {"pow": 60, "stopEvent": true, "backColor": 2148801325},
  "childConfig": [
    {"type": "draw", "className": "back_warning_all", "x": 200, "y": 100, "width": 600, "height": 400},
    {"type": "dytext", "key": "info", "x": 260, "y": 200, "textWidth": 400, "text": "欢迎回来！"},
    {"type": "button", "key": "stelvo_closeBut", "x": 760, "y": 80, "autoSize": false,
     "upState": "CPublic_closeButton"}]})";

// Tables are written by hand, and stay so.
constexpr Request kTables[] = {Request::GETINFO_CFG, Request::GET_ALLCFGVER};
// These are good only with an "ok".
constexpr Request kSayOk[] = {Request::FIGHT_TICKET,   Request::FIGHT_RESULT,
                              Request::VOICE_FEE,      Request::GUILD_CREATE,
                              Request::GUILD_APPLY,    Request::GUILD_APPOINT,
                              Request::GUILD_DISSOLVE, Request::GUILD_EXPEL,
                              Request::GUILD_EDIT,     Request::GUILD_SEIZE,
                              Request::GUILD_WELFARE,  Request::GUILD_ACTION,
                              Request::GUILD_LEAVE,    Request::GUILD_ANSWER_APPLICATION};

template <std::size_t N>
bool IsOneOf(const Request (&requests)[N], int type) {
  return std::ranges::count(requests, Request(type)) > 0;
}

// As a list of which some entries are gone.
Value WithGaps(const Value& list) {
  // Entry i fills the keys 3i and 3i+2, so [a, b] becomes 0:"", 2:a, 3:"", 5:b: the keys 1 and 4
  // are missing, and 0 and 3 are there but blank.
  Value odd = Value::Record();
  for (std::size_t i = 0; i < list.size(); ++i) {
    odd.Set(std::to_string(3 * i), "");
    odd.Set(std::to_string(3 * i + 2), list[i]);
  }
  return odd;
}

// "path|value", of which the value may be a tree.
Value OddUpdate(const Value& update) {
  const std::string text = update.toText();
  // The value begins after the second bar. Without one, find gives npos, the sum wraps round to 0,
  // and the update stays as it was.
  const std::size_t from = text.find('|', text.find('|') + 1) + 1;
  const Value value = from ? base::ParseJson(text.substr(from)) : Value();
  if (!value.isContainer()) return update;
  return text.substr(0, from) + *base::WriteJson(Oddly(value));
}

void OddCall(int type, Value& reply) {
  if (IsOneOf(kTables, type)) return;
  Value updates = reply["update"];
  for (std::size_t i = 0; i < updates.size(); ++i) updates.Set(i, OddUpdate(updates[i]));
  Value result = Oddly(reply["returndata"]);
  if (Request(type) == Request::GET_NORMAL_PROP_FOR_SELL) result = WithGaps(result);
  // An empty record has become an empty list by now, so this one test drops both.
  result.size() == 0 && result.isContainer() ? reply.Remove("returndata")
                                             : reply.Set("returndata", result);
  if (reply["msg"].text() == "ok" && !IsOneOf(kSayOk, type)) reply.Remove("msg");
  if (Request(type) != Request::HEARTBEAT) return;
  if (!reply["act"].isList()) reply.Set("act", Value::List());
  // The Value made here shares the list inside the reply, so the push reaches it.
  Value(reply["act"]).Push(kGreeting);
}

}  // namespace

Value Oddly(const Value& tree) {
  if (tree.isNumber()) return tree.toText();
  if (tree.isText()) {
    const Value number = tree.toNumber();
    // A text turns into a number only if it can be had back exactly: "7" becomes 7, but "007"
    // stays a text.
    return number.toText() == tree.text() ? number : tree;
  }
  if (!tree.isContainer()) return tree;
  if (tree.size() == 0) return Value::List();
  Value odd = tree.isList() ? Value::List() : Value::Record();
  for (const std::string& key : tree.keys()) {
    const Value part = Oddly(tree[key]);
    tree.isList() ? odd.Push(part) : odd.Set(key, part);
  }
  // Where each entry stands for itself.
  const bool isLoose = tree.isList() && std::ranges::all_of(tree.items(), &Value::isRecord);
  // The test looks at the old tree, since in the new one an empty record is a list already, and an
  // inner list with gaps is a record.
  return isLoose ? WithGaps(odd) : odd;
}

void AnswerOddly(const platform::net::Request& request, platform::net::Response& response) {
  const bool isCall = request.address.find(protocol::phpLogic) != std::string::npos;
  const bool isSignIn = request.address.find("getsession") != std::string::npos;
  if (!response.ok || (!isCall && !isSignIn)) return;
  ChangeReply(response, [&](Value& reply) {
    isCall ? OddCall(Value(request.form.front().second).toInt(), reply)
           : (void)(reply = Oddly(reply));
  });
}

}  // namespace storm
