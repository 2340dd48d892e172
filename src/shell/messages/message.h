// message.h
// The message box of the classic layer: it needs neither the graphics stages nor the maker of the
// user interface, so it can speak before there are any, and above the chat. It has two buttons, and
// shows title and text alone.
#pragma once

#include <optional>
#include <string>

#include "core/game_manager.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/quad.h"
#include "ui/widgets/scroll/ios_scroll_area.h"

namespace shell {

class Message : public platform::draw2d::Container {
 public:
  enum Choice { kGoOn, kExit };

  explicit Message(core::GameManager& game);

  // Told after the box has closed.
  base::Callback<Choice> callback;
  // `beside`: what a tap beside the box means.
  void Refresh(const std::string& title, const std::string& info, Choice beside = kGoOn);
  void Hide();

 private:
  template <class T>
  using Ref = base::Ref<T>;
  using Node = platform::draw2d::Node;
  using Point = platform::draw2d::Point;

  struct Button {
    Ref<Container> node;
    Ref<Node> down;  // the face that is pressed
  };
  enum Press { kNothing, kOnGoOn, kOnExit, kBeside };
  static constexpr int kAboveAll = 1000;  // among those who hear fingers and keys

  void Init();
  Ref<Node> AddPicture(const Ref<Container>& to, const char* symbol, double x, double y);
  Button AddButton(const char* name, const char* up, const char* down, const char* word,
                   const platform::draw2d::Rect& area, Point wordAt);
  void ShowHead();
  void ShowInfo(const std::string& info);
  void OnPointer(platform::app::PointerEvent& event);
  void OnKey(platform::app::KeyEvent& event);
  Press PressAt(Point at) const;
  void ShowPressed(Press press);
  void Answer(Choice choice);

  core::GameManager& game_;
  Ref<platform::draw2d::Quad> shade_;
  Ref<Container> panel_, head_, content_;
  Ref<Node> back_, bubble_;
  Ref<platform::draw2d::TextField> title_, text_;
  Ref<ui::IOSScrollArea> scroll_;
  Button exit_, goOn_;
  Choice beside_ = kGoOn;

  base::Scope hands_;  // while it shows
  Press pressed_ = kNothing;
  std::optional<int> finger_;  // that is followed

  int headIndex_ = 0;  // for a quarter of an hour
  std::optional<std::int64_t> saveTime_;
};

}  // namespace shell
