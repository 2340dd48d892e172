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
    : net_(net),
      equipment_(equipment),
      session_(session),
      signedIn_(signedIn),
      configuration_(configuration),
      facade_(facade),
      slots_(slots),
      player_(player),
      random_(random) {}

// Empty when there is no payload that could be written.
GameServer::Form GameServer::Envelope(Request type, const Value& info) const {
  const auto payload = info.isNothing() ? std::nullopt : common::PhpStringify(info);
  if (!payload) return {};
  return {{"type", std::to_string(static_cast<int>(type))},
          {"uid", session_.uid},
          {"info", *payload},
          {"orusource", configuration_.source()},
          {"mark", session_.session},
          {"version", std::string(protocol::ver)},
          {"newcompress", "1"},
          {"performance", std::to_string(equipment_.performance())}};
}

template <class Answer>
Answer GameServer::OfThisSignIn(const Answer& answer) {
  return answer ? Answer(signedIn_.Guard(answer)) : answer;
}

int GameServer::Send(Form form, Ok ok, Err err) {
  return net_.LoadURL({.address = FreshAddress(std::string(protocol::phpLogic), random_),
                       .method = platform::net::Method::Post,
                       .form = std::move(form)},
                      net::TYPE_BINARY, std::move(ok), std::move(err),
                      {.style = net::STYLE_SINGLE | net::STYLE_LOADER | net::STYLE_DOMAIN});
}

int GameServer::ServerInterface(Request type, const Value& info, Ok ok, Err err) {
  Form form = Envelope(type, info);
  return form.empty() ? -1 : Send(std::move(form), OfThisSignIn(ok), OfThisSignIn(err));
}

int GameServer::Call(Request type, const Value& info, base::Callback<const Value&> answer) {
  Form form = Envelope(type, info);
  if (form.empty()) return -1;
  return Send(
      std::move(form),
      [answer](const Value& reply, const net::Request&) { answer(PhpParse(reply)); },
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
  Form form = Envelope(type, info);
  if (form.empty()) return -1;
  form.emplace_back("client_createUICall", createUICall ? "true" : "false");
  const auto tell = [this, createUICall](bool success) {
    if (createUICall) slots_.panels.CallCBResult(success);
  };
  if (!ok)
    ok = {this, [=, this](const Value& reply, const net::Request&) { tell(CarryOut(reply)); }};
  if (!err) err = {this, [=](const std::string&, const net::Request&) { tell(false); }};
  return Send(std::move(form), OfThisSignIn(ok), OfThisSignIn(err));
}

bool GameServer::CarryOut(const Value& raw) {
  const Value reply = PhpParse(raw);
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
  return bytes ? common::PhpParse(*bytes) : Value(nullptr);
}

void GameServer::ReturnUpdata(const Value& update) { player_.Apply(update); }

void GameServer::ReturnAct(const Value& act) {
  if (act.isNothing()) return;
  facade_.DispatchEvent(ModuleConfige::shell, ConstShell::cmdReturnAct, act);
}

}  // namespace core
