// sl_ui_base.h
// What most widgets share: a sound, a mask, and a short flash where they were clicked.
#pragma once

#include <optional>
#include <string>

#include "platform/draw2d/tree/image.h"
#include "ui/sl_ui_maker.h"
#include "ui/widgets/base/picture_use.h"

namespace ui {

class SLUIBase : public Widget {
 public:
  explicit SLUIBase(SLUIMaker& maker);
  ~SLUIBase() override;

  // A kind of sound that the maker knows, or a sound itself; "" is silent.
  void setButtonClickSound(const std::string& name) { buttonClickSound = name; }
  std::string buttonClickSound;

  // Only what a picture covers shows: one of the atlases or the library, else one by address; "":
  // everything. The mask is as large as the widget where it has no size of its own, which it can
  // take only once it is there.
  void SetMaskClassName(const std::string& name);
  void SetMaskSize(double width, double height);
  void SetMaskWidth(double width);
  void SetMaskHeight(double height);

  // Where the surface flashes at a click.
  std::optional<Rect> blinkArea;
  void StartBlink();

  void TouchEventCallback(SLMouseEvent::Type type, double x, double y, bool active) override;
  void Dispose() override;

  static const base::PropertyTable& Properties();
  const base::PropertyTable& properties() const override { return Properties(); }

 protected:
  // Begins a life, which ends with `Dispose`; false while one goes on.
  bool InitBase();
  bool running() const { return running_; }
  // Counts the lives. A callback may close the screen, and the next one may take this widget from
  // the pool before the call comes back: go on only in the same life.
  int life() const { return life_; }

  void PlaySound();
  // The widget has another size, or another picture.
  void ResetMask();
  // Another node than the widget itself may wear the mask.
  virtual void WearMask(const Ref<Node>& mask) { SetMask(mask); }
  // For widgets whose `width` and `height` leave out their own scale.
  void ScaleToWidth(double width);
  void ScaleToHeight(double height);
  // A place that touches are told by, in the own space.
  platform::draw2d::Point ToOwn(double x, double y) const;
  // A part that came from the maker's pool goes back there.
  void GiveBack(const Ref<Widget>& part);

  SLUIMaker& maker_;

 private:
  void ShowMask(const Ref<Texture>& texture);
  void OnBlinkFrame();
  Value blinkValue() const;
  void SetBlinkValue(const Value& area);

  bool running_ = false;
  int life_ = 0;
  Ref<platform::draw2d::Image> mask_;
  double maskWidth_ = -1, maskHeight_ = -1;
  PictureUse maskPicture_;
  Ref<platform::draw2d::Image> blink_;  // made for the first flash
};

}  // namespace ui
