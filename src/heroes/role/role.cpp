#include "heroes/role/role.h"

#include <algorithm>

#include "common/rules/hero_formulas.h"
#include "common/rules/prices.h"
#include "core/ground.h"
#include "core/names.h"
#include "core/states/state_records.h"
#include "hub/safe_house.h"

namespace heroes {

using namespace core::ConstRole;
using core::ConstShell::cmdDataTypeChange;
using core::ModuleConfige::role, core::ModuleConfige::shell;

namespace {

constexpr const char* kUrl = "res/cfg/configRoleNew.cfg";
constexpr int kSlots = 4, kHelpTopic = 2;
constexpr struct {
  const char *key, *fill, *icon;
} kBars[] = {{"life", "bar_red", "pro_life"},
             {"atk", "bar_yellow", "pro_atk"},
             {"def", "bar_blue", "pro_def"},
             {"crit", "bar_green", "pro_crit"}};

std::string Key(const char* item, int index) { return item + std::to_string(index); }

}  // namespace

Role::Role(core::GameManager& game, ui::SLUIMaker& maker)
    : BaseUi(game), maker_(maker), box_(MakeRef<RoleControlBox>(maker)) {}

const base::PropertyTable& Role::properties() const {
  static const base::PropertyTable table =
      base::PropertyTable::Of<Role>("Role", &Node::Properties())
          .Method<&Role::TweenEndCallback>("TweenEndCallback", base::kData);
  return table;
}

Ref<hub::SafeHouse> Role::house() {
  const core::ViewItem* hub = game.facade.retrieveUi(core::ModuleConfige::safehouse);
  return hub && hub->ui ? hub->ui.as<hub::SafeHouse>() : nullptr;
}

// ---- From opening to closing

void Role::init() {
  if (isOpen_) return;
  const auto hub = house();
  const Value shown = hub ? hub->RoleStateObject() : Value();
  if (shown["state"].toInt() != 1) {
    return AddMsg({.info = "当前角色尚未开启,请选择已开启的角色强化吧！",
                   .callBackFun = {this, [this](const core::MsgAnswer&) { Leave(); }}});
  }
  isOpen_ = true;
  roleId_ = shown["roleId"].toText();
  slot_ = forgedLevel_ = -1;
  askedForFixed_ = false;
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
    maker_.AddItemToModule(role, bars_[i],
                           Value::Record({{"x", kLeft}, {"y", kTop + kStep * i}}));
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
}

void Role::Leave() {
  GetStateItem<core::StateRole>().clearStyle();
  Send(closeRole, {});
}

void Role::release() {
  if (!std::exchange(isOpen_, false)) return;
  RemoveEventListener(shell, cmdDataTypeChange, {this, &Role::OnChange});
  game.ground.device.clicks.DltHandler({this, &Role::OnFinger});
  if (const auto hub = house()) hub->setPMKProperty({});
  turnsFrom_.reset();
  refreshing_.Clear();
  waits_ = hasData_ = false;
  box_->hide();
  bars_ = {};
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
  if (std::exchange(waits_, true)) return;
  const auto show = [this] {
    waits_ = false;
    refresh();
  };
  refreshing_.Own(game.ground.app.time.frames.AfterFrames(0, {this, show}));
}

void Role::refresh() {
  if (!isOpen_ || !hasData_) return;
  clothes_ = data_.ClothesOf(roleId_);
  if (slot_ < 0) {
    const auto worn = std::ranges::find_if(clothes_, &Clothing::worn);
    slot_ = worn == clothes_.end() ? 0 : int(worn - clothes_.begin());
  }
  const Clothing* chosen = selected();
  const bool risen = forgedLevel_ >= 0 && chosen && chosen->level() > forgedLevel_;
  ShowClothes();
  ShowChosen();
  if (!risen) ShowWorth(false);
  ShowSkills();
  AskForFixed();
  if (chosen && forgedLevel_ >= 0) risen ? Announce(*chosen) : box_->refreshUI(ForgeWork());
}

// A level is reached: the player reads it, and then sees the hero's bars climb.
void Role::Announce(const Clothing& risen) {
  forgedLevel_ = -1;
  box_->hide();
  const std::string name = data_.propsConFas[risen.pid]["name"].textOr("");
  AddMsg({.info = name + "升到LV" + std::to_string(risen.level() + 1) + "！",
          .callBackFun = {this, [this](const core::MsgAnswer&) {
                            if (isOpen_) ShowWorth(true);
                          }}});
}

// What the clothing gives for good, earned while it hung in the wardrobe: once for each choice.
void Role::AskForFixed() {
  const Clothing* chosen = selected();
  const bool waits = chosen && chosen->worn && chosen->own["existFixProperty"].toInt() == 1;
  if (!waits || std::exchange(askedForFixed_, true)) return;
  Send(cmdTypeGetFixProperty, {{"roleId", roleId_}, {"dressId", chosen->key}});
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
    Set(Key("dressLock", i), {{"visible", pid.empty()}});
    Set(Key("dressPic", i), {{"visible", !pid.empty()}, {"alpha", i == slot_ ? 1 : kFaint}});
    if (!pid.empty()) {
      Set(Key("dressPic", i),
          {{"url", "res/nomalRes/dress/" + std::to_string(picture) + ".png"}});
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
    const std::string key = kBars[i].key;
    const double bonus = chosen ? data_.LevelOf(*chosen, chosen->level())[key].toInt()
                                : worth[key + "Add"].toNumber();
    const double start = data_.pubinfo["intPropertyCfg"][key].toInt();
    const double top = data_.pubinfo[key == "life" ? "topLife" : "topProperty"].toInt();
    const RoleBar::Worth now{worth[key + "Base"].toNumber(), bonus};
    counting ? bars_[i]->CountTo(now, start, top) : bars_[i]->Show(now, start, top);
  }
  Set("roleLevelText", {{"text", data_.TypeOf(hero)["name"].textOr("") + " LV" +
                                     std::to_string(hero["level"].toInt() + 1)}});
}

void Role::ShowSkills() {
  const Value hero = data_.Hero(roleId_);
  const Value& skills = data_.TypeOf(hero)["skillLevelUpCon"];
  const auto seconds = [&](const char* skill) {
    const int time = skills[skill]["levelSection"][hero[skill].toInt()].toInt();
    return time > 0 ? std::to_string(time) + "秒" : std::string("--");
  };
  Set("xushuangKeepTime", {{"text", seconds("wsL")}});
  Set("skillCDTime", {{"text", seconds("ssL")}});
  Set("jumpSkillOpened", {{"className", hero["jumpSkill"].toInt() != 0 ? "hasOpen" : "beUnopen"}});
  const Value& free = data_.pubinfo["vip"]["yuanZhuFree"];
  const int vip = std::min(data_.account["vipLevel"].toInt(), int(free.size()) - 1);
  Set("dazhaoTimes", {{"text", std::to_string(free[vip].toInt()) + "次"}});
}

// ---- What the player does

void Role::OnTouch(const ui::ItemTouch& touch) {
  if (touch.key == "roleClick" && touch.type == ui::SLMouseEvent::TYPE_DOWN) {
    turnsFrom_ = int(touch.x);
  }
  if (touch.type != ui::SLMouseEvent::TYPE_CLICK) return;
  for (int i = 0; i < kSlots; ++i) {
    if (touch.key == Key("dress", i)) return Select(i);
  }
  const Clothing* chosen = selected();
  if (touch.key == "uiHelpBtn") return ShowHelp(kHelpTopic);
  if (touch.key == "btnHelpWushuang") return RaiseSkill("wsL");
  if (touch.key == "btnHelpJueji") return RaiseSkill("ssL");
  if (touch.key == "btn_improve" && chosen) return Forge();
  if (touch.key == "btn_buy" && chosen) {
    return Send(cmdTypeBuyCloth, {{"dressId", chosen->pid}, {"dressNum", 1}});
  }
  if (touch.key != "close") return;
  if (chosen && chosen->owned() && !chosen->worn) {  // he goes in what he has on
    Send(cmdTypeClothEquip, {{"propId", chosen->key},
                             {"roleId", roleId_},
                             {"equipId", data_.propsConFas[chosen->pid]["equipType"].toText()}});
  }
  const auto* entry = maker_.GetModuleConfig(role);
  maker_.HideSLModuleUI(role, entry ? entry->data["hideTweenConfig"] : Value::None());
}

void Role::OnFinger(const device::Click& click) {
  constexpr double kDegrees = 0.5;  // for each unit
  if (click.type == device::ClickManager::EvtEnd) turnsFrom_.reset();
  if (!turnsFrom_ || click.type != device::ClickManager::EvtMove) return;
  yaw_ += kDegrees * (*turnsFrom_ - click.x);
  turnsFrom_ = click.x;
  ShowHero();
}

// Closer than in the hub, and turned by the player's finger.
void Role::ShowHero() {
  if (const auto hub = house()) {
    hub->setPMKProperty({.pos = {-30, -124, 0}, .roleScale = 1.6f, .yaw = float(yaw_)});
  }
}

void Role::Select(int slot) {
  const std::string pid = slot < int(clothes_.size()) ? clothes_[std::size_t(slot)].pid : "";
  if (slot == slot_ || pid.empty()) return;
  slot_ = slot;
  forgedLevel_ = -1;
  askedForFixed_ = false;
  if (const auto hub = house()) hub->changeDress(pid);
  refresh();
}

void Role::Send(Text type, std::initializer_list<std::pair<std::string_view, Value>> body) {
  Value order = Value::Record(body);
  order.Set("type", type);
  DispatchEvent(role, cmdRole, order);
}

// ---- The forge

RoleControlBox::Work Role::ForgeWork() const {
  const Clothing& chosen = *selected();
  const Value& level = data_.LevelOf(chosen, chosen.level());
  RoleControlBox::Work work{.title = "enhanceClothes", .level = chosen.level() + 1};
  if (data_.IsFull(chosen)) {
    work.intro = "当前装备已经是最大等级，不需要再强化。";
    return work;
  }
  work.exp = chosen.own["exp"].toInt();
  work.maxExp = level["maxExp"].toInt();
  work.intro = "按住材料，看哪里找得到";
  work.props = data_.Needs(level["cost"], chosen.own["soul"].toInt());
  return work;
}

void Role::Forge() {
  forgedLevel_ = selected()->level();
  const auto strike = [this] {
    const Clothing* chosen = selected();
    if (!chosen) return;
    Send(cmdTypeForgeCloth, {{"roleId", roleId_},
                             {"propId", chosen->key},
                             {"propsid", chosen->worn ? "" : chosen->key}});
  };
  box_->sure = {this, strike};
  box_->show(ForgeWork());
}

void Role::RaiseSkill(const char* skill) {
  const Value hero = data_.Hero(roleId_);
  const Value& level =
      data_.TypeOf(hero)["skillLevelUpCon"][skill][Key("n", hero[skill].toInt())];
  if (!level.isRecord()) return AddMsg(game.configuration.text("role", "noOpen"));
  const std::string intro = level["intro"].textOr("");
  if (level["need"].size() == 0) return AddMsg(intro);
  const Clothing* chosen = selected();
  forgedLevel_ = -1;
  const auto raise = [this, skill = std::string(skill)] {
    box_->hide();
    Send(cmdTypeUpSkillLevel, {{"roleId", roleId_}, {"skillId", skill}});
  };
  box_->sure = {this, raise};
  box_->show({.title = std::string_view(skill) == "wsL" ? "upgradeAttack" : "upgradeSkill",
              .intro = intro,
              .props = data_.Needs(level["need"], chosen ? chosen->own["soul"].toInt() : 0)});
}

}  // namespace heroes
