// sl_scroll_area.h
// A window onto longer content that is dragged, flicked, and springs back from its ends. It hears
// touches from the maker. The content stands below it in one container, both at the origin.
//
//   auto area = base::MakeRef<SLScrollArea>(maker);
//   area->Init({400, 300});
//   holder->Add(rows);
//   holder->Add(area);
//   area->SetItem(rows);
//   area->setItemSize(0, 0, 400, rows->height());
#pragma once

#include "ui/widgets/base/sl_ui_base.h"
#include "ui/widgets/scroll/scrolled_view.h"

namespace ui {

class SLScrollArea : public SLUIBase {
 public:
  static constexpr int VERTICAL = Scroller::VERTICAL, HORIZONTAL = Scroller::HORIZONTAL;

  explicit SLScrollArea(SLUIMaker& maker);

  // width and height of the window, moveEndCallback, touchCallback, moveCallback
  void Init(Arguments arguments) override;

  // Functions of data. A touch is {type, itemX, itemY, key, globalX, globalY}, one record for all
  // calls; a move is how far the finger has come, or the speed of coasting.
  Value touchCallback, moveCallback, moveEndCallback;
  // With which it registers at the maker as it comes to a stage.
  int modulePow = 0;
  const std::string& moduleName() const { return moduleName_; }

  void SetItem(const Ref<Node>& item) { view_.SetItem(item); }
  const Ref<Node>& item() const { return view_.item(); }
  // Vertical, horizontal, or 3 for both; throws for any other. Before `setItemSize`.
  int type() const { return view_.scroller.type(); }
  void SetType(int type) { view_.scroller.SetType(type); }
  // Where the content stands at its start, and how large it is. It goes back there.
  void setItemSize(int zeroX, int zeroY, int width, int height);
  void SetItemW(int width) { setItemSize(0, 0, width, int(view_.scroller.y.content())); }
  void SetItemH(int height) { setItemSize(0, 0, int(view_.scroller.x.content()), height); }
  // The whole content, as it is now.
  double itemTrueWidth() const { return item() ? item()->content().width : 0; }
  double itemTrueHeight() const { return item() ? item()->content().height : 0; }
  // The window.
  void SetShowWidth(int width) { SetWindow(width, int(view_.scroller.y.window())); }
  void SetShowHeight(int height) { SetWindow(int(view_.scroller.x.window()), height); }

  // Where the content stands: below 0 while it is scrolled. Axes that do not scroll stay.
  double itemX() const { return view_.scroller.x.position(); }
  double itemY() const { return view_.scroller.y.position(); }
  void SetItemX(double x);
  void SetItemY(double y);

  // The last touch, wherever it began, was a drag and no tap.
  bool moved() const { return moved_; }
  bool showScrollThumb() const { return showScrollThumb_; }
  void SetShowScrollThumb(bool show);

  // Asleep it ignores new touches. What coasts runs on, without a thumb.
  void sleep();
  void wakeup();

  void Dispose() override;

  static const base::PropertyTable& Properties();
  const base::PropertyTable& properties() const override { return Properties(); }

 protected:
  platform::draw2d::Rect Measure() const override { return view_.window(); }
  void OnAdded() override;
  void OnRemoved() override;
  void WearMask(const Ref<Node>& mask) override;

 private:
  void SetWindow(int width, int height);
  void MakeThumb(Ref<IOSScrollThumb>& thumb, bool across);
  void PlaceThumbs();

  void OnTouch(const ItemTouch& touch);
  void OnWheel(base::Event& event);
  void EndTouch();
  void TellTouch(SLMouseEvent::Type type);
  void OnMove(double way);
  void KeepMoving();
  void OnFrame(base::Event&);
  Value itemValue() const { return item(); }
  void SetItemValue(const Value& item) { SetItem(item.hostAs<Node>()); }

  ScrolledView view_;
  std::string moduleName_;
  bool showScrollThumb_ = true, asleep_ = false;

  // The finger, in game units; where it began, and where it is.
  bool held_ = false, moved_ = false;
  platform::draw2d::Point began_, finger_;
  Value touch_;            // what `touchCallback` hears
  base::Handle<> frames_;  // while anything moves
  base::Handle<> wheel_;
};

}  // namespace ui
