#include "core/server/game_server.h"

#include <algorithm>
#include <stdexcept>

#include "common/encoding.h"
#include "core/names.h"
#include "core/player/player.h"
#include "core/server/fresh_address.h"
#include "device/system/equipment.h"
#include "protocol/constants.h"
#include "protocol/request.h"

namespace core {

using base::Value;

GameServer::GameServer(net::CNet& net, const device::Equipment& equipment, const Session& session,
                       base::Scope& signedIn, const Configuration& configuration, Facade& facade,
                       const Slots& slots, Player& player, base::Random& random)
    : doubt(player, facade, signedIn),
      net_(net),
      equipment_(equipment),
      session_(session),
      signedIn_(signedIn),
      configuration_(configuration),
      facade_(facade),
      slots_(slots),
      player_(player),
      random_(random) {}

GameServer::Letter GameServer::Write(Request type, const Value& info) const {
  constexpr std::size_t kSignature = 32;
  const auto payload = info.isNothing() ? std::nullopt : common::PhpStringify(info);
  if (!payload) return {Doubt::Call(type, info, ""), {}};
  return {Doubt::Call(type, info, payload->substr(0, kSignature)),
          {{"type", std::to_string(static_cast<int>(type))},
           {"uid", session_.uid},
           {"info", *payload},
           {"orusource", configuration_.source()},
           {"mark", session_.session},
           {"version", std::string(protocol::ver)},
           {"newcompress", "1"},
           {"performance", std::to_string(equipment_.performance())}}};
}

template <class Answer>
Answer GameServer::OfThisSignIn(const Answer& answer) {
  return answer ? Answer(signedIn_.Guard(answer)) : answer;
}

int GameServer::Send(const Letter& letter, const Ok& ok, const Err& err) {
  if (letter.form.empty()) return -1;
  const auto miss = signedIn_.Guard([this, call = letter.call] { doubt.Miss(call); });
  const auto hear = signedIn_.Guard([this, call = letter.call] { doubt.Hear(call); });
  const auto took = [=](const Value& raw, const net::Request& request) {
    const Value reply = PhpParse(raw);
    if (!reply.isRecord()) miss();
    hear();
    ok(reply, request);
  };
  const auto missed = [=](const std::string& trouble, const net::Request& request) {
    miss();
    err(trouble, request);
  };
  return net_.LoadURL({.address = FreshAddress(std::string(protocol::phpLogic), random_),
                       .method = platform::net::Method::Post,
                       .form = letter.form},
                      net::TYPE_BINARY, ok ? Ok(took) : ok, err ? Err(missed) : err,
                      {.style = net::STYLE_SINGLE | net::STYLE_LOADER | net::STYLE_DOMAIN});
}

// What has been done already is not done again: the answer is what is known of it.
int GameServer::SendOnce(const Letter& letter, const Ok& ok, const Err& err) {
  const auto settled = [=, this](Doubt::Fate fate) {
    if (fate == Doubt::Fate::Undone) return void(Send(letter, ok, err));
    fate == Doubt::Fate::Unknown ? err("in doubt", {}) : ok(AnswerFor(fate), {});
  };
  const bool waits = ok && err && doubt.Settle(letter.call, {this, settled});
  return waits ? kWaits : Send(letter, ok, err);
}

Value GameServer::AnswerFor(Doubt::Fate fate) const {
  const bool isDone = fate == Doubt::Fate::Done;
  const std::string words =
      isDone ? configuration_.text("base", "wasDone", "刚才那次其实办成了。")
             : configuration_.text("base", "perhapsDone", "刚才那次也许办成了，先看看吧。");
  return Value::Record({{"msg", isDone ? "ok" : "err"}, {"act", Value::List({"msg|" + words})}});
}

int GameServer::ServerInterface(Request type, const Value& info, Ok ok, Err err) {
  return SendOnce(Write(type, info), OfThisSignIn(ok), OfThisSignIn(err));
}

int GameServer::Call(Request type, const Value& info, base::Callback<const Value&> answer) {
  return Send(
      Write(type, info), [answer](const Value& reply, const net::Request&) { answer(reply); },
      [answer](const std::string&, const net::Request&) { answer(nullptr); });
}

int GameServer::CallCB(Request type, const Value& info, Ok ok, Err err, bool createUICall) {
  if (static_cast<int>(type) < 0) return -1;
  const auto tables = info["p"].items();
  if (type == Request::GETINFO_CFG && std::any_of(tables.begin(), tables.end(), [](const Value& t) {
        return t.text() == "propsCon|";
      })) {
    throw std::invalid_argument("传参错误。");
  }
  Letter letter = Write(type, info);
  if (letter.form.empty()) return -1;
  letter.form.emplace_back("client_createUICall", createUICall ? "true" : "false");
  const auto tell = [this, createUICall](bool success) {
    if (createUICall) slots_.panels.CallCBResult(success);
  };
  if (!ok)
    ok = {this, [=, this](const Value& reply, const net::Request&) { tell(CarryOut(reply)); }};
  if (!err) err = {this, [=](const std::string&, const net::Request&) { tell(false); }};
  return SendOnce(letter, OfThisSignIn(ok), OfThisSignIn(err));
}

bool GameServer::CarryOut(const Value& reply) {
  if (reply.isNothing()) return false;
  CarryOut(reply["update"], reply["act"]);
  return reply["msg"].text() != "err";
}

// What is deleted or fetched anew comes before the updates: so what is taken and given again in one
// reply stays.
void GameServer::CarryOut(const Value& updates, const Value& acts) {
  Value ofRecord = Value::List(), others = Value::List();
  for (const Value& act : acts.items()) {
    const std::string_view text = act.text();
    (text.starts_with("delobj") || text.starts_with("refobj") ? ofRecord : others).Push(act);
  }
  {
    const Player::Gathering gathering(player_);
    if (ofRecord.size() > 0) ReturnAct(ofRecord);
    ReturnUpdata(updates);
  }
  if (others.size() > 0) ReturnAct(others);
}

Value GameServer::PhpParse(const Value& reply) {
  const auto bytes = reply.bytes();
  const Value tree = bytes ? common::PhpParse(*bytes) : Value(nullptr);
  // Some servers write an empty record as a list.
  return tree.isList() && tree.size() == 0 ? Value::Record() : tree;
}

void GameServer::ReturnUpdata(const Value& update) { player_.Apply(update); }

void GameServer::ReturnAct(const Value& act) {
  if (act.isNothing()) return;
  facade_.DispatchEvent(ModuleConfige::shell, ConstShell::cmdReturnAct, act);
}

}  // namespace core
