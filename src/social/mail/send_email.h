// send_email.h
// The dialog in which the player writes to somebody. It stands on the screen that opens it, which
// sends the letter.
//
//   writing_ = MakeRef<SendEmail>(maker, "糖葫芦", "", Callback{this, &Mail::OnWritten});
//   Add(writing_);
#pragma once

#include "social/parts/popup.h"
#include "social/parts/typing_field.h"

namespace social {

class SendEmail : public Popup {
 public:
  // `text`: that of a letter which did not arrive. `callBackFun` hears what he has written, after
  // the dialog has closed; nothing when the player gave up.
  SendEmail(ui::SLUIMaker& maker, const std::string& receiver, const std::string& text,
            base::Callback<const std::string&> callBackFun);

 private:
  void OnAdded() override;
  void AddButton(const char* name, const char* up, const char* down, const char* label,
                 const platform::draw2d::Rect& area, void (SendEmail::*action)());
  void StepAside();
  void Close();
  void Send();

  const base::Callback<const std::string&> callBackFun_;
  Ref<TypingField> text_;
};

}  // namespace social
