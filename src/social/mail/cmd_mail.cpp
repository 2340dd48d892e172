#include "social/mail/cmd_mail.h"

#include "social/mail/proxy_mail.h"

namespace social {

using base::Value;
using namespace core::ConstMail;

void CmdMail::execute(core::NoticeEvent& event) {
  const Value body = event.body;
  const std::string_view type = body["type"].text();
  if (type == cmdTypeClose) return SetState(core::STATE_HOUSE);
  const auto proxy = GetProxy<ProxyMail>();
  if (type == proxyGetMsg) proxy->getSystemMsg();
  if (type == proxyGetChatMsg) proxy->getChatMsg();
  if (type == proxyGetChatWithOtherMsg) proxy->getChatWithOtherMsg(body["num"], body["uid"]);
  if (type == proxySendMsg) proxy->sendMsgToUser(body["uid"], body["msg"], body["title"]);
  if (type == proxyGetMsgProp) proxy->getMsgProp(body["eid"]);
  if (type == proxyDeleteMsg) proxy->getSystemMsg(body["eid"]);
}

}  // namespace social
