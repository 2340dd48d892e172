// ios_scroll_area.h
// The scroll area of the classic layer, for the message box there and the chat. It stands above its
// content in one container, which must be there when the content is sized.
//
//   const auto area = base::MakeRef<IOSScrollArea>(game.ground.app);
//   panel->Add(text);
//   panel->Add(area);
//   area->SetWidth(520);
//   area->SetHeight(185);
//   area->SetItem(text);
//   area->setItemSize(0, 0, text->width(), text->height());
#pragma once

#include "platform/app/application.h"
#include "ui/widgets/scroll/scrolled_view.h"

namespace ui {

class IOSScrollArea : public platform::draw2d::Container {
 public:
  static constexpr int VERTICAL = Scroller::VERTICAL, HORIZONTAL = Scroller::HORIZONTAL;

  explicit IOSScrollArea(platform::app::Application& app);

  // Its size is that of the window.
  void SetWidth(double width) override;
  void SetHeight(double height) override;

  void SetItem(const base::Ref<platform::draw2d::Node>& item) { view_.SetItem(item); }
  int type() const { return view_.scroller.type(); }
  void SetType(int type) { view_.scroller.SetType(type); }
  // Where the content stands at its start, and how large it is. It goes back there.
  void setItemSize(double zeroX, double zeroY, double width, double height);

  double itemScrolX() const { return view_.scroller.x.position(); }
  double itemScrolY() const { return view_.scroller.y.position(); }
  void SetItemScrolY(double y);

  // The coasting of an axis has ended.
  base::Callback<> callBack;

  void Dispose() override;

 protected:
  platform::draw2d::Rect Measure() const override { return view_.window(); }

 private:
  void SetWindow(double width, double height);
  void MakeThumb(base::Ref<IOSScrollThumb>& thumb, bool across);
  void OnPress(base::Event& event);
  void OnWheel(base::Event& event);
  void OnPointer(platform::app::PointerEvent& event);
  void OnFrame(base::Event& event);
  void KeepMoving();

  platform::app::Application& app_;
  ScrolledView view_;
  base::Handle<> presses_, frames_, wheel_;
  base::Handle<> pointer_;  // while a finger holds the content
  int id_ = 0;              // of that finger
  platform::draw2d::Point finger_;
};

}  // namespace ui
