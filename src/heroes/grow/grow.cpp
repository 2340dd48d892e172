#include "heroes/grow/grow.h"

#include <algorithm>
#include <cmath>

#include "base/text/text.h"
#include "core/ground.h"
#include "core/names.h"
#include "core/player/player.h"
#include "core/states/state_records.h"
#include "device/device.h"
#include "heroes/grow/proxy_grow.h"
#include "hub/safe_house.h"
#include "ui/widgets/base/guide_step.h"

namespace heroes {

using core::Player;
using core::ModuleConfige::grow;
using platform::draw2d::ColourMatrix;

namespace {

constexpr const char* kUrl = "res/cfg/configAwake.cfg";
constexpr const char *kCells = "scroll_s", *kCell = "kuang";

std::string PercentText(double percent) {
  return base::NumberToText(std::round(percent * 10) / 10) + "%";
}

// How far he is on his way, in per cent with one decimal.
double PercentOf(const core::Hero& hero, const Value& type) {
  const double all = type["growMax"].numberOr(0);
  return all > 0 ? std::round(hero.grown / all * 1000) / 10 : 0;
}

}  // namespace

Grow::Grow(core::GameManager& game, ui::SLUIMaker& maker)
    : BaseUi(game), maker_(maker), panel_(maker, *this, kUrl, std::string(grow)) {
  panel_.onBuilt = {this, &Grow::OnBuilt};
  panel_.onTouch = {this, &Grow::OnTouch};
  panel_.onShown = [this] {
    stands_ = true;
    PointForGuide();
  };
}

// ---- From opening to closing

void Grow::init() {
  roleId_ = GetStateItem<core::StateGrow>().roleId;
  isFirst_ = true;
  percent_ = shown_ = 0;
  const auto hub = hub::SafeHouse::Of(game);
  hub ? hub->WhenBuilt(opening.Guard([this] { Open(); })) : Open();
}

void Grow::Open() {
  if (!isOnShow()) return;
  opening.Own(game.player.Listen(Player::kHeroes | Player::kItems, {this, &Grow::refresh}));
  device::ClickManager& clicks = game.ground.device.clicks;
  clicks.Init();
  clicks.AddHandler({this, &Grow::OnFinger});
  panel_.Open();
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
          .callBackFun = opening.Guard([this](const core::MsgAnswer&) { Leave(); })});
  return false;
}

void Grow::OnBuilt() {
  info_ = MakeRef<PropInfo>(maker_);
  maker_.AddItemToModule(grow, info_, Value::Record({{"x", 245}, {"y", 0}}));
  refresh();
}

void Grow::release() {
  game.ground.device.clicks.DltHandler({this, &Grow::OnFinger});
  counts_.Cancel();
  stands_ = false;
  cells_.clear();
  info_.reset();
  panel_.Close();
}

// ---- What it shows

void Grow::refresh() {
  if (!info_) return;
  const core::Hero hero = game.player.heroes.OfType(roleId_);
  if (hero.isAwake()) return Leave();
  ShowPercent(PercentOf(hero, type()));
  const bool unlocks = percent_ >= 100;
  std::string title = game.configuration.text("grow", "title");
  title = base::ReplaceFirst(title, "@roleName@", type()["name"].textOr(""));
  panel_.Set("title", {{"text", base::ReplaceFirst(title, "@type@", unlocks ? "解锁" : "唤醒")}});
  if (unlocks) panel_.Set("awakeText", {{"className", "unlock"}});
  ShowWish(hero);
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
    return panel_.Set("percent", {{"text", PercentText(percent)}});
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
  panel_.Set("percent", {{"text", PercentText(shown_)}});
}

// The sleeper says what is still missing, and that a bell comes last.
void Grow::ShowWish(const core::Hero& hero) {
  constexpr int kEachTime = 20;  // of what he has to grow
  const int missing = type()["growMax"].toInt() - hero.grown;
  const int times = (missing + kEachTime - 1) / kEachTime;
  const std::string wish = game.configuration.text("grow", missing > 0 ? "wants" : "wakes");
  panel_.Set("wish", {{"text", base::ReplaceFirst(wish, "@times@", std::to_string(times))}});
  const std::string bell = type()["unlockProp"][0]["id"].textOr("");
  panel_.Set("wishBell", {{"url", PropPicUrl(game.tables.item(bell)["picID"].toInt())}});
  for (const char* key : {"wishBack", "wishTail", "wishBell"}) {
    panel_.Set(key, {{"visible", !wish.empty()}});
  }
}

void Grow::ShowNeeds() {
  constexpr int kStep = 120, kGap = 20, kPanel = 620;
  const Value wanted = needs();
  const double wide = kStep * int(wanted.size()) - kGap;
  const double scale = std::min((kPanel - kGap) / std::max(wide, 1.0), 1.0);  // many are smaller
  panel_.Set(kCells, {{"x", (kPanel - wide * scale) / 2}, {"scaleX", scale}, {"scaleY", scale}});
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
    const bool has = game.player.items.Count(id) >= num;
    cells_[std::size_t(i)]->Show(PropPicUrl(game.tables.item(id)["picID"].toInt()), num, has);
    enough_ &= has;
  }
  const char* face = enough_ ? "btn_r_120" : "btn_noneffect_120";
  panel_.Set("Btn_awake", {{"upState", face}, {"downState", enough_ ? "btn_r_p_120" : face}});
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
  ui::PointAt(game, GetStateItem<core::StateGrow>().guideCfg, areaOf, {this, clicked});
}

// ---- What the player does

void Grow::OnTouch(const ui::ItemTouch& touch) {
  if (!info_) return;
  if (touch.type == ui::SLMouseEvent::TYPE_CLICK) return Act(std::string(touch.key));
  if (touch.type != ui::SLMouseEvent::TYPE_DOWN || !touch.key.starts_with(kCell)) return;
  const int cell = Value(touch.key.substr(std::string_view(kCell).size())).toInt();
  info_->Show(game.tables.item(needs()[cell]["id"].textOr(""))["info"].textOr(""));
}

void Grow::OnFinger(const device::Click& click) {
  if (click.type == device::ClickManager::EvtEnd && info_) info_->Hide();
}

void Grow::Act(const std::string& key) {
  if (key == "Btn_cancel") return Leave();
  if (key != "Btn_awake") return;
  if (!enough_) return AddMsg(game.configuration.text("grow", "propNoEnough"));
  const std::string hero = game.player.heroes.OfType(roleId_).key;
  const auto proxy = GetProxy<ProxyGrow>();
  percent_ >= 100 ? proxy->RoleUnlock(hero) : proxy->RoleGrow(hero, type()["id"].textOr(""));
}

}  // namespace heroes
