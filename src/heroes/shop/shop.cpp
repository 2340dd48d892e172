/*
 * Fills the page with what is on sale and sends purchases off. The numbers come from the badges
 * or, if these have none, from a request to the server; GoodsOf then looks them up in the tables
 * and splits them between the tabs. shown_ and shownTab_ hold what was last drawn, by which Fill
 * tells a change of tab from a redraw and finds its way back from an empty one.
 */
#include "heroes/shop/shop.h"

#include <algorithm>

#include "common/record_tree.h"
#include "core/names.h"
#include "core/player/menu_badges.h"
#include "core/states/state_records.h"
#include "core/tables.h"
#include "heroes/shop/proxy_shop.h"
#include "heroes/shop/shop_prop.h"

namespace heroes {

using core::ConstShell::menuNumTipChange;
using core::ModuleConfige::shell;

Shop::Shop(core::GameManager& game, ui::SLUIMaker& maker, PropMsgBox& box)
    : GoodsPage(game, maker, box, core::STATE_SHOP, core::ModuleConfige::shop,
                "res/cfg/configStore.cfg", 1) {}

int& Shop::tab() { return GetStateItem<core::StateShop>().type; }

void Shop::init() {
  opening.Own(AddEventListener(shell, menuNumTipChange, {this, &Shop::OnNews}));
  GoodsPage::init();
}

void Shop::release() {
  GoodsPage::release();
  // With all this forgotten, the next opening gets the goods afresh, and -1 tells Fill that no tab
  // has been shown yet.
  goods_ = Value();
  shown_.clear();
  shownTab_ = -1;
}

// ---- What is on sale

void Shop::OnNews(core::NoticeEvent& event) {
  if (event.body["type"].text() != core::ConstShell::menuTypeShop) return;
  goods_ = game.badges.plist();
  Draw(false);
}

// The heaviest first.
std::vector<std::string> Shop::GoodsOf(int tab) const {
  std::vector<std::string> goods;
  for (const Value& number : goods_.items()) {
    const std::string id = "prop" + number.toText();
    const Value& good = game.tables.item(id);
    // Type 1 belongs to DRUGS and everything else to MATERIALS. Numbers without a row in the table
    // are left out.
    if (good.isRecord() && (good["type"].toInt() == 1) == (tab != MATERIALS)) goods.push_back(id);
  }
  // The sort is stable, so goods of equal weight keep the order in which they were listed.
  std::ranges::stable_sort(goods, std::greater(), [this](const std::string& id) {
    return game.tables.item(id)["pow"].toInt();
  });
  return goods;
}

// Of an empty tab the player hears once, and is back at the one before, or in the hub.
void Shop::Fill(bool fromTop) {
  if (goods_.isNothing()) goods_ = game.badges.plist();
  // Nothing means not yet known; an empty list is an answer and isn't asked for again. When the
  // reply comes, Draw runs this method anew with goods_ filled.
  if (goods_.isNothing()) {
    const auto show = [this](const core::Reply& reply) {
      if (!reply.done()) return;  // the next tab asks again
      goods_ = common::Listed(reply.data);
      Draw(true);
    };
    return GetProxy<ProxyShop>()->getShopNormalProp(opening.Guard(show));
  }
  std::vector<std::string> goods = GoodsOf(tab());
  const bool sameTab = tab() == shownTab_;
  // If tab 1 is empty after tab 0 was shown, the message comes and tab 0 is selected and filled
  // again. If the first tab after opening is empty, the page leaves. If news empties the tab on
  // show, it stays there empty, and further redraws are silent.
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
  static_cast<ShopProp&>(cell).Show(game.tables.item(shown_[std::size_t(index)]));
}

// ---- Buying

void Shop::Choose(int index) {
  // The id is copied because shown_ may be replaced before the player answers.
  const std::string id = shown_[std::size_t(index)];
  const Value& good = game.tables.item(id);
  const auto answer = [this, id](int button, int count) {
    // Button 0 is the only one, to buy; the -1 of a card closed by its screen buys nothing.
    if (button == 0) GetProxy<ProxyShop>()->BuyProp(id, count);
  };
  box_->showMsg({.name = good["name"].textOr(""),
                 .showPic = PropPicUrl(good["picID"].toInt()),
                 .info = good["info"].textOr(""),
                 .buts = {{RED_BUTTON, BUY_TEXT, good["buyPrice"].toInt(), CurrencyOf(good)}},
                 .maxNum = PropMsgBox::MAX_NUM,
                 .callBack = {this, answer}});
}

}  // namespace heroes
