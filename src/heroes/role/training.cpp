// What a hero gets better at: the forge of his clothes, his skills, and jumping.
#include <algorithm>

#include "core/names.h"
#include "heroes/role/role.h"
#include "protocol/request.h"

namespace heroes {

using namespace core::ConstRole;

// ---- The forge

RoleControlBox::Work Role::ForgeWork() const {
  const Clothing& chosen = *selected();
  const Value& level = data_.LevelOf(chosen, chosen.level());
  RoleControlBox::Work work{
      .title = "enhanceClothes", .level = chosen.level() + 1, .exp = data_.ExperienceOf(chosen)};
  if (data_.IsFull(chosen)) {
    work.intro = "当前装备已经是最大等级，不需要再强化。";
    return work;
  }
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

// The forge shows what each stroke has brought. A new level is announced, and the bars wait for
// that.
void Role::FollowForge() {
  const Clothing* chosen = selected();
  if (!chosen || forgedLevel_ < 0 || !box_->isOpen()) return;
  const int before = std::exchange(forgedLevel_, chosen->level());
  chosen->level() > before ? box_->ShowLevelup(data_.GainsOf(*chosen, before))
                           : box_->refreshUI(ForgeWork());
}

// ---- Skills

void Role::RaiseSkill(const char* skill) {
  const Value hero = data_.Hero(roleId_);
  if (std::string_view(skill) == "wsL" && hero["wuShuang"].toInt() == 0) {
    return Send(cmdTypeWushuangOpen, {});
  }
  const Value& level =
      data_.TypeOf(hero)["skillLevelUpCon"][skill]["n" + std::to_string(hero[skill].toInt())];
  if (!level.isRecord()) return AddMsg(game.configuration.text("role", "noOpen"));
  const std::string intro = level["intro"].textOr("");
  if (level["need"].size() == 0) return AddMsg(intro);
  // He pays with the souls of what he wears, whatever he is trying on.
  const auto worn = std::ranges::find_if(clothes_, &Clothing::worn);
  const int souls = worn == clothes_.end() ? 0 : worn->own["soul"].toInt();
  forgedLevel_ = -1;
  const auto raise = [this, skill = std::string(skill)] {
    box_->hide();
    Send(cmdTypeUpSkillLevel, {{"roleId", roleId_}, {"skillId", skill}});
  };
  box_->sure = {this, raise};
  box_->show({.title = std::string_view(skill) == "wsL" ? "upgradeAttack" : "upgradeSkill",
              .intro = intro,
              .props = data_.Needs(level["need"], souls)});
}

void Role::LearnToJump() {
  constexpr int kUsualPrice = 188;
  const Value hero = data_.Hero(roleId_);
  if (hero["jumpSkill"].toInt() != 0) return;
  const int price = data_.TypeOf(hero)["jumpSkillProp"][0]["num"].intOr(kUsualPrice);
  const auto learn = [this](const core::MsgAnswer& answer) {
    if (answer.button == 0 && isOpen_) Send(cmdTypeJumpSkillOpen, {{"roleId", roleId_}});
  };
  AddMsg({.info = "花费" + std::to_string(price) + "钻石开启跳跃技能！",
          .btns = {{"确定", "取消"}},
          .callBackFun = {this, learn}});
}

void Role::TellOfAssists() {
  const auto see = [this](const core::MsgAnswer& answer) {
    if (answer.button != 0) return;
    const Value page =
        Value::Record({{"atype", "vip"}, {"moduleName", "vip"}, {"tagAct", 1}, {"tmp", "ok"}});
    ShowCallCbUI("activity",
                 Value::Record({{"cbType", int(protocol::Request::ACTIVITY_PANEL)}, {"param", page}}));
  };
  AddMsg({.info = "单个关卡发动免费大招次数有限，使用辅助·大招电池能获取额外次数，最多9次，"
                  "vip等级可以升级免费释放次数。",
          .btns = {{"upgrade_r", "取消"}},
          .callBackFun = {this, see}});
}

}  // namespace heroes
