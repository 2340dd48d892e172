#include "channels/stores/appstore_ane.h"

#include <algorithm>

#include "base/codec/json.h"
#include "base/text/text.h"
#include "core/ground.h"
#include "core/server/configuration.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "net/server_list.h"

namespace channels {

void AppstoreAne::Prepare() {
  Learn("com.oru.ane.appstore.PurchaseEvent");
  Learn("com.oru.ane.appstore.Transaction");
}

void AppstoreAne::pay(const Value& payObject) {
  payObject_ = payObject;
  owner_ = game.ground.cookie.userCookie();
  if (!owner_.isRecord()) owner_ = Value::Record();  // nothing is kept here: it lives in memory
  const std::string item = payObject["propsid"].textOr("");
  const Value& products = config()["outprops"];
  const std::string product = products.isNothing() ? item : products[item].textOr("1");
  Call("startPayment", {product, payObject["num"]});
}

// A result that comes later is for nobody.
void AppstoreAne::Forget() {
  Store::Forget();
  for (Receipt& receipt : receipts_) receipt.told = false;
}

// ---- What the store says

void AppstoreAne::OnStatus(const std::string& code, const std::string& level) {
  const Value transactions = base::ParseJson(level)["transactions"];
  if (Is(code, "UPDATED_TRANSACTIONS")) {
    for (const Value& transaction : transactions.items()) OnTransaction(transaction);
  }
  if (Is(code, "RESTORE_COMPLETE") && transactions.size() > 0) Keep(transactions[0]);
  if (Is(code, "RESTORE_FAILED")) Report(ANE_PAY_FAIL);
  if (Is(code, "REMOVED_TRANSACTIONS")) {
    const std::string id = transactions[0]["transactionIdentifier"].textOr("");
    if (id.empty() || finished_.contains(id)) return;  // it only tells what we have done
    Finish(id);
    Report(ANE_PAY_FAIL);
  }
}

bool AppstoreAne::IsState(const Value& transaction, core::Text name) const {
  return Is(transaction["state"].textOr(""), name);
}

void AppstoreAne::OnTransaction(const Value& transaction) {
  const std::string id = transaction["transactionIdentifier"].textOr("");
  if (IsState(transaction, "TRANSACTION_STATE_PUCHASED")) return Keep(transaction);
  if (IsState(transaction, "TRANSACTION_STATE_FAILED")) {
    Report(ANE_PAY_FAIL);
    return Finish(id);
  }
  const Value& original = transaction["originalTransaction"];
  if (IsState(transaction, "TRANSACTION_STATE_RESTORED") &&
      (IsState(original, "TRANSACTION_STATE_FAILED") ||
       IsState(original, "TRANSACTION_STATE_PUCHASED"))) {
    Finish(id);
  }
}

void AppstoreAne::Finish(const std::string& transactionId) {
  if (finished_.insert(transactionId).second) Try("finishTransaction", {transactionId});
}

// ---- Receipts

void AppstoreAne::Keep(const Value& transaction) {
  const std::string id = transaction["transactionIdentifier"].textOr("");
  Receipt receipt = FindReceipt(id);
  if (receipt.key.empty()) {
    if (finished_.contains(id)) return;  // confirmed, and told once more
    receipt = NewReceipt(transaction);
    if (receipt.key.empty()) return;  // nobody is here: the store tells of it again
    new_.insert(id);
    game.ground.cookie.FlushCookie();
  } else if (!new_.contains(id)) {
    Finish(id);  // an earlier run has left it: it was read from the disk
  }
  receipt.told = true;
  Enqueue(std::move(receipt));
}

AppstoreAne::Receipt AppstoreAne::FindReceipt(const std::string& transactionId) const {
  const Value players = game.ground.cookie.usrsArr();
  for (const Value& player : players.items()) {
    for (const auto& [key, entry] : player["pay"].entries()) {
      if (entry["transactionId"].textOr("") == transactionId) return {player, std::string(key)};
    }
  }
  return {};
}

// A purchase that an earlier run began belongs to whoever plays now.
AppstoreAne::Receipt AppstoreAne::NewReceipt(const Value& transaction) const {
  Value owner = owner_, bought = payObject_;
  const auto& server = game.ground.servers.sltServer();
  if (!owner.isRecord() && !game.session.uid.empty() && server) {
    owner = game.ground.cookie.userCookie();
    bought = Value::Record({{"uid", game.session.uid},
                            {"domainURL", server->sltLine},
                            {"serverID", server->id()},
                            {"serverName", server->name},
                            {"orusource", game.configuration.source()},
                            {"macAddress", game.ground.device.equipment.maccode()}});
  }
  if (!owner.isRecord()) return {};
  if (!owner["pay"].isRecord()) owner.Set("pay", Value::Record());
  Value entries = owner["pay"];
  std::int64_t time = game.ground.app.time.clock.epochMs();
  while (entries.has(std::to_string(time))) ++time;
  const std::string key = std::to_string(time);
  entries.Set(key, Value::Record({{"code", transaction["receipt"]},
                                  {"transactionId", transaction["transactionIdentifier"]},
                                  {"payUid", bought["uid"]},
                                  {"downServerUrl", base::EscapeUri(bought["domainURL"].textOr("") +
                                                                    "sendmoney.php")},
                                  {"serverID", bought["serverID"]},
                                  {"serverName", bought["serverName"]},
                                  {"orusource", bought["orusource"]},
                                  {"maccode", bought["macAddress"]}}));
  return {owner, key};
}

void AppstoreAne::restoreVerification() {
  const Value owner = game.ground.cookie.userCookie();
  for (const std::string& key : owner["pay"].keys()) Enqueue({owner, key});
}

// ---- The check server, one receipt after another

void AppstoreAne::Enqueue(Receipt receipt) {
  const auto known = std::ranges::find_if(receipts_, [&](const Receipt& each) {
    return each.key == receipt.key && each.owner.same(receipt.owner);
  });
  if (known != receipts_.end()) {
    known->told |= receipt.told;
    return;
  }
  receipts_.push_back(std::move(receipt));
  if (receipts_.size() == 1) CheckNext();
}

void AppstoreAne::CheckNext() {
  constexpr int kPatienceMs = 10'000;
  if (receipts_.empty()) return;
  const Value entry = receipts_.front().entry();
  const std::string address = SafeAddressOf(setting("checkServerUrl"));
  if (address.empty()) return OnChecked("");
  const auto text = [&](const char* name) { return entry[name].textOr(""); };
  const auto take = [this](const platform::net::Response& response) {
    OnChecked(std::string(response.ok ? response.bytes->view() : ""));
  };
  checking_ = game.ground.http->Fetch({.address = address,
                                       .method = platform::net::Method::Post,
                                       .form = {{"uid", text("payUid")},
                                                {"date", text("code")},
                                                {"payKey", receipts_.front().key},
                                                {"transactionId", text("transactionId")},
                                                {"downServerUrl", text("downServerUrl")},
                                                {"serverID", text("serverID")},
                                                {"serverName", text("serverName")},
                                                {"orusource", text("orusource")},
                                                {"maccode", text("maccode")}},
                                       .totalMs = kPatienceMs},
                                      {this, take}, {});
}

// Only a reply that names the receipt confirms it; anything else leaves it for the next time.
void AppstoreAne::OnChecked(const std::string& reply) {
  const Receipt receipt = std::move(receipts_.front());
  receipts_.pop_front();
  const bool confirmed = base::ParseJson(reply)["returndata"]["payKey"].textOr("") == receipt.key;
  if (confirmed) {
    Finish(receipt.entry()["transactionId"].textOr(""));
    Value receipts = receipt.owner["pay"];
    receipts.Remove(receipt.key);
    game.ground.cookie.FlushCookie();
  }
  CheckNext();
  if (!receipt.told) return;
  confirmed ? Report(ANE_PAY_SUCESS, Value::Record({{"appstoreCheck", reply}}))
            : Report(ANE_PAY_FAIL);
}

}  // namespace channels
