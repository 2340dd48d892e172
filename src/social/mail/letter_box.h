// letter_box.h
// One letter, opened: what it says, and below it the gifts that came with it. Long ones are
// flicked.
#pragma once

#include "shell/dialog.h"
#include "shell/reading_bar.h"
#include "social/mail/letters.h"
#include "social/parts/pictures.h"

namespace social {

class LetterBox : public shell::Dialog {
 public:
  enum Answer { kTake, kDelete, kClose };

  LetterBox(ui::SLUIMaker& maker, const MailRow& row, base::Callback<Answer> answer);

 private:
  void OnBuilt() override;
  void OnClick(std::string_view key) override;

  void ShowTitle(const std::string& key, double room);
  Ref<Container> Gifts(double width);
  void AddGift(Container& gifts, const Value& prop, double x, double y);

  const MailRow row_;
  const base::Callback<Answer> answer_;
  Ref<shell::ReadingBar> bar_;
};

}  // namespace social
