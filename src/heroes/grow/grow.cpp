#include "heroes/grow/grow.h"

#include <algorithm>
#include <cmath>

#include "base/properties/properties_builder.h"
#include "base/text/text.h"
#include "common/rules/hero_formulas.h"
#include "core/ground.h"
#include "core/names.h"
#include "core/states/state_records.h"
#include "device/device.h"
#include "heroes/shared/guide_step.h"
#include "hub/data/role_vo.h"
#include "hub/safe_house.h"

namespace heroes {

using namespace core::ConstGrow;
using core::ConstShell::cmdDataTypeChange;
using core::ModuleConfige::grow, core::ModuleConfige::shell;
using platform::draw2d::ColourMatrix;

namespace {

constexpr const char* kUrl = "res/cfg/configAwake.cfg";
constexpr const char *kCells = "scroll_s", *kCell = "kuang";

std::string PercentText(double percent) {
  return base::NumberToText(std::round(percent * 10) / 10) + "%";
}

}  // namespace

Grow::Grow(core::GameManager& game, ui::SLUIMaker& maker) : BaseUi(game), maker_(maker) {}

const base::PropertyTable& Grow::properties() const {
  static const base::PropertyTable table =
      base::PropertyTable::Of<Grow>("Grow", &Node::Properties())
          .Method<&Grow::TweenCallBackFun>("TweenCallBackFun", base::kData);
  return table;
}

// ---- From opening to closing

void Grow::init() {
  if (std::exchange(isOpen_, true)) return;
  roleId_ = GetStateItem<core::StateGrow>().roleId;
  isFirst_ = true;
  percent_ = shown_ = 0;
  AddEventListener(shell, cmdDataTypeChange, {this, &Grow::OnChange});
  GetConData({"roleCon", "propsCon"}, {this, &Grow::OnTables});
}

void Grow::OnTables(const Value&, const Value& values) {
  if (!isOpen_) return;
  roleCon_ = values[0];
  propsCon_ = values[1];
  GetUsrData({"1", "2"}, {this, &Grow::OnRecord});
}

void Grow::OnRecord(const Value&, const Value& values) {
  if (!isOpen_ || std::exchange(hasData_, true)) return;
  roles_ = values[0];
  items_ = values[1];
  if (!isOnShow()) return;
  device::ClickManager& clicks = game.ground.device.clicks;
  clicks.Init();
  clicks.AddHandler({this, &Grow::OnFinger});
  maker_.MakeUIByLoadConfig(std::string(grow), kUrl, {}, {this, &Grow::OnTouch}, this,
                            {this, &Grow::OnBuilt});
}

// The lantern opens where the hub's hero stands: it has to be his.
bool Grow::isOnShow() {
  const auto hub = hub::SafeHouse::Of(game);
  const Value shown = hub ? hub->RoleStateObject() : Value();
  if (!shown.isRecord()) {
    Leave();
    return false;
  }
  const std::string name = shown["name"].textOr(""), wanted = type()["name"].textOr("");
  if (name == wanted) return true;
  AddMsg({.info = "当前是" + name + "，请切换到" + wanted + "唤醒吧！",
          .callBackFun = {this, [this](const core::MsgAnswer&) { Leave(); }}});
  return false;
}

void Grow::OnBuilt() {
  info_ = MakeRef<PropInfo>(maker_);
  maker_.AddItemToModule(grow, info_, Value::Record({{"x", 245}, {"y", 0}}));
  refresh();
}

void Grow::TweenCallBackFun() {
  stands_ = true;
  PointForGuide();
}

void Grow::Leave() {
  if (isOpen_) Send(cmdTypeClose);
}

void Grow::release() {
  if (!std::exchange(isOpen_, false)) return;
  RemoveEventListener(shell, cmdDataTypeChange, {this, &Grow::OnChange});
  game.ground.device.clicks.DltHandler({this, &Grow::OnFinger});
  counts_.Cancel();
  refreshing_.Cancel();
  hasData_ = stands_ = false;
  cells_.clear();
  info_.reset();
  maker_.ReleaseSLModuleUI(grow);
  roleCon_ = propsCon_ = roles_ = items_ = Value();
}

void Grow::Send(Text type, std::initializer_list<std::pair<std::string_view, Value>> body) {
  Value order = Value::Record(body);
  order.Set("type", type);
  DispatchEvent(grow, cmdGrow, order);
}

// ---- What it shows

void Grow::Set(std::string_view key,
               std::initializer_list<std::pair<std::string_view, Value>> changes) {
  Value change = Value::Record(changes);
  change.Set("key", key);
  maker_.ResetItemShow(grow, change);
}

// Many changes may come with one reply; all of them show with the next frame.
void Grow::OnChange(core::NoticeEvent& event) {
  const auto concerns = [](const Value& path) {
    return path.text().starts_with("1") || path.text().starts_with("2");
  };
  if (refreshing_.active() || std::ranges::none_of(event.body.items(), concerns)) return;
  refreshing_ = game.ground.app.time.frames.AfterFrames(0, {this, &Grow::refresh});
}

void Grow::refresh() {
  if (!info_) return;
  const auto hero = MakeRef<hub::RoleVo>();
  hero->parseBaseRole(type());
  heroKey_.clear();
  for (const auto& [key, own] : roles_["roles"].entries()) {
    if (own["id"].toInt() != hero->id || !heroKey_.empty()) continue;
    heroKey_ = key;
    hero->parseOpenRole(own);
  }
  if (hero->state == hub::RoleVo::kAwake) return Leave();
  ShowPercent(std::isfinite(hero->GrowPer()) ? hero->GrowPer() : 0);
  const bool unlocks = percent_ >= 100;
  std::string title = game.configuration.text("grow", "title");
  title = base::ReplaceFirst(title, "@roleName@", hero->name);
  Set("title", {{"text", base::ReplaceFirst(title, "@type@", unlocks ? "解锁" : "唤醒")}});
  if (unlocks) Set("awakeText", {{"className", "unlock"}});
  ShowNeeds();
  PointForGuide();
}

// What has been gained flies in, and the percentage counts up to it.
void Grow::ShowPercent(double percent) {
  const double before = std::exchange(percent_, percent);
  const bool reached = percent >= 100 && (isFirst_ || before < 100);
  if (reached) game.Heartbeat();
  if (std::exchange(isFirst_, false)) {
    shown_ = percent;
    return Set("percent", {{"text", PercentText(percent)}});
  }
  if (percent == before) return;
  if (reached) PlaySound("res/sound/awakeok.mp3");
  maker_.AddItemToModule(grow, MakeRef<FlyObj>(maker_, "+" + PercentText(percent - before)),
                         Value::Record({{"x", 436}, {"y", 260}}));
  if (!counts_.active()) {
    counts_ = game.ground.app.time.frames.EveryFrame({this, &Grow::Count});
  }
}

void Grow::Count() {
  shown_ = std::min(shown_ + 1, percent_);
  if (shown_ == percent_) counts_.Cancel();
  Set("percent", {{"text", PercentText(shown_)}});
}

void Grow::ShowNeeds() {
  constexpr int kStep = 120, kGap = 20, kPanel = 620;
  const Value wanted = needs();
  Set(kCells, {{"x", (kPanel + kGap - kStep * int(wanted.size())) / 2}});
  while (cells_.size() > wanted.size()) {
    cells_.pop_back();
    maker_.RemoveItemFromModule(grow, kCell + std::to_string(cells_.size()));
  }
  enough_ = true;
  for (int i = 0; i < int(wanted.size()); ++i) {
    if (i == int(cells_.size())) {
      cells_.push_back(MakeRef<imageIcon>(maker_));
      const std::string key = kCell + std::to_string(i);
      maker_.AddItemToModule(grow, cells_.back(),
                             Value::Record({{"key", key}, {"x", kStep * i}, {"event", 1}}), kCells);
    }
    const std::string id = wanted[i]["id"].textOr("");
    const int num = wanted[i]["num"].toInt();
    const bool has = common::GetPropsNum(id, items_["props"]) >= num;
    cells_[std::size_t(i)]->Show(PropPicUrl(propsCon_[id]["picID"].toInt()), num, has);
    enough_ &= has;
  }
  const char* face = enough_ ? "btn_r_120" : "btn_noneffect_120";
  Set("Btn_awake", {{"upState", face}, {"downState", enough_ ? "btn_r_p_120" : face}});
  if (const auto word = maker_.GetItemByKey(grow, "awakeText")) {
    word->SetFilter(enough_ ? std::nullopt : std::optional(ColourMatrix::Grey()));
  }
}

void Grow::PointForGuide() {
  if (!stands_ || !info_) return;
  const auto areaOf = [this](const std::string& key) -> std::optional<Rect> {
    return maker_.GetItemArea(grow, key, -1, true);
  };
  const auto clicked = [this](const std::string& key) {
    Act(key);
    ClickResult(key, true);
  };
  PointAt(game, GetStateItem<core::StateGrow>().guideCfg, areaOf, {this, clicked});
}

// ---- What the player does

void Grow::OnTouch(const ui::ItemTouch& touch) {
  if (!info_) return;
  if (touch.type == ui::SLMouseEvent::TYPE_CLICK) return Act(std::string(touch.key));
  if (touch.type != ui::SLMouseEvent::TYPE_DOWN || !touch.key.starts_with(kCell)) return;
  const int cell = Value(touch.key.substr(std::string_view(kCell).size())).toInt();
  info_->Show(propsCon_[needs()[cell]["id"].textOr("")]["info"].textOr(""));
}

void Grow::OnFinger(const device::Click& click) {
  if (click.type == device::ClickManager::EvtEnd && info_) info_->Hide();
}

void Grow::Act(const std::string& key) {
  if (key == "Btn_cancel") return Leave();
  if (key != "Btn_awake") return;
  if (!enough_) return AddMsg(game.configuration.text("grow", "propNoEnough"));
  if (percent_ >= 100) return Send(cmdTypeUnlock, {{"roleId", heroKey_}});
  Send(cmdTypeAwake, {{"roleId", heroKey_}, {"id", type()["id"]}});
}

}  // namespace heroes
