// sl_flash_button.h
// A small button for dialogs of the classic layer. Its looks come from the library; who waits for
// it listens to the click.
//
//   auto sure = base::MakeRef<SLFlashButton>(ground.library);
//   sure->Init("CButton_green", "CButton_green");
//   sure->AddDisplay("CText_sure");
//   sure->Listen(platform::draw2d::event::kClick, {this, &Letter::Send});
#pragma once

#include <string_view>
#include <vector>

#include "platform/draw2d/text/text_format.h"
#include "platform/draw2d/tree/container.h"

namespace platform::draw2d {
class SymbolLibrary;
}

namespace ui {

class SLFlashButton : public platform::draw2d::Container {
 public:
  static constexpr double CENTRED = -999;  // a place that follows the button's size

  explicit SLFlashButton(platform::draw2d::SymbolLibrary& library) : library_(library) {}

  // Once. Both faces are symbols of the library; without one of them the button stays empty.
  void Init(std::string_view up, std::string_view down, std::string_view label = "",
            const platform::draw2d::TextFormat& format = {});
  void SetUpSize(double width, double height) { Resize(up_, width, height); }
  void SetDownSize(double width, double height) { Resize(down_, width, height); }
  // One more symbol on top.
  void AddDisplay(std::string_view symbol, double x = CENTRED, double y = CENTRED);

 private:
  using NodeRef = base::Ref<platform::draw2d::Node>;
  struct Display {
    NodeRef node;
    double x, y;  // as asked for
  };
  void Press(bool down);
  void Resize(const NodeRef& face, double width, double height);
  void Place(const Display& display);

  platform::draw2d::SymbolLibrary& library_;
  NodeRef up_, down_;
  std::vector<Display> displays_;
};

}  // namespace ui
