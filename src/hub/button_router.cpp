#include "hub/button_router.h"

#include <cmath>

#include "core/ground.h"
#include "core/names.h"
#include "core/player/menu_badges.h"
#include "core/player/player.h"
#include "device/device.h"
#include "hub/data/role_vo.h"
#include "hub/sf_config.h"

namespace hub {

using namespace core::ConstShell;
namespace module = core::ModuleConfige;

namespace {

// Those that need nothing but the door.
constexpr std::pair<std::string_view, void (Doors::*)()> kPlain[] = {
    {SfConfig::SET_BTN, &Doors::Setting},      {SfConfig::USERACCOUNT_BTN, &Doors::UserAccount},
    {SfConfig::FIGHT_BTN, &Doors::StartGame},  {SfConfig::FUBEN_BTN, &Doors::Fuben},
    {SfConfig::XIANGZI, &Doors::Baoxiang},     {SfConfig::COLLECT_BTN, &Doors::Collect},
    {SfConfig::MOVIE_BTN, &Doors::Movie},      {SfConfig::VIP, &Doors::Vip},
    {SfConfig::GAME_MONEY, &Doors::GameMoney}, {SfConfig::USER_MONEY, &Doors::UserMoney},
    {SfConfig::ACTIVITY, &Doors::Activity},    {SfConfig::TIME_ACTIVITY, &Doors::TimeActivity},
    {SfConfig::FILL_LIFE, &Doors::FillLife},   {SfConfig::COMMUNITY_BTN, &Doors::Community},
};

}  // namespace

const ButtonRouter::Row ButtonRouter::kRows[] = {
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
  for (const auto& [key, open] : kPlain) {
    if (key == order.key) return (doors_.*open)();
  }
  for (const Row& row : kRows) {
    if (row.key == order.key) return (this->*row.act)(order);
  }
}

// ---- Doors

void ButtonRouter::Visit(core::Text module, core::Text news, void (Doors::*open)()) {
  if (doors_.HasScreen(module)) game.badges.SaveMenuTipNum(news);
  (doors_.*open)();
}

void ButtonRouter::OpenMail(const Order&) {
  const int num = game.badges.NewLetters();
  const bool talk = game.badges.HasNewTalk();
  if (doors_.HasScreen(module::mail)) {
    overlay_->refreshCornerIcon(SfConfig::EMAIL_BTN, 0);
    game.badges.SaveMenuTipNum(menuTypeMail);
  }
  doors_.OpenEmail(num, talk);
}

void ButtonRouter::OpenShop(const Order&) { Visit(module::shop, menuTypeShop, &Doors::OpenShop); }
void ButtonRouter::OpenBag(const Order&) { Visit(module::bag, menuTypeBag, &Doors::Bag); }

// A sleeper may not stand in the player's record yet: the lantern knows him by the table's key.
void ButtonRouter::OpenHero(const Order&) {
  const Value hero = heroes_->RoleStateObject();
  if (!hero.isRecord()) return;
  const int state = hero["state"].toInt();
  const bool sleeps = state == RoleVo::kAsleep;
  doors_.OpenRole(sleeps ? heroes_->role() : hero["roleId"].textOr(""), state);
}

void ButtonRouter::OpenClothes(const Order&) {
  doors_.Clothes(heroes_->KeyInRecord(heroes_->role()));
}

void ButtonRouter::OpenGuild(const Order&) {
  doors_.Lianmeng(game.tables["localPubinfo"]["gangOutSide"].toBool());
}

void ButtonRouter::OpenTask(const Order& order) { doors_.Task(order.data); }

void ButtonRouter::OpenChat() {
  const bool isNamed = !game.player.profile.name().empty();
  if (!isNamed && doors_.HasScreen(module::chatroom)) {
    return parts_.askName({this, &ButtonRouter::OpenChat});
  }
  doors_.OpenChatRoom();
}

// ---- The 3D view

void ButtonRouter::TouchHero(const Order& order) {
  if (scene_->hasChest()) {
    return scene_->GetOfflineAward({this, [this] { doors_.OfflineAward(); }});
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
  if (!map || map->command.empty() || !doors_.HasScreen(module::game)) return doors_.SaySoon();
  const std::string key = heroes_->role();
  const Value& hero = game.tables.hero(key);
  if (!hero.isRecord()) return;
  scene_->openBook();
  const Value& fightClass = game.tables.dress(hero["defaultDress"].textOr(""))["fightClass"];
  parts_.practice->initStart(key, fightClass.textOr(""), {scene_.get(), &Scene::CloseBook});
}

}  // namespace hub
