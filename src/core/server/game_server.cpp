#include "core/server/game_server.h"

#include <algorithm>
#include <stdexcept>

#include "common/encoding.h"
#include "core/names.h"
#include "core/server/fresh_address.h"
#include "device/system/equipment.h"
#include "protocol/constants.h"

namespace core {

using base::Value;

GameServer::GameServer(net::CNet& net, const device::Equipment& equipment, const Session& session,
                       const Configuration& configuration, Facade& facade, const Slots& slots,
                       base::Random& random)
    : net_(net),
      equipment_(equipment),
      session_(session),
      configuration_(configuration),
      facade_(facade),
      slots_(slots),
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

int GameServer::Send(Form form, Ok ok, Err err) {
  return net_.LoadURL({.address = FreshAddress(std::string(protocol::phpLogic), random_),
                       .method = platform::net::Method::Post,
                       .form = std::move(form)},
                      net::TYPE_BINARY, std::move(ok), std::move(err),
                      {.style = net::STYLE_SINGLE | net::STYLE_LOADER | net::STYLE_DOMAIN});
}

int GameServer::ServerInterface(Request type, const Value& info, Ok ok, Err err) {
  Form form = Envelope(type, info);
  return form.empty() ? -1 : Send(std::move(form), std::move(ok), std::move(err));
}

void GameServer::CallCB(Request type, const Value& info, Ok ok, Err err, bool createUICall) {
  if (static_cast<int>(type) < 0) return;
  const auto tables = info["p"].items();
  if (type == Request::GETINFO_CFG && std::any_of(tables.begin(), tables.end(), [](const Value& t) {
        return t.text() == "propsCon|";
      })) {
    throw std::invalid_argument("传参错误。");
  }
  Form form = Envelope(type, info);
  if (form.empty()) return;
  form.emplace_back("client_createUICall", createUICall ? "true" : "false");
  if (!ok) {
    ok = {this, [this, createUICall](const Value& reply, const net::Request&) {
            CallCBOk(reply, createUICall);
          }};
  }
  if (!err) {
    err = {this, [this, createUICall](const std::string&, const net::Request&) {
             CallCBErr(createUICall);
           }};
  }
  Send(std::move(form), std::move(ok), std::move(err));
}

void GameServer::CallCBOk(const Value& raw, bool createUICall) {
  const Value reply = PhpParse(raw);
  if (reply.isNothing()) return CallCBErr(createUICall);
  ReturnUpdata(reply["update"]);
  ReturnAct(reply["act"]);
  if (createUICall) slots_.panels.CallCBResult(reply["msg"].text() != "err");
}

void GameServer::CallCBErr(bool createUICall) {
  if (createUICall) slots_.panels.CallCBResult(false);
}

Value GameServer::PhpParse(const Value& reply) {
  const auto bytes = reply.bytes();
  return bytes ? common::PhpParse(*bytes) : Value(nullptr);
}

void GameServer::ReturnUpdata(const Value& update) {
  if (update.isNothing()) return;
  facade_.DispatchEvent(
      ModuleConfige::shell, ConstShell::cmdData,
      Value::Record(
          {{"type", ConstShell::cmdDataTypeUpdata}, {"uid", session_.uid}, {"updataArr", update}}));
}

void GameServer::ReturnAct(const Value& act) {
  if (act.isNothing()) return;
  facade_.DispatchEvent(ModuleConfige::shell, ConstShell::cmdReturnAct, act);
}

}  // namespace core
