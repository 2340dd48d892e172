#include "map/chapters/chapter_page.h"

#include "core/game_manager.h"
#include "core/ground.h"
#include "platform/app/application.h"
#include "platform/draw2d/tree/quad.h"

namespace map {

using platform::draw2d::Quad, platform::draw2d::Tween, platform::draw2d::Transition;

void ChapterPage::Furnish() {
  const auto ground = MakeRef<Quad>(kMapWide, kMapTall, 0);
  ground->SetAlpha(0.5);
  AddItem(ground, "backImg", {}, "mapContain");
  shine_ = MakeRef<shine>(maker_, shine::ARROW);
  AddItem(shine_, "shine", {1012, 293}, "shineContain");
  guide_ = MakeRef<shine>(maker_, shine::GUIDE);
  AddItem(guide_, "Guide", {952, 293}, "shineContain");
  giftShine_ = MakeRef<shine>(maker_, shine::GIFT);
  AddItem(giftShine_, "giftGlow", {}, "giftShine");
  player_ = MakeRef<imageIcon>(maker_, imageIcon::PLAYER);
  player_->SetScale(0.5);
  AddItem(player_, "player", {}, "playerContain", true);
  SetShown({"shine", "Guide", "giftGlow", "player"}, false);
  frames_ = window()->Listen(platform::draw2d::event::kFrame, {this, &ChapterPage::OnFrame});
}

void ChapterPage::Release() {
  Stop();
  frames_.Cancel();
  Clear();
  shine_ = guide_ = giftShine_ = {};
  player_ = {};
}

void ChapterPage::AddItem(const Ref<Node>& node, Text item, Point place, Text child, bool touches) {
  maker_.AddItemToModule(panel_.module(), node,
                         Value::Record({{"key", item},
                                        {"x", place.x},
                                        {"y", place.y},
                                        {"noResetBase", true},
                                        {"event", touches}}),
                         child);
}

void ChapterPage::OnFrame(base::Event&) {
  const double now = maker_.game.ground.app.time.clock.now();
  for (const auto& node : nodes_) node->Move(now);
  for (const auto& mark : {shine_.get(), guide_.get(), giftShine_.get()}) {
    if (mark->visible()) mark->Move(now);
  }
}

// ---- What it shows

void ChapterPage::ShowMap(const Ref<Texture>& picture, const std::vector<Stage>& stages,
                          double alpha, bool fadeIn) {
  mapSp_ = MakeRef<Container>();
  mapSp_->SetClip(Rect{0, 0, kMapWide, kMapTall});
  const auto ground = MakeRef<Image>(picture);
  mapSp_->Add(ground);
  for (const Stage& stage : stages) {
    const auto node = MakeRef<newNumRec>(maker_, stage.grade, stage.label, stage.type, stage.state);
    node->SetPosition(stage.place.x, stage.place.y);
    node->SetAlpha(alpha);
    mapSp_->Add(node);
    nodes_.push_back(node);
  }
  for (const Text item : {"pageRight", "arrowRight"}) Set(item, {{"alpha", alpha}});
  maker_.AddItemToModule(
      panel_.module(), mapSp_,
      Value::Record(
          {{"key", "mapSp"},
           {"noResetBase", true},
           {"event", true},
           {"eventArea", Value::Record({{"x", 0}, {"y", 0}, {"w", kMapWide}, {"h", kMapTall}})}}),
      "mapContain");
  if (!fadeIn) return;
  const auto fade = MakeRef<Tween>(ground, 0.5, Transition::Linear);
  ground->SetAlpha(0);
  fade->Lead("alpha", 1);
  fade_ = fade->Start(platform::draw2d::AnimationClock::OfApplication());
}

void ChapterPage::ShowTitle(const Ref<Texture>& picture) {
  if (!picture) return;
  constexpr double kTitleWide = 441, kTitleTall = 103, kStretch = 755.0 / 512;
  const auto title = MakeRef<Image>(picture);
  title->SetScaleX(0.5 * kStretch);
  title->SetScaleY(0.5);
  AddItem(title, "titleImg",
          {double(int(kTitleWide - title->width()) >> 1),
           double(int(kTitleTall - title->height()) >> 1)},
          "title");
}

void ChapterPage::ShowGift(Gift gift) {
  const bool ready = gift == Gift::Ready;
  SetShown({"Btn_present", "gift"}, gift != Gift::None);
  SetShown({"sWord"}, ready || gift == Gift::Half);
  SetShown({"giftGlow"}, ready);
  if (gift == Gift::None) return;
  constexpr const char* kChests[] = {"", "gift_wait", "gift_ready", "gift_96"};
  Set("gift", {{"className", kChests[int(gift)]}});
  Set("sWord", {{"className", ready ? "ready_80" : "left_80"}});
}

void ChapterPage::Clear() {
  fade_.Cancel();
  for (const Text item : {"mapSp", "titleImg"}) maker_.RemoveItemFromModule(panel_.module(), item);
  nodes_.clear();
  if (mapSp_) mapSp_->Dispose();
  mapSp_ = {};
  chapter = -1;
}

void ChapterPage::SetShown(std::initializer_list<Text> items, bool visible) {
  for (const Text item : items) Set(item, {{"visible", visible}});
}

// ---- Places

Point ChapterPage::OnMap(double x, double y) const {
  const auto at = maker_.game.ground.app.surface.ToSurface({x, y});
  return mapSp_ ? mapSp_->ToLocal({at.x, at.y}) : Point{-1, -1};
}

Rect ChapterPage::FromMap(const Rect& area) const {
  const Rect ground = AreaOf("backImg");
  return {ground.x + area.x, ground.y + area.y, area.width, area.height};
}

int ChapterPage::StageAt(Point onMap) const {
  constexpr double kReach = 70, kBelow = 60;
  for (std::size_t i = 0; i < nodes_.size(); ++i) {
    const Rect box{nodes_[i]->x() - kReach, nodes_[i]->y() - kReach, 2 * kReach, kReach + kBelow};
    if (box.Contains(onMap)) return int(i);
  }
  return -1;
}

void ChapterPage::Park(double x, double alpha) {
  Stop();
  const auto page = window();
  page->SetX(x);
  page->SetAlpha(alpha);
  page->Snap();
}

void ChapterPage::Lead(double x, double alpha, const Value& tween, double delay,
                       base::Callback<> done) {
  Stop();
  way_ = MakeRef<Tween>(window(), tween["time"].numberOr(0.3),
                        platform::draw2d::TransitionNamed(tween["transition"].textOr("")));
  way_->Lead("x", x).Lead("alpha", alpha);
  way_->delay = delay;
  way_->onComplete = std::move(done);
  way_->Start(platform::draw2d::AnimationClock::OfApplication());
}

void ChapterPage::Stop() {
  if (way_) way_->Stop();
  way_ = {};
}

}  // namespace map
