#include "heroes/bag/bag.h"

#include <algorithm>

#include "base/text/text.h"
#include "common/rules/prices.h"
#include "core/names.h"
#include "core/player/player.h"
#include "core/states/state_records.h"
#include "heroes/bag/bag_prop.h"
#include "heroes/bag/proxy_bag.h"

namespace heroes {

using core::Item;

Bag::Bag(core::GameManager& game, ui::SLUIMaker& maker, PropMsgBox& box)
    : GoodsPage(game, maker, box, core::STAGE_BAG, core::ModuleConfige::bag,
                "res/cfg/configBag.cfg", 0) {}

int& Bag::tab() { return GetStateItem<core::StateBag>().tebType; }

// By their numbers: "prop4" stands before "prop12".
std::vector<Item> Bag::ItemsOf(bool drugs) const {
  std::vector<Item> items = game.player.items.all();
  std::erase_if(items, [&](const Item& item) {
    const Value& type = game.tables.item(item.id);
    return !type.isRecord() || (type["type"].toInt() == 1) != drugs;
  });
  std::ranges::stable_sort(items, {}, [](const Item& item) {
    return std::pair(Value(base::ReplaceFirst(item.id, "prop", "")).toInt(), item.count);
  });
  return items;
}

// ---- Cells

// Few cells are shown large. The last row is filled up with locked ones; one is always there.
void Bag::Fill(bool fromTop) {
  constexpr int kMany = 16;
  constexpr double kLarge = 1.33;
  items_ = ItemsOf(tab() != MATERIALS);
  const int usual = game.tables.pubinfo()["chushiPropNum"][tab()].toInt();
  open_ = std::max(usual + game.player.items.cells(tab()), 0);
  const int columns = open_ < kMany ? 4 : 5;
  scale_ = open_ < kMany ? kLarge : 1;
  list_->Show(GridOf(columns, scale_), open_ + columns - open_ % columns, fromTop);
}

const Item* Bag::ItemAt(int index) const {
  const bool has = index < open_ && index < int(items_.size());
  return has ? &items_[std::size_t(index)] : nullptr;
}

Ref<Node> Bag::MakeCell() { return MakeRef<BagProp>(maker_); }

void Bag::FillCell(Node& cell, int index) {
  cell.SetScale(scale_);
  const Item* item = ItemAt(index);
  const int picture = item ? game.tables.item(item->id)["picID"].toInt() : 0;
  static_cast<BagProp&>(cell).Show(picture, item ? item->count : 0, index >= open_);
}

// ---- What a tap means

void Bag::Choose(int index) {
  if (index >= open_) return OpenCell(index);
  const Item* item = ItemAt(index);
  item ? ShowItem(*item) : AddMsg(game.configuration.text("bag", "bagNoProp"));
}

void Bag::ShowItem(const Item& item) {
  const Value& type = game.tables.item(item.id);
  const bool canUse = type["canUse"].toInt() == 1;
  std::vector<PropMsgBox::Button> buttons = {{YELLOW_BUTTON, THROW_TEXT}};
  if (canUse) buttons.insert(buttons.begin(), {RED_BUTTON, USE_TEXT});
  const auto answer = [this, item, canUse](int button, int count) {
    if (button < 0) return;
    const bool uses = canUse && button == 0;
    uses ? GetProxy<ProxyBag>()->useProp(item.key, count) : AskToThrow(item, count);
  };
  box_->showMsg({.name = type["name"].textOr(""),
                 .showPic = PropPicUrl(type["picID"].toInt()),
                 .info = type["info"].textOr(""),
                 .buts = std::move(buttons),
                 .maxNum = item.count,
                 .callBack = {this, answer}});
}

void Bag::AskToThrow(const Item& item, int count) {
  std::string question = game.configuration.text("bag", "bagThrow");
  question = base::ReplaceFirst(question, "@prop@", game.tables.item(item.id)["name"].textOr(""));
  question = base::ReplaceFirst(question, "@num@", std::to_string(count));
  const auto answer = [this, key = item.key, count](const core::MsgAnswer& given) {
    if (given.button == 0) GetProxy<ProxyBag>()->throwProp(key, count);
  };
  AddMsg({.info = question, .btns = {{"丢弃", "取消"}}, .callBackFun = opening.Guard(answer)});
}

// Only the first locked one. Who has not got the price hears from the server what is missing.
void Bag::OpenCell(int index) {
  if (index > open_) return AddMsg(game.configuration.text("bag", "bagCellLock"));
  const common::ItemPrice price =
      common::BagCellPrice(game.tables.pubinfo()["openPropNeed"], game.player.items.cells(tab()));
  const auto open = [this] { GetProxy<ProxyBag>()->openLockPropCell(tab()); };
  if (game.player.items.Count(price.id) < price.num) return open();
  std::string question = game.configuration.text("bag", "bagCellOpen");
  question = base::ReplaceFirst(question, "@prop@", game.tables.item(price.id)["name"].textOr(""));
  question = base::ReplaceFirst(question, "@num@", std::to_string(price.num));
  AddMsg({.info = question,
          .title = "提示",
          .btns = {{"确定", "取消"}},
          .callBackFun = opening.Guard([open](const core::MsgAnswer& answer) {
            if (answer.button == 0) open();
          })});
}

}  // namespace heroes
