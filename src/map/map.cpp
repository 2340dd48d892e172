#include "map/map.h"

#include <algorithm>

#include "base/text/text.h"
#include "core/actions/back_key.h"
#include "core/ground.h"
#include "core/names.h"
#include "net/packs/web_res_loader.h"
#include "platform/app/application.h"
#include "ui/pictures/sl_texture_atlas.h"
#include "ui/widgets/base/rect_value.h"

namespace map {

using namespace core::ConstMap;
using core::ModuleConfige::shell;

namespace {

constexpr double kPatience = 20'000, kBeforeTurn = 800;  // ms

// "group3" and "3" are the same chapter; "-1" is none.
std::string NumberOf(const std::string& text, const char* prefix) {
  const std::string number = base::ReplaceFirst(text, prefix, "");
  return number == "-1" ? "" : number;
}

const std::vector<std::string> kTables = {"propsCon", "pubinfo",    "roleCon",    "propsExCon",
                                          "resAll",   "packAllNew", "propsConFas"};

}  // namespace

Map::Map(core::GameManager& game, shell::Shell& shell)
    : BaseUi(game),
      shell_(shell),
      data_(game),
      files_(data_),
      gifts_(base::MakeRef<ChapterGifts>(data_)),
      worldMapUI_(base::MakeRef<wordMap>(shell.maker, data_)),
      fbUI_(base::MakeRef<fbMap>(shell.maker, data_)),
      mainMapUI_(base::MakeRef<mainMap>(shell.maker, data_)),
      loadUI_(base::MakeRef<loadingUI>(shell.maker, "resLoading")),
      pListUI_(base::MakeRef<playerListUI>(shell.maker, data_)),
      achieveUI_(base::MakeRef<achieveInfUI>(shell.maker, data_)) {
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
                       achieveUI_->hide();
                       mainMapUI_->canTouch = true;
                     }});
}

template <class F>
auto Map::ForThis(F function) {
  return [this, opening = opening_, function](const auto&... arguments) {
    if (initFlag_ && opening == opening_) function(arguments...);
  };
}

// ---- Opening

void Map::init() {
  initFlag_ = true;
  ++opening_;
  back_.Cancel();
  back_ = game.backKey.Over({this, &Map::OnBack});
  data_.mapType = sMap().type;
  if (ShowsChapters()) worldMapUI_->init();
  if (ShowsActivities()) fbUI_->init();
  AddEventListener(shell, core::ConstShell::cmdDataTypeChange, {this, &Map::DataChange});
  LoadData();
}

// Chapters and activities stay, or go on opening; for anything else what stands goes first.
void Map::refresh() {
  const bool stays =
      (ShowsChapters() && worldMapUI_->initFlag()) || (ShowsActivities() && fbUI_->initFlag());
  if (stays) return GuideInFront();
  Clear();
  init();
}

void Map::release() {
  Clear();
  sMap().closeOpen = nullptr;  // it was for this opening
}

void Map::Clear() {
  if (!std::exchange(initFlag_, false)) return;
  HideLoadTip();
  back_.Cancel();
  loadingTimer_.Cancel();
  turning_.Cancel();
  RemoveEventListener(shell, core::ConstShell::cmdDataTypeChange, {this, &Map::DataChange});
  if (worldMapUI_->initFlag()) cookie_[game.session.uid] = worldMapUI_->getCur();
  loadUI_->release();
  pListUI_->release();
  achieveUI_->release();
  mainMapUI_->release();
  fbUI_->release();
  worldMapUI_->release();
  files_.Clear();
  data_.mapCfg = data_.roleAll = data_.tables = {};
  guideKey_.clear();
}

void Map::LoadData() {
  ShowLoadTip();
  loadingTimer_.Cancel();
  loadingTimer_ = game.ground.app.time.timers.After(
      kPatience, {this, ForThis([this] { Fail("base", "net_err"); })});
  std::vector<std::string> names = kTables;
  if (data_.mapType == MapData::STORY) names.push_back("instance");
  if (data_.mapType == MapData::FUBEN) names.push_back("activityInstance");
  GetUsrData({"all"}, {this, ForThis([this, names](const Value&, const Value& parts) {
                         data_.roleAll = parts[0];
                         GetConData(names, {this, ForThis([this](const Value& asked,
                                                                 const Value& tables) {
                                              TakeTables(asked, tables);
                                            })});
                       })});
}

void Map::TakeTables(const Value& names, const Value& tables) {
  data_.tables = Value::Record();
  bool complete = data_.roleAll["7"].isRecord() && data_.roleAll["1"].isRecord();
  for (std::size_t i = 0; i < names.size(); ++i) {
    data_.tables.Set(names[i].toText(), tables[i]);
    complete &= tables[i].isRecord();
  }
  if (!complete) return Fail("map", "loadCfgFailed");
  const Value& stages = data_.mapType == MapData::STORY ? data_.tables["instance"]
                                                        : data_.tables["activityInstance"];
  data_.mapCfg = data_.mapType >= MapData::OTHERS ? sMap().instanceCfg : stages;
  if (data_.mapCfg.isRecord()) Ready();
}

