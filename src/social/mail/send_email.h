// send_email.h
// The dialog in which the player writes to somebody. Whoever opens it sends the letter.
//
//   dialog_ = MakeRef<SendEmail>(maker, "糖葫芦", Callback{this, &Mail::OnWritten});
//   dialog_->Open();
#pragma once

#include "shell/dialog.h"

namespace social {

class SendEmail : public shell::Dialog {
 public:
  // `callBackFun` hears the text, after the dialog has closed; nothing when the player gave up.
  SendEmail(ui::SLUIMaker& maker, std::string receiver,
            base::Callback<const std::string&> callBackFun);

 private:
  void OnBuilt() override;
  void OnClick(std::string_view key) override;

  const std::string receiver_;
  const base::Callback<const std::string&> callBackFun_;
};

}  // namespace social
