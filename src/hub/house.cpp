/*
 * Runs the hub from Open to Close. Open makes the overlay and listens for notices, OnFiles builds
 * the scene and the objects that link it with the overlay, and FirstShow calls the first hero.
 * After that, changes of the player's record come in through refresh, and changes of screen
 * through StateChangeHandler, which wakes the hub or puts it to rest. Timers and listeners belong
 * to scope_, so Close can end them all at once.
 */
#include "hub/house.h"

#include <algorithm>

#include "core/ground.h"
#include "core/names.h"
#include "core/player/menu_badges.h"
#include "core/player/player.h"
#include "core/states/state_records.h"
#include "device/device.h"
#include "device/sound/sound_manager.h"
#include "hub/sf_config.h"
#include "protocol/constants.h"

namespace hub {

using namespace core::ConstShell;
using namespace core::ConstSafeHouse;
using core::Player;
using core::ModuleConfige::safehouse, core::ModuleConfige::shell;
using protocol::Goods;

namespace {

constexpr double kMusicAfterMs = 1000, kFirstShowMs = 200, kTouchesAfterMs = 10,
                 kBookAfterMs = 1500;
constexpr char kMusic[] = "res/sound/safehouse.mp3";

}  // namespace

// Open registers each row, so a further notice needs only a row here and its handler. Handlers can
// be called before the files are there and must test what OnFiles makes.
const House::Heard House::kHeard[] = {
    {shell, menuNumTipChange, &House::OnMenuTip},
    {shell, activitiesChange, &House::OnActivities},
    {shell, changeState, &House::OnState},
    {safehouse, cmdTypeChatroomMsgUpdate, &House::OnChat},
    {safehouse, cmdTypeRoleModuleOpen, &House::OnRoleModule},
    {safehouse, cmdTypeOpenLifeWin, &House::OnLifeWin},
};

House::House(core::GameManager& game, const Parts& parts, const StageSize& stage)
    : GameCalls(game),
      parts_(parts),
      stage_(stage),
      data_(base::MakeRef<HouseData>(game)),
      files_(base::MakeRef<CHouseDB>(game.ground.fileManager)),
      pictures_(*files_) {}

// ---- Opening

void House::Open() {
  // Made before the listeners are registered, because OnMenuTip and OnChat use it without a test.
  overlay_ = parts_.overlay(*data_, stage_);
  scope_.Own(game.ground.app.time.timers.After(
      kMusicAfterMs, {this, [this] { game.ground.device.sounds.PlayBgm(kMusic); }}));
  scope_.Own(game.player.Listen(Player::kAccount | Player::kHeroes, {this, &House::refresh}));
  for (const Heard& heard : kHeard) {
    scope_.Own(AddEventListener(heard.module, heard.name, {this, heard.call}));
  }
  files_->InitRes({this, &House::OnFiles});
}

void House::OnFiles() {
  overlay_->initTopLayer();
  scene_ = parts_.scene(*data_, stage_, pictures_);
  // The order follows the needs: the router takes the heroes, and the guide takes both. The
  // callbacks are set only when all of them exist.
  heroes_ = base::MakeRef<HeroShow>(game, overlay_, scene_);
  router_ = base::MakeRef<ButtonRouter>(game, *data_, overlay_, scene_, heroes_, parts_);
  guide_ = base::MakeRef<GuideStep>(game, overlay_, heroes_, router_);
  scene_->onHideLoadTip = {heroes_.get(), &HeroShow::OnHideLoadTip};
  scene_->onAsleep = {heroes_.get(), &HeroShow::AwakeSprVisbie};
  // The guide comes first: it measures the places while the hero stands, before a waiting turn may
  // send him off again.
  scene_->onMoveOver = {this, [this] {
                          guide_->OnMoveOver();
                          heroes_->OnMoveOver();
                        }};
  scene_->onBook = {overlay_.get(), &Overlay::refreshXSCbtn};
  overlay_->dispatchEventFun = {router_.get(), &ButtonRouter::dispatchEventFun};
  overlay_->openChat = {router_.get(), &ButtonRouter::OpenChat};
  overlay_->cardScrollMoveEnd = {guide_.get(), &GuideStep::cardScrollMoveEnd};
  overlay_->onLifeWinClosed = {this, &House::StateChangeHandler};
  // isInitComp_ is still false here, so this fills the overlay without starting the tutorial;
  // FirstShow does that once a hero has been called.
  refresh();
  // After a fight it is built behind the map.
  if (curState() != core::STATE_HOUSE) StateChangeHandler();
  scope_.Own(game.ground.app.time.timers.After(kFirstShowMs, {this, &House::FirstShow}));
}

// 1: something was earned while the player was away; 0: there is the book.
int House::Chest() const { return game.player.account.data()["lxjl"].toInt(); }

void House::FirstShow() {
  // The hero is called before the guide is asked, since a step may wait for his arrival. An empty
  // roleId leads to "role0".
  heroes_->showRole(GetStateItem<core::StateSafeHouse>().roleId);
  if (Chest() == 1) scene_->AddChest();
  isInitComp_ = true;
  AwaitBook();
  guide_->HandleNewPlayer();
  built();
}

// Needs an earlier Open, because the overlay is used without a test; the scene may still be null
// if the files never came.
void House::Close() {
  // Comes first, so that no timer or listener calls into parts that are being taken down.
  scope_.Cancel();
  if (scene_) scene_->disposeAll();  // may claim a reward on its way
  overlay_->disposeAll();
  // Users go before what they use: the guide holds the router, and both hold the heroes.
  guide_.reset();
  router_.reset();
  heroes_.reset();
  files_->release();
  pictures_.dispose();
  // The 3D view is everybody's.
  game.ground.device.layers.SetRender3D(true);
}

// ---- What is new

void House::refresh() {
  // The record may change before the files are there; OnFiles calls this again once the scene
  // exists.
  if (!scene_) return;
  if (isInitComp_) guide_->HandleNewPlayer();
  RefreshOverlay();
  heroes_->Refresh();
}

void House::RefreshOverlay() {
  if (data_->BtnsState()) overlay_->initBtns();
  if (Chest() == 0) scene_->AddBook();
  overlay_->refreshVIP();
  if (overlay_->restoreLifeWinVis()) overlay_->refreshLifeWin();
  RefreshNews();
  if (data_->isInFront()) RefreshActivities();
  const Player& player = game.player;
  overlay_->refreshTopCenter(player.Owns(Goods::Gold), player.Owns(Goods::Diamonds),
                             player.Owns(Goods::Stamina));
}

void House::RefreshNews() {
  overlay_->refreshCornerIcon(SfConfig::BAOXIANG_BTN, game.badges.GetMenuTipNum(menuTypeShop));
  overlay_->refreshCornerIcon(SfConfig::BAG_BTN, game.badges.GetMenuTipNum(menuTypeBag));
  overlay_->refreshCornerIcon(SfConfig::TASK_BTN, data_->missionsDone());
  // Mail shows its number only while the hub is in front. Wake calls this again, so what came in
  // between is made up for.
  if (!data_->isInFront()) return;
  overlay_->refreshCornerIcon(SfConfig::EMAIL_BTN, game.badges.GetMenuTipNum(menuTypeMail));
}

void House::RefreshActivities() {
  if (!data_->BtnsState()) return;
  const Value& activities = game.actvData();
  overlay_->refreshTaskBtn(activities["btns"]["mission"]);
  overlay_->refreshActivBtn(activities["ico"].textOr(""));
}

void House::OnMenuTip(core::NoticeEvent& event) {
  constexpr std::pair<core::Text, std::string_view> kButtons[] = {
      {menuTypeMail, SfConfig::EMAIL_BTN},
      {menuTypeShop, SfConfig::BAOXIANG_BTN},
      {menuTypeBag, SfConfig::BAG_BTN}};
  const Value body = event.body;
  for (const auto& [type, key] : kButtons) {
    // The same rule as in RefreshNews: mail waits until the hub is in front, the shop and the bag
    // do not.
    const bool shows = type != menuTypeMail || data_->isInFront();
    if (shows && body["type"].text() == type) {
      overlay_->refreshCornerIcon(key, body["num"].toInt());
    }
  }
}

void House::OnActivities(core::NoticeEvent&) {
  if (scene_ && data_->isInFront()) RefreshActivities();
}

void House::OnChat(core::NoticeEvent& event) {
  std::string text = event.body["text"].textOr("");
  if (text.empty()) return;
  // Only the first "#0" is replaced: "#0Hi" becomes "#ffffffHi".
  if (const auto at = text.find("#0"); at != text.npos) text.replace(at, 2, "#ffffff");
  overlay_->refreshChatTextLine(text);
}

void House::OnLifeWin(core::NoticeEvent&) {
  if (scene_) overlay_->refreshLifeWin();
}

// ---- Other screens

void House::OnRoleModule(core::NoticeEvent& event) { Borrow(event.body["isOpend"].toBool()); }

void House::OnState(core::NoticeEvent&) {
  // The old value comes back as the new one is stored, so OnComeHome is called on the way home and
  // not at each notice.
  const bool wasHome = std::exchange(isHome_, curState() == core::STATE_HOUSE);
  if (heroes_ && isHome_ && !wasHome) heroes_->OnComeHome();
  // While another screen has the hero, a waiting turn is kept and the hub neither wakes nor rests.
  if (roleModuleOpend_) return;
  if (heroes_) heroes_->DropTurn();
  StateChangeHandler();
}

void House::StateChangeHandler() {
  if (!scene_) return;
  // An open life window puts the hub to rest as another screen does; when it closes,
  // onLifeWinClosed leads here again.
  data_->isInFront() && !overlay_->restoreLifeWinVis() ? Wake() : Rest();
  using namespace core;
  const auto is = [this](int traits) { return (curState() & StatesWith(traits)) != 0; };
  const bool covered = (curState() & SfConfig::allWinModule) != 0;
  game.ground.device.layers.SetRender3D(!covered);
  overlay_->ShowAwakeSpr(!covered);
  overlay_->ShowTop(!is(HidesTop));
  // One of the three traits is enough to hide the cards, while the props give way only to
  // ShowsHero.
  overlay_->ShowCards(!is(HidesCards | HidesView | ShowsHero));  // with the hint round the hero
  scene_->showProps(!is(ShowsHero));
}

void House::AwaitBook() {
  // One wait at a time: each Wake starts the 1500 ms anew.
  book_.Cancel();
  book_ = scope_.Own(game.ground.app.time.timers.After(kBookAfterMs, {this, &House::TellOfBook}));
}

// Once, to who left his first lesson, as soon as nobody else leads him.
void House::TellOfBook() {
  const std::string mark = data_->uid() + "book";
  const bool hasLeft = game.player.account.knowsGuide(protocol::kFirstFightLeft);
  if (!hasLeft || game.slots.guide.isShown() || !data_->isInFront()) return;
  // The mark is written only after the tip was really shown. If ShowBookTip refuses, nothing is
  // kept and the next wait tries again.
  if (data_->GetUserState(mark).isRecord() || !overlay_->ShowBookTip()) return;
  data_->SetUserState(mark, Value::Record({{"told", true}}));
}

void House::Wake() {
  scene_->isStop = false;
  overlay_->setUIBtnAlpha(1);
  overlay_->chatroomVis(true);
  RefreshNews();  // what came while something lay over it
  RefreshActivities();
  scene_->restartPMK();
  // The cards take touches 10 ms after the hub is back. An older wait is dropped first, so that
  // only the newest one counts.
  touches_.Cancel();
  touches_ = scope_.Own(game.ground.app.time.timers.After(
      kTouchesAfterMs, {this, [this] { overlay_->cardScrollTouchable(true); }}));
  AwaitBook();
}

void House::Rest() {
  overlay_->setUIBtnAlpha(0);
  overlay_->chatroomVis(false);
  // Without this, a wait begun by Wake could make the cards touchable again while the hub rests.
  touches_.Cancel();
  overlay_->cardScrollTouchable(false);
  scene_->isStop = true;
  scene_->stopPMK();
}

}  // namespace hub