// Nothing can be shown: the message ends the screen.
void Map::Fail(const char* section, const char* key) {
  HideLoadTip();
  loadingTimer_.Cancel();
  AddMsg({.info = game.configuration.text(section, key),
          .callBackFun = {this, ForThis([this](const core::MsgAnswer&) { Close(); })}});
}

void Map::Ready() {
  HideLoadTip();
  loadingTimer_.Cancel();
  game.ground.webResources.init(data_.tables["resAll"], data_.tables["packAllNew"]);
  if (data_.mapType >= MapData::OTHERS) return OpenStage({MapData::kHandedIn, "0"});
  data_.mapType == MapData::FUBEN ? ShowActivities() : ShowStory();
}

void Map::ShowActivities() {
  if (ShowsActivities()) return fbUI_->upDate(sMap().sltActivityInstance);
  const std::string instance = NumberOf(sMap().sltInstance, "instance");
  OpenStage({MapData::kActivity, instance.empty() ? "0" : instance});
}

void Map::ShowStory() {
  const common::StagePlace next = common::getNextLevel(data_.mapCfg, data_.war());
  const Selection named{NumberOf(sMap().sltGroup, "group"), NumberOf(sMap().sltInstance, "instance")};
  const bool isNamed = !named.group.empty() && !named.instance.empty();
  Selection start = isNamed ? named : Selection{std::to_string(next.group), std::to_string(next.instance)};
  if (!ShowsChapters()) return OpenStage(start);
  const auto kept = cookie_.find(game.session.uid);
  if (kept != cookie_.end()) start = kept->second;
  if (start.place().group == next.group) start.instance = std::to_string(next.instance);
  worldMapUI_->upDate(start);
}

std::optional<common::StagePlace> Map::named() {
  const std::string group = NumberOf(sMap().sltGroup, "group");
  const std::string instance = NumberOf(sMap().sltInstance, "instance");
  if (group.empty() || instance.empty()) return {};
  return common::StagePlace{Value(group).toInt(), Value(instance).toInt()};
}

// The chapters stand: the player may touch them, unless he is led on.
void Map::worldMapCom() {
  worldMapUI_->touch = true;
  const auto wanted = named();
  const bool isElsewhere = wanted && wanted->group != worldMapUI_->getCur().place().group;
  isElsewhere ? TurnTo(*wanted) : GuideChapters();
}

void Map::TurnTo(common::StagePlace stage) {
  worldMapUI_->touch = false;
  turning_.Cancel();
  turning_ = game.ground.app.time.timers.After(
      kBeforeTurn, {this, ForThis([this, stage] { worldMapUI_->gotoLevel(stage); })});
}

// ---- One stage

void Map::OpenStage(Selection stage) {
  stage_ = std::move(stage);
  const Value& record = data_.getNowIns(stage_);
  if (!record.isRecord()) return CannotOpen();
  ShowLoadTip();
  GetConData(files_.ListsOf(record), {this, ForThis([this](const Value& names, const Value& lists) {
                                        getLevelResCallBack(names, lists);
                                      })});
}

void Map::getLevelResCallBack(const Value& names, const Value& lists) {
  HideLoadTip();
  files_.Take(names, lists, sMap().resListCfg) ? showMainMap() : CannotOpen();
}

// Without its files a fight would hang, so the stage stays shut.
void Map::CannotOpen() {
  TellGuide(false);
  AddMsg({.info = data_.text("loadCfgFailed"),
          .callBackFun = {this, ForThis([this](const core::MsgAnswer&) { ClosePanel(*mainMapUI_); })}});
}

void Map::showMainMap() {
  const Value& record = data_.getNowIns(stage_);
  const std::vector<std::string> files = files_.getResList(record);
  const auto missing = game.ground.webResources.getLoadQue(files);
  if (!missing) return CannotOpen();
  TellGuide(missing->empty());
  if (!missing->empty()) return loadUI_->Open(files);
  const bool atOnce = record.has("caseShowCWin") && !record["caseShowCWin"].toBool();
  if (atOnce || sMap().goWhere == 2) {
    return goBattle({.stage = stage_, .role = "0", .sltRole = sMap().sltRole});
  }
  mainMapUI_->canTouch = true;
  mainMapUI_->Open(stage_);
}

void Map::goBattle(const Choice& choice) {
  stage_ = choice.stage;
  Entry entry;
  const auto refusal = CheckEntry(data_, choice, entry);
  refusal ? Refuse(*refusal, choice) : StartFight(choice, entry);
}

