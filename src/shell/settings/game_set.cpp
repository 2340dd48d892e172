#include "shell/settings/game_set.h"

#include "core/ground.h"
#include "core/states/state_records.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "shell/settings/proxy_game_set.h"
#include "ui/descriptions/sl_ui_config_manager.h"

namespace shell {

namespace {

constexpr int kStickTopic = 4;       // of the help
constexpr double kNewsHeight = 120;  // of the window for the news; longer ones scroll

}  // namespace

GameSet::GameSet(core::GameManager& game, ui::SLUIMaker& maker, const Slots& slots)
    : BaseUi(game),
      maker_(maker),
      picker_(base::MakeRef<ValuePicker>(maker)),
      card_(base::MakeRef<PlayerCard>(maker, slots)) {
  picker_->changed = {this, &GameSet::ShowValue};
  card_->onBack = {this, &GameSet::SetUp};
}

// ---- From opening to closing

void GameSet::init() {
  const bool ofPlayer = GetStateItem<core::StateSet>().type != 0;
  AskForNews();
  page_ = base::MakeRef<ui::Panel>(maker_, *this, ofPlayer ? url1 : url, UI_MAIN);
  page_->onBuilt = {this, &GameSet::SetUp};
  page_->onShown = {this, &GameSet::FitNews};
  page_->onTouch = {this, &GameSet::OnTouch};
  picker_->Start();
  card_->Start(page_);
  page_->Open();
  game.ground.device.clicks.AddHandler({this, &GameSet::OnPress});
}

void GameSet::release() {
  game.ground.device.clicks.DltHandler({this, &GameSet::OnPress});
  card_->Release();
  picker_->Release();
  page_->Close();
  maker_.descriptions.ReleaseModuleCfg(UI_MAIN);  // the next one may be the other page
  showTextInfo_.clear();
  GetStateItem<core::StateSet>().closeToOpenModule = -1;  // the back key has not read it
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

void GameSet::Leave(core::GameManager& game) {
  const int back = std::exchange(game.facade.GetStateItem<core::StateSet>().closeToOpenModule, -1);
  game.facade.SetState(back == -1 ? core::STATE_HOUSE : back);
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
  page_->onHidden = [this] { Leave(game); };  // a dialog in its place hides it, too
  page_->Hide();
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
  GetProxy<ProxyGameSet>()->GetInformation(opening.Guard(take));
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
