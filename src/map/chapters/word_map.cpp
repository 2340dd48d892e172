#include "map/chapters/word_map.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "core/game_manager.h"
#include "core/ground.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "platform/draw2d/tree/quad.h"

namespace map {

using common::StagePlace;
using ui::SLMouseEvent;

namespace {

constexpr const char* kLayout = "res/nomalRes/uicfg/worldMap.cfg";
constexpr const char* kDrag = "worldMap";
constexpr double kMargin = 50;   // beyond the screen's edge
constexpr double kAside = 0.8;   // alpha of the page that does not count
constexpr double kClosed = 0.5;  // alpha of the stages of a locked chapter

}  // namespace

wordMap::wordMap(ui::SLUIMaker& maker, MapData& data)
    : baseMap(maker, "worldMap0", kLayout),
      data_(data),
      pictures_(MakeRef<ChapterPictures>(maker.game.ground,
                                         base::Callback<int>{this, &wordMap::OnPictures})),
      players_(MakeRef<TopPlayers>(data, base::Callback<int>{this, &wordMap::OnFirstPlayer})),
      other_(maker, *this, kLayout, "worldMap1"),
      pages_{MakeRef<ChapterPage>(panel_), MakeRef<ChapterPage>(other_)} {
  other_.onTouch = panel_.onTouch;
  other_.onBuilt = {this, &wordMap::OnPages};
}

// ---- From the file to the first chapter

void wordMap::Open(StagePlace start) {
  if (initFlag()) return;
  if (!signedIn_.active()) {  // the files may be others now
    constexpr int kNone = -1;
    pictures_->DropAllBut(kNone);
    signedIn_ = maker_.game.signedIn.Begin();
  }
  const auto veil = MakeRef<platform::draw2d::Quad>(maker_.stagew(), maker_.stageh(), 0);
  veil->SetAlpha(0.5);
  maker_.game.ground.device.layers.stelvoContain->AddAt(veil, 0);
  veil_ = veil;
  now_ = 0;
  cur_ = {std::clamp(start.group, 0, std::max(levelLen() - 1, 0)), start.instance};
  init();
}

// The first page waits beside the screen for the second one, and for what it is to show.
void wordMap::uiCallBack() {
  page().Park(beside(1), 1);
  other_.Open();
}

void wordMap::OnPages() {
  tweenConfig_ = panel_.description()["tweenConfig"];
  posArr_ = panel_.description()["posArr"];
  for (const auto& page : pages_) page->Furnish();
  page().Park(home(), 1);
  otherPage().Park(beside(1), kAside);
  refreshLevel(page(), cur_.group);
  stands_ = true;
  mapEvent ready(mapEvent::MAP_PREPARE_OK);
  Dispatch(ready);
}

void wordMap::release() {
  if (!initFlag()) return;
  maker_.RemoveRegistEvent(kDrag);
  for (const auto& page : pages_) page->Release();
  other_.Close();
  baseMap::release();
  veil_->Dispose();
  veil_ = {};
  pictures_->DropAllBut(cur_.group);
  touch = tweenFlag_ = moveFlag_ = false;
  target_.reset();
  pressed_.reset();
}

// ---- What a page shows

void wordMap::refreshLevel(ChapterPage& page, int chapter) {
  if (chapter < 0 || chapter >= levelLen()) return;
  page.Clear();
  page.chapter = chapter;
  ShowWays(page);
  ShowGift(page);
  page.SetShown({"player"}, false);
  players_->Ask(chapter);
  pictures_->Want(data_.mapCfg, chapter);
  ShowPictures(page, false);
}

void wordMap::ShowWays(ChapterPage& page) {
  const int chapter = page.chapter;
  const Value& story = data_.player.progress.story();
  const int next = common::getNextLevel(data_.mapCfg, data_.player.progress.ticket()).group;
  page.SetShown({"pageLeft", "arrowLeft"}, chapter > 0);
  page.SetShown({"pageRight", "arrowRight"}, chapter < levelLen() - 1);
  const bool isNew = story.isRecord() && !data_.player.progress.wasAt({1, 0});
  page.SetShown({"Guide"}, chapter == 0 && levelLen() > 1 && !isClosed(1) && isNew);
  const bool before = chapter < next;
  page.Set("shine", {{"visible", chapter != next},
                     {"x", before ? 1012 : 108},
                     {"scaleX", before ? 1 : -1},
                     {"noResetBase", true}});
}

// It comes when the last stage can be entered, shines while it can be opened, and goes with the last
// reward.
void wordMap::ShowGift(ChapterPage& page) {
  const Value& story = data_.player.progress.story();
  const auto flag = [&](const char* name) {
    return story[fmt::format("g{}{}", page.chapter, name)].toInt() == 1;
  };
  const int last = common::StageCount(data_.mapCfg, page.chapter) - 1;
  const bool shows = story.isRecord() && !flag("s") && !data_.isLocked({page.chapter, last});
  using enum ChapterPage::Gift;
  if (!shows) return page.ShowGift(None);
  const bool half = flag("tgs");
  const bool ready = half ? common::SJudge(data_.mapCfg, story, page.chapter)
                          : common::PassJudge(data_.mapCfg, story, page.chapter);
  page.ShowGift(ready ? Ready : half ? Half : Locked);
}

void wordMap::refreshGift() {
  if (isBuilt() && page().chapter >= 0) ShowGift(page());
}

void wordMap::ShowPictures(ChapterPage& page, bool fadeIn) {
  const auto pictures = pictures_->Find(page.chapter);
  if (!pictures) return;
  page.ShowTitle(pictures->title);
  page.ShowMap(pictures->map, StagesOf(page.chapter), isClosed(page.chapter) ? kClosed : 1, fadeIn);
}

std::vector<ChapterPage::Stage> wordMap::StagesOf(int chapter) const {
  constexpr const char* gradeArr[] = {"", "s", "a", "b", "c"};
  const int count = common::StageCount(data_.mapCfg, chapter);
  std::vector<ChapterPage::Stage> stages;
  for (int i = 0; i < count; ++i) {
    const int grade = data_.player.progress.grade({chapter, i});
    const bool graded = grade >= 1 && grade <= 4;
    stages.push_back({.grade = graded ? gradeArr[grade] : "",
                      .label = fmt::format("{}-{}", chapter + 1, i + 1),
                      .type = common::StageOf(data_.mapCfg, {chapter, i})["type"].toInt(),
                      .state = graded ? newNumRec::TYPE_NORMAL : newNumRec::TYPE_NOW,
                      .place = PlaceOf({chapter, i})});
    if (!data_.isLocked({chapter, i})) continue;
    stages.back().grade.clear();
    stages.back().state = newNumRec::TYPE_LOCK;
  }
  return stages;
}

// One without a place of its own still wants to be found.
Point wordMap::PlaceOf(StagePlace stage) const {
  const int count = common::StageCount(data_.mapCfg, stage.group);
  const Value& place = posArr_["a" + std::to_string(stage.group)][stage.instance];
  return {place[0].numberOr(ChapterPage::kMapWide * (stage.instance + 1) / (count + 1)),
          place[1].numberOr(ChapterPage::kMapTall * 0.6)};
}

void wordMap::OnPictures(int chapter) {
  if (!isBuilt()) return;
  for (const auto& page : pages_) {
    if (page->chapter == chapter) ShowPictures(*page, true);
  }
}

void wordMap::OnFirstPlayer(int chapter) {
  const TopPlayers::First* first = players_->Find(chapter);
  if (!isBuilt() || !first) return;
  for (const auto& page : pages_) {
    if (page->chapter != chapter) continue;
    if (first->texture) page->player().setImgTexture(first->texture);
    page->player().setNum(first->nickName + "|||" + first->score, data_.NameColour(first->vipLevel),
                          data_.language()["vipNameGlowColor"].toBool());
    page->SetShown({"player"}, true);
  }
}

Ref<Texture> wordMap::getLevelNameTexture(int chapter) const {
  const auto pictures = pictures_->Find(chapter);
  return pictures ? pictures->title : nullptr;
}

// ---- Taps

void wordMap::TellHere(const char* verb) {
  Tell(fmt::format("{}@{}-{}", verb, cur_.group, cur_.instance));
}

void wordMap::onTouch(const ui::ItemTouch& touched) {
  if (!isBuilt() || !touch || tweenFlag_) return;
  if (touched.type == SLMouseEvent::TYPE_DOWN && touched.key == "mapSp") BeginDrag(touched.x);
  if (touched.type == SLMouseEvent::TYPE_CLICK && !moveFlag_) {
    OnClick(touched.key, touched.x, touched.y);
  }
}

void wordMap::OnClick(Text key, double x, double y) {
  if (key == "pageRight") Turn(1);
  if (key == "pageLeft") Turn(-1);
  if (key == "close") return TellHere(CLOSE);
  if (key == "Btn_present") return TellHere(SHOW_AWARD);
  if (key == "player") return Tell(fmt::format("{}@{}", SHOW_PLAYERLIST, cur_.group));
  if (key == "mapSp") TapStage(x, y);
}

void wordMap::TapStage(double x, double y) {
  if (page().isMoving() || otherPage().isMoving()) return;
  for (const Text above : {"player", "Btn_present"}) {
    if (page().AreaOf(above).Contains({x, y})) return;
  }
  const int stage = page().StageAt(page().OnMap(x, y));
  if (stage < 0) return;
  cur_.instance = stage;
  TellHere(SHOW_LEVELINF);
}

// ---- Pages

double wordMap::beside(int way) const {
  const double right = maker_.stagew() + kMargin;
  return way > 0 ? right : 2 * home() - right;
}

// False when the way is closed, which the player is told.
bool wordMap::Turn(int way) {
  if (way > 0 && isClosed(cur_.group)) {
    Tell(std::string(SHOW_MSG) + "@" + data_.text("cannotNext"));
    return false;
  }
  if (cur_.group + way < 0 || cur_.group + way >= levelLen()) return false;
  ChapterPage &leaves = page(), &comes = otherPage();
  now_ = 1 - now_;
  cur_ = {cur_.group + way, 0};
  if (comes.chapter != cur_.group) refreshLevel(comes, cur_.group);
  const bool wrongSide = way > 0 ? comes.x() < leaves.x() : comes.x() > leaves.x();
  if (wrongSide) comes.Park(beside(way), kAside);
  tweenFlag_ = true;
  stands_ = false;
  constexpr double kLater = 0.05;  // seconds; a page that comes back
  leaves.Lead(beside(-way), kAside, tweenConfig_[way > 0 ? "toRight" : "toLeft"]);
  comes.Lead(home(), 1, tweenConfig_[way > 0 ? "fromLeft" : "fromRight"], way > 0 ? 0 : kLater,
             {this, &wordMap::TweenCom});
  return true;
}

void wordMap::TweenCom() {
  tweenFlag_ = false;
  stands_ = true;
  if (target_) gotoLevel(*target_);
}

void wordMap::gotoLevel(StagePlace stage) {
  target_.reset();
  if (stage.group == cur_.group) {
    touch = true;
    cur_ = stage;
    return TellTweenComplete();
  }
  const bool exists = stage.group >= 0 && stage.group < levelLen();
  if (exists && Turn(stage.group > cur_.group ? 1 : -1)) {
    target_ = stage;
  } else {
    touch = true;
  }
}

Rect wordMap::getArea(StagePlace stage) const {
  constexpr double kSide = 100;
  if (!isBuilt()) return {};
  const Point place = PlaceOf(stage);
  return page().FromMap({place.x - kSide / 2, place.y - kSide / 2, kSide, kSide});
}

// ---- A finger that draws the page aside

void wordMap::BeginDrag(double x) {
  if (page().isMoving() || otherPage().isMoving()) return;
  moveFlag_ = false;
  pressed_ = x;
  maker_.RegistEvent(kDrag, {this, &wordMap::Drag}, 0,
                     {SLMouseEvent::TYPE_MOVE, SLMouseEvent::TYPE_UP});
}

void wordMap::Drag(const ui::ItemTouch& touched) {
  if (!pressed_ || touched.type == SLMouseEvent::TYPE_UP) return EndDrag();
  auto& ground = maker_.game.ground;
  double way = touched.x - *pressed_;
  const double inSurface = std::abs(way) * ground.app.surface.gameScale().width;
  if (!touch || (!moveFlag_ && inSurface <= ground.device.equipment.toleranceDots())) return;
  moveFlag_ = true;
  const bool ends =
      way > 0 ? cur_.group == 0 : cur_.group == levelLen() - 1 || isClosed(cur_.group);
  if (ends) way = 0;
  page().MoveTo(home() + way);
  if (way == 0 && otherPage().chapter < 0) return;
  const int side = way == 0 ? otherPage().chapter - cur_.group : way > 0 ? -1 : 1;
  const double x = home() + way + side * (beside(1) - home());
  if (way != 0 && otherPage().chapter != cur_.group + side) {
    refreshLevel(otherPage(), cur_.group + side);
    otherPage().Park(x, kAside);
  }
  otherPage().MoveTo(x);
}

void wordMap::EndDrag() {
  maker_.RemoveRegistEvent(kDrag);
  pressed_.reset();
  if (!std::exchange(moveFlag_, false)) return;
  const double x = page().x();
  const bool far = x < -kMargin || x + ChapterPage::kWide > maker_.stagew() + kMargin;
  if (far) return gotoLevel({otherPage().chapter, 0});
  page().Lead(home(), 1, tweenConfig_["pos"]);
  const int side = otherPage().x() < x ? -1 : 1;
  otherPage().Lead(beside(side), kAside, tweenConfig_["pos1"]);
}

}  // namespace map