void Map::Refuse(const Refusal& refusal, const Choice& choice) {
  core::Message message{.info = refusal.text};
  if (refusal.kind == Refusal::Closing) {
    message.callBackFun = {this, ForThis([this](const core::MsgAnswer&) {
                             if (!mainMapUI_->initFlag()) Close();
                           })};
  }
  if (refusal.kind == Refusal::MorePlays || refusal.kind == Refusal::OnePlay) {
    message.btns = {{data_.text("sure"), data_.text("cancle")}};
    const bool onePlay = refusal.kind == Refusal::OnePlay;
    message.callBackFun = {this, ForThis([this, onePlay, choice](const core::MsgAnswer& answer) {
                             if (answer.button != 0) return;
                             onePlay ? BuyPlay(choice) : AddMsg(data_.text("getVipBuyTimes"));
                           })};
  }
  AddMsg(std::move(message));
}

// And then into the fight, if it went well.
void Map::BuyPlay(const Choice& choice) {
  const auto again = ForThis([this, choice] {
    goBattle({.stage = choice.stage, .role = choice.role, .sltRole = choice.sltRole});
  });
  const Value callBack =
      Value::FunctionOf([self = base::Weak<Map>(this), again](std::span<const Value>) {
        if (const auto keep = self.Lock()) again();
        return Value();
      });
  DispatchEvent(core::ModuleConfige::map, cmdMap,
                Value::Record({{"type", sendBuyFBTime}, {"callBack", callBack}}));
}

void Map::StartFight(const Choice& choice, const Entry& entry) {
  constexpr const char* levelTypeArr[] = {"", "interest", "bossSkull"};
  BannerPictures pictures;
  const int type = data_.getNowIns(choice.stage)["type"].toInt();
  if (worldMapUI_->initFlag()) {
    pictures.name = worldMapUI_->getLevelNameTexture(choice.stage.place().group);
  }
  if (type == 1 || type == 2) pictures.type = shell_.maker.atlas.GetTexture(levelTypeArr[type]);
  const Value request = SltInstance(data_, choice, entry, pictures);
  if (!request.isRecord()) return AddMsg(data_.text("roleClock"));
  worldMapUI_->releaseList();
  DispatchEvent(core::ModuleConfige::map, cmdMap,
                Value::Record({{"type", sendWarMsg}, {"request", request}}));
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
  if (verb == wordMap::SHOW_LEVELINF && numbers.size() == 2) {
    OpenStage({std::string(numbers[0]), std::string(numbers[1])});
  }
}

void Map::OnActivities(base::Event& event) {
  const mapEvent& told = mapEvent::Of(event);
  const auto numbers = base::Split(told.fields(), "-");
  const Selection activity{MapData::kActivity, std::string(numbers.back())};
  if (told.verb() == fbMap::CLOSE) return Close();
  if (told.verb() == fbMap::SHOW_HELP) return ShowHelp(10);
  if (told.verb() == fbMap::SHOW_FBLIST) return ShowRanking(activity);
  if (told.verb() == fbMap::SHOW_LEVELINF) OpenStage(activity);
}

// Who wants to see others shows himself, too: he needs a name.
void Map::ShowRanking(const Selection& ranking) {
  if (data_.nickName().empty()) return shell_.setUserName->init();
  ranking_ = ranking;
  const bool isStory = ranking.group != MapData::kActivity;
  pListUI_->Open(ranking, isStory ? worldMapUI_->getRankList(ranking.place().group) : Value());
}

void Map::OnRanking(base::Event& event) {
  if (mapEvent::Of(event).verb() == playerListUI::CLOSE) return pListUI_->hide();
  DispatchEvent(core::ModuleConfige::map, cmdMap,
                Value::Record({{"type", sendGetBestJudgeReword},
                               {"groupid", ranking_.instance},
                               {"mapType", int(MapData::FUBEN)}}));
}

void Map::ShowAchievements(const Selection& stage) {
  const Value& record = data_.getNowIns(stage);
  Value shown = Value::List();
  for (const Value& achievement : record["achievement"].items()) {
    if (achievement["showCom"].toBool()) shown.Push(achievement);
  }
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
  enum { Group, Instance, Role, Buffs, Count };
  const auto fields = base::Split(told.fields(), "@");
  if (verb == mainMap::SHOW_ACHIEVE && fields.size() > Instance) {
    return ShowAchievements({std::string(fields[Group]), std::string(fields[Instance])});
  }
  if (verb != mainMap::SHOW_WAR) return;
  if (fields.size() < Count) return;
  Choice choice{.stage = {std::string(fields[Group]), std::string(fields[Instance])},
                .role = std::string(fields[Role]),
                .sltRole = sMap().sltRole};
  for (const std::string_view buff : base::Split(fields[Buffs], ",")) {
    if (!buff.empty()) choice.buffs.emplace_back(buff);
  }
  goBattle(choice);
}

