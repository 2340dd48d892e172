#include "heroes/shared/goods_page.h"

#include <algorithm>

#include "base/properties/properties_builder.h"
#include "core/ground.h"
#include "core/names.h"
#include "platform/app/application.h"
#include "ui/descriptions/sl_ui_config_manager.h"
#include "ui/widgets/base/rect_value.h"

namespace heroes {

using core::ModuleConfige::shell;

namespace {

constexpr Text kChanges[] = {core::ConstShell::cmdDataTypeChange,
                             core::ConstShell::cmdDataTypeDelete};
constexpr const char *kTabs = "MainSelectTab", *kList = "goods";

}  // namespace

GoodsPage::GoodsPage(core::GameManager& game, ui::SLUIMaker& maker, PropMsgBox& box, Text module,
                     const char* description, int helpTopic)
    : BaseUi(game),
      maker_(maker),
      box_(&box),
      module_(module),
      descriptionUrl_(description),
      helpTopic_(helpTopic) {}

const base::PropertyTable& GoodsPage::properties() const {
  static const base::PropertyTable table =
      base::PropertyTable::Of<GoodsPage>("GoodsPage", &Node::Properties())
          .Method<&GoodsPage::changeTabCallBack>("changeTabCallBack", base::kData)
          .Method<&GoodsPage::TweenEndCallback>("TweenEndCallback", base::kData);
  return table;
}

// ---- From opening to closing

void GoodsPage::init() {
  if (std::exchange(isOpen_, true)) return;
  for (const Text notice : kChanges) AddEventListener(shell, notice, {this, &GoodsPage::OnChange});
  maker_.MakeUIByLoadConfig(module_, descriptionUrl_, {}, {this, &GoodsPage::OnTouch}, this,
                            {this, &GoodsPage::OnBuilt});
}

void GoodsPage::OnBuilt() {
  list_ = MakeRef<ui::CellList>(maker_, module_, kList);
  list_->make = [this] { return MakeCell(); };
  list_->fill = [this](Node& cell, int index) { FillCell(cell, index); };
  list_->chosen = {this, &GoodsPage::Choose};
  const Value area = ui::ValueOf(maker_.GetItemArea(module_, kList));
  if (const auto tabs = maker_.GetItemByKey(module_, kTabs)) {
    tabs->SetProperty("tabItemBlinkAreas", Value::List({area, area}));
  }
  SelectTab(tab());
  Slide(true);
  GetConData({"propsCon", "pubinfo"}, {this, &GoodsPage::OnTables});
}

void GoodsPage::OnTables(const Value&, const Value& values) {
  if (!isOpen_) return;
  tables_ = values;
  GetUsrData({"2"}, {this, &GoodsPage::OnRecord});
}

void GoodsPage::OnRecord(const Value&, const Value& values) {
  record_ = values[0];
  Refresh(true);
}

void GoodsPage::release() {
  if (!std::exchange(isOpen_, false)) return;
  box_->hide();
  for (const Text notice : kChanges) {
    RemoveEventListener(shell, notice, {this, &GoodsPage::OnChange});
  }
  refreshing_.Clear();
  waits_ = false;
  if (list_) list_->Release();
  list_.reset();
  maker_.ReleaseSLModuleUI(module_);
  tables_ = record_ = Value();
}

// It comes from the right edge and leaves there, however wide it is.
void GoodsPage::Slide(bool in) {
  const auto area = maker_.GetModuleArea(module_);
  const double out = STAGEW(), there = out - (area ? area->width : 0);
  Value tween = Value::Record();  // the description is shared
  for (const auto& [key, value] : description()[in ? "showTween" : "hideTween"].entries()) {
    tween.Set(key, value);
  }
  tween.Set("config", Value::List({Value::List({"x", in ? out : there, in ? there : out})}));
  in ? maker_.ShowSLModuleUI(module_, tween) : maker_.HideSLModuleUI(module_, tween);
}

void GoodsPage::TweenEndCallback(const std::string& name) {
  if (name == "close" && isOpen_) Leave();
}

const Value& GoodsPage::description() const {
  const auto* entry = maker_.GetModuleConfig(module_);
  return entry ? entry->data : Value::None();
}

// ---- What it shows

void GoodsPage::Refresh(bool fromTop) {
  if (list_ && propsCon().isRecord() && record_.isRecord()) Fill(fromTop);
}

// Many changes may come with one reply; all of them show with the next frame.
void GoodsPage::OnChange(core::NoticeEvent& event) {
  const auto paths = event.body.items();
  const bool concerns = std::ranges::any_of(
      paths, [](const Value& path) { return path.text() == "2" || path.text().starts_with("2."); });
  if (!concerns || std::exchange(waits_, true)) return;
  const auto show = [this] {
    waits_ = false;
    Refresh(false);
  };
  refreshing_.Own(game.ground.app.time.frames.AfterFrames(0, {this, show}));
}

ui::CellList::Grid GoodsPage::GridOf(int columns, double scale) const {
  const Value& config = description()["listConfig"];
  const auto number = [&](const char* key) { return config[key].numberOr(0); };
  return {.columns = columns,
          .stepX = number("propW") * scale + number("propSpaceW"),
          .stepY = number("propH") * scale + number("propSpaceH"),
          .top = number("upOffsetY"),
          .bottom = number("downOffsetY"),
          .showWidth = number("showW"),
          .showHeight = number("showH")};
}

void GoodsPage::SelectTab(int index) {
  maker_.CallItemFun(module_, kTabs, "SetSelectTab", {index});
}

// ---- Fingers

void GoodsPage::changeTabCallBack(const std::string&, const std::string& name) {
  tab() = Value(name).toInt();
  Refresh(true);
}

void GoodsPage::OnTouch(const ui::ItemTouch& touch) {
  if (list_ && list_->OnTouch(touch)) return;
  if (touch.type != ui::SLMouseEvent::TYPE_CLICK) return;
  if (touch.key == "uiHelpBtn") ShowHelp(helpTopic_);
  if (touch.key == "close") Slide(false);
}

}  // namespace heroes
