/*
 * Runs one dialog with two faces: the work, with its costs and experience bar, and the gains of a
 * level just reached. gains_ decides which face Draw shows and what the red button does. show
 * opens it with fresh work, refreshUI replaces the work and lets the bar run, ShowLevelup switches
 * to the gains, and hide clears both the run and the gains. The bar exists only from OnBuilt to
 * hide, so work that arrives earlier is kept and drawn once the box is built.
 */
#include "heroes/role/role_control_box.h"

#include <algorithm>
#include <ranges>

#include "core/game_manager.h"
#include "core/ground.h"
#include "device/device.h"
#include "device/sound/sound_manager.h"
#include "heroes/shared/parts.h"
#include "platform/app/application.h"

namespace heroes {

using platform::draw2d::ColourMatrix;

namespace {

constexpr int kNeeds = 4;
constexpr int kRunning = 30;  // frames
constexpr const char* kBar = "expBar";

}  // namespace

RoleControlBox::RoleControlBox(ui::SLUIMaker& maker)
    : Dialog(maker, "res/cfg/configImproveEquipBox.cfg"),
      ring_(maker, "res/nomalRes/dress/progressBar.pex", "circleW") {}

// ---- From opening to closing

void RoleControlBox::show(Work work) {
  // Drops the gains, run and bar of an earlier opening, so that the box begins with the work face.
  hide();
  work_ = std::move(work);
  Open();
}

void RoleControlBox::OnBuilt() {
  bar_ = MakeRef<ExperienceBar>(maker_, 28);
  maker_.AddItemToModule(moduleName(), bar_, Value::Record({{"key", kBar}, {"x", 197}, {"y", 82}}));
  Draw();
}

void RoleControlBox::OnShown() {
  // Set before the callback, so that whoever hears shown can already ask getKeyArea.
  stands_ = true;
  shown();
}

void RoleControlBox::refreshUI(Work work) {
  // While gains are up new work is dropped, not stored; the next show has to bring it.
  if (!isOpen() || gains_) return;
  const int former = work_.exp.has;
  // Experience can be compared only within one level. Going from 20 to 50 of 100 runs the bar; a
  // new level, a loss or a level without needs is just drawn.
  const bool grows = work.level == work_.level && work.exp.has > former && work.exp.needs > 0;
  work_ = std::move(work);
  if (!bar_) return;
  Draw();
  if (grows) RunFrom(former);
}

void RoleControlBox::ShowLevelup(LevelGains gains) {
  if (!isOpen()) return;
  StopRun();
  gains_ = gains;
  if (bar_) Draw();
}

void RoleControlBox::hide() {
  StopRun();
  gains_.reset();
  stands_ = false;
  bar_.reset();
  Close();
}

// ---- What it shows

// What has no place in the box is not asked for.
bool RoleControlBox::enough() const {
  // An empty list counts as enough, which keeps the button live for full work, where nothing is
  // asked.
  return std::ranges::all_of(work_.props | std::views::take(kNeeds), &NeedProp::propEnough);
}

void RoleControlBox::Draw() {
  constexpr int kTop = 84, kUnderBar = 184;
  const bool works = !gains_;
  // Follows the button in sight: cancelBtn is hidden while gains are shown.
  cancelItem = works ? "cancelBtn" : "sureBtn";
  Set("work", "visible", works);
  Set("levelup", "visible", !works);
  bar_->SetVisible(works && work_.exp.needs > 0);
  for (const char* key : {"cancelBtn", "cancel_word"}) {
    Set(key, "visible", works && !work_.isFull);
  }
  if (!works) return ShowGains();
  Set("title", "className", work_.title);
  Set("levelText", "text", work_.level > 0 ? Key("LV", work_.level) : "");
  Set("introText", "text", work_.intro);
  // Without a bar the text moves up into its place.
  Set("introText", "y", work_.exp.needs > 0 ? kUnderBar : kTop);
  bar_->Show(work_.exp.has, work_.exp.needs);
  Set("propContain", "visible", !work_.props.empty());
  for (int i = 0; i < kNeeds; ++i) ShowNeed(i);
  ShowSure(enough(), work_.isFull ? "确定" : "improve_80");
}

void RoleControlBox::ShowSure(bool live, const char* word) {
  const char* face = live ? "btn_r_120" : "btn_noneffect_120";
  Set("sureBtn", "upState", face);
  Set("sureBtn", "downState", live ? "btn_r_p_120" : face);
  Set("sure_word", "className", word);
  if (const auto item = maker_.GetItemByKey(moduleName(), "sure_word")) {
    item->SetFilter(live ? std::nullopt : std::optional(ColourMatrix::Grey()));
  }
}

void RoleControlBox::ShowNeed(int index) {
  const bool has = index < int(work_.props.size());
  Set(Key("need_", index), "visible", has);
  if (!has) return;
  const NeedProp& need = work_.props[std::size_t(index)];
  Set(Key("icon_", index), "visible", need.url.empty());
  Set(Key("prop_", index), "visible", !need.url.empty());
  // Items come with a url and use the prop_ picture; gold, diamonds and souls have only a
  // className and use icon_.
  need.url.empty() ? Set(Key("icon_", index), "className", need.className)
                   : Set(Key("prop_", index), "url", need.url);
  Set(Key("num_", index), "text", std::to_string(need.num));
  Set(Key("lack_", index), "visible", !need.propEnough);
}

// What stays as it was is faint.
void RoleControlBox::ShowGains() {
  constexpr double kFaint = 0.45;
  Set("title", "className", "clothesLevelup");
  // The level in the gains is already the shown one: a reached LV 5 stands on the right, LV 4 on
  // the left.
  Set("roleLevelTextL", "text", Key("LV", gains_->level - 1));
  Set("roleLevelTextR", "text", Key("LV", gains_->level));
  const auto show = [&](const std::string& key, int gain) {
    Set(key, "text", Key("+", gain));
    Set(key, "alpha", gain > 0 ? 1 : kFaint);
  };
  for (int i = 0; i < int(kProperties.size()); ++i) {
    show(Key("clothing_", i), gains_->clothing[std::size_t(i)]);
    show(Key("hero_", i), gains_->hero[std::size_t(i)]);
  }
  ShowSure(true, "确定");
}

// ---- The bar runs

void RoleControlBox::RunFrom(int former) {
  StopRun();
  runsFrom_ = former;
  frame_ = 0;
  run_ = maker_.game.ground.app.time.frames.EveryFrame({this, &RoleControlBox::OnFrame});
  sound_ = maker_.game.ground.device.sounds.PlaySound("CSou_expUp");
  // Draw has just set the bar to its final length; frame 0 is drawn here at once to put it back to
  // the former one.
  OnFrame();
}

// Sparks fly from its end.
void RoleControlBox::OnFrame() {
  const double part = double(frame_) / kRunning;
  bar_->ShowFill(runsFrom_ + (work_.exp.has - runsFrom_) * part, work_.exp.needs);
  const Rect area = maker_.GetItemArea(moduleName(), kBar, -1, true);
  // end() is measured in the bar's own width and has to be scaled to the area: end 100 of width
  // 200 in an area 300 wide lies 150 from its left edge.
  const platform::draw2d::Point end{area.x + bar_->end() * area.width / bar_->width(),
                                    area.y + area.height / 2};
  frame_ == 0 ? ring_.playPartical(end) : ring_.MoveTo(end);
  // Frame 30 is still drawn, with part 1, before the run is cancelled. The ring and the sound's
  // key are left for StopRun.
  if (frame_++ == kRunning) run_.Cancel();
}

void RoleControlBox::StopRun() {
  run_.Cancel();
  ring_.Stop();
  // The key is emptied as it is used, so a second StopRun does not stop the sound again.
  if (!sound_.empty()) maker_.game.ground.device.sounds.StopSound(std::exchange(sound_, ""));
}

// ---- What the player does

void RoleControlBox::OnClick(std::string_view key) {
  if (key == "cancelBtn") return hide();
  if (key != "sureBtn") return;
  if (gains_) {
    // Closed before the callback, so that the callback may open the box anew without having it
    // shut behind it.
    hide();
    return callBackFun();
  }
  if (work_.isFull) return hide();
  enough() ? sure() : maker_.game.AddMsg("材料不足，按住材料查看获取途径。");
}

void RoleControlBox::OnPress(std::string_view key) {
  for (int i = 0; i < int(work_.props.size()); ++i) {
    // need_, frame_ and props share one index, so the frame pressed tells which explanation to
    // show.
    if (key != Key("frame_", i)) continue;
    device::ClickManager& clicks = maker_.game.ground.device.clicks;
    clicks.Init();
    clicks.AddHandler({this, &RoleControlBox::OnLift});
    const Rect area = maker_.GetItemArea(moduleName(), key, -1, true);
    maker_.game.ShowExplain(work_.props[std::size_t(i)].info, int(area.x), int(area.y));
  }
}

void RoleControlBox::OnLift(const device::Click& click) {
  // Other finger events leave the explanation up; only lifting removes it, and the handler with
  // it.
  if (click.type != device::ClickManager::EvtEnd) return;
  maker_.game.ground.device.clicks.DltHandler({this, &RoleControlBox::OnLift});
  maker_.game.HideExplain();
}

std::optional<Rect> RoleControlBox::getKeyArea(std::string_view key) const {
  if (!stands_) return {};
  return maker_.GetItemArea(moduleName(), key, -1, true);
}

}  // namespace heroes
