#include "heroes/bag/bag.h"

#include <algorithm>

#include "base/text/text.h"
#include "common/rules/hero_formulas.h"
#include "common/rules/prices.h"
#include "core/names.h"
#include "core/states/state_records.h"
#include "heroes/bag/bag_prop.h"

namespace heroes {

using namespace core::ConstBag;

namespace {

// The items of a player that belong to this tab, by their numbers.
std::vector<PropData> PropsOf(const Value& items, const Value& propsCon, bool drugs) {
  std::vector<PropData> props;
  for (const auto& [key, item] : items.entries()) {
    const std::string pid = item["id"].toText();
    const Value& config = propsCon[pid];
    const int num = item["num"].toInt();
    if (num <= 0 || !config.isRecord() || (config["type"].toInt() == 1) != drugs) continue;
    props.push_back({.id = Value(base::ReplaceFirst(pid, "prop", "")).toInt(),
                     .pid = pid,
                     .num = num,
                     .key = std::string(key),
                     .picID = config["picID"].toInt(),
                     .canUse = config["canUse"].toInt() == 1});
  }
  std::ranges::stable_sort(props, {}, [](const PropData& prop) {
    return std::pair(prop.id, prop.num);
  });
  return props;
}

}  // namespace

Bag::Bag(core::GameManager& game, ui::SLUIMaker& maker, PropMsgBox& box)
    : GoodsPage(game, maker, box, core::ModuleConfige::bag, "res/cfg/configBag.cfg", 0) {}

int& Bag::tab() { return GetStateItem<core::StateBag>().tebType; }

void Bag::Leave() {
  GetStateItem<core::StateBag>().clearStyle();
  Send(cmdClose, {});
}

void Bag::Send(Text type, std::initializer_list<std::pair<std::string_view, Value>> body) {
  Value order = Value::Record(body);
  order.Set("type", type);
  DispatchEvent(core::ModuleConfige::bag, cmdBag, order);
}

// ---- Cells

int Bag::opened() { return items()["chushiPropNum"][tab()].toInt(); }

// Few cells are shown large. The last row is filled up with locked ones; one is always there.
void Bag::Fill(bool fromTop) {
  constexpr int kMany = 16;
  constexpr double kLarge = 1.33;
  props_ = PropsOf(items()["props"], propsCon(), tab() != MATERIALS);
  open_ = std::max(pubinfo()["chushiPropNum"][tab()].toInt() + opened(), 0);
  const int columns = open_ < kMany ? 4 : 5;
  scale_ = open_ < kMany ? kLarge : 1;
  list_->Show(GridOf(columns, scale_), open_ + columns - open_ % columns, fromTop);
}

const PropData* Bag::PropAt(int index) const {
  const bool has = index < open_ && index < int(props_.size());
  return has ? &props_[std::size_t(index)] : nullptr;
}

Ref<Node> Bag::MakeCell() { return MakeRef<BagProp>(maker_); }

void Bag::FillCell(Node& cell, int index) {
  cell.SetScale(scale_);
  static_cast<BagProp&>(cell).Show(PropAt(index), index >= open_);
}

// ---- What a tap means

void Bag::Choose(int index) {
  if (index >= open_) return OpenCell(index);
  const PropData* prop = PropAt(index);
  prop ? ShowProp(*prop) : AddMsg(game.configuration.text("bag", "bagNoProp"));
}

void Bag::ShowProp(const PropData& prop) {
  const Value& config = propsCon()[prop.pid];
  std::vector<PropMsgBox::Button> buttons = {{YELLOW_BUTTON, THROW_TEXT}};
  if (prop.canUse) buttons.insert(buttons.begin(), {RED_BUTTON, USE_TEXT});
  const auto answer = [this, key = prop.key, canUse = prop.canUse,
                       name = config["name"].textOr("")](int button, int num) {
    if (button < 0) return;
    if (!canUse || button != 0) return AskToThrow(key, name, num);
    Send(useBagProp, {{"id", key}, {"num", num}});
  };
  box_->showMsg({.name = config["name"].textOr(""),
                 .showPic = PropPicUrl(prop.picID),
                 .info = config["info"].textOr(""),
                 .buts = std::move(buttons),
                 .maxNum = prop.num,
                 .callBack = {this, answer}});
}

void Bag::AskToThrow(const std::string& key, const std::string& name, int num) {
  std::string question = game.configuration.text("bag", "bagThrow");
  question = base::ReplaceFirst(question, "@prop@", name);
  question = base::ReplaceFirst(question, "@num@", std::to_string(num));
  const auto answer = [this, key, num](const core::MsgAnswer& given) {
    if (given.button == 0 && isOpen()) Send(throwBagProp, {{"id", key}, {"num", num}});
  };
  AddMsg({.info = question, .btns = {{"丢弃", "取消"}}, .callBackFun = {this, answer}});
}

// Only the first locked one. Who has not got the price hears from the server what is missing.
void Bag::OpenCell(int index) {
  if (index > open_) return AddMsg(game.configuration.text("bag", "bagCellLock"));
  const common::ItemPrice price = common::BagCellPrice(pubinfo()["openPropNeed"], opened());
  const auto open = [this] { Send(openBagCell, {{"tabIndex", tab()}}); };
  if (common::GetPropsNum(price.id, items()["props"]) < price.num) return open();
  std::string question = game.configuration.text("bag", "bagCellOpen");
  question = base::ReplaceFirst(question, "@prop@", propsCon()[price.id]["name"].textOr(""));
  question = base::ReplaceFirst(question, "@num@", std::to_string(price.num));
  AddMsg({.info = question,
          .title = "提示",
          .btns = {{"确定", "取消"}},
          .callBackFun = {this, [this, open](const core::MsgAnswer& answer) {
                            if (answer.button == 0 && isOpen()) open();
                          }}});
}

}  // namespace heroes
