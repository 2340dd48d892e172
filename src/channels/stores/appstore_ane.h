// appstore_ane.h
// Sells without an order id: each purchase ends in a receipt, which the game's check server
// confirms. Until then the receipt lies in the record of the player who bought, under "pay", by the
// time at which it came. It is sent again after each of his sign-ins.
//
// A purchase is only "finished", which makes the store forget it, when its receipt is confirmed or
// was found on the disk: until then the store tells of it again at each start.
#pragma once

#include <deque>
#include <set>

#include "channels/stores/store.h"

namespace channels {

class AppstoreAne : public Store {
 public:
  explicit AppstoreAne(core::GameManager& game)
      : Store(game, "AppstoreAne", "com.oru.ane.appstore.Purchase") {}

  void pay(const Value& payObject) override;
  void restoreVerification() override;
  void restoreTransactions() override { Call("restoreTransactions"); }
  void Forget() override;

 private:
  struct Receipt {
    Value owner;  // the living record of the player
    std::string key;
    bool told = false;  // the player waits for the outcome
    Value entry() const { return owner["pay"][key]; }
  };

  void Prepare() override;
  void Start() override { Report(ANE_INIT_SUCESS); }
  // `level` is {transactions} as JSON.
  void OnStatus(const std::string& code, const std::string& level) override;
  void OnTransaction(const Value& transaction);
  bool IsState(const Value& transaction, core::Text name) const;

  void Keep(const Value& transaction);
  Receipt FindReceipt(const std::string& transactionId) const;
  Receipt NewReceipt(const Value& transaction) const;
  void Finish(const std::string& transactionId);

  void Enqueue(Receipt receipt);
  void CheckNext();
  void OnChecked(const std::string& reply);

  Value owner_, payObject_;               // of the last purchase, and who made it
  std::set<std::string> finished_, new_;  // transactions; receipts that this run has written
  std::deque<Receipt> receipts_;          // the first is being checked
  base::Handle<> checking_;
};

}  // namespace channels
