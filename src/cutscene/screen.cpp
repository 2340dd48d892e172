/*
 * Keeps the film's own views and its one line of text in a shared layer, and takes out only what
 * it has put there. Each view that is added and each new text ends in ShowLine, which places the
 * line anew above the last view.
 */
#include "cutscene/screen.h"

#include <cmath>

#include "device/device.h"
#include "device/system/equipment.h"

namespace cutscene {

using base::Ref;
using platform::draw2d::TextField;

// The size is in units of the scaled layer and is taken once: 1920 pixels at a scale of 1.5 make
// 1280 units.
Screen::Screen(device::Device& device)
    : stageWidth(device.equipment.realSize().width / device.layers.stelvoContain->scaleX()),
      stageHeight(device.equipment.realSize().height / device.layers.stelvoContain->scaleY()),
      stage(device.layers.ctn),
      stelvoSp(device.layers.stelvoContain) {}

void Screen::Add(const Ref<Node>& view) {
  view->touchable = false;
  stelvoSp->Add(view);
  views_.push_back(view);
  if (isSpeaking_) ShowLine();
}

void Screen::Remove(const Ref<Node>& view) {
  std::erase(views_, view);
  view->Dispose();
}

Ref<TextField> Screen::Line(double size) {
  const auto line = base::MakeRef<TextField>(TextField::Classic());
  line->SetDefaultFormat({.size = size, .colour = 0xFFFFFF, .bold = true});
  line->SetAutoSize(TextField::AutoSize::FromLeft);
  line->touchable = false;
  return line;
}

void Screen::Speak(const std::string& text) {
  constexpr double kSize = 36, kMargin = 20;
  if (!speakQipao_) speakQipao_ = Line(kSize);
  speakQipao_->SetText(text);
  speakQipao_->SetPosition(std::trunc((stageWidth - speakQipao_->width()) / 2),
                           stageHeight - speakQipao_->height() - kMargin);
  speakQipao_->Snap();
  isSpeaking_ = true;
  ShowLine();
}

// Just over what belongs to the film.
void Screen::ShowLine() {
  // The line leaves first, so that it does not count in the index: with the last view at 4 it goes
  // in at 5. Without a view in the layer it goes on top.
  speakQipao_->RemoveFromParent();
  const int last = views_.empty() ? -1 : stelvoSp->indexOf(views_.back().get());
  last < 0 ? stelvoSp->Add(speakQipao_) : stelvoSp->AddAt(speakQipao_, last + 1);
}

void Screen::Hush() {
  isSpeaking_ = false;
  if (speakQipao_) speakQipao_->RemoveFromParent();
}

void Screen::Clear() {
  // The list is emptied before the first view is disposed of.
  for (const Ref<Node>& view : std::exchange(views_, {})) view->Dispose();
  Hush();
}

}  // namespace cutscene
