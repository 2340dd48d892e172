#include "heroes/role/role_control_box.h"

#include <algorithm>

#include "core/game_manager.h"
#include "core/ground.h"

namespace heroes {

namespace {

constexpr int kNeeds = 4;

std::string Key(const char* item, int index) { return item + std::to_string(index); }

}  // namespace

RoleControlBox::RoleControlBox(ui::SLUIMaker& maker)
    : Dialog(maker, "RoleControlBox_", "res/cfg/configImproveEquipBox.cfg") {}

void RoleControlBox::show(Work work) {
  Close();
  work_ = std::move(work);
  Open();
}

void RoleControlBox::OnBuilt() {
  bar_ = MakeRef<FillBar>(maker_, "bar_exp", false);
  exp_ = LineAt({0, 0, 440, 36}, 28);
  bar_->Add(exp_);
  maker_.AddItemToModule(moduleName(), bar_, Value::Record({{"x", 197}, {"y", 82}}));
  Draw();
}

void RoleControlBox::refreshUI(Work work) {
  if (!isOpen()) return;
  work_ = std::move(work);
  if (maker_.GetItemByKey(moduleName(), "sureBtn")) Draw();
}

bool RoleControlBox::enough() const {
  return std::ranges::all_of(work_.props, &NeedProp::propEnough);
}

void RoleControlBox::Draw() {
  Set("title", "className", work_.title);
  Set("levelText", "text", work_.level > 0 ? "LV" + std::to_string(work_.level) : "");
  Set("introText", "text", work_.intro);
  const bool counts = work_.maxExp > 0;
  exp_->SetText(std::to_string(work_.exp) + "/" + std::to_string(work_.maxExp));
  bar_->SetVisible(counts);
  if (counts) bar_->SetRatio(double(work_.exp) / work_.maxExp);
  for (int i = 0; i < kNeeds; ++i) ShowNeed(i);
  const char* face = enough() ? "btn_r_120" : "btn_noneffect_120";
  Set("sureBtn", "upState", face);
  Set("sureBtn", "downState", enough() ? "btn_r_p_120" : face);
}

void RoleControlBox::ShowNeed(int index) {
  const bool has = index < int(work_.props.size());
  Set(Key("need_", index), "visible", has);
  if (!has) return;
  const NeedProp& need = work_.props[std::size_t(index)];
  Set(Key("icon_", index), "visible", need.url.empty());
  Set(Key("prop_", index), "visible", !need.url.empty());
  need.url.empty() ? Set(Key("icon_", index), "className", need.className)
                   : Set(Key("prop_", index), "url", need.url);
  Set(Key("num_", index), "text", std::to_string(need.num));
  Set(Key("lack_", index), "visible", !need.propEnough);
}

void RoleControlBox::OnClick(std::string_view key) {
  if (key == "cancelBtn") return hide();
  if (key != "sureBtn") return;
  if (work_.props.empty()) return hide();
  enough() ? sure() : maker_.game.AddMsg("材料不足，按住材料查看获取途径。");
}

void RoleControlBox::OnPress(std::string_view key) {
  for (int i = 0; i < int(work_.props.size()); ++i) {
    if (key != Key("frame_", i)) continue;
    device::ClickManager& clicks = maker_.game.ground.device.clicks;
    clicks.Init();
    clicks.AddHandler({this, &RoleControlBox::OnLift});
    const Rect area = maker_.GetItemArea(moduleName(), key, -1, true);
    maker_.game.ShowExplain(work_.props[std::size_t(i)].info, int(area.x), int(area.y));
  }
}

void RoleControlBox::OnLift(const device::Click& click) {
  if (click.type != device::ClickManager::EvtEnd) return;
  maker_.game.ground.device.clicks.DltHandler({this, &RoleControlBox::OnLift});
  maker_.game.HideExplain();
}

}  // namespace heroes
