#include "shell/settings/game_set.h"

#include "base/properties/properties_builder.h"
#include "core/ground.h"
#include "core/states/state_records.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "shell/settings/proxy_game_set.h"
#include "ui/descriptions/sl_ui_config_manager.h"

namespace shell {

using base::Value;
using core::ModuleConfige::gameSet;
using namespace core::ConstGameSet;

namespace {

constexpr int kStickTopic = 4;        // of the help
constexpr double kNewsHeight = 120;  // of the window for the news; longer ones scroll

}  // namespace

GameSet::GameSet(core::GameManager& game, ui::SLUIMaker& maker, const Slots& slots)
    : BaseUi(game),
      maker_(maker),
      picker_(base::MakeRef<ValuePicker>(maker)),
      card_(base::MakeRef<PlayerCard>(maker, slots, UI_MAIN)) {
  picker_->changed = {this, &GameSet::ShowValue};
  card_->onBack = {this, &GameSet::SetUp};
}

const base::PropertyTable& GameSet::properties() const {
  static const base::PropertyTable table =
      base::PropertyTable::Of<GameSet>("GameSet", &Node::Properties())
          .Method<&GameSet::TweenEndCallback>("TweenEndCallback", base::kData);
  return table;
}

// ---- From opening to closing

void GameSet::init() {
  if (std::exchange(isOpen_, true)) return;
  const bool ofPlayer = GetStateItem<core::StateSet>().type != 0;
  AskForNews();
  maker_.MakeUIByLoadConfig(UI_MAIN, ofPlayer ? url1 : url, {}, {this, &GameSet::OnTouch}, this,
                            {this, &GameSet::SetUp});
  picker_->Start();
  card_->Start();
  game.ground.device.clicks.AddHandler({this, &GameSet::OnPress});
}

void GameSet::release() {
  if (!std::exchange(isOpen_, false)) return;
  game.ground.device.clicks.DltHandler({this, &GameSet::OnPress});
  card_->Release();
  picker_->Release();
  maker_.ReleaseSLModuleUI(UI_MAIN);
  maker_.descriptions.ReleaseModuleCfg(UI_MAIN);  // the next one may be the other page
  showTextInfo_.clear();
}

// Also after a dialog has changed the account.
void GameSet::SetUp() {
  curDevPerfomance_ = game.ground.device.equipment.GetDevicePerformance();
  for (int row = 0; row < int(SettingRows().size()); ++row) {
    const int value = SettingRows()[row].Get(game);
    Change(SettingRows()[row].text, "className", SettingRows()[row].names[value]);
    if (row == kQualityRow) ShowQuality(value);
  }
  Change("warningBubble", "visible", false);
  card_->Show();
  ShowNews();
}

void GameSet::TweenEndCallback(const std::string& name) {
  if (name == "start") FitNews();
  if (name != "close") return;
  DispatchEvent(gameSet, cmdGameSet, Value::Record({{"type", cmdTypeClose}}));
}

void GameSet::Change(std::string_view key, std::string_view property, const Value& value) {
  maker_.ResetItemShow(UI_MAIN, Value::Record({{"key", key}, {property, value}}));
}

void GameSet::OnTouch(const ui::ItemTouch& touch) {
  if (touch.type == ui::SLMouseEvent::TYPE_DOWN) {
    for (int row = 0; row < int(SettingRows().size()); ++row) {
      if (touch.key != SettingRows()[row].frame) continue;
      picker_->ShowControl(row, maker_.GetItemArea(UI_MAIN, touch.key, -1, true));
    }
  }
  if (touch.type != ui::SLMouseEvent::TYPE_CLICK || card_->Press(touch.key)) return;
  if (touch.key == "Btn_yaogan") ShowHelp(kStickTopic);
  if (touch.key != "close") return;
  picker_->CloseControl();
  const auto* description = maker_.GetModuleConfig(UI_MAIN);
  maker_.HideSLModuleUI(
      UI_MAIN, description ? description->data["hideConfig"]["hideTween"] : Value::None());
}

// ---- Settings

void GameSet::ShowValue(int row, int value) {
  if (row == kQualityRow) {
    ShowQuality(value);
    Change("warningBubble", "visible", value > curDevPerfomance_);
    if (value > curDevPerfomance_) return;
  }
  Change(SettingRows()[row].text, "className", SettingRows()[row].names[value]);
}

// More than the device can do has a mark of its own in place of the value.
void GameSet::ShowQuality(int tier) {
  const bool tooHigh = tier > curDevPerfomance_;
  Change("qualityWarningM", "visible", tooHigh && tier == device::DEVICE_NOMAL);
  Change("qualityWarning", "visible", tooHigh && tier == device::DEVICE_HIGH);
}

void GameSet::OnPress(const device::Click& click) {
  if (click.type == device::ClickManager::EvtBegin) Change("warningBubble", "visible", false);
}

// ---- News

void GameSet::AskForNews() {
  const auto take = [this](const std::string& text) {
    showTextInfo_ = text;
    ShowNews();
  };
  GetProxy<ProxyGameSet>(gameSet, proxyGameSet)->GetInformation({this, take});
}

void GameSet::ShowNews() {
  if (showTextInfo_.empty() || !maker_.GetItemByKey(UI_MAIN, "showText")) return;
  Change("showText", "text", showTextInfo_);
  Change("scroll_content", "resetScroll", true);
  FitNews();
}

void GameSet::FitNews() {
  const auto text = maker_.GetItemByKey(UI_MAIN, "showText");
  if (text) maker_.SetScrollState(UI_MAIN, "scroll_content", text->height() > kNewsHeight);
}

}  // namespace shell
