#include "heroes/shop/shop.h"

#include <algorithm>

#include "core/names.h"
#include "core/player/menu_badges.h"
#include "core/states/state_records.h"
#include "heroes/shop/shop_prop.h"

namespace heroes {

using namespace core::ConstShop;
using core::ConstShell::menuNumTipChange;
using core::ModuleConfige::shell, core::ModuleConfige::shop;

Shop::Shop(core::GameManager& game, ui::SLUIMaker& maker, PropMsgBox& box)
    : GoodsPage(game, maker, box, shop, "res/cfg/configStore.cfg", 1) {}

int& Shop::tab() { return GetStateItem<core::StateShop>().type; }

void Shop::init() {
  if (isOpen()) return;
  AddEventListener(shell, menuNumTipChange, {this, &Shop::OnNews});
  AddEventListener(shop, getShopNormalProps, {this, &Shop::OnGoods});
  GoodsPage::init();
}

void Shop::release() {
  if (!isOpen()) return;
  RemoveEventListener(shell, menuNumTipChange, {this, &Shop::OnNews});
  RemoveEventListener(shop, getShopNormalProps, {this, &Shop::OnGoods});
  GoodsPage::release();
  goods_ = Value();
  shown_.clear();
  shownTab_ = -1;
}

void Shop::Leave() {
  GetStateItem<core::StateShop>().clearStyle();
  Send(cmdTypeClose);
}

void Shop::Send(Text type, std::initializer_list<std::pair<std::string_view, Value>> body) {
  Value order = Value::Record(body);
  order.Set("type", type);
  DispatchEvent(shop, cmdShop, order);
}

// ---- What is on sale

void Shop::OnGoods(core::NoticeEvent& event) {
  if (!event.body.isList()) return;  // the next tab asks again
  goods_ = event.body;
  Refresh(true);
}

void Shop::OnNews(core::NoticeEvent& event) {
  if (event.body["type"].text() != core::ConstShell::menuTypeShop) return;
  goods_ = game.badges.plist();
  Refresh(false);
}

// The heaviest first.
std::vector<PropData> Shop::GoodsOf(int tab) const {
  std::vector<PropData> goods;
  for (const Value& number : goods_.items()) {
    const std::string key = "prop" + number.toText();
    const Value& config = propsCon()[key];
    if (!config.isRecord() || (config["type"].toInt() == 1) != (tab != MATERIALS)) continue;
    goods.push_back({.id = number.toInt(), .pid = key, .key = key, .pow = config["pow"].toInt()});
  }
  std::ranges::stable_sort(goods, std::greater(), &PropData::pow);
  return goods;
}

// Of an empty tab the player hears once, and is back at the one before, or in the hub.
void Shop::Fill(bool fromTop) {
  if (goods_.isNothing()) goods_ = game.badges.plist();
  if (goods_.isNothing()) return Send(cmdTypeGetNormalProps);
  std::vector<PropData> goods = GoodsOf(tab());
  const bool sameTab = tab() == shownTab_;
  if (goods.empty() && (!sameTab || !shown_.empty())) AddMsg("该功能暂未开放!");
  if (goods.empty() && shownTab_ < 0) return Leave();
  if (goods.empty() && !sameTab) {
    tab() = shownTab_;
    SelectTab(shownTab_);
    goods = GoodsOf(shownTab_);
  }
  shown_ = std::move(goods);
  shownTab_ = tab();
  list_->Show(GridOf(3), int(shown_.size()), fromTop);
}

Ref<Node> Shop::MakeCell() { return MakeRef<ShopProp>(maker_); }

void Shop::FillCell(Node& cell, int index) {
  static_cast<ShopProp&>(cell).Show(propsCon()[shown_[std::size_t(index)].pid]);
}

// ---- Buying

void Shop::Choose(int index) {
  const std::string key = shown_[std::size_t(index)].key;
  const Value& good = propsCon()[key];
  const auto answer = [this, key](int button, int num) {
    if (button == 0) Send(cmdTypeBuy, {{"id", key}, {"num", num}});
  };
  box_->showMsg({.name = good["name"].textOr(""),
                 .showPic = PropPicUrl(good["picID"].toInt()),
                 .info = good["info"].textOr(""),
                 .buts = {{RED_BUTTON, BUY_TEXT, good["buyPrice"].toInt(), CurrencyOf(good)}},
                 .maxNum = PropMsgBox::MAX_NUM,
                 .callBack = {this, answer}});
}

}  // namespace heroes
