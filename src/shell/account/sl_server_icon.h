// sl_server_icon.h
// The slanted tile of a game server: its number, and its name running down beside it. The chosen
// one is larger and shines; the one that was played on last is yellow and wears a house.
#pragma once

#include <array>
#include <string>

#include "platform/draw2d/text/text_field.h"
#include "ui/widgets/pictures/sl_scroll_grid_item.h"

namespace shell {

class SLServerIcon : public platform::draw2d::Container {
 public:
  static constexpr double ROTATION = 60;  // degrees

  SLServerIcon(ui::SLUIMaker& maker, const std::string& serverName, int serverCut, bool isLast);

  void SetSelected(bool selected);
  void Dispose() override;

 private:
  template <class T>
  using Ref = base::Ref<T>;
  static constexpr int TEXTNUM = 5;  // the number and four signs

  void ShowName(bool selected);

  ui::SLUIMaker& maker_;
  const bool isLast_;
  Ref<platform::draw2d::Image> backShow_, serverStateShow_, home_;
  Ref<ui::SLScrollGridItem> selectShow_;
  std::array<Ref<platform::draw2d::TextField>, TEXTNUM> serverNames_;
};

}  // namespace shell
