#include "shell/dialog.h"

#include "core/actions/back_key.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "platform/app/application.h"
#include "ui/modules/modules.h"

namespace shell {

Dialog::Dialog(ui::SLUIMaker& maker, std::string description)
    : panel_(maker, *this, std::move(description)), maker_(maker) {
  panel_.onBuilt = {this, [this] {
                      HearBackKey();
                      OnBuilt();
                    }};
  panel_.onShown = {this, [this] {
                      HearTapBeside();
                      OnShown();
                    }};
  panel_.onHidden = {this, [this] {
                       OnHidden();
                       if (leaves_) Close();
                     }};
  panel_.onTouch = {this, &Dialog::OnTouch};
}

// What can be seen of it, wherever its items begin; game units.
ui::Rect Dialog::shownArea() const {
  const ui::ModuleRecord* module = maker_.modules.Find(moduleName());
  if (!module || !module->parent) return {};
  ui::Rect area;
  for (const auto& item : module->parent->children()) {
    if (item.get() != module->eventBack.get()) area = area.Union(item->Bounds());
  }
  const platform::app::Size scale = maker_.game.ground.app.surface.gameScale();
  return {area.x / scale.width, area.y / scale.height, area.width / scale.width,
          area.height / scale.height};
}

void Dialog::HearBackKey() {
  back_.Cancel();
  back_ = maker_.game.backKey.Over({this, &Dialog::OnBack});
}

void Dialog::HearTapBeside() {
  if (!tapBeside) return;
  maker_.SetContainClickCall(shownArea(), {this, [this](const base::Value&) { tapBeside(); }},
                             moduleName());
}

void Dialog::OnBack(base::Event& key) {
  if (cancelItem.empty() && !tapBeside) return;
  key.Stop();
  cancelItem.empty() ? tapBeside() : OnClick(cancelItem);
}

void Dialog::StopListening() {
  back_.Cancel();
  if (isOpen() && makerStands()) maker_.RemoveClickCall(moduleName());
}

void Dialog::Show() {
  if (!isOpen()) return;
  HearBackKey();
  panel_.Show();
}

void Dialog::Hide() {
  StopListening();
  panel_.Hide();
}

void Dialog::Close() {
  leaves_ = false;
  StopListening();
  panel_.Close();
}

void Dialog::Leave() {
  constexpr int kShows = 1;
  if (!isOpen() || maker_.GetModuleState(moduleName()) != kShows) return Close();
  leaves_ = true;
  Hide();
}

void Dialog::OnTouch(const ui::ItemTouch& touch) {
  if (leaves_) return;
  if (touch.type == ui::SLMouseEvent::TYPE_DOWN) OnPress(touch.key);
  if (touch.type == ui::SLMouseEvent::TYPE_CLICK) OnClick(touch.key);
}

std::string Dialog::TextOf(std::string_view key) const {
  return maker_.GetModuleInputTextVal(moduleName(), key);
}

bool Dialog::isVisible(std::string_view key) const {
  const auto item = maker_.GetItemByKey(moduleName(), key);
  return item && item->visible();
}

}  // namespace shell
