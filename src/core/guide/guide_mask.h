// guide_mask.h
// The tutorial's veil: shades everything, leaves holes where the player is to tap or to swipe, and
// takes every touch.
#pragma once

#include "core/guide/guide_arrow.h"
#include "device/screen/device_manager.h"
#include "platform/app/application.h"
#include "platform/draw2d/tree/shape.h"

namespace core {

class GuideMask : public base::Counted {
 public:
  GuideMask(platform::app::Application& app, device::DeviceManager& layers,
            base::Ref<platform::draw2d::Container> ctn, platform::draw2d::SymbolLibrary& library);

  // `targets`: by key, each {rect, type, evtType, def}, `rect` in game units. Without any the
  // screen is only shaded. The callback hears the key of the one at which the player has done what
  // he should.
  void Show(const base::Value& targets, base::Callback<const std::string&> callBack);
  void Hide();
  bool shown() const { return maskSp_ != nullptr; }

 private:
  void Build();
  void DrawHoles();
  void OnPointer(platform::app::PointerEvent& event);
  void OnPress(platform::draw2d::Point at, int finger);
  void OnRelease(platform::draw2d::Point at);
  void Tell(const std::string& key);

  platform::app::Application& app_;
  device::DeviceManager& layers_;
  const base::Ref<platform::draw2d::Container> ctn_;
  const base::Ref<GuideArrow> arrow_;
  base::Ref<platform::draw2d::Container> maskSp_;  // none: hidden
  base::Ref<platform::draw2d::Shape> rings_;       // round the round holes
  base::Ref<platform::draw2d::Shape> drawSp_;      // the holes
  base::Scope touches_;                            // while it is shown

  base::Value targets_;
  base::Callback<const std::string&> callBack_;
  std::string pressed_;  // the target on which a swipe began; "": none
  int finger_ = 0;       // that swipes
  platform::draw2d::Point down_;
};

}  // namespace core
