#include "social/mail/send_email.h"

#include "platform/draw2d/text/layout/markup.h"

namespace social {

SendEmail::SendEmail(ui::SLUIMaker& maker, std::string receiver,
                     base::Callback<const std::string&> callBackFun)
    : Dialog(maker, "sendEmail_", "res/cfg/configSendEmail.cfg"),
      receiver_(std::move(receiver)),
      callBackFun_(std::move(callBackFun)) {}

void SendEmail::OnBuilt() {
  Set("receiver", "text", "收件人 : " + platform::draw2d::EscapeMarkup(receiver_));
}

void SendEmail::OnClick(std::string_view key) {
  if (key != "send" && key != "cancel") return;
  const std::string text = TextOf("text");
  const bool sends = key == "send";
  Close();
  if (sends) callBackFun_(text);
}

}  // namespace social
