#include "ui/widgets/scroll/sl_scroll_area.h"

#include <algorithm>
#include <cmath>

#include "base/properties/properties_builder.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "platform/app/application.h"
#include "platform/draw2d/tree/stage.h"
#include "ui/pictures/sl_scale_grid_config.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"
#include "ui/touches/hit_search.h"
#include "ui/touches/touch_router.h"
#include "ui/widgets/base/own_name.h"
#include "ui/widgets/pictures/sl_scroll_grid_item.h"

namespace ui {

using platform::draw2d::Point;

namespace {

constexpr double kDragged = 10;  // a touch that went so far is no tap

// The thumb, its picture and what lies behind it.
constexpr const char* kThumb = "CPublic_scroll_block";
constexpr const char *kTrackAcross = "CPublic_scroll_back", *kTrackDown = "CPublic_scroll_back_shu";
constexpr double kThickness = 8;
constexpr double kFromRight = 7, kBelow = 6;  // of the window

double Apart(Point a, Point b) { return std::hypot(a.x - b.x, a.y - b.y); }

}  // namespace

SLScrollArea::SLScrollArea(SLUIMaker& maker) : SLUIBase(maker), view_(maker.game.ground.app.time) {}

void SLScrollArea::Init(Arguments arguments) {
  if (!InitBase()) return;
  touchable = false;  // what lies below it takes the touches
  moduleName_ = OwnName("iosScrollArea_");
  moveEndCallback = arguments[2];
  touchCallback = arguments[3];
  moveCallback = arguments[4];
  touch_ = Value::Record();
  view_.scroller.onMove = {this, &SLScrollArea::OnMove};
  view_.scroller.onEnd = {this, [this] { moveEndCallback(); }};
  view_.SetWindow(arguments[0].toInt(), arguments[1].toInt());
  Resized();
}

void SLScrollArea::Dispose() {
  const bool was = running();
  SLUIBase::Dispose();
  if (!was) return;
  view_.scroller.Stop();
  frames_.Cancel();
  held_ = moved_ = asleep_ = false;
  SetItem(nullptr);
  touchCallback = moveCallback = moveEndCallback = touch_ = Value();
  view_.thumbX.reset();
  view_.thumbY.reset();
  showScrollThumb_ = true;
  modulePow = -1;
  name.clear();
}

// ---- Sizes

void SLScrollArea::setItemSize(int zeroX, int zeroY, int width, int height) {
  view_.SetContent({double(zeroX), double(zeroY)}, width, height);
  if (view_.scroller.scrolls(VERTICAL)) MakeThumb(view_.thumbY, false);
  if (view_.scroller.scrolls(HORIZONTAL)) MakeThumb(view_.thumbX, true);
  PlaceThumbs();
  ResetMask();
}

void SLScrollArea::SetWindow(int width, int height) {
  view_.SetWindow(width, height);
  Resized();
  setItemSize(0, 0, int(view_.scroller.x.content()), int(view_.scroller.y.content()));
}

// The mask is worn by what holds the content, and covers the thumb too.
void SLScrollArea::WearMask(const Ref<Node>& mask) {
  if (!item() || !item()->parent()) return;
  if (mask && view_.thumbX) {
    mask->SetHeight(mask->height() + kThickness);
  } else if (mask && view_.thumbY) {
    mask->SetWidth(mask->width() + kThickness);
  }
  item()->parent()->SetMask(mask);
}

// ---- What shows

void SLScrollArea::MakeThumb(Ref<IOSScrollThumb>& thumb, bool across) {
  if (thumb) return;
  const auto picture = maker_.fun.GetTexture(kThumb);
  const auto grid = maker_.grids.GetScaleGrid(kThumb);
  const auto bar = picture ? base::MakeRef<GridImage>(picture, grid.value_or(picture->area()))
                           : IOSScrollThumb::Capsule(kThickness);
  thumb = base::MakeRef<IOSScrollThumb>(across, bar, kThickness, IOSScrollThumb::Least{5, 8});
  thumb->SetVisible(showScrollThumb_);
  const char* track = across ? kTrackAcross : kTrackDown;
  if (const auto texture = maker_.fun.GetTexture(track)) {
    const auto image = base::MakeRef<SLScrollGridItem>(maker_);
    image->Init({track, texture});
    thumb->SetTrack(image);
  }
  Add(thumb);
}

void SLScrollArea::PlaceThumbs() {
  const double width = view_.scroller.x.window(), height = view_.scroller.y.window();
  if (view_.thumbX) {
    view_.thumbX->SetPosition(0, height + kBelow);
    view_.thumbX->FitTrack(width);
  }
  if (view_.thumbY) {
    view_.thumbY->SetPosition(width - kFromRight, 0);
    view_.thumbY->FitTrack(height);
  }
}

void SLScrollArea::SetItemX(double x) {
  if (!view_.scroller.scrolls(HORIZONTAL)) return;
  view_.scroller.x.SetPosition(x);
  view_.ShowAll();
  KeepMoving();
}

void SLScrollArea::SetItemY(double y) {
  if (!view_.scroller.scrolls(VERTICAL)) return;
  view_.scroller.y.SetPosition(y);
  view_.ShowAll();
  KeepMoving();
}

void SLScrollArea::SetShowScrollThumb(bool show) {
  showScrollThumb_ = show;
  if (view_.thumbX) view_.thumbX->SetVisible(show);
  if (view_.thumbY) view_.thumbY->SetVisible(show);
}

void SLScrollArea::sleep() {
  asleep_ = true;
  if (view_.thumbX) view_.thumbX->sleep();
  if (view_.thumbY) view_.thumbY->sleep();
}

void SLScrollArea::wakeup() {
  asleep_ = false;
  if (view_.thumbX) view_.thumbX->wakeup();
  if (view_.thumbY) view_.thumbY->wakeup();
}

// ---- Touches

void SLScrollArea::OnAdded() {
  maker_.RegistEvent(moduleName_, {this, &SLScrollArea::OnTouch}, modulePow,
                     {SLMouseEvent::TYPE_DOWN, SLMouseEvent::TYPE_UP, SLMouseEvent::TYPE_MOVE});
  wheel_ = maker_.game.ground.app.pointers.Listen("wheel", {this, &SLScrollArea::OnWheel});
}
void SLScrollArea::OnRemoved() {
  maker_.RemoveRegistEvent(moduleName_);
  wheel_.Cancel();
}

// The list below the pointer moves.
void SLScrollArea::OnWheel(base::Event& event) {
  const auto& app = maker_.game.ground.app;
  const auto at = app.surface.ToGame(app.pointers.position());
  if (!running() || asleep_ || held_ || !IsSeen(*this)) return;
  if (!view_.window().Contains(ToOwn(at.x, at.y))) return;
  const double way = view_.Turn(event.data.toNumber());
  if (way == 0) return;
  KeepMoving();
  OnMove(way);
}

void SLScrollArea::OnTouch(const ItemTouch& touch) {
  if (touch.type == SLMouseEvent::TYPE_DOWN) moved_ = false;
  if (asleep_ && !held_) return;
  finger_ = {touch.x, touch.y};
  if (touch.type == SLMouseEvent::TYPE_UP) return EndTouch();
  if (touch.type == SLMouseEvent::TYPE_MOVE) {
    moved_ = moved_ || Apart(began_, finger_) >= kDragged;
    return;
  }
  EndTouch();  // of a former one, if nobody heard of it
  began_ = finger_;
  const Point own = ToOwn(finger_.x, finger_.y);
  if (!running() || asleep_ || !view_.window().Contains(own) || !IsSeen(*this)) return;
  held_ = true;
  view_.scroller.Press(own);
  view_.Show();
  KeepMoving();
  touch_.Set("key", name);
  TellTouch(SLMouseEvent::TYPE_DOWN);
}

void SLScrollArea::EndTouch() {
  if (!std::exchange(held_, false)) return;
  view_.scroller.Release();
  TellTouch(SLMouseEvent::TYPE_UP);
}

void SLScrollArea::TellTouch(SLMouseEvent::Type type) {
  if (touchCallback.isNothing()) return;
  touch_.Set("type", TextOf(type));
  touch_.Set("itemX", itemX());
  touch_.Set("itemY", itemY());
  touch_.Set("globalX", finger_.x);
  touch_.Set("globalY", finger_.y);
  touchCallback({touch_});
}

void SLScrollArea::OnMove(double way) {
  const int life = this->life();
  if (!moveCallback.isNothing()) moveCallback({way});
  if (life == this->life()) TellTouch(SLMouseEvent::TYPE_MOVE);
}

// ---- Frames

void SLScrollArea::KeepMoving() {
  if (!frames_.active())
    frames_ = Listen(platform::draw2d::event::kFrame, {this, &SLScrollArea::OnFrame});
}

void SLScrollArea::OnFrame(base::Event&) {
  const int life = this->life();
  if (held_ && !maker_.touches.isFollowing()) EndTouch();  // it was lifted where nobody hears
  if (held_ && !asleep_) view_.scroller.Drag(ToOwn(finger_.x, finger_.y));
  if (life != this->life()) return;
  if (held_ || view_.scroller.coasts()) return view_.ShowAll();
  view_.Show();
  if (!view_.Fade()) frames_.Cancel();
}

const base::PropertyTable& SLScrollArea::Properties() {
  static const base::PropertyTable table =
      base::PropertyTable::Of<SLScrollArea>("SLScrollArea", &SLUIBase::Properties())
          .Text<&SLScrollArea::moduleName>("moduleName")
          .Whole<&SLScrollArea::modulePow>("modulePow")
          .Value<&SLScrollArea::itemValue, &SLScrollArea::SetItemValue>("item")
          .Whole<&SLScrollArea::type, &SLScrollArea::SetType>("type")
          .Method<&SLScrollArea::setItemSize>("setItemSize")
          .Number<&SLScrollArea::itemX, &SLScrollArea::SetItemX>("itemX")
          .Number<&SLScrollArea::itemY, &SLScrollArea::SetItemY>("itemY")
          .Number<&SLScrollArea::itemX, &SLScrollArea::SetItemX>("itemScrolX")
          .Number<&SLScrollArea::itemY, &SLScrollArea::SetItemY>("itemScrolY")
          .Whole<nullptr, &SLScrollArea::SetItemW>("itemW")
          .Whole<nullptr, &SLScrollArea::SetItemH>("itemH")
          .Whole<nullptr, &SLScrollArea::SetShowWidth>("showWidth")
          .Whole<nullptr, &SLScrollArea::SetShowHeight>("showHeight")
          .Number<&SLScrollArea::itemTrueWidth>("itemTrueWidth")
          .Number<&SLScrollArea::itemTrueHeight>("itemTrueHeight")
          .Bool<&SLScrollArea::moved>("moved")
          .Bool<&SLScrollArea::showScrollThumb, &SLScrollArea::SetShowScrollThumb>(
              "showScrollThumb")
          .Method<&SLScrollArea::sleep>("sleep")
          .Method<&SLScrollArea::wakeup>("wakeup");
  return table;
}

}  // namespace ui
