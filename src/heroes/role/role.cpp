#include "heroes/role/role.h"

#include <algorithm>

#include "base/text/text.h"
#include "common/rules/prices.h"
#include "core/actions/back_key.h"
#include "core/ground.h"
#include "core/names.h"
#include "core/player/player.h"
#include "core/states/state_records.h"
#include "device/device.h"
#include "device/sound/sound_manager.h"
#include "heroes/role/proxy_role.h"
#include "heroes/shared/parts.h"
#include "hub/safe_house.h"
#include "protocol/wardrobe.h"
#include "ui/descriptions/sl_ui_config_manager.h"
#include "ui/widgets/base/guide_step.h"

namespace heroes {

using core::Player;
using core::ModuleConfige::role;

namespace {

constexpr const char* kUrl = "res/cfg/configRoleNew.cfg";
constexpr int kSlots = protocol::kOutfits, kHelpTopic = 2;
constexpr const char* kLifeBar = "property0";
constexpr std::string_view kInForge = "Improve_";
// By `kProperties`.
constexpr struct {
  const char *fill, *icon;
} kBars[] = {{"bar_red", "pro_life"},
             {"bar_yellow", "pro_atk"},
             {"bar_blue", "pro_def"},
             {"bar_green", "pro_crit"}};

}  // namespace

Role::Role(core::GameManager& game, ui::SLUIMaker& maker)
    : BaseUi(game),
      maker_(maker),
      box_(MakeRef<RoleControlBox>(maker)),
      panel_(maker, *this, kUrl, std::string(role)),
      wardrobe_(game),
      stars_(maker, "res/nomalRes/dress/zhuangbei.pex", "starW") {
  box_->callBackFun = {this, &Role::Celebrate};
  box_->shown = {this, &Role::PointForGuide};
  panel_.onBuilt = {this, &Role::OnBuilt};
  panel_.onShown = {this, &Role::OnShown};
  panel_.onHidden = {this, &Role::Leave};
  panel_.onTouch = {this, &Role::OnTouch};
}

// ---- From opening to closing

void Role::init() {
  opening.Own(game.backKey.Over({this, &Role::OnBack}));
  const auto hub = hub::SafeHouse::Of(game);
  hub ? hub->WhenBuilt(opening.Guard([this] { Open(); })) : Open();
}

void Role::Open() {
  const auto hub = hub::SafeHouse::Of(game);
  if (hub) hub->ShowAwakeHero();
  const Value shown = hub ? hub->RoleStateObject() : Value();
  if (shown["state"].toInt() != 1) {
    return AddMsg({.info = "当前角色尚未开启,请选择已开启的角色强化吧！",
                   .callBackFun = opening.Guard([this](const core::MsgAnswer&) { Leave(); })});
  }
  roleId_ = shown["roleId"].toText();
  slot_ = forgedLevel_ = -1;
  woreForFixed_ = askedForFixed_ = false;
  yaw_ = 0;
  opening.Own(game.player.Listen(Player::kAccount | Player::kHeroes | Player::kItems,
                                 {this, &Role::refresh}));
  device::ClickManager& clicks = game.ground.device.clicks;
  clicks.Init();
  clicks.AddHandler({this, &Role::OnFinger});
  panel_.Open();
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
  refresh();
}

// The hub has put its 3D view to rest; the hero comes forward again.
void Role::OnShown() {
  ShowHero();
  game.ground.device.layers.SetRender3D(true);
  BorrowHero(true);
  stands_ = true;
  PointForGuide();
}

// Meanwhile the hub leaves the 3D view alone, whatever messages come and go.
void Role::BorrowHero(bool on) {
  if (const auto hub = hub::SafeHouse::Of(game)) hub->Borrow(on);
}

// By itself the key leads to the hub.
void Role::OnBack(base::Event& key) {
  if (GetStateItem<core::StateRole>().openModuleName < 0) return;
  key.Stop();
  panel_.isOpen() ? Act("close") : Leave();  // it may still wait for the hub
}

void Role::Leave() {
  auto& state = GetStateItem<core::StateRole>();
  const int back = state.openModuleName;
  state.clearStyle();
  SetState(back < 0 ? core::STATE_HOUSE : back);
}

void Role::release() {
  if (!panel_.isOpen()) return;
  game.ground.device.clicks.DltHandler({this, &Role::OnFinger});
  if (const auto hub = hub::SafeHouse::Of(game)) hub->setPMKProperty({});
  BorrowHero(false);
  turnsFrom_.reset();
  stands_ = false;
  box_->hide();
  StopStars();
  bars_ = {};
  roleExp_ = clothExp_ = nullptr;
  clothes_.clear();
  panel_.Close();
}

// ---- What it shows

core::Hero Role::hero() const { return game.player.heroes.Find(roleId_); }

void Role::refresh() {
  if (!panel_.isBuilt()) return;
  clothes_ = game.player.heroes.ClothesOf(hero());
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
    first = std::ranges::find_if(clothes_, [](const Clothing& each) { return !each.id.empty(); });
  }
  const bool none = first == clothes_.end();
  slot_ = none ? 0 : int(first - clothes_.begin());
  if (none) AddMsg(game.configuration.text("role", "noClothes"));
}

