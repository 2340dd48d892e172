// screen.h
// What lies over the 3D picture of a cut-scene, in game units: bars and pictures over the dialogs'
// layer, and above them a line of text. A question to the player covers it. None takes a touch.
#pragma once

#include <vector>

#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/container.h"

namespace device {
struct Device;
}

namespace cutscene {

using platform::draw2d::Container;
using platform::draw2d::Node;

class Screen {
 public:
  explicit Screen(device::Device& device);
  ~Screen() { Clear(); }

  const double stageWidth, stageHeight;
  const base::Ref<Container> stage;      // the classic layer
  const base::Ref<Container> stelvoSp;  // of bars and pictures

  void Add(const base::Ref<Node>& view);  // on top of the others
  void Remove(const base::Ref<Node>& view);
  // A line at the lower edge. Each new one takes the place of the last.
  void Speak(const std::string& text);
  void Hush();
  void Clear();

  // White and bold, as large as its text.
  static base::Ref<platform::draw2d::TextField> Line(double size);

 private:
  void ShowLine();

  std::vector<base::Ref<Node>> views_;
  base::Ref<platform::draw2d::TextField> speakQipao_;
  bool isSpeaking_ = false;
};

}  // namespace cutscene
