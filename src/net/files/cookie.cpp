#include "net/files/cookie.h"

namespace net {

using base::Value;

Cookie::Cookie(platform::storage::RecordStore& store, platform::storage::SecretStore& secrets)
    : store_(store), secrets_(secrets) {
  Open();
}

void Cookie::Open() {
  Value root = store_.root();
  if (!root["base"].isRecord()) root.Set("base", Value::Record());
  if (!root["usrs"].isList()) root.Set("usrs", Value::List());
}

Value Cookie::Find(const std::string& uid) const {
  const Value list = usrsArr();
  for (const Value& usr : list.items()) {
    if (usr["uid"].text() == uid) return usr;
  }
  return {};
}

void Cookie::Put(const Value& usr, Place place) {
  Value list = usrsArr();
  const std::vector<Value> before(list.items().begin(), list.items().end());
  list.Clear();
  if (place == Place::First) list.Push(usr);
  for (const Value& other : before) {
    if (!other.same(usr)) list.Push(other);
  }
  if (place == Place::Last) list.Push(usr);
}

int Cookie::setCurUsr(const std::string& uid, const std::string& serverid,
                      const std::string& account, const std::string& pwd) {
  if (refuses(uid) || serverid.empty()) return 1;
  userCookie_ = Find(uid);
  if (userCookie_.isNone()) userCookie_ = Value::Record();
  Put(userCookie_, Place::First);

  userCookie_.Set("uid", uid);
  userCookie_.Set("serverid", serverid);
  userCookie_.Remove("account");
  if (!account.empty()) userCookie_.Set("account", account);
  TakeLastFrom(userCookie_);
  if (pwd.empty()) {
    secrets_.Remove(uid);
  } else {
    secrets_.Set(uid, pwd);
  }
  FlushCookie();
  return 0;
}

void Cookie::TakeLastFrom(const Value& usr) {
  if (!usr.isRecord()) return void(baseCookie().Remove("lastLogin"));
  Value last = Value::Record();
  for (const char* key : {"uid", "serverid", "account"}) {
    if (usr.has(key)) last.Set(key, usr[key]);
  }
  baseCookie().Set("lastLogin", last);
}

std::optional<std::string> Cookie::getUsrPwd(const std::string& uid) const {
  return secrets_.Get(uid);
}

int Cookie::dltUsr(const std::string& uid) {
  if (refuses(uid)) return 1;
  if (const Value usr = Find(uid); !usr.isNone()) Put(usr, Place::Nowhere);
  if (getLastLoginInfo()["uid"].text() == uid) TakeLastFrom(usrsArr()[0]);
  secrets_.Remove(uid);
  FlushCookie();
  return 0;
}

int Cookie::dltUsrPwd(const std::string& uid) {
  if (refuses(uid)) return 1;
  if (const Value usr = Find(uid); !usr.isNone()) Put(usr, Place::Last);
  secrets_.Remove(uid);
  FlushCookie();
  return 0;
}

void Cookie::ClearCookies() {
  if (!store_.root().isRecord()) return;
  for (const Value& usr : usrsArr().items()) secrets_.Remove(usr["uid"].text());
  userCookie_ = {};
  store_.Clear();
  Open();
}

}  // namespace net
