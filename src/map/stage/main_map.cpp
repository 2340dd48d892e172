#include "map/stage/main_map.h"

#include <fmt/format.h>

#include <cmath>

#include "base/text/text.h"
#include "common/time/time_windows.h"
#include "core/ground.h"
#include "platform/app/application.h"

namespace map {

using protocol::Goods;
using ui::SLMouseEvent;

namespace {

constexpr const char *kContent = "scrollSp", *kTip = "propIntr", *kScreen = "mapMain";
constexpr double kAlone = -190;  // the fight button, where there is no sweep beside it

// Stamina stands on the buttons, be it a cost of the story or of an activity.
std::string StaminaOf(const Value& record, bool isStory) {
  std::string figure = isStory ? record["costLife"].textOr("") : "";
  for (const Value& cost : record["cost"][0].items()) {
    if (core::Amount::Of(cost).kind == Goods::Stamina) figure = cost["num"].toText();
  }
  return figure.empty() ? "0" : figure;
}

}  // namespace

mainMap::mainMap(ui::SLUIMaker& maker, MapData& data)
    : baseMap(maker, "mapMain", "res/nomalRes/uicfg/mapMain.cfg"),
      data_(data),
      heroes_(*this, data),
      buffs_(MakeRef<BuffChoice>(*this, data)),
      sweep_(MakeRef<Sweep>(*this, data)) {
  heroes_.onHelp = {this, [this] { Tell(SHOW_HELP); }};
}

// ---- Opening and closing

void mainMap::Open(const Selection& stage) {
  stage_ = stage;
  hideFlag_ = false;
  if (!initFlag()) return init();
  onRefreshLevel();
  show();
}

void mainMap::Refresh() {
  if (!initFlag() || !content_ || hideFlag_) return;
  onRefreshLevel();
  heroes_.ShowChoice();
}

void mainMap::uiCallBack() {
  maker_.RegistEvent(kScreen, {this, &mainMap::OnScreen}, 0,
                     {SLMouseEvent::TYPE_MOVE, SLMouseEvent::TYPE_UP});
  onRefreshLevel();
}

void mainMap::OnShown() {
  heroes_.ShowChoice();
  TellTweenComplete();
}

void mainMap::hide() {
  hideFlag_ = true;
  baseMap::hide();
}

void mainMap::release() {
  if (!initFlag()) return;
  maker_.RemoveRegistEvent(kScreen);
  sweep_->Release();
  releaseScroll();
  baseMap::release();
  record_ = {};
  canTouch = true;
}

// ---- What it shows

bool mainMap::isStory() const {
  return stage_.group != MapData::kActivity && stage_.group != MapData::kHandedIn;
}

void mainMap::onRefreshLevel() {
  releaseScroll();
  record_ = data_.getNowIns(stage_);
  nowScroll_ = "child_scroll";
  ShowTitle();
  isStory() ? ShowStory() : ShowOther();
}

void mainMap::ShowStory() {
  const bool locked = data_.isLocked(stage_.place());
  sweep_->Show(stage_, locked);
  SetShown({"child_scroll_fb", "line", "fbTimeTF"}, false);
  SetShown({"closed"}, false);
  SetShown({"help"}, !locked && record_["joinStr"].toBool());
  SetShown({"lock"}, locked);
  SetShown({"child_scroll", "content", "btn_f"}, !locked);
  if (locked) return;
  Set("btn_f", {{"x", 0}});
  ShowContent();
  sweep_->refreshSweepCD();
}

void mainMap::ShowOther() {
  sweep_->Hide();
  const int most = record_["maxTimes"].toInt();
  const bool limited = stage_.group == MapData::kActivity && most > 0;
  if (limited) {
    nowScroll_ = "child_scroll_fb";
    const int left = std::max(most - data_.usedPlays(stage_), 0);
    Set("fbTimeTF",
        {{"text", base::ReplaceFirst(data_.text("fbTimes2"), "@times@", std::to_string(left))}});
  }
  SetShown({"child_scroll_fb", "fbTimeTF", "line"}, limited);
  SetShown({"child_scroll"}, !limited);
  SetShown({"help"}, record_["joinStr"].toBool());
  SetShown({"lock"}, false);
  const bool closed =
      stage_.group == MapData::kActivity && !common::InTimeArr(data_.now(), record_["joinTime"]);
  SetShown({"content"}, true);
  SetShown({"btn_f"}, !closed);
  SetShown({"closed"}, closed);
  const std::string when = record_["jointTimeIntr"].textOr("");
  const std::string text = !when.empty() ? when : data_.text("cantGoinfb_time");
  const std::string named = base::ReplaceFirst(text, "@name@", record_["name"].textOr(""));
  Set("closedText", {{"text", data_.WithOpening(named, record_)}});
  Set("btn_f", {{"x", kAlone}});
  ShowContent();
}

void mainMap::ShowTitle() {
  const auto [chapter, stage] = stage_.place();
  Set("stageNumber", {{"text", isStory() ? fmt::format("{}-{}", chapter + 1, stage + 1)
                                         : data_.text("activity")}});
  panel_.SetLine("stageName", record_["name"].textOr(""),
                 {.top = -22, .width = 340, .letters = 44});
}

void mainMap::ShowContent() {
  const std::string figure = StaminaOf(record_, isStory());
  Set("constText", {{"text", figure}});
  Set("sweepCText", {{"text", figure}});
  content_ = MakeRef<Container>();
  below_ = 0;
  costs_ = CostsOf(maker_, data_, record_);
  heroSection_ = heroes_.Build(stage_, record_);
  buffSection_ = buffs_->Build(record_);
  achievements_ = AchievementsOf(maker_, data_, record_);
  rewards_ = RewardsOf(maker_, data_, record_);
  declaration_ = DeclarationOf(maker_, record_);
  for (const auto& section : {costs_.section, heroSection_, buffSection_, achievements_,
                              rewards_.section, declaration_}) {
    AddSection(section);
  }
  AddItem(content_, kContent, Value::Record({{"event", true}}), nowScroll_);
  tip_ = MakeRef<ItemTip>(maker_);
  AddItem(tip_, kTip);
  tip_->SetVisible(false);
}

void mainMap::AddSection(const Ref<container>& section) {
  constexpr double kGap = 5;
  if (!section) return;
  section->SetY(below_);
  content_->Add(section);
  below_ += section->backH() + kGap;
}

void mainMap::releaseScroll() {
  heroes_.Release();
  buffs_->Release();
  if (!content_) return;
  RemoveItem(kTip);
  RemoveItem(kContent);
  tip_->Dispose();
  content_->Dispose();
  tip_ = {};
  content_ = {};
  heroSection_ = buffSection_ = achievements_ = declaration_ = {};
  costs_ = rewards_ = {};
  began_.reset();
}

// ---- Touches

void mainMap::onTouch(const ui::ItemTouch& touch) {
  if (!canTouch || hideFlag_ || sweep_->isShowing()) return;
  if (touch.key == kContent) return OnContent(touch);
  if (touch.type != SLMouseEvent::TYPE_CLICK) return;
  if (touch.key == "close") return Tell(CLOSE);
  if (touch.key == "Btn_war") return goBattle();
  if (touch.key == "Btn_sweep") return GoSweep();
  if (touch.key == "roleTip") return heroes_.OnBubble();
  if (touch.key == "help") ScrollToDeclaration();
}

void mainMap::OnContent(const ui::ItemTouch& touch) {
  if (!content_) return;
  const auto at = maker_.game.ground.app.surface.ToSurface({touch.x, touch.y});
  const double now = maker_.game.ground.app.time.clock.now();
  if (touch.type == SLMouseEvent::TYPE_DOWN) {
    began_ = {touch.x, touch.y};
    pressed_ = now;
    Explain({at.x, at.y});
  }
  constexpr double kReads = 400;  // ms; who presses longer wants to know what it is
  if (touch.type == SLMouseEvent::TYPE_CLICK) Choose({at.x, at.y}, now - pressed_ > kReads);
}

// A finger that goes away wants to scroll, not to read.
void mainMap::OnScreen(const ui::ItemTouch& touch) {
  constexpr double kAway = 50;
  if (!began_ || !tip_) return;
  const bool away =
      std::abs(touch.x - began_->x) >= kAway || std::abs(touch.y - began_->y) >= kAway;
  if (touch.type == SLMouseEvent::TYPE_UP || away) tip_->SetVisible(false);
  if (away) heroes_.HideBubble();
  if (touch.type == SLMouseEvent::TYPE_UP) began_.reset();
}

void mainMap::Explain(Point at) {
  const core::Tables& tables = data_.game.tables;
  if (buffSection_) {
    const Point local = buffSection_->ToLocal(at);
    if (const imageIcon* icon = buffs_->IconAt(local)) {
      const std::string item = buffs_->ItemAt(local);
      const bool has = data_.player.items.Count(item) > 0;
      return tip_->ShowFor(*icon, tables.item(item)["info"].textOr(""),
                           has ? "" : data_.text("propNotEnough"));
    }
  }
  for (const GoodsIcons* goods : {&costs_, &rewards_}) {
    if (!goods->section) continue;
    const Point local = goods->section->ToLocal(at);
    for (const auto& [entry, icon] : goods->icons) {
      if (!icon->Holds(local)) continue;
      const auto amount = core::Amount::Of(entry);
      if (amount.kind == Goods::Item) {
        tip_->ShowFor(*icon, tables.item(amount.item)["info"].textOr(""), "");
      } else if (amount.kind == Goods::Souls) {
        tip_->ShowFor(*icon, data_.text("zh"), "");
      }
      return;
    }
  }
}

void mainMap::Choose(Point at, bool reads) {
  if (achievements_ && achievements_->HitAt(achievements_->ToLocal(at))) {
    return Tell(fmt::format("{}@{}@{}", SHOW_ACHIEVE, stage_.group, stage_.instance));
  }
  if (heroSection_ && heroes_.Tap(heroSection_->ToLocal(at))) return;
  if (buffSection_ && !reads) buffs_->Tap(buffSection_->ToLocal(at));
}

void mainMap::goBattle() {
  const std::string role = heroes_.curRole < 0 ? "" : std::to_string(heroes_.curRole);
  Tell(fmt::format("{}@{}@{}@{}@{}@0", SHOW_WAR, stage_.group, stage_.instance, role,
                   base::Join(buffs_->Chosen(), ",")));
}

void mainMap::GoSweep() {
  const std::string hero = heroes_.hero();
  if (hero.empty()) return Tell(std::string(SHOW_MSG) + "@" + data_.text("roleClock"));
  // Who is too hungry for the sweep is so for the fight, and is led to the noodles there.
  if (data_.player.Owns(Goods::Stamina) < record_["costLife"].toInt()) return goBattle();
  sweep_->Go(hero);
}

void mainMap::ScrollToDeclaration() {
  constexpr double kAbove = 50;
  heroes_.HideBubble();
  const auto scroll = maker_.GetModuleScrollItem(panel_.module(), nowScroll_);
  if (scroll && declaration_) scroll->SetProperty("itemY", kAbove - declaration_->y());
}

}  // namespace map
