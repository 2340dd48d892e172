// letter_box.h
// One letter, opened: what it says, and the gifts that came with it.
#pragma once

#include "shell/dialog.h"
#include "social/mail/letters.h"

namespace social {

class LetterBox : public shell::Dialog {
 public:
  enum Answer { kTake, kDelete, kClose };

  LetterBox(ui::SLUIMaker& maker, const MailRow& row, base::Callback<Answer> answer);

 private:
  void OnBuilt() override;
  void OnClick(std::string_view key) override;

  const MailRow row_;
  const base::Callback<Answer> answer_;
};

}  // namespace social
