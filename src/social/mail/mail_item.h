// mail_item.h
// One row of the letter box: whose letter, when it came, and a dot while it is unread.
#pragma once

#include "social/mail/letters.h"
#include "social/parts/pictures.h"

namespace social {

class MailItem : public Container {
 public:
  static constexpr double kWidth = 520, kHeight = 70;

  MailItem(ui::SLUIMaker& maker, const MailRow& row, bool isNew);
  void SetRead() { dot_->SetVisible(false); }

 private:
  Ref<Image> dot_;
};

}  // namespace social