void Map::OnDownload(base::Event& event) {
  const mapEvent& told = mapEvent::Of(event);
  const bool failed = told.verb() == loadingUI::MSG;
  if (failed) AddMsg(std::string(told.fields()));
  if (failed || told.verb() == loadingUI::CLOSE) return ClosePanel(*loadUI_);
  if (told.verb() != loadingUI::SURE) return;
  loadUI_->hide();
  showMainMap();
}

void Map::DataChange(core::NoticeEvent& event) {
  const auto paths = event.body.items();
  const bool progress = std::any_of(paths.begin(), paths.end(), [](const Value& path) {
    constexpr std::string_view kParts[] = {"6.story", "6.acgift", "6.actwar"};
    return std::any_of(std::begin(kParts), std::end(kParts), [&](std::string_view part) {
      return path.text().find(part) != std::string_view::npos;
    });
  });
  if (!progress) return;
  worldMapUI_->refreshGift();
  pListUI_->refreshGift();
  if (stage_.group == MapData::kHandedIn) mainMapUI_->Refresh();
}

// ---- Closing

void Map::ClosePanel(baseMap& panel) {
  if (!hasView()) return Close(true);
  if (sMap().backState != -1) return Close();
  panel.hide();
  if (sMap().guideCfg.isRecord()) GuideInFront();
}

void Map::OnBack(base::Event& key) {
  const std::initializer_list<baseMap*> fromTheTop = {achieveUI_.get(), pListUI_.get(),
                                                      loadUI_.get(), mainMapUI_.get()};
  const auto panel = std::ranges::find_if(fromTheTop, &baseMap::isShown);
  if (panel == fromTheTop.end()) return;
  key.Stop();
  (*panel)->PressClose();
}

void Map::Close(bool whereFrom) {
  Value order = Value::Record({{"type", sendCloseMsg}});
  if (whereFrom && sMap().closeOpen.toBool()) {
    order.Set("closeOpen", sMap().closeOpen);
  } else if (sMap().backState != -1) {
    order.Set("backState", sMap().backState);
  }
  DispatchEvent(core::ModuleConfige::map, cmdMap, order);
}

// ---- The tutorial

// A view that still moves tells by itself when it stands.
void Map::GuideInFront() {
  const std::pair<const baseMap*, void (Map::*)()> views[] = {
      {loadUI_.get(), &Map::GuideDownload},
      {mainMapUI_.get(), &Map::GuideStage},
      {fbUI_.get(), &Map::GuideActivities},
      {worldMapUI_.get(), &Map::worldMapCom}};
  for (const auto& [view, guide] : views) {
    if (!view->isShown()) continue;
    if (view->stands()) (this->*guide)();
    return;
  }
}

// To the stage that is named, else to the next one, on its own page.
void Map::GuideChapters() {
  if (!sMap().guideCfg.isRecord()) return;
  pointedAt_ = named().value_or(common::getNextLevel(data_.mapCfg, data_.war()));
  if (pointedAt_.group != worldMapUI_->getCur().place().group) return TurnTo(pointedAt_);
  PointAt({"main_battle"}, worldMapUI_->getArea(pointedAt_));
}

void Map::GuideActivities() {
  const std::string key = sMap().sltActivityInstance;
  if (key.empty()) return;
  PointAt({"main_battle"}, fbUI_->getFbArea(Value(NumberOf(key, "instance")).toInt()));
}

void Map::PointAt(std::initializer_list<const char*> keys, const Rect& area) {
  const Value step = sMap().guideCfg;
  if (!step.isRecord()) return;
  Value(step).Set("clickCall",
                  Value::FunctionOf([self = base::Weak<Map>(this)](std::span<const Value> arguments) {
                    const auto keep = self.Lock();
                    if (keep && !arguments.empty()) keep->guideCallBack(arguments[0].toText());
                    return Value();
                  }));
  bool wanted = false;
  for (const char* key : keys) {
    Value target = step["list"][key];
    if (!target.isRecord()) continue;
    target.Set("rect", ui::ValueOf(area));
    wanted = true;
  }
  if (wanted) InitComplete(step);
}

void Map::guideCallBack(const std::string& key) {
  if (!initFlag_) return;
  if (key == "main_battle") {
    guideKey_ = key;  // told when the stage stands
    const std::string activity = NumberOf(sMap().sltActivityInstance, "instance");
    return OpenStage(
        data_.mapType == MapData::FUBEN
            ? Selection{MapData::kActivity, activity}
            : Selection{std::to_string(pointedAt_.group), std::to_string(pointedAt_.instance)});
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
  const std::string key = std::exchange(guideKey_, "");
  if (!key.empty()) ClickResult(key, success);
}

}  // namespace map
