// proxy_user_account.h
// Registers accounts and signs players in. What goes wrong is told in a message, and the title is
// there for another try.
#pragma once

#include "core/patterns/base_command.h"
#include "core/patterns/base_proxy.h"

namespace shell {

class ProxyUserAccount : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;

  // `login`: an account that exists is signed in.
  void Register(const std::string& account, const std::string& password, bool login = false);
  // A guest has neither account nor password: the server knows him by his device, or his `uid`.
  void Login(const std::string& uid, const std::string& account = "",
             const std::string& password = "");

 private:
  using Form = std::vector<std::pair<std::string, std::string>>;
  using Answer = void (ProxyUserAccount::*)(const base::Value& reply);

  // A server, one of its lines and the program's version are needed for each call; `go` is called
  // when they are there.
  void Prepare(std::function<void()> go);
  void Send(const std::string& address, Form form, unsigned style, Answer answer);
  void OnRegistered(const base::Value& reply);
  void OnLogin(const base::Value& reply);
  void Refuse(const base::Value& told, const char* usual);
  void Tell(const char* text);

  // The one call that runs.
  bool busy_ = false, regLogin_ = false;
  std::string account_, password_;
};

class CmdUserAccount : public core::BaseCommand {
 public:
  using BaseCommand::BaseCommand;
  void execute(core::NoticeEvent& event) override;
};

}  // namespace shell
