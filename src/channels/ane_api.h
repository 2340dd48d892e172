// ane_api.h
// Leads each wish to the store of this build, and answers itself where a store offers nothing. One
// table says who does what; a build without a store is a normal state.
#pragma once

#include "channels/iane.h"
#include "core/game_manager.h"

namespace channels {

// Who hears all outcomes. What he always wants with them, he binds himself.
using Handler = base::Callback<AneEvent&>;

class AneApi : public base::Counted {
 public:
  explicit AneApi(core::GameManager& game) : game_(game) {}

  Handler callbackHandler;

  // The build's store and what is known of it. Where both name a key, the version wins.
  struct Selection {
    std::string text;              // the platform type's name
    base::Value value, sourceObj;  // its row of the platform table; the version configuration
  };
  // Selects the store and makes it ready: ANE_INIT_SUCESS or ANE_INIT_FAIL follows.
  void init(const Selection& item);

  void startLoad();  // the store's sign-in
  void startPay(const base::Value& payObject);
  void enterForumCenter();
  void enterUserCenter();
  void logout();
  void exit();
  void restoreVerification();
  void restoreTransactions();
  void weixinShare(std::string_view title, std::string_view text);
  void setRoleData(const base::Value& role);
  // The player has signed out.
  void Forget();

 private:
  struct Row;
  static const Row kTable[];
  void Select(const Row* row);
  IAne* here() const;
  template <class Wish>
  bool Ask(Wish wish);  // true when the store was asked and nothing went wrong
  // What a row says of a wish: forwarded, an outcome, or nothing.
  void Do(core::Text Row::*wish, void (IAne::*call)(), core::Text failed);
  void Answer(core::Text outcome);
  void OnOutcome(base::Event& event);

  core::GameManager& game_;
  const Row* row_ = nullptr;  // of the selected store
  base::Ref<IAne> store_;
};

}  // namespace channels
