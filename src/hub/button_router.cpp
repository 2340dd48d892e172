#include "hub/button_router.h"

#include <cmath>

#include "core/ground.h"
#include "core/names.h"
#include "core/player/menu_badges.h"
#include "device/device.h"
#include "hub/calls/cmd_safe_house.h"
#include "hub/sf_config.h"

namespace hub {

using namespace core::ConstSafeHouse;
using namespace core::ConstShell;
namespace module = core::ModuleConfige;

namespace {

// Those that only send an order.
constexpr std::pair<std::string_view, core::Text> kOrders[] = {
    {SfConfig::SET_BTN, cmdTypeSetting},
    {SfConfig::USERACCOUNT_BTN, cmdTypeUserAccount},
    {SfConfig::FIGHT_BTN, cmdTypeStartGame},
    {SfConfig::FUBEN_BTN, cmdTypeFuben},
    {SfConfig::XIANGZI, cmdTypeBaoxiang},
    {SfConfig::COLLECT_BTN, cmdTypeCollect},
    {SfConfig::MOVIE_BTN, cmdTypeMovie},
    {SfConfig::VIP, cmdTypeVip},
    {SfConfig::GAME_MONEY, cmdTypeGameMoney},
    {SfConfig::USER_MONEY, cmdTypeUserMoney},
    {SfConfig::ACTIVITY, cmdTypeActivity},
    {SfConfig::TIME_ACTIVITY, cmdTypeTimeActivity},
    {SfConfig::FILL_LIFE, cmdTypeFillLife},
    {SfConfig::COMMUNITY_BTN, cmdTypeCommunity},
};

}  // namespace

const ButtonRouter::Row ButtonRouter::kRows[] = {
    {SfConfig::RETURNUP_DATA, &ButtonRouter::UpdateRecord},
    {SfConfig::EMAIL_BTN, &ButtonRouter::OpenMail},
    {SfConfig::BAOXIANG_BTN, &ButtonRouter::OpenShop},
    {SfConfig::BAG_BTN, &ButtonRouter::OpenBag},
    {SfConfig::HEAD, &ButtonRouter::OpenHero},
    {SfConfig::ROLE_BTN, &ButtonRouter::OpenHero},
    {SfConfig::CLOTHES_BTN, &ButtonRouter::OpenClothes},
    {SfConfig::CHAT_ROOM, &ButtonRouter::ChatRoom},
    {SfConfig::LIANMENG_BTN, &ButtonRouter::OpenGuild},
    {SfConfig::LIFE, &ButtonRouter::ShowStamina},
    {SfConfig::TASK_BTN, &ButtonRouter::OpenTask},
    {SfConfig::XSC_Btn, &ButtonRouter::OpenBook},
    {SfConfig::CLICK_AREA, &ButtonRouter::TouchHero},
};

void ButtonRouter::dispatchEventFun(const Order& order) {
  if (!data_.isInFront()) return;
  for (const auto& [key, type] : kOrders) {
    if (key == order.key) return Send(type);
  }
  for (const Row& row : kRows) {
    if (row.key == order.key) return (this->*row.act)(order);
  }
}

void ButtonRouter::Send(core::Text type,
                        std::initializer_list<std::pair<std::string_view, Value>> more) {
  Value body = Value::Record(more);
  body.Set("type", type);
  DispatchEvent(module::safehouse, cmdSafeHouse, body);
}

// The window of the stamina has counted a point.
void ButtonRouter::UpdateRecord(const Order& order) {
  DispatchEvent(module::shell, cmdData, order.data);
}

// ---- Doors

void ButtonRouter::Visit(core::Text module, core::Text news, core::Text type) {
  if (HasScreen(game, module)) game.badges.SaveMenuTipNum(news);
  Send(type);
}

void ButtonRouter::OpenMail(const Order&) {
  const int num = game.badges.NewLetters();
  const bool talk = game.badges.HasNewTalk();
  if (HasScreen(game, module::mail)) {
    overlay_->refreshCornerIcon(SfConfig::EMAIL_BTN, 0);
    game.badges.SaveMenuTipNum(menuTypeMail);
  }
  Send(cmdTypeOpenEmail, {{"num", num}, {"talk", talk}});
}

void ButtonRouter::OpenShop(const Order&) { Visit(module::shop, menuTypeShop, cmdTypeOpenShop); }
void ButtonRouter::OpenBag(const Order&) { Visit(module::bag, menuTypeBag, cmdTypeBag); }

void ButtonRouter::OpenHero(const Order&) {
  const Value hero = heroes_->RoleStateObject();
  if (!hero.isRecord()) return;
  Send(cmdTypeOpenRole, {{"roleId", hero["roleId"]}, {"state", hero["state"]}});
}

void ButtonRouter::OpenClothes(const Order&) {
  Send(cmdTypeClothes, {{"roleId", heroes_->KeyInRecord(heroes_->role())}});
}

void ButtonRouter::OpenGuild(const Order&) {
  Send(cmdTypeLianmeng, {{"gangOutSide", data_.Data_localpubdata()["gangOutSide"].toBool()}});
}

void ButtonRouter::OpenTask(const Order& order) { Send(cmdTypeTask, {{"cfg", order.data}}); }

void ButtonRouter::OpenChat() {
  const bool isNamed = !data_.Data_4data()["nickName"].textOr("").empty();
  if (!isNamed && HasScreen(game, module::chatroom)) return parts_.askName();
  Send(cmdTypeOpenChatRoom);
}

// ---- The 3D view

void ButtonRouter::TouchHero(const Order& order) {
  if (scene_->hasChest()) {
    return scene_->GetOfflineAward({this, [this] { Send(cmdTypeOfflineAward); }});
  }
  const Point start = order.start.value_or(Point()), end = order.end.value_or(start);
  const double tolerance = game.ground.device.equipment.toleranceDots();
  if (std::abs(end.x - start.x) <= tolerance && std::abs(end.y - start.y) <= tolerance) {
    return heroes_->OnModelClick();
  }
  overlay_->guideSprVis(false);
  if (start.x != end.x) heroes_->Turn(start.x < end.x ? -1 : 1);
}

void ButtonRouter::OpenBook(const Order&) {
  const core::ModuleRow* map = game.facade.row(module::map);
  if (!map || map->command.empty() || !HasScreen(game, module::game)) return SaySoon(game);
  const auto role = heroes_->list().getCurRoleData(heroes_->role());
  if (!role) return;
  scene_->openBook();
  const std::string key = heroes_->list().getKeyFromRoleCon(role->id);
  const std::string dress = data_.roledata()[key]["defaultDress"].textOr("");
  const Value& fightClass = data_.table("propsConFas")[dress]["fightClass"];
  parts_.practice->initStart(key, fightClass.textOr(""), {scene_.get(), &Scene::closeBook});
}

}  // namespace hub
