// What a hero gets better at: the forge of his clothes, his skills, and jumping.
#include "core/player/player.h"
#include "heroes/role/proxy_role.h"
#include "heroes/role/role.h"
#include "protocol/request.h"

namespace heroes {

// ---- The forge

RoleControlBox::Work Role::ForgeWork() const {
  // Something must be chosen before this is called, as the pointer is not checked here.
  const Clothing& chosen = *selected();
  // Levels are stored from 0 and shown from 1, so a stored 0 reads LV 1.
  RoleControlBox::Work work{
      .title = "enhanceClothes", .level = chosen.level + 1, .exp = wardrobe_.ExperienceOf(chosen)};
  if (wardrobe_.IsFull(chosen)) {
    work.isFull = true;
    work.intro = "当前装备已经是最大等级，不需要再强化。";
    return work;
  }
  const Value& costs = game.tables.DressAt(chosen.id, chosen.level)["cost"];
  // Souls are counted from this piece of clothing, not from the player's goods.
  work.props = wardrobe_.Needs(costs, chosen.souls);
  return work;
}

void Role::Forge() {
  forgedLevel_ = selected()->level;
  const auto strike = [this] {
    // The box stays open from stroke to stroke, so each press looks up the choice again instead of
    // keeping a pointer from the opening.
    const Clothing* chosen = selected();
    if (!chosen) return;
    const std::string inWardrobe = chosen->worn ? "" : chosen->key;
    GetProxy<ProxyRole>()->ForgeCloth(roleId_, chosen->key, inWardrobe);
  };
  box_->sure = {this, strike};
  box_->show(ForgeWork());
}

// The forge shows what each stroke has brought. A new level is announced, and the bars wait for
// that.
void Role::FollowForge() {
  const Clothing* chosen = selected();
  // forgedLevel_ tells the forge from a skill, which opens the same box but sets it to -1 first.
  if (!chosen || forgedLevel_ < 0 || !box_->isOpen()) return;
  // Remembering the new level at once announces it only once: after 3 to 4 the next call compares
  // 4 with 4 and merely refreshes.
  const int before = std::exchange(forgedLevel_, chosen->level);
  chosen->level > before ? box_->ShowLevelup(wardrobe_.GainsOf(*chosen, before))
                         : box_->refreshUI(ForgeWork());
}

// ---- Skills

// The server takes them from what he wears. So what is shown is put on first, unless he only tries
// it on.
Clothing Role::PaysWithSouls() const {
  const Clothing* chosen = selected();
  return chosen && chosen->owned() ? *chosen : hero().worn;
}

void Role::RaiseSkill(const char* skill) {
  const core::Hero hero = this->hero();
  const bool isSpecial = std::string_view(skill) == "wsL";
  // Without burns there is no level to raise yet, so this request goes out instead and no box
  // opens.
  if (isSpecial && !hero.skills.burns) return GetProxy<ProxyRole>()->OpenWuShuang();
  const int reached = isSpecial ? hero.skills.special : hero.skills.charged;
  const Value& levels = game.tables.hero(hero.type)["skillLevelUpCon"][skill];
  // The row of the level reached holds the price of the next step: at 2 it is n2. Where the row is
  // missing, the player gets the noOpen text.
  const Value& level = levels[Key("n", reached)];
  if (!level.isRecord()) return AddMsg(game.configuration.text("role", "noOpen"));
  const std::string intro = level["intro"].textOr("");
  // Both must hold: the present row asks for nothing and no further row follows.
  const bool isFull = level["need"].size() == 0 && !levels[Key("n", reached + 1)].isRecord();
  if (isFull) return AddMsg(intro);
  forgedLevel_ = -1;
  // Holds its own copies of the hero's id and the skill's name, because it may run only after Wear
  // has finished.
  const auto learn = [proxy = GetProxy<ProxyRole>(), hero = roleId_, skill = std::string(skill)] {
    proxy->upSkillLevel(hero, skill);
  };
  const auto raise = [this, learn] {
    box_->hide();
    // Asked again at the press, so it goes by what is chosen then. A worn piece lets the skill be
    // learned at once; another is put on first and learn follows.
    const Clothing paying = PaysWithSouls();
    paying.worn ? learn() : Wear(paying, learn);
  };
  box_->sure = {this, raise};
  box_->show({.title = isSpecial ? "upgradeAttack" : "upgradeSkill",
              .intro = intro,
              .props = wardrobe_.Needs(level["need"], PaysWithSouls().souls)});
}

void Role::LearnToJump() {
  constexpr int kUsualPrice = 188;
  const core::Hero hero = this->hero();
  if (hero.skills.jumps) return;
  // The price is only for the question; the request carries nothing but the hero's id.
  const int price = game.tables.hero(hero.type)["jumpSkillProp"][0]["num"].intOr(kUsualPrice);
  const auto learn = [this](const core::MsgAnswer& answer) {
    if (answer.button == 0) GetProxy<ProxyRole>()->OpenJumpSkill(roleId_);
  };
  AddMsg({.info = "花费" + std::to_string(price) + "钻石开启跳跃技能！",
          .btns = {{"确定", "取消"}},
          .callBackFun = opening.Guard(learn)});
}

// A higher level is offered only where it brings more.
void Role::TellOfAssists() {
  const int vip = game.player.account.vip();
  const auto freeAt = [this](int level) { return game.tables.ByVip("yuanZhuFree", level).toInt(); };
  const std::string own = game.configuration.text("role", "assists");
  // The plain message needs both a configured text and no gain one level up. With 2 free uses now
  // and 2 at the next level it is enough; with 3 there, the upgrade is offered.
  if (!own.empty() && freeAt(vip + 1) <= freeAt(vip)) return AddMsg(own);
  const auto see = [this](const core::MsgAnswer& answer) {
    if (answer.button != 0) return;
    const Value page =
        Value::Record({{"atype", "vip"}, {"moduleName", "vip"}, {"tagAct", 1}, {"tmp", "ok"}});
    ShowCallCbUI("activity", Value::Record({{"cbType", int(protocol::Request::ACTIVITY_PANEL)},
                                            {"param", page}}));
  };
  constexpr char kUsual[] =
      "单个关卡发动免费大招次数有限，使用辅助·大招电池能获取额外次数，最多9次，"
      "vip等级可以升级免费释放次数。";
  AddMsg({.info = own.empty() ? kUsual : own,
          .btns = {{"upgrade_r", "取消"}},
          .callBackFun = opening.Guard(see)});
}

}  // namespace heroes
