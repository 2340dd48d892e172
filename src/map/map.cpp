/*
 * Runs the map: chooses the view to open from the record sMap(), answers what the panels tell, and
 * leads from a stage into its fight. A stage passes through OpenStage, which fetches its tables,
 * showMainMap, which puts a download first if packs are missing, goBattle, which checks the entry,
 * and StartFight. stage_ names the stage throughout. Listeners, timers and answers that come later
 * are tied to opening; refresh clears it before init starts anew, so that nothing from an earlier
 * opening reaches the new one.
 */
#include "map/map.h"

#include <algorithm>

#include "base/text/text.h"
#include "core/actions/back_key.h"
#include "core/ground.h"
#include "hub/safe_house.h"
#include "map/proxy_map.h"
#include "net/packs/web_res_loader.h"
#include "platform/app/application.h"
#include "ui/pictures/sl_texture_atlas.h"
#include "ui/widgets/base/guide_step.h"

namespace map {
namespace {

constexpr double kBeforeTurn = 800;  // ms

// "group3" and "3" are the same chapter; "-1" is none.
std::string NumberOf(const std::string& text, const char* prefix) {
  const std::string number = base::ReplaceFirst(text, prefix, "");
  return number == "-1" ? "" : number;
}

}  // namespace

Map::Map(core::GameManager& game, shell::Shell& shell, const FightSlot& fight)
    : BaseUi(game),
      shell_(shell),
      fight_(fight),
      data_(game),
      files_(data_),
      gifts_(base::MakeRef<ChapterGifts>(data_)),
      worldMapUI_(base::MakeRef<wordMap>(shell.maker, data_)),
      fbUI_(base::MakeRef<fbMap>(shell.maker, data_)),
      mainMapUI_(base::MakeRef<mainMap>(shell.maker, data_)),
      loadUI_(base::MakeRef<loadingUI>(shell.maker, "resLoading")),
      pListUI_(base::MakeRef<playerListUI>(shell.maker, data_)),
      achieveUI_(base::MakeRef<achieveInfUI>(shell.maker, data_)) {
  // MAP_CLICK brings what was tapped. TWEEN_COMPLETE says that a panel has come to rest, and only
  // then do the areas the tutorial points at stay where they are.
  worldMapUI_->Listen(mapEvent::MAP_CLICK, {this, &Map::OnChapters});
  worldMapUI_->Listen(mapEvent::MAP_PREPARE_OK, {this, [this](base::Event&) { worldMapCom(); }});
  worldMapUI_->Listen(mapEvent::TWEEN_COMPLETE, {this, [this](base::Event&) { GuideChapters(); }});
  fbUI_->Listen(mapEvent::MAP_CLICK, {this, &Map::OnActivities});
  fbUI_->Listen(mapEvent::TWEEN_COMPLETE, {this, [this](base::Event&) { GuideActivities(); }});
  mainMapUI_->Listen(mapEvent::MAP_CLICK, {this, &Map::OnStage});
  mainMapUI_->Listen(mapEvent::TWEEN_COMPLETE, {this, [this](base::Event&) { GuideStage(); }});
  loadUI_->Listen(mapEvent::MAP_CLICK, {this, &Map::OnDownload});
  loadUI_->Listen(mapEvent::TWEEN_COMPLETE, {this, [this](base::Event&) { GuideDownload(); }});
  pListUI_->Listen(mapEvent::MAP_CLICK, {this, &Map::OnRanking});
  achieveUI_->getRoleTexture = [this](const std::string& hero) {
    return mainMapUI_->getRoleTexture(hero);
  };
  achieveUI_->Listen(mapEvent::MAP_CLICK, {this, [this](base::Event&) {
                                             // ShowAchievements took the touches away from the
                                             // stage panel behind; here it gets them back.
                                             achieveUI_->hide();
                                             mainMapUI_->canTouch = true;
                                           }});
}

// ---- Opening

void Map::init() {
  // Both listeners belong to opening. refresh clears it before it calls init again, otherwise each
  // key and each progress would be handled twice.
  opening.Own(game.backKey.Over({this, &Map::OnBack}));
  opening.Own(game.player.Listen(core::Player::kProgress, {this, &Map::OnProgress}));
  data_.mapType = sMap().type;
  const bool isStory = data_.mapType == MapData::STORY;
  // From OTHERS on, the table is handed in with the record instead of being read from the game's
  // tables.
  data_.mapCfg = data_.mapType >= MapData::OTHERS
                     ? sMap().instanceCfg
                     : game.tables[isStory ? "instance" : "activityInstance"];
  // Some servers write an empty table as a list.
  if (!data_.mapCfg.isContainer()) return CannotOpen();
  // A table that was handed in has no list to choose from, so its stage "0" opens directly.
  if (data_.mapType >= MapData::OTHERS) return OpenStage({MapData::kHandedIn, "0"});
  isStory ? ShowStory() : ShowActivities();
}

// Chapters and activities stay, or go on opening; for anything else what stands goes first.
void Map::refresh() {
  const bool stays =
      (ShowsChapters() && worldMapUI_->initFlag()) || (ShowsActivities() && fbUI_->initFlag());
  // What stands is kept as it is, and only the tutorial is led on from there.
  if (stays) return GuideInFront();
  // First the pending answers, then the panels: no late answer can then open something in the
  // middle of the change.
  opening.Clear();
  Clear();
  init();
}

void Map::release() {
  const bool comesBack = curState() == core::STATE_ROLE &&
                         GetStateItem<core::StateRole>().openModuleName == core::STATE_MAP;
  // Must come before Clear, because it asks the stage panel for the hero who is sent off, and
  // Clear releases that panel.
  if (comesBack) ComeBackToStage();
  Clear();
  if (!comesBack) sMap().closeOpen = nullptr;  // it was for this opening
}

void Map::Clear() {
  busy_.Cancel();
  // The page is kept for each account, and ShowStory opens it next time. It is read before the
  // chapters are released, and only if they were built.
  if (worldMapUI_->initFlag()) cookie_[game.session.uid] = worldMapUI_->getCur();
  loadUI_->release();
  pListUI_->release();
  achieveUI_->release();
  mainMapUI_->release();
  fbUI_->release();
  worldMapUI_->release();
  files_.Clear();
  data_.mapCfg = {};
  // A tutorial step that still waits for its stage is dropped here without a result.
  guideKey_.clear();
}

void Map::ShowActivities() {
  if (ShowsActivities()) return fbUI_->Open(sMap().sltActivityInstance);
  // When the list is not wanted, the activity named by sltInstance opens at once.
  OpenStage({MapData::kActivity, activity()});
}

void Map::ShowStory() {
  const common::StagePlace next = nextStage();
  common::StagePlace start = named().value_or(next);
  if (!ShowsChapters()) return OpenStage(Selection::Of(start));
  // Taken out of the record, so that a purpose counts for one opening only.
  const std::string purpose = std::exchange(sMap().purpose, "");
  const auto kept = cookie_.find(game.session.uid);
  // "sweep" starts at the stage won last; without a purpose the page kept from last time is used,
  // if there is one; otherwise it is the named stage or else the next one. A named stage in
  // another chapter still gets its turn, as worldMapCom goes there afterwards.
  if (purpose == "sweep") {
    start = lastWon();
  } else if (purpose.empty() && kept != cookie_.end()) {
    start = kept->second;
  }
  // Within the chapter of the next stage the next stage itself is shown: with {3, 1} kept and {3,
  // 4} next, it opens at {3, 4}.
  worldMapUI_->Open(start.group == next.group ? next : start);
}

common::StagePlace Map::nextStage() const {
  return common::getNextLevel(data_.mapCfg, game.player.progress.ticket());
}

common::StagePlace Map::lastWon() const {
  const Value& ticket = game.player.progress.ticket();
  return {ticket["now_g"].toInt(), ticket["now_i"].toInt()};
}

std::optional<common::StagePlace> Map::named() {
  const std::string group = NumberOf(sMap().sltGroup, "group");
  const std::string instance = NumberOf(sMap().sltInstance, "instance");
  // Both parts are needed: "group3" with the instance "-1" names no stage.
  if (group.empty() || instance.empty()) return {};
  return common::StagePlace{Value(group).toInt(), Value(instance).toInt()};
}

std::string Map::activity() { return NumberOf(sMap().sltInstance, "instance"); }

// The chapters stand: the player may touch them, unless he is led on.
void Map::worldMapCom() {
  worldMapUI_->touch = true;
  const auto wanted = named();
  // Only the chapter is compared; a wanted stage on the page that is shown needs no turn.
  const bool isElsewhere = wanted && wanted->group != worldMapUI_->getCur().group;
  isElsewhere ? TurnTo(*wanted) : GuideChapters();
}

void Map::TurnTo(common::StagePlace stage) {
  // No touches while the page waits to be turned; worldMapCom allows them again.
  worldMapUI_->touch = false;
  // A later call replaces a turn that is still waiting, so that two of them never follow each
  // other.
  turning_.Cancel();
  turning_ = opening.Own(game.ground.app.time.timers.After(
      kBeforeTurn, {this, [this, stage] { worldMapUI_->gotoLevel(stage); }}));
}

// ---- One stage

void Map::OpenStage(Selection stage) {
  // Kept before the fetch, since showMainMap reads it only when the answer has come.
  stage_ = std::move(stage);
  const Value& record = data_.getNowIns(stage_);
  if (!record.isRecord()) return CannotOpen();
  // The sign of an earlier stage goes before a new one is held; the answer takes down the new one,
  // whether the stage opens or not.
  busy_.Cancel();
  busy_ = opening.Own(HoldLoadTip());
  const std::vector<std::string> names = files_.ListsOf(record);
  // The names are captured by value because the answer may come after this method has returned.
  const auto open = [this, names](const std::vector<Value>& lists) {
    busy_.Cancel();
    files_.Take(names, lists, sMap().resListCfg) ? showMainMap() : CannotOpen();
  };
  game.tables.Fetch(names, opening.Guard(open));
}

// Without its files a fight would hang, so the stage stays shut.
void Map::CannotOpen() {
  // A waiting tutorial step learns of the failure first. Whatever is answered to the message,
  // ClosePanel then decides whether the map itself stays.
  TellGuide(false);
  AddMsg(
      {.info = data_.text("loadCfgFailed"),
       .callBackFun = opening.Guard([this](const core::MsgAnswer&) { ClosePanel(*mainMapUI_); })});
}

void Map::showMainMap() {
  const Value& record = data_.getNowIns(stage_);
  const std::vector<std::string> files = files_.getResList(record);
  const auto missing = game.ground.webResources.getLoadQue(files);
  // No queue at all means that it is unknown what is missing, and the stage stays shut. An empty
  // queue means that everything is here.
  if (!missing) return CannotOpen();
  TellGuide(missing->empty());
  // When the player confirms the finished download, OnDownload comes back to this method, which
  // looks at the queue again.
  if (!missing->empty()) return loadUI_->Open(files);
  // Only a record that has this field and sets it to false skips the panel; without the field the
  // panel is shown. goWhere 2 skips it for any stage.
  const bool atOnce = record.has("caseShowCWin") && !record["caseShowCWin"].toBool();
  if (atOnce || sMap().goWhere == 2) {
    return goBattle({.stage = stage_, .role = "0", .sltRole = sMap().sltRole});
  }
  // ShowAchievements may have switched this off during an earlier showing.
  mainMapUI_->canTouch = true;
  mainMapUI_->Open(stage_);
}

void Map::goBattle(const Choice& choice) {
  stage_ = choice.stage;
  Entry entry;
  // The check also fills entry, which is used only when there is no refusal.
  const auto refusal = CheckEntry(data_, choice, entry);
  refusal ? Refuse(*refusal, choice) : StartFight(choice, entry);
}

void Map::Refuse(const Refusal& refusal, const Choice& choice) {
  core::Message message{.info = refusal.text};
  const bool isHungry = refusal.kind == Refusal::Hungry;
  if (isHungry) message.btns = {{data_.text("eat"), data_.text("cancle")}};
  if (isHungry || refusal.kind == Refusal::Closing) {
    message.callBackFun = opening.Guard([this, isHungry](const core::MsgAnswer& answer) {
      if (isHungry && answer.button == 0) return GoAndEat();
      // When the fight was to begin at once there is no stage panel to go back to, so the map
      // closes.
      if (!mainMapUI_->initFlag()) Close();
    });
  }
  if (refusal.kind == Refusal::MorePlays || refusal.kind == Refusal::OnePlay) {
    message.btns = {{data_.text("sure"), data_.text("cancle")}};
    const bool onePlay = refusal.kind == Refusal::OnePlay;
    // The choice is copied because the answer comes after this method has returned. The first
    // button buys one play, or, for MorePlays, shows the text about getting more.
    message.callBackFun = opening.Guard([this, onePlay, choice](const core::MsgAnswer& answer) {
      if (answer.button != 0) return;
      onePlay ? BuyPlay(choice) : AddMsg(data_.text("getVipBuyTimes"));
    });
  }
  AddMsg(std::move(message));
}

// What he has, or where there is more.
void Map::GoAndEat() {
  constexpr int kFood = 1;  // the tab, in the bag and in the shop
  // An item counts as food when using it gives more than 0 of "tl".
  const auto feeds = [this](const core::Item& item) {
    return game.tables.item(item.id)["use"]["tl"].toInt() > 0;
  };
  // A single such item is enough to open the bag; otherwise the shop opens on the same tab.
  if (std::ranges::any_of(game.player.items.all(), feeds)) {
    GetStateItem<core::StateBag>().tebType = kFood;
    return SetState(core::STAGE_BAG);
  }
  GetStateItem<core::StateShop>().type = kFood;
  SetState(core::STATE_SHOP);
}

// And then into the fight, if it went well.
void Map::BuyPlay(const Choice& choice) {
  const auto again = [this, choice](const core::Reply& reply) {
    // Any failure but a damaged reply ends here. Otherwise goBattle checks the entry from the
    // start instead of going straight into the fight.
    if (!reply.done() && reply.kind != core::Reply::Damaged) return;
    goBattle({.stage = choice.stage, .role = choice.role, .sltRole = choice.sltRole});
  };
  GetProxy<ProxyMap>()->BuyFBTime(opening.Guard(again));
}

void Map::StartFight(const Choice& choice, const Entry& entry) {
  constexpr const char* levelTypeArr[] = {"", "interest", "bossSkull"};
  world::Banner banner;
  const int type = data_.getNowIns(choice.stage)["type"].toInt();
  // The picture with the chapter's name comes from the chapters' panel; when that is not built,
  // the banner goes without a name.
  if (worldMapUI_->initFlag()) {
    banner.name = worldMapUI_->getLevelNameTexture(choice.stage.place().group);
  }
  // Type 1 shows "interest", type 2 "bossSkull". Others get no picture, and the test also keeps
  // the index within the array.
  if (type == 1 || type == 2) banner.kind = shell_.maker.atlas.GetTexture(levelTypeArr[type]);
  auto order = SltInstance(data_, choice, entry, std::move(banner));
  // Without an order no fight begins, and the map stays as it is. That is why the chapters' list
  // is released only after this.
  if (!order) return AddMsg(data_.text("roleClock"));
  worldMapUI_->releaseList();
  BeginFight(game, fight_, *std::move(order));
}

// ---- What the panels tell

void Map::OnChapters(base::Event& event) {
  const mapEvent& told = mapEvent::Of(event);
  const std::string verb(told.verb()), fields(told.fields());
  const auto numbers = base::Split(fields, "-");
  if (verb == wordMap::CLOSE) return Close();
  if (verb == wordMap::SHOW_MSG) return AddMsg(fields);
  if (verb == wordMap::SHOW_PLAYERLIST) return ShowRanking({fields, ""});
  if (verb == wordMap::SHOW_AWARD) return gifts_->showS(Value(numbers[0]).toInt());
  // "3-4" opens instance 4 of group 3; fields that do not split into two parts are ignored.
  if (verb == wordMap::SHOW_LEVELINF && numbers.size() == 2) {
    OpenStage({std::string(numbers[0]), std::string(numbers[1])});
  }
}

void Map::OnActivities(base::Event& event) {
  const mapEvent& told = mapEvent::Of(event);
  const auto numbers = base::Split(told.fields(), "-");
  // The last part is the number: "fb-2" gives "2". It is taken for every verb, so Split has to
  // yield at least one part even for empty fields.
  const Selection activity{MapData::kActivity, std::string(numbers.back())};
  if (told.verb() == fbMap::CLOSE) return Close();
  if (told.verb() == fbMap::SHOW_HELP) return ShowHelp(10);
  if (told.verb() == fbMap::SHOW_FBLIST) return ShowRanking(activity);
  if (told.verb() == fbMap::SHOW_LEVELINF) OpenStage(activity);
}

// Who wants to see others shows himself, too: he needs a name.
void Map::ShowRanking(const Selection& ranking) {
  if (game.player.profile.name().empty()) {
    // Comes back here with the same ranking once the name is set, and the test above is made
    // again.
    return shell_.setUserName->init(opening.Guard([this, ranking] { ShowRanking(ranking); }));
  }
  // Kept for OnRanking, which needs its instance when the gift is claimed.
  ranking_ = ranking;
  const bool isStory = ranking.group != MapData::kActivity;
  // A chapter may hand over a ranking that is already known; for an activity the empty value makes
  // the panel ask the server.
  pListUI_->Open(ranking, isStory ? worldMapUI_->getRankList(ranking.place().group) : Value());
}

void Map::OnRanking(base::Event& event) {
  if (mapEvent::Of(event).verb() == playerListUI::CLOSE) return pListUI_->hide();
  // The panel tells only two things, so this is the claim of the gift, which it offers for
  // activities alone.
  GetProxy<ProxyMap>()->GetBestJudgeReword(ranking_.instance, MapData::FUBEN);
}

void Map::ShowAchievements(const Selection& stage) {
  const Value& record = data_.getNowIns(stage);
  Value shown = Value::List();
  for (const Value& achievement : record["achievement"].items()) {
    if (achievement["showCom"].toBool()) shown.Push(achievement);
  }
  // With nothing to show, no panel opens and the stage keeps its touches.
  if (shown.size() == 0) return;
  mainMapUI_->canTouch = false;
  achieveUI_->Open(shown, record["roles"]);
}

void Map::OnStage(base::Event& event) {
  const mapEvent& told = mapEvent::Of(event);
  const std::string verb(told.verb());
  if (verb == mainMap::CLOSE) return ClosePanel(*mainMapUI_);
  if (verb == mainMap::SHOW_MSG) return AddMsg(std::string(told.fields()));
  if (verb == mainMap::SHOW_HELP) return ShowHelp(109);
  // The places of the fields between "@": "3@4@12@a,b" means group 3, instance 4, role 12 and the
  // buffs a and b.
  enum { Group, Instance, Role, Buffs, Count };
  const auto fields = base::Split(told.fields(), "@");
  if (verb == mainMap::SHOW_ACHIEVE && fields.size() > Instance) {
    return ShowAchievements({std::string(fields[Group]), std::string(fields[Instance])});
  }
  if (verb != mainMap::SHOW_WAR) return;
  // A fight needs all four fields, while achievements above need only the first two.
  if (fields.size() < Count) return;
  Choice choice{.stage = {std::string(fields[Group]), std::string(fields[Instance])},
                .role = std::string(fields[Role]),
                .sltRole = sMap().sltRole};
  for (const std::string_view buff : base::Split(fields[Buffs], ",")) {
    // Splitting an empty field can yield an empty part, which is no buff.
    if (!buff.empty()) choice.buffs.emplace_back(buff);
  }
  goBattle(choice);
}

void Map::OnDownload(base::Event& event) {
  const mapEvent& told = mapEvent::Of(event);
  const bool failed = told.verb() == loadingUI::MSG;
  if (failed) AddMsg(std::string(told.fields()));
  // A failure shows its text and closes the panel like a tap on close. The code that follows as a
  // second event has no case here and ends at the next line.
  if (failed || told.verb() == loadingUI::CLOSE) return ClosePanel(*loadUI_);
  if (told.verb() != loadingUI::SURE) return;
  loadUI_->hide();
  showMainMap();
}

void Map::OnProgress() {
  worldMapUI_->refreshGift();
  pListUI_->refreshGift();
  // Only a stage that was handed in is drawn again when the progress changes.
  if (stage_.group == MapData::kHandedIn) mainMapUI_->Refresh();
}

// ---- Closing

void Map::ClosePanel(baseMap& panel) {
  // With no view behind it, closing the panel means leaving: to the view that lay there before, if
  // ComeBackToStage has noted STATE_MAP, else out of the map. With a view, a backState other than
  // -1 leaves the map as well; otherwise the panel just hides and the tutorial goes on with what
  // is now in front.
  if (!hasView() && sMap().backState == core::STATE_MAP) return ShowWhereHeCameFrom();
  if (!hasView()) return Close(true);
  if (sMap().backState != -1) return Close();
  panel.hide();
  if (sMap().guideCfg.isRecord()) GuideInFront();
}

// Who makes a hero stronger for a stage finds its panel again, and behind it what lay there. The
// screen of heroes is about who stands in the hub.
void Map::ComeBackToStage() {
  if (const auto hub = hub::SafeHouse::Of(game)) hub->ShowHero(mainMapUI_->SendToGrow());
  if (!hasView()) return;  // the record names the stage
  core::StateMap& map = sMap();
  // The record is prepared for the next opening: it names this stage, and backState tells
  // ClosePanel that a view of the map lay behind it.
  map.goWhere = 1;
  map.sltGroup = stage_.group;
  map.sltInstance = stage_.instance;
  map.backState = core::STATE_MAP;
}

void Map::ShowWhereHeCameFrom() {
  core::StateMap& map = sMap();
  // The type is carried over clearStyle, so that refresh opens the same kind of map.
  const int type = map.type;
  map.clearStyle();
  map.type = type;
  refresh();
}

void Map::OnBack(base::Event& key) {
  // From front to back, so that one press closes only the foremost panel. Chapters and activities
  // are not among them: with no panel shown the key is not stopped here.
  const std::initializer_list<baseMap*> fromTheTop = {achieveUI_.get(), pListUI_.get(),
                                                      loadUI_.get(), mainMapUI_.get()};
  const auto panel = std::ranges::find_if(fromTheTop, &baseMap::isShown);
  if (panel == fromTheTop.end()) return;
  key.Stop();
  (*panel)->PressClose();
}

void Map::Close(bool whereFrom) {
  // closeOpen is handed on only when the map is left from a panel without a view behind it.
  Leave(game, whereFrom ? sMap().closeOpen : Value(), sMap().backState);
}

// ---- The tutorial

// A view that still moves tells by itself when it stands.
void Map::GuideInFront() {
  const std::pair<const baseMap*, void (Map::*)()> views[] = {
      {loadUI_.get(), &Map::GuideDownload},
      {mainMapUI_.get(), &Map::GuideStage},
      {fbUI_.get(), &Map::GuideActivities},
      {worldMapUI_.get(), &Map::worldMapCom}};
  // Only the foremost view that is shown counts. The return stands outside the test for rest, so
  // that nothing behind a moving panel is pointed at.
  for (const auto& [view, guide] : views) {
    if (!view->isShown()) continue;
    if (view->stands()) (this->*guide)();
    return;
  }
}

// To the stage that is named, else to the next one, on its own page.
void Map::GuideChapters() {
  if (!sMap().guideCfg.isRecord()) return;
  // Remembered because guideCallBack opens this stage when the step is tapped.
  pointedAt_ = named().value_or(nextStage());
  // The area is asked for only on the stage's own page, so the page is turned first.
  if (pointedAt_.group != worldMapUI_->getCur().group) return TurnTo(pointedAt_);
  PointAt({"main_battle"}, worldMapUI_->getArea(pointedAt_));
}

void Map::GuideActivities() {
  const std::string key = sMap().sltActivityInstance;
  if (key.empty()) return;
  // Scrolls before the area is taken, since getFbArea measures where the card stands at that
  // moment.
  fbUI_->gotoFb(key);
  PointAt({"main_battle"}, fbUI_->getFbArea(Value(NumberOf(key, "instance")).toInt()));
}

void Map::PointAt(std::initializer_list<std::string_view> keys, const Rect& area) {
  const Value step = sMap().guideCfg;
  const auto isHere = [&](std::string_view key) { return std::ranges::count(keys, key) > 0; };
  // A step that names none of these keys belongs to another view and is left alone.
  if (std::ranges::none_of(step["list"].keys(), isHere)) return;
  ui::PointAt(
      game, step, [&](const std::string& key) { return isHere(key) ? area : Rect{}; },
      opening.Guard([this](const std::string& key) { guideCallBack(key); }));
}

void Map::guideCallBack(const std::string& key) {
  if (key == "main_battle") {
    guideKey_ = key;  // told when the stage stands
    const std::string activity = NumberOf(sMap().sltActivityInstance, "instance");
    // Returns before the ClickResult at the end: whether this step went well is known only when
    // TellGuide is called from showMainMap or CannotOpen.
    return OpenStage(data_.mapType == MapData::FUBEN ? Selection{MapData::kActivity, activity}
                                                     : Selection::Of(pointedAt_));
  }
  if (key == "go_battle") mainMapUI_->goBattle();
  if (key == "map_load") loadUI_->onClickBtn();
  if (key == "map_loadComplete") {
    loadUI_->hide();
    showMainMap();
  }
  ClickResult(key, true);
}

void Map::TellGuide(bool success) {
  // Emptied as it is read, so that a step is answered once, and a stage opened without the
  // tutorial answers nothing.
  const std::string key = std::exchange(guideKey_, "");
  if (!key.empty()) ClickResult(key, success);
}

}  // namespace map