// What the clothing gives for good, earned while it hung in the wardrobe. He has to wear it for
// that. Once for each choice.
void Role::AskForFixed() {
  const Clothing* chosen = selected();
  if (!chosen || !chosen->fixed) return;
  if (!chosen->worn) {
    if (!std::exchange(woreForFixed_, true)) Wear(*chosen);
  } else if (!std::exchange(askedForFixed_, true)) {
    GetProxy<ProxyRole>()->getFixProperty(roleId_, chosen->key);
  }
}

const Clothing* Role::selected() const {
  const bool has = slot_ >= 0 && slot_ < int(clothes_.size());
  return has && !clothes_[std::size_t(slot_)].id.empty() ? &clothes_[std::size_t(slot_)] : nullptr;
}

void Role::ShowClothes() {
  constexpr double kTop = 70, kStep = 104, kFaint = 0.8;
  for (int i = 0; i < kSlots; ++i) {
    const std::string id = i < int(clothes_.size()) ? clothes_[std::size_t(i)].id : "";
    const int picture = game.tables.dress(id)["picID"].toInt();
    const double alpha = i == slot_ ? 1 : kFaint;
    panel_.Set(Key("dress", i), {{"alpha", alpha}});
    panel_.Set(Key("dressLock", i), {{"visible", id.empty()}, {"alpha", alpha}});
    panel_.Set(Key("dressPic", i), {{"visible", !id.empty()}, {"alpha", alpha}});
    if (!id.empty()) {
      panel_.Set(Key("dressPic", i),
                 {{"url", "res/nomalRes/dress/" + std::to_string(picture) + ".png"}});
    }
  }
  panel_.Set("selectAlbum", {{"y", kTop + kStep * slot_}});
}

void Role::ShowChosen() {
  const Clothing* chosen = selected();
  const bool owned = chosen && chosen->owned();
  for (const char* key : {"clothesLevelText", "zhanHun", "zhanHunName", "zhanHunNum", "btn_improve",
                          "word_improve"}) {
    panel_.Set(key, {{"visible", owned}});
  }
  const std::string chest = chosen && !owned ? ChestOf(*chosen) : "";
  for (const char* key :
       {"btn_buy", "moneyVal", "moneyTypeKey", "word_buy", "ownsText", "ownsNum", "ownsType"}) {
    panel_.Set(key, {{"visible", chosen && !owned && chest.empty()}});
  }
  for (const char* key : {"chest", "chestName", "chestOpens"}) {
    panel_.Set(key, {{"visible", !chest.empty()}});
  }
  panel_.Set("bubble_clothes", {{"visible", chosen && !owned}});
  if (!chosen) return;
  panel_.Set("chestName", {{"text", chest}});
  panel_.Set("clothesLevelText", {{"text", "LV" + std::to_string(chosen->level + 1)}});
  panel_.Set("zhanHunNum", {{"text", std::to_string(chosen->souls)}});
  const Value& type = game.tables.dress(chosen->id);
  panel_.Set("moneyVal", {{"text", common::PriceText(type["buyPrice"].toInt())}});
  const protocol::Goods money = protocol::MoneyOf(type["buyMoney"].toInt());
  panel_.Set("ownsNum", {{"text", common::PriceText(double(game.player.Owns(money)))}});
  for (const char* key : {"moneyTypeKey", "ownsType"}) {
    panel_.Set(key, {{"className", CurrencyOf(type)}});
  }
}

// In which chapter's chest it lies; "" for what is sold.
std::string Role::ChestOf(const Clothing& clothing) const {
  const Value& chapter = game.tables.dress(clothing.id)["chapter"];
  if (chapter.isNothing()) return "";
  const Value& names = game.configuration.lanCon()["map"]["number"];
  return base::ReplaceFirst(game.configuration.text("role", "chest"), "@chapter@",
                            names[chapter.toInt()].textOr(""));
}

// His own, and what the chosen clothing would add.
void Role::ShowWorth(bool counting) {
  const core::Hero hero = this->hero();
  const core::Worth worth = game.player.heroes.WorthOf(hero);
  const std::array parts = {worth.life, worth.atk, worth.def, worth.crit};
  const Clothing* chosen = selected();
  const Value& rules = game.tables.pubinfo();
  for (std::size_t i = 0; i < bars_.size(); ++i) {
    const char* key = kProperties[i];
    const double bonus =
        chosen ? game.tables.DressAt(chosen->id, chosen->level)[key].toInt() : parts[i].clothes;
    const double start = rules["intPropertyCfg"][key].toInt();
    const double top = rules[i == 0 ? "topLife" : "topProperty"].toInt();
    const RoleBar::Worth now{parts[i].own, bonus};
    counting ? bars_[i]->CountTo(now, start, top, i == 0) : bars_[i]->Show(now, start, top);
  }
  const std::string name = game.tables.hero(hero.type)["name"].textOr("");
  panel_.Set("roleLevelText", {{"text", name + " LV" + std::to_string(hero.level + 1)}});
}

