// iane.h
// What can be asked of a store's wrapper, and what it may answer. Nothing comes as a return value:
// every result is an `AneEvent`, and some come inside the call itself.
#pragma once

#include "base/events/event.h"
#include "core/names.h"

namespace channels {

inline constexpr core::Text
    // The type of all these events.
    ANE_HANDLER = "aneHandler",
    // The store is ready, or cannot be had.
    ANE_INIT_SUCESS = "ANE_INIT_SUCESS", ANE_INIT_FAIL = "ANE_INIT_FAIL",
    // {uin: the player's id there, session, userName or name}; of the second the proof is on its
    // way.
    ANE_LOGIN_SUCESS = "ANE_LOGIN_SUCESS", ANE_LOGIN_SUCESS_NOSIGN = "ANE_LOGIN_SUCESS_NOSIGN",
    ANE_LOGIN_FAIL = "ANE_LOGIN_FAIL",
    // Also when the player signs out inside the store's own pages.
    ANE_LOGINOUT = "ANE_LOGINOUT",
    // The last: its screen was closed, and nobody tells whether something was paid.
    ANE_PAY_SUCESS = "ANE_PAY_SUCESS", ANE_PAY_FAIL = "ANE_PAY_FAIL",
    ANE_PAY_CLOSE = "ANE_PAY_CLOSE",
    // Another of the store's screens was closed.
    ANE_UI_CLOSE = "ANE_UI_CLOSE",
    // The store has none of its own.
    ANE_LOGIN_NO = "ANE_LOGIN_NO", ANE_EXIT_NO = "ANE_EXIT_NO",
    ANE_USERCENTER_NO = "ANE_USERCENTER_NO", ANE_FORUMCENTER_NO = "ANE_FORUMCENTER_NO",
    // Heard by whoever shares.
    ANE_SHARE_SUCESS = "ANE_SHARE_SUCESS", ANE_SHARE_FAIL = "ANE_SHARE_FAIL";

struct AneEvent : base::Event {
  AneEvent(core::Text aneType, std::string_view aneName, base::Value data = {})
      : Event(ANE_HANDLER, std::move(data)), aneType(aneType), aneName(aneName) {}
  core::Text aneType;   // one of the above
  std::string aneName;  // of the wrapper; empty when there is none
};

class IAne : public base::Dispatcher {
 public:
  virtual core::Text aneName() const = 0;
  // Its extension has been found. Without it nothing but `initSDK` is asked.
  virtual bool isHere() const = 0;

  // Makes the store ready. `config` is the channel's row of the platform table and the version
  // configuration in one; the wrapper keeps it.
  virtual void initSDK(const base::Value& config) = 0;
  virtual void login() {}
  // The item's row of "propsCon" and what `LoginAndPay::Pay` adds to it. `price` is in yuan.
  virtual void pay(const base::Value& payObject) = 0;
  virtual void enterForumCenter() {}
  virtual void enterUserCenter() {}
  virtual void logout() {}
  virtual void exit() {}
  // Sends again what was paid and never confirmed.
  virtual void restoreVerification() {}
  // Asks the store for all that its account has ever bought.
  virtual void restoreTransactions() {}

  // {zoneName, roleId, roleName, roleLevel, serverId} after a sign-in, for stores that want it.
  virtual void setRoleData(const base::Value& /*role*/) {}
  // Shares a text; the outcome is one of the two ANE_SHARE_….
  virtual void weixinShare(std::string_view /*title*/, std::string_view /*text*/) {}
  // The player has signed out: whatever is still being asked for him is dropped.
  virtual void Forget() {}
};

}  // namespace channels
