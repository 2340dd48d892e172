// scroll_axis.h
// How the content of a list moves along one axis: with the finger, coasting after it, and back from
// beyond an end. These are numbers alone, in units of the list; its areas move their nodes by them.
//
// The position is the place of the content's beginning: it falls while the list runs to its end.
#pragma once

namespace ui {

class ScrollAxis {
 public:
  static constexpr double kTickMs = 62.5;  // between two steps of coasting

  // What the window shows of the content, and where the content stands at its start.
  void SetContent(double length, double zero = 0);
  void SetWindow(double length);
  double content() const { return content_; }
  double window() const { return window_; }
  double start() const { return start_; }
  double end() const { return start_ - range(); }

  double position() const { return position_; }
  void SetPosition(double position);
  // How far it was pulled beyond the start, or, below 0, beyond the end.
  double overshoot() const;
  // 0 at the start, 1 at the end, outside of that beyond them.
  double fraction() const;

  // A finger holds the content: coasting is over, and so is an overshoot at the start.
  void Press();
  // The finger is so far from where it pressed. Beyond an end the content follows by half; answers
  // the way without what was held back. Once a frame: the last two ways are the speed of a flick.
  double Drag(double way);
  void Release();
  // One step of coasting; false: it was the last one.
  bool Coast();
  double speed() const { return speed_; }  // of that step

 private:
  double range() const;

  double content_ = 0, window_ = 0, start_ = 0;
  double position_ = 0;
  double pressed_ = 0;                  // the position at the press
  double lastWay_ = 0, formerWay_ = 0;  // in the last two frames of the drag
  double speed_ = 0;                    // units a step
  int flick_ = 0;                       // the sign of the speed at the release
};

}  // namespace ui
