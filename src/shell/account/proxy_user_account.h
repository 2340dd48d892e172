// proxy_user_account.h
// Signs players in and registers them. Before it speaks to a server it finds a line on which that
// server answers. Each call is made once; the player is told what went wrong, and may try again.
// A sign-out ends what is on its way: the next player hears nothing of it.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/patterns/base_proxy.h"
#include "shell/account/account_form.h"

namespace shell {

class ProxyUserAccount : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;
  static constexpr core::ProxyName kName{core::ModuleConfige::userAccount,
                                         core::ConstUserAccount::proxyUserAccount};

  // `login`: an account that exists already is signed in to. With the uid of a guest, he signs in,
  // and his game becomes that of the new account.
  void Register(const AccountForm& form, bool login = false);
  // Without an account: as the guest of this device. `then`: once he is in.
  void Login(const AccountForm& form, std::function<void()> then = {});
  // Is it an account of the selected server? Nobody is signed in by this, and nothing is shown.
  void Check(const AccountForm& form, base::Callback<bool> answer);

 private:
  using Fields = std::vector<std::pair<std::string, std::string>>;
  using Reply = std::function<void(const base::Value& reply)>;  // null: none that can be read

  // Sure of a server and a line to it, else the player is told.
  void OnLine(std::function<void()> go);
  void Post(const std::string& address, unsigned style, Fields fields, Reply reply);
  Fields LoginFields(const AccountForm& form) const;
  // Something is lost that nobody can bring back: he reads it, and decides.
  void AskAnew(const AccountForm& form, const std::string& why);
  void Fail(core::Text key, const std::string& told = "");
  // No password goes to this address.
  void Distrust(const std::string& address);
  void Wait();

  void OnRegister(const AccountForm& form, bool login, const base::Value& reply);
  // True: he is in.
  bool OnLogin(const AccountForm& form, const base::Value& reply);
  void OnRefusal(const AccountForm& form, const base::Value& reply);
  void TakeAlong(const AccountForm& form);
  std::size_t LastHere(const base::Value& uids) const;

  bool foundNoLine_ = false;         // so the list of servers may be old or broken
  base::Handle<> register_, login_;  // on the way
  base::Handle<> busy_;
};

}  // namespace shell
