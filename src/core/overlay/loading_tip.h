// loading_tip.h
// The busy sign: a tint over the whole picture, and a turning mark with a line of text on a ground
// of their own. While it is shown the player can touch nothing, unless told otherwise. It belongs
// to those who wait, and goes with the last of them:
//
//   busy_ = opening.Own(game.HoldLoadTip());
//   …
//   busy_.Cancel();
#pragma once

#include <cstdint>
#include <string>

#include "base/life/holds.h"
#include "device/screen/device_manager.h"
#include "platform/draw2d/paint/symbol_library.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/quad.h"
#include "platform/draw2d/tree/shape.h"

namespace core {

class LoadingTip : public base::Counted {
 public:
  static constexpr std::uint32_t DEFAULT_COLOR = 0x88413131;  // ARGB

  LoadingTip(device::DeviceManager& layers, platform::draw2d::SymbolLibrary& library)
      : layers_(layers), library_(library) {}

  // Until the handle is cancelled.
  base::Handle<> Hold(const std::string& text = "", std::uint32_t colour = DEFAULT_COLOR);
  // For data, which holds nothing. It is hidden at once, whoever holds it.
  void ShowTip(const std::string& text = "", std::uint32_t colour = DEFAULT_COLOR,
               bool touchEnabled = false);
  void HideTip();
  bool isShow() const { return isShow_; }
  // Frees what is shown; the next showing builds it again.
  void Release();

 private:
  base::Ref<base::Holds> NewHolds();
  void Show(const std::string& text, std::uint32_t colour, bool touchEnabled);
  void Hide();
  void Build();
  void Place();
  void PlaceGround();
  void LockTouches();

  device::DeviceManager& layers_;
  platform::draw2d::SymbolLibrary& library_;
  base::Ref<platform::draw2d::Container> tip_;
  base::Ref<platform::draw2d::Quad> bm_;
  base::Ref<platform::draw2d::Shape> ground_;
  base::Ref<platform::draw2d::Node> mc_;
  base::Ref<platform::draw2d::TextField> txt_;
  base::Scope touches_;
  base::Ref<base::Holds> holds_ = NewHolds();
  base::Handle<> ofData_;
  bool isShow_ = false;
};

}  // namespace core
