// proxy_mail.h
// Speaks with the server about letters. The screen hears of each answer by a notice of the module,
// with what the server gave back.
#pragma once

#include "core/patterns/base_proxy.h"

namespace social {

class ProxyMail : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;

  // All letters; `delID`: without this one from now on, a list with its id.
  void getSystemMsg(const base::Value& delID = -1);
  void getChatMsg();
  void getChatWithOtherMsg(const base::Value& num, const base::Value& uid);
  void sendMsgToUser(const base::Value& toUid, const base::Value& msg, const base::Value& title);
  void getMsgProp(const base::Value& eid);

 private:
  void Send(core::Request type, const base::Value& info, core::Text notice,
            const char* tip = "加载邮件...");
};

}  // namespace social
