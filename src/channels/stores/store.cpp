#include "channels/stores/store.h"

#include <stdexcept>

#include "base/numbers/rounding.h"
#include "base/text/text.h"
#include "core/ground.h"
#include "net/server_list.h"
#include "platform/app/application.h"

namespace channels {

Store::Store(core::GameManager& game, core::Text aneName, core::Text extension)
    : game(game), aneName_(aneName), extensionName_(extension), order_(*game.ground.http) {}

void Store::initSDK(const Value& config) {
  config_ = config;
  if (!extension_) {
    extension_ = game.ground.extensions.Find(extensionName_);
    if (extension_) {
      extension_->Listen("status", {this, &Store::OnEvent});
      Prepare();
    }
  }
  if (!isHere()) return Report(ANE_INIT_FAIL);
  Start();
}

void Store::OnEvent(base::Event& event) {
  const auto& status = static_cast<platform::native::StatusEvent&>(event);
  OnStatus(status.code, status.level);
}

// ---- Purchase

void Store::pay(const Value& payObject) {
  const std::string address =
      SafeAddress(config_["getTradeIDURL"].text(), payObject["domainURL"].text());
  if (!extension_ || address.empty()) return Report(ANE_PAY_FAIL);
  const auto buy = [this, payObject](const std::string& id) {
    const bool bought = !id.empty() && base::Guarded("purchase", [&] { Buy(payObject, id); });
    if (!bought) Report(ANE_PAY_FAIL);
  };
  order_.Fetch(address, payObject, {this, buy});
}

void Store::Forget() {
  order_.Cancel();
  checking_.Cancel();
}

int Store::Hundredths(const Value& price) { return base::RoundInt(price.toNumber() * 100); }

// ---- Talk with the store

base::Value Store::Call(core::Text function, std::initializer_list<Value> arguments) {
  if (!extension_) throw std::runtime_error(std::string(function) + ": the store is not here");
  try {
    return extension_->Call(function, arguments);
  } catch (...) {
    throw std::runtime_error(std::string(function) + " failed");
  }
}

base::Value Store::Try(core::Text function, std::initializer_list<Value> arguments) {
  Value answer;
  base::Guarded(aneName_, [&] { answer = Call(function, arguments); });
  return answer;
}

void Store::PassOn(const char* event, core::Text function) {
  const bool invoked = std::string_view(event) == "invoke";
  const auto tell = [this, function, invoked](base::Event& event) {
    if (!invoked) {
      Try(function);
    } else if (event.data.size() > 0) {
      Try(function, {event.data[0].toText()});
    }
  };
  game.ground.app.lifecycle.Listen(event, {this, tell});
}

void Store::Report(core::Text outcome, Value data) {
  AneEvent event(outcome, aneName_, std::move(data));
  Dispatch(event);
}

void Store::ReportAs(std::string_view code, std::initializer_list<Row> table) {
  for (const Row& row : table) {
    if (Is(code, row.code)) return Report(row.outcome);
  }
}

void Store::Learn(core::Text className) {
  constants_.push_back(game.ground.extensions.Find(className));
}

base::Value Store::Constant(core::Text name) const {
  for (const auto& holder : constants_) {
    const Value value = holder ? holder->constant(name) : Value();
    if (!value.isNothing()) return value;
  }
  return {};
}

bool Store::Is(std::string_view code, core::Text name) const {
  const std::string known = constants_.empty() ? std::string(name) : Constant(name).textOr("");
  return !known.empty() && known == code;
}

// ---- Login check

std::string Store::SafeAddressOf(std::string_view address) const {
  const auto& server = game.ground.servers.sltServer();
  return SafeAddress(address, server ? server->sltLine : "");
}

void Store::CheckLogin(const std::string& proof, platform::net::Request request, Reply reply) {
  constexpr int kPatienceMs = 10'000;
  checking_.Cancel();
  request.address = SafeAddressOf(request.address);
  request.totalMs = kPatienceMs;
  if (proof.empty() || request.address.empty()) return Report(ANE_LOGIN_FAIL);
  const auto take = [this, reply = std::move(reply)](const platform::net::Response& response) {
    const auto read = [&] { reply(std::string(response.bytes->view())); };
    if (!response.ok || !base::Guarded("login check", read)) Report(ANE_LOGIN_FAIL);
  };
  checking_ = game.ground.http->Fetch(std::move(request), {this, take});
}

std::string Store::Joined(std::string_view value) {
  std::string text;
  for (const char c : value) {
    const bool ends =
        c == '&' || c == '#' || c == '+' || static_cast<unsigned char>(c) <= ' ' || c == 127;
    text += ends ? base::EscapeForm({&c, 1}) : std::string(1, c);
  }
  return text;
}

}  // namespace channels
