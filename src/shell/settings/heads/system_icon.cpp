#include "shell/settings/heads/system_icon.h"

#include "base/properties/properties_builder.h"

namespace shell {

using base::Value;

namespace {

constexpr std::string_view kCell = "headIcon_";
constexpr int kColumns = 4;
// The frame of the first cell, and how far the next ones are.
constexpr int kFrameX = 16, kFrameY = -3, kStepX = 171, kStepY = 172;

}  // namespace

SystemIcon::SystemIcon(ui::SLUIMaker& maker) : Dialog(maker, "res/cfg/IconSystem.cfg") {
  tapBeside = {this, [this] { Hide(); }};
}

const base::PropertyTable& SystemIcon::properties() const {
  static const base::PropertyTable table =
      base::PropertyTable::Of<SystemIcon>("SystemIcon")
          .Method<&SystemIcon::changeTabCallBack>("changeTabCallBack", base::kData);
  return table;
}

std::string SystemIcon::UrlOf(int id) {
  return "res/nomalRes/headIcon/" + std::to_string(id) + ".png";
}

void SystemIcon::show(int id) {
  curSltId_ = id >= 0 && id < kTabs * kCells ? id : 0;
  if (!isOpen()) return Open();
  OnBuilt();
  Show();
}

void SystemIcon::OnBuilt() {
  maker_.CallItemFun(moduleName(), "MainSelectTab", "SetSelectTab", {curSltId_ / kCells});
  changeTabCallBack("", curSltId_ / kCells);
  clickPropHandler(curSltId_ % kCells);
}

// The frame stays where it is: it means another head then.
void SystemIcon::changeTabCallBack(const std::string&, int tab) {
  curSelectIndex_ = tab;
  for (int cell = 0; cell < kCells; ++cell) {
    Set(std::string(kCell) + std::to_string(cell), "url", UrlOf(tab * kCells + cell));
  }
}

void SystemIcon::clickPropHandler(int cell) {
  selectIndex_ = cell;
  Set("selectPic", "x", kFrameX + cell % kColumns * kStepX);
  Set("selectPic", "y", kFrameY + cell / kColumns * kStepY);
}

void SystemIcon::OnClick(std::string_view key) {
  if (key.starts_with(kCell)) return clickPropHandler(Value(key.substr(kCell.size())).toInt());
  if (key != "okSystem" && key != "cancleSystem") return;
  Hide();
  if (key == "okSystem") callback(curSelectIndex_ * kCells + selectIndex_);
}

}  // namespace shell