// The player has read what the new level brings: now he sees the bars climb.
void Role::Celebrate() {
  if (!panel_.isOpen()) return;
  ShowWorth(true);
  StopStars();
  sound_ = game.ground.device.sounds.PlaySound("CSou_Levelup");
  const Rect life = maker_.GetItemArea(role, kLifeBar, -1, true);
  stars_.playPartical({life.right() - 30, life.y + 30});
}

void Role::StopStars() {
  stars_.Stop();
  if (!sound_.empty()) game.ground.device.sounds.StopSound(std::exchange(sound_, ""));
}

void Role::ShowSkills() {
  const core::Hero hero = this->hero();
  const Value& skills = game.tables.hero(hero.type)["skillLevelUpCon"];
  const auto seconds = [&](const char* skill, int level) {
    const Value& time = skills[skill]["levelSection"][level];
    return time.toNumber() > 0 ? time.toText() + "秒" : std::string("--");
  };
  const auto rises = [&](const char* skill, int level) {
    return skills[skill][Key("n", level)]["need"].size() > 0;
  };
  const auto& [burns, jumps, special, charged] = hero.skills;
  panel_.Set("arrow0", {{"visible", rises("wsL", special)}});
  panel_.Set("arrow1", {{"visible", rises("ssL", charged)}});
  panel_.Set("wuShuangOpened", {{"visible", !burns}});
  panel_.Set("xushuangKeepTime", {{"visible", burns}, {"text", seconds("wsL", special)}});
  panel_.Set("skillCDTime", {{"text", seconds("ssL", charged)}});
  panel_.Set("jumpSkillOpened", {{"className", jumps ? "hasOpen" : "beUnopen"}});
  panel_.Set("arrow2", {{"visible", !jumps}});
  const int assists = game.tables.ByVip("yuanZhuFree", game.player.account.vip()).toInt();
  panel_.Set("dazhaoTimes", {{"text", std::to_string(assists) + "次"}});
}

// While a finger lies on him: how far he is, and what he has chosen.
void Role::ShowExperience(bool on) {
  const Clothing* chosen = selected();
  panel_.Set("experience", {{"visible", on}});
  if (!on || !roleExp_) return;
  const Experience hero = wardrobe_.ExperienceOf(this->hero());
  roleExp_->Show(hero.has, hero.needs);
  clothExp_->SetVisible(chosen);
  panel_.Set("zhTip", {{"visible", bool(chosen)}});
  if (!chosen) return;
  const Experience clothing = wardrobe_.ExperienceOf(*chosen);
  clothExp_->Show(clothing.has, clothing.needs);
}

// ---- The tutorial, which calls what stands in the forge "Improve_…"

void Role::PointForGuide() {
  if (!stands_) return;
  const auto areaOf = [this](const std::string& key) -> std::optional<Rect> {
    if (key.starts_with(kInForge)) return box_->getKeyArea(key.substr(kInForge.size()));
    return maker_.GetItemArea(role, key, -1, true);
  };
  ui::PointAt(game, GetStateItem<core::StateRole>().guideCfg, areaOf, {this, &Role::OnGuideClick});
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
    return GetProxy<ProxyRole>()->BuyCloth(chosen->id, 1);
  }
  if (key != "close") return;
  if (chosen && chosen->owned() && !chosen->worn) Wear(*chosen);  // he goes in what he has on
  panel_.Hide();
}

void Role::OnFinger(const device::Click& click) {
  constexpr double kDegrees = 0.5;  // for each unit
  if (click.type == device::ClickManager::EvtEnd && turnsFrom_) {
    turnsFrom_.reset();
    ShowExperience(false);
  }
  if (!turnsFrom_) return;
  const int way = *std::exchange(turnsFrom_, click.x) - click.x;
  if (click.type != device::ClickManager::EvtMove) return;  // a finger came or went
  yaw_ += kDegrees * way;
  ShowHero();
}

// Closer than in the hub, and turned by the player's finger.
void Role::ShowHero() {
  if (const auto hub = hub::SafeHouse::Of(game)) {
    hub->setPMKProperty({.pos = {-30, -124, 0}, .roleScale = 1.6f, .yaw = float(yaw_)});
  }
}

void Role::Select(int slot) {
  const std::string id = slot < int(clothes_.size()) ? clothes_[std::size_t(slot)].id : "";
  if (id.empty()) return AddMsg(game.configuration.text("role", "emptyPlace"));
  if (slot == slot_) return;
  PlaySound("res/sound/sound_btn.mp3");
  slot_ = slot;
  forgedLevel_ = -1;
  woreForFixed_ = askedForFixed_ = false;
  yaw_ = 0;
  ShowHero();
  if (const auto hub = hub::SafeHouse::Of(game)) hub->changeDress(id);
  refresh();
}

void Role::Wear(const Clothing& clothing, const base::Callback<>& worn) {
  const std::string place = game.tables.dress(clothing.id)["equipType"].toText();
  GetProxy<ProxyRole>()->EquipCloth(clothing.key, roleId_, place, worn);
}

}  // namespace heroes
