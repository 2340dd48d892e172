// sl_button.h
// A button: a face that lies there and one that is pressed, a label, a frame that shines while a
// finger is on it, and a sound.
//
//   auto button = base::MakeRef<SLButton>(maker);
//   button->Init({SLButton::COLOR_GREEN, "开始"});
//   button->SetSelfTouchFun();   // only for buttons that stand outside of the maker's modules
#pragma once

#include "platform/draw2d/text/text_field.h"
#include "ui/widgets/base/sl_glow_base.h"

namespace ui {

class SLButton : public SLGlowBase {
 public:
  // Faces that have a short name.
  static constexpr const char *COLOR_GREY = "grey", *COLOR_BLUE = "blue", *COLOR_RED = "red",
                              *COLOR_GREEN = "green", *COLOR_PINK = "pink";
  static constexpr const char *CIRCLE_COLOR_GREY = "circle_grey",
                              *CIRCLE_COLOR_BLUE = "circle_blue", *CIRCLE_COLOR_RED = "circle_red",
                              *CIRCLE_COLOR_GREEN = "circle_green";
  static constexpr int SHADOWSIZE = DEFSHADOWSIZE;
  static constexpr int DEF_MINSIZE_W = 126, DEF_MINSIZE_H = 54;   // of a face around its label
  static constexpr int DEF_LABELPOS_X = 30, DEF_LABELPOS_Y = 10;  // between label and edge

  using SLGlowBase::SLGlowBase;

  // up face, label, automatic size = true, down face = the up face, picture of the frame,
  // placements {x, y, scaleX, scaleY} of both faces, size of the frame, (unused), label format =
  // "button". A face is a texture, a name of one, or a short name of a rectangular face.
  void Init(Arguments arguments) override;

  void SetLabel(const std::string& markup);
  void SetColor(const std::string& shortName);
  void SetUpState(const std::string& name);
  void SetDownState(const std::string& name);
  // The size of the faces, and the largest one that a later label may give them.
  void SetBackW(int width);
  void SetBackH(int height);
  // For the next label or face.
  int backMinWidth = DEF_MINSIZE_W, backMinHeight = DEF_MINSIZE_H;
  int labelPos_x = DEF_LABELPOS_X, labelPos_y = DEF_LABELPOS_Y;
  bool labelCenter = true;  // else the label stays where it is

  void TouchEventCallback(SLMouseEvent::Type type, double x, double y, bool active) override;
  // Listens to its own touches.
  void SetSelfTouchFun();

  void Dispose() override;

  static const base::PropertyTable& Properties();
  const base::PropertyTable& properties() const override { return Properties(); }

 private:
  struct Face {
    Ref<SLScrollGridItem> image;
    double scaleX = 1, scaleY = 1;
  };
  Face MakeFace(const Value& source, const Value& placement);
  void SetFace(const Face& face, const std::string& name);
  void ResizeFaces();
  void SetFaceSize(int width, int height);
  void CentreLabel(bool across, bool down);
  void Press(bool down);
  void OnTouch(base::Event& event);

  Face up_, down_;
  Ref<platform::draw2d::TextField> label_;
  bool autoSize_ = true, hasLabel_ = false;
  int maxWidth_ = 0, maxHeight_ = 0;  // 0: any
  std::optional<int> finger_;         // the touch that began here, when it listens itself
};

}  // namespace ui
