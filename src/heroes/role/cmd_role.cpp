#include "heroes/role/cmd_role.h"

#include "core/names.h"
#include "core/states/state_records.h"
#include "heroes/role/proxy_role.h"

namespace heroes {

using base::Value;
using namespace core::ConstRole;

void CmdRole::execute(core::NoticeEvent& event) {
  const Value body = event.body;
  const std::string_view type = body["type"].text();
  const auto text = [&](const char* key) { return body[key].textOr(""); };
  if (type == closeRole) {
    if (curState() != core::STATE_ROLE) return;
    const int back = GetStateItem<core::StateRole>().openModuleName;
    return SetState(back < 0 ? core::STATE_HOUSE : back);
  }
  const auto proxy = GetProxy<ProxyRole>();
  if (type == cmdTypeWushuangOpen) proxy->OpenWuShuang();
  if (type == cmdTypeSkillLvUp) proxy->SkillLvUp(text("roleId"), text("skillType"));
  if (type == cmdTypeBuyCloth) proxy->BuyCloth(text("dressId"), body["dressNum"].intOr(1));
  if (type == cmdTypeClothEquip) proxy->EquipCloth(text("propId"), text("roleId"), text("equipId"));
  if (type == cmdTypeForgeCloth) proxy->ForgeCloth(text("roleId"), text("propId"), text("propsid"));
  if (type == cmdTypeGetFixProperty) proxy->getFixProperty(text("roleId"), text("dressId"));
  if (type == cmdTypeJumpSkillOpen) proxy->OpenJumpSkill(text("roleId"));
  if (type == cmdTypeUpSkillLevel) proxy->upSkillLevel(text("roleId"), text("skillId"));
}

}  // namespace heroes
