#include "social/mail/mail_item.h"

namespace social {

MailItem::MailItem(ui::SLUIMaker& maker, const MailRow& row, bool isNew)
    : dot_(PictureOf(maker, "point_r_16")) {
  constexpr double kText = 30, kTitle = 48, kRight = 50, kGap = 20, kDot = 12;
  const auto add = [&](const Ref<Node>& node, double x) {
    node->SetPosition(x, static_cast<int>(kHeight - node->height()) / 2);
    Add(node);
  };
  add(PanelOf(maker, "back_light_all", kWidth, kHeight), 0);
  const auto time = LineOf(row.time, row.up ? 28 : 26, row.up ? kInk : 0x4A3F33);
  const double end = kWidth - kRight - time->width();
  add(LineOf(row.title, kText, kInk, true, end - kGap - kTitle), kTitle);
  add(time, end);
  add(dot_, kDot);
  dot_->SetVisible(isNew);
  touchable = false;
}

}  // namespace social
