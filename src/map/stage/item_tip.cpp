#include "map/stage/item_tip.h"

namespace map {

using platform::draw2d::HAlign, platform::draw2d::VAlign;

namespace {

constexpr double kWide = 576, kTall = 120, kWarned = 146;

}  // namespace

ItemTip::ItemTip(ui::SLUIMaker& maker) : back_(PanelOf(maker, "back_edit_all", kWide, kTall)) {
  const auto text = [](double y, double height, double size, std::uint32_t colour) {
    const auto field =
        MakeRef<TextField>(kWide - 40, height, "", "Microsoft YaHei", size, colour, true);
    field->SetAlign(HAlign::Left, VAlign::Top);
    field->SetPosition(20, y);
    return field;
  };
  info_ = text(18, 84, 24, 0x613E08);
  warning_ = text(104, 26, 22, 0xC93A4B);
  for (const Ref<Node>& part : {Ref<Node>(back_), Ref<Node>(info_), Ref<Node>(warning_)}) Add(part);
  SetVisible(false);
  touchable = false;
}

void ItemTip::ShowFor(const imageIcon& icon, const std::string& info, const std::string& warning) {
  constexpr double kAbove = 8, kTop = 5, kLeft = 32;
  info_->SetText(info);
  warning_->SetText(warning);
  const double tall = warning.empty() ? kTall : kWarned;
  back_->SetHeight(tall);
  const Point top = parent()->ToLocal(icon.ToStage({0, 0}));
  const Point low = parent()->ToLocal(icon.ToStage({0, icon.frame().height}));
  const double above = top.y - tall - kAbove;
  SetY(above < kTop ? low.y + kAbove : above);
  SetX(parent()->ToLocal(icon.parent()->ToStage({kLeft, 0})).x);
  SetVisible(true);
  Snap();
}

}  // namespace map
