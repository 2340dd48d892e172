#include "heroes/role/role.h"

#include <algorithm>

#include "base/properties/properties_builder.h"
#include "common/rules/hero_formulas.h"
#include "common/rules/prices.h"
#include "core/ground.h"
#include "core/names.h"
#include "core/states/state_records.h"
#include "device/device.h"
#include "device/sound/sound_manager.h"
#include "heroes/shared/guide_step.h"
#include "hub/safe_house.h"
#include "ui/descriptions/sl_ui_config_manager.h"

namespace heroes {

using namespace core::ConstRole;
using core::ConstShell::cmdDataTypeChange;
using core::ModuleConfige::role, core::ModuleConfige::shell;

namespace {

constexpr const char* kUrl = "res/cfg/configRoleNew.cfg";
constexpr int kSlots = 4, kHelpTopic = 2;
constexpr const char* kLifeBar = "property0";
constexpr std::string_view kInForge = "Improve_";
// By `kProperties`.
constexpr struct {
  const char *fill, *icon;
} kBars[] = {{"bar_red", "pro_life"},
             {"bar_yellow", "pro_atk"},
             {"bar_blue", "pro_def"},
             {"bar_green", "pro_crit"}};

std::string Key(const char* item, int index) { return item + std::to_string(index); }

}  // namespace

Role::Role(core::GameManager& game, ui::SLUIMaker& maker)
    : BaseUi(game),
      maker_(maker),
      box_(MakeRef<RoleControlBox>(maker)),
      stars_(maker, "res/nomalRes/dress/zhuangbei.pex", "starW") {
  box_->callBackFun = {this, &Role::Celebrate};
  box_->shown = {this, &Role::PointForGuide};
}

const base::PropertyTable& Role::properties() const {
  static const base::PropertyTable table =
      base::PropertyTable::Of<Role>("Role", &Node::Properties())
          .Method<&Role::TweenEndCallback>("TweenEndCallback", base::kData);
  return table;
}

// ---- From opening to closing

void Role::init() {
  if (isOpen_) return;
  const auto hub = hub::SafeHouse::Of(game);
  const Value shown = hub ? hub->RoleStateObject() : Value();
  if (shown["state"].toInt() != 1) {
    return AddMsg({.info = "当前角色尚未开启,请选择已开启的角色强化吧！",
                   .callBackFun = {this, [this](const core::MsgAnswer&) { Leave(); }}});
  }
  isOpen_ = true;
  roleId_ = shown["roleId"].toText();
  slot_ = forgedLevel_ = -1;
  woreForFixed_ = askedForFixed_ = false;
  yaw_ = 0;
  AddEventListener(shell, cmdDataTypeChange, {this, &Role::OnChange});
  device::ClickManager& clicks = game.ground.device.clicks;
  clicks.Init();
  clicks.AddHandler({this, &Role::OnFinger});
  maker_.MakeUIByLoadConfig(std::string(role), kUrl, {}, {this, &Role::OnTouch}, this,
                            {this, &Role::OnBuilt});
}

void Role::OnBuilt() {
  constexpr double kLeft = 184, kTop = 80, kStep = 50;
  for (int i = 0; i < int(bars_.size()); ++i) {
    bars_[i] = MakeRef<RoleBar>(maker_, kBars[i].fill, kBars[i].icon);
    maker_.AddItemToModule(
        role, bars_[i],
        Value::Record({{"key", Key("property", i)}, {"x", kLeft}, {"y", kTop + kStep * i}}));
  }
  for (Ref<ExperienceBar>* bar : {&roleExp_, &clothExp_}) {
    constexpr double kScale = 0.7, kX = 84, kY = 14, kBelow = 46;
    *bar = MakeRef<ExperienceBar>(maker_, 30);
    (*bar)->SetScale(kScale);
    maker_.AddItemToModule(
        role, *bar,
        Value::Record(
            {{"noResetBase", true}, {"x", kX}, {"y", bar == &roleExp_ ? kY : kY + kBelow}}),
        "experience");
  }
  GetConData({"roleCon", "propsConFas", "propsExCon", "pubinfo", "propsCon"},
             {this, &Role::OnTables});
}

void Role::OnTables(const Value&, const Value& values) {
  Value* const tables[] = {&data_.roleCon, &data_.propsConFas, &data_.propsExCon, &data_.pubinfo,
                           &data_.propsCon};
  for (std::size_t i = 0; i < std::size(tables); ++i) *tables[i] = values[i];
  if (isOpen_) GetUsrData({"0", "1", "2"}, {this, &Role::OnRecord});
}

void Role::OnRecord(const Value&, const Value& values) {
  if (!isOpen_) return;
  data_.account = values[0];
  data_.roles = values[1];
  data_.items = values[2];
  hasData_ = true;
  refresh();
}

// The hub has put its 3D view to rest; the hero comes forward again.
void Role::TweenEndCallback(const std::string& name) {
  if (!isOpen_) return;
  if (name == "hide") return Leave();
  ShowHero();
  game.ground.device.layers.SetRender3D(true);
  BorrowHero(true);
  stands_ = true;
  PointForGuide();
}

// Meanwhile the hub leaves the 3D view alone, whatever messages come and go.
void Role::BorrowHero(bool on) {
  DispatchEvent(core::ModuleConfige::safehouse, core::ConstSafeHouse::cmdTypeRoleModuleOpen,
                Value::Record({{"isOpend", on}}));
}

void Role::Leave() {
  GetStateItem<core::StateRole>().clearStyle();
  Send(closeRole, {});
}

void Role::release() {
  if (!std::exchange(isOpen_, false)) return;
  RemoveEventListener(shell, cmdDataTypeChange, {this, &Role::OnChange});
  game.ground.device.clicks.DltHandler({this, &Role::OnFinger});
  if (const auto hub = hub::SafeHouse::Of(game)) hub->setPMKProperty({});
  BorrowHero(false);
  turnsFrom_.reset();
  refreshing_.Cancel();
  hasData_ = stands_ = false;
  box_->hide();
  StopStars();
  bars_ = {};
  roleExp_ = clothExp_ = nullptr;
  clothes_.clear();
  maker_.ReleaseSLModuleUI(role);
}

// ---- What it shows

void Role::Set(std::string_view key,
               std::initializer_list<std::pair<std::string_view, Value>> changes) {
  Value change = Value::Record(changes);
  change.Set("key", key);
  maker_.ResetItemShow(role, change);
}

// Many changes may come with one reply; all of them show with the next frame.
void Role::OnChange(core::NoticeEvent&) {
  if (refreshing_.active()) return;
  refreshing_ = game.ground.app.time.frames.AfterFrames(0, {this, &Role::refresh});
}

void Role::refresh() {
  if (!isOpen_ || !hasData_) return;
  clothes_ = data_.ClothesOf(roleId_);
  if (slot_ < 0) ChooseFirst();
  ShowClothes();
  ShowChosen();
  ShowSkills();
  AskForFixed();
  FollowForge();
  if (!box_->showsLevelup()) ShowWorth(false);
  PointForGuide();
}

// What he wears, or the first thing that he could wear.
void Role::ChooseFirst() {
  auto first = std::ranges::find_if(clothes_, &Clothing::worn);
  if (first == clothes_.end()) {
    first = std::ranges::find_if(clothes_, [](const Clothing& each) { return !each.pid.empty(); });
  }
  const bool none = first == clothes_.end();
  slot_ = none ? 0 : int(first - clothes_.begin());
  if (none) AddMsg(game.configuration.text("role", "noClothes"));
}

// What the clothing gives for good, earned while it hung in the wardrobe. He has to wear it for
// that. Once for each choice.
void Role::AskForFixed() {
  const Clothing* chosen = selected();
  if (!chosen || chosen->own["existFixProperty"].toInt() != 1) return;
  if (!chosen->worn) {
    if (!std::exchange(woreForFixed_, true)) Wear(*chosen);
  } else if (!std::exchange(askedForFixed_, true)) {
    Send(cmdTypeGetFixProperty, {{"roleId", roleId_}, {"dressId", chosen->key}});
  }
}

const Clothing* Role::selected() const {
  const bool has = slot_ >= 0 && slot_ < int(clothes_.size());
  return has && !clothes_[std::size_t(slot_)].pid.empty() ? &clothes_[std::size_t(slot_)] : nullptr;
}

void Role::ShowClothes() {
  constexpr double kTop = 70, kStep = 104, kFaint = 0.8;
  for (int i = 0; i < kSlots; ++i) {
    const std::string pid = i < int(clothes_.size()) ? clothes_[std::size_t(i)].pid : "";
    const int picture = data_.propsConFas[pid]["picID"].toInt();
    const double alpha = i == slot_ ? 1 : kFaint;
    Set(Key("dress", i), {{"alpha", alpha}});
    Set(Key("dressLock", i), {{"visible", pid.empty()}, {"alpha", alpha}});
    Set(Key("dressPic", i), {{"visible", !pid.empty()}, {"alpha", alpha}});
    if (!pid.empty()) {
      Set(Key("dressPic", i), {{"url", "res/nomalRes/dress/" + std::to_string(picture) + ".png"}});
    }
  }
  Set("selectAlbum", {{"y", kTop + kStep * slot_}});
}

void Role::ShowChosen() {
  const Clothing* chosen = selected();
  const bool owned = chosen && chosen->owned();
  for (const char* key :
       {"clothesLevelText", "zhanHun", "zhanHunNum", "btn_improve", "word_improve"}) {
    Set(key, {{"visible", owned}});
  }
  for (const char* key : {"moneyVal", "moneyTypeKey", "btn_buy", "word_buy", "bubble_clothes"}) {
    Set(key, {{"visible", chosen && !owned}});
  }
  if (!chosen) return;
  Set("clothesLevelText", {{"text", "LV" + std::to_string(chosen->level() + 1)}});
  Set("zhanHunNum", {{"text", std::to_string(chosen->own["soul"].toInt())}});
  const Value& type = data_.propsConFas[chosen->pid];
  Set("moneyVal", {{"text", common::PriceText(type["buyPrice"].toInt())}});
  Set("moneyTypeKey", {{"className", type["buyMoney"].toInt() == 0 ? "jinbi" : "zunshi"}});
}

// His own, and what the chosen clothing would add.
void Role::ShowWorth(bool counting) {
  const Value hero = data_.Hero(roleId_);
  const Value worth = common::CalculateRoleProperty(hero, data_.roleCon, data_.propsExCon);
  const Clothing* chosen = selected();
  for (int i = 0; i < int(bars_.size()); ++i) {
    const std::string key = kProperties[std::size_t(i)];
    const double bonus = chosen ? data_.LevelOf(*chosen, chosen->level())[key].toInt()
                                : worth[key + "Add"].toNumber();
    const double start = data_.pubinfo["intPropertyCfg"][key].toInt();
    const double top = data_.pubinfo[key == "life" ? "topLife" : "topProperty"].toInt();
    const RoleBar::Worth now{worth[key + "Base"].toNumber(), bonus};
    counting ? bars_[i]->CountTo(now, start, top, i == 0) : bars_[i]->Show(now, start, top);
  }
  Set("roleLevelText", {{"text", data_.TypeOf(hero)["name"].textOr("") + " LV" +
                                     std::to_string(hero["level"].toInt() + 1)}});
}

// The player has read what the new level brings: now he sees the bars climb.
void Role::Celebrate() {
  if (!isOpen_) return;
  ShowWorth(true);
  StopStars();
  sound_ = game.ground.device.sounds.PlaySound("CSou_Levelup");
  const Rect life = maker_.GetItemArea(role, kLifeBar, -1, true);
  stars_.playPartical({life.right() - 30, life.y + 30});
}

void Role::StopStars() {
  stars_.releasePartical();
  if (!sound_.empty()) game.ground.device.sounds.StopSound(std::exchange(sound_, ""));
}

void Role::ShowSkills() {
  const Value hero = data_.Hero(roleId_);
  const Value& skills = data_.TypeOf(hero)["skillLevelUpCon"];
  const auto seconds = [&](const char* skill) {
    const int time = skills[skill]["levelSection"][hero[skill].toInt()].toInt();
    return time > 0 ? std::to_string(time) + "秒" : std::string("--");
  };
  const bool burns = hero["wuShuang"].toInt() != 0, jumps = hero["jumpSkill"].toInt() != 0;
  const auto rises = [&](const char* skill) {
    return skills[skill][Key("n", hero[skill].toInt())]["need"].size() > 0;
  };
  Set("arrow0", {{"visible", rises("wsL")}});
  Set("arrow1", {{"visible", rises("ssL")}});
  Set("wuShuangOpened", {{"visible", !burns}});
  Set("xushuangKeepTime", {{"visible", burns}, {"text", seconds("wsL")}});
  Set("skillCDTime", {{"text", seconds("ssL")}});
  Set("jumpSkillOpened", {{"className", jumps ? "hasOpen" : "beUnopen"}});
  Set("arrow2", {{"visible", !jumps}});
  const Value& free = data_.pubinfo["vip"]["yuanZhuFree"];
  const int vip = std::min(data_.account["vipLevel"].toInt(), int(free.size()) - 1);
  Set("dazhaoTimes", {{"text", std::to_string(free[vip].toInt()) + "次"}});
}

// While a finger lies on him: how far he is, and what he has chosen.
void Role::ShowExperience(bool on) {
  const Clothing* chosen = selected();
  Set("experience", {{"visible", on && hasData_}});
  if (!on || !hasData_) return;
  const Experience hero = data_.ExperienceOf(roleId_);
  roleExp_->Show(hero.has, hero.needs);
  clothExp_->SetVisible(chosen);
  Set("zhTip", {{"visible", bool(chosen)}});
  if (!chosen) return;
  const Experience clothing = data_.ExperienceOf(*chosen);
  clothExp_->Show(clothing.has, clothing.needs);
}

// ---- The tutorial, which calls what stands in the forge "Improve_…"

void Role::PointForGuide() {
  if (!isOpen_ || !stands_ || !hasData_) return;
  const auto areaOf = [this](const std::string& key) -> std::optional<Rect> {
    if (key.starts_with(kInForge)) return box_->getKeyArea(key.substr(kInForge.size()));
    return maker_.GetItemArea(role, key, -1, true);
  };
  PointAt(game, GetStateItem<core::StateRole>().guideCfg, areaOf, {this, &Role::OnGuideClick});
}

void Role::OnGuideClick(const std::string& key) {
  GetStateItem<core::StateRole>().guideCfg = nullptr;
  key.starts_with(kInForge) ? box_->DispatchBoxEvent(key.substr(kInForge.size())) : Act(key);
  ClickResult(key, true);
}

// ---- What the player does

void Role::OnTouch(const ui::ItemTouch& touch) {
  if (touch.key == "roleClick" && touch.type == ui::SLMouseEvent::TYPE_DOWN) {
    turnsFrom_ = int(touch.x);
    ShowExperience(true);
  }
  if (touch.type == ui::SLMouseEvent::TYPE_CLICK) Act(std::string(touch.key));
}

void Role::Act(const std::string& key) {
  for (int i = 0; i < kSlots; ++i) {
    if (key == Key("dress", i)) return Select(i);
  }
  const Clothing* chosen = selected();
  if (key == "uiHelpBtn") return ShowHelp(kHelpTopic);
  if (key == "btnHelpWushuang") return RaiseSkill("wsL");
  if (key == "btnHelpJueji") return RaiseSkill("ssL");
  if (key == "btnHelpTiaoyue") return LearnToJump();
  if (key == "btnHelpDazhao") return TellOfAssists();
  if (key == "btn_improve" && chosen) return Forge();
  if (key == "btn_buy" && chosen) {
    return Send(cmdTypeBuyCloth, {{"dressId", chosen->pid}, {"dressNum", 1}});
  }
  if (key != "close") return;
  if (chosen && chosen->owned() && !chosen->worn) Wear(*chosen);  // he goes in what he has on
  const auto* entry = maker_.GetModuleConfig(role);
  maker_.HideSLModuleUI(role, entry ? entry->data["hideTweenConfig"] : Value::None());
}

void Role::OnFinger(const device::Click& click) {
  constexpr double kDegrees = 0.5;  // for each unit
  if (click.type == device::ClickManager::EvtEnd && turnsFrom_) {
    turnsFrom_.reset();
    ShowExperience(false);
  }
  if (!turnsFrom_ || click.type != device::ClickManager::EvtMove) return;
  yaw_ += kDegrees * (*turnsFrom_ - click.x);
  turnsFrom_ = click.x;
  ShowHero();
}

// Closer than in the hub, and turned by the player's finger.
void Role::ShowHero() {
  if (const auto hub = hub::SafeHouse::Of(game)) {
    hub->setPMKProperty({.pos = {-30, -124, 0}, .roleScale = 1.6f, .yaw = float(yaw_)});
  }
}

void Role::Select(int slot) {
  const std::string pid = slot < int(clothes_.size()) ? clothes_[std::size_t(slot)].pid : "";
  if (slot == slot_ || pid.empty()) return;
  PlaySound("res/sound/sound_btn.mp3");
  slot_ = slot;
  forgedLevel_ = -1;
  woreForFixed_ = askedForFixed_ = false;
  yaw_ = 0;
  ShowHero();
  if (const auto hub = hub::SafeHouse::Of(game)) hub->changeDress(pid);
  refresh();
}

void Role::Wear(const Clothing& clothing) {
  Send(cmdTypeClothEquip, {{"propId", clothing.key},
                           {"roleId", roleId_},
                           {"equipId", data_.propsConFas[clothing.pid]["equipType"].toText()}});
}

void Role::Send(Text type, std::initializer_list<std::pair<std::string_view, Value>> body) {
  Value order = Value::Record(body);
  order.Set("type", type);
  DispatchEvent(role, cmdRole, order);
}

}  // namespace heroes
