// cookie.h
// What the game remembers on this device: one record for the installation and one for each player
// who has signed in here, the latest first. Callers change the records in place and then call
// `FlushCookie`. Passwords lie apart, encrypted.
//
//   cookie.userCookie().Set("bagNewProp", 1);
//   cookie.FlushCookie();
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "base/value/value.h"
#include "platform/storage/record_store.h"
#include "platform/storage/secret_store.h"

namespace net {

class Cookie {
 public:
  Cookie(platform::storage::RecordStore& store, platform::storage::SecretStore& secrets);

  // Live records. When the device gives no storage they are none: readers use their defaults.
  base::Value baseCookie() const { return store_.root()["base"]; }
  base::Value usrsArr() const { return store_.root()["usrs"]; }
  // The player who signed in last in this run; none before.
  const base::Value& userCookie() const { return userCookie_; }

  // A player has signed in on the server `serverid`; a guest has no account. Without a password the
  // saved one is forgotten. 0, or 1 when `uid` or `serverid` is empty or there is no storage.
  int setCurUsr(const std::string& uid, const std::string& serverid,
                const std::string& account = "", const std::string& pwd = "");
  // {uid, serverid, account} of the last player, also of an earlier run; none when there is none.
  base::Value getLastLoginInfo() const { return baseCookie()["lastLogin"]; }

  std::optional<std::string> getUsrPwd(const std::string& uid) const;
  // Forgets the player and the password, or only the password. 0, or 1 as above. Whoever played
  // before one who is forgotten is the last player then.
  int dltUsr(const std::string& uid);
  int dltUsrPwd(const std::string& uid);

  void FlushCookie() { store_.Flush(); }
  // Forgets everybody.
  void ClearCookies();

 private:
  void Open();
  bool refuses(const std::string& uid) const { return uid.empty() || !usrsArr().isList(); }
  base::Value Find(const std::string& uid) const;
  // Takes a record out of the list and puts it where it belongs.
  enum class Place { First, Last, Nowhere };
  void Put(const base::Value& usr, Place place);
  void TakeLastFrom(const base::Value& usr);  // none: nobody has played here

  platform::storage::RecordStore& store_;
  platform::storage::SecretStore& secrets_;
  base::Value userCookie_;
};

}  // namespace net
