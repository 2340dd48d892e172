// login_titles.h
// The title: the street at night, the name of the game, and its two buttons.
#pragma once

#include "platform/draw2d/texture/atlas.h"
#include "ui/sl_ui_maker.h"
#include "ui/widgets/sl_button.h"

namespace shell {

class LoginTitles : public ui::Container {
 public:
  enum class Button { QuickStart, MyAccount };
  // The frame in which it is laid out. The owner scales it until it covers the stage.
  static constexpr double resouceWidth = 1280, resouceHeight = 800;

  // `ready` is called once everything stands; also without art, when only the buttons do.
  LoginTitles(ui::SLUIMaker& maker, base::Callback<Button> pressed, base::Callback<> ready,
              bool showAccount);

  void hideButton();
  void showButton();
  // Something lies above the title: its buttons rest.
  void setTouchEvent(bool blocked);

 private:
  using Point = platform::draw2d::Point;  // in the frame
  struct Element;
  static const Element uiCfg[];

  void Load(const base::Callback<>& ready);
  void Lay();
  void AddBack(Point screen, double scale);
  void Place(const Element& element, ui::Node& node, Point screen);
  ui::Ref<ui::Node> Make(const Element& element);
  void OnTouch(base::Event& event);
  void ShowButtons(bool show);

  ui::SLUIMaker& maker_;
  const base::Callback<Button> pressed_;
  const bool showAccount_;
  bool thisVisible_ = true;
  double middle_ = 0;  // x of what stands in the middle
  ui::Ref<platform::draw2d::Atlas> atlas_;
  struct TouchArea {
    ui::Ref<ui::SLButton> button;
    Button meaning;
  };
  std::vector<TouchArea> buttons_;
  base::Scope scope_;
};

}  // namespace shell
