// proxy_mail.h
// Speaks with the server about letters. The open screen hears what comes, whoever has asked for it;
// others hear of it by a notice of the module.
#pragma once

#include "core/patterns/base_proxy.h"

namespace social {

class ProxyMail : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;
  static constexpr core::ProxyName kName{core::ModuleConfige::mail, core::ConstMail::proxyMail};
  using Answer = base::Callback<const base::Value&>;
  static constexpr int kNone = -1;  // in place of letters to delete

  Answer onLetters, onConversations, onGifts;  // what the server gives back
  base::Callback<> onLost;                     // nothing

  // All letters; `delID`: without this one from now on, a list with its id.
  void getSystemMsg(const base::Value& delID = kNone);
  void getChatMsg();
  // Both, while they are shown: when they don't come the old ones stay.
  void Renew();
  void getChatWithOtherMsg(const base::Value& num, const base::Value& uid, Answer answer = {});
  // `lost`: it didn't arrive.
  void sendMsgToUser(const base::Value& toUid, const base::Value& msg,
                     const base::Value& title = "", base::Callback<> lost = {});
  void getMsgProp(const base::Value& eid);

 private:
  void Send(core::Request type, const base::Value& form, core::Text notice, Answer answer,
            const char* busy = kBusy);

  static constexpr const char* kBusy = "加载邮件...";
};

}  // namespace social
