/*
 * Builds what goes with a module's window: a shade behind it and a frame around its items. The
 * frame comes from the widget pool and is the window's own lowest child, while the shade stands
 * beside the window in its parent, so ShowBack needs that parent and the shade has to be taken out
 * by itself. ShowBack and HideBack both end a running fade first, by the one key that Fade stores.
 */
#include "ui/place/sl_window_contain.h"

#include "platform/draw2d/tree/image.h"
#include "ui/motion/sl_tween_manager.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"
#include "ui/sl_ui_maker.h"

namespace ui {

void SLWindowContain::Init(const Value& settings) {
  backTween_ = settings["backTween"].boolOr(true);
  // The top byte is the alpha: 0x80000000 gives 0x80 and a coloured shade, 0x00FF0000 gives 0 and
  // the picture is asked for instead.
  const std::uint32_t colour = base::ColourOf(settings["backColor"]);
  const Ref<Texture> shade = colour >> 24 ? maker_.fun.GetColorTexture(colour)
                                          : maker_.fun.GetTexture(settings["backShowClass"].text());
  if (shade) {
    back_ = base::MakeRef<platform::draw2d::Image>(shade);
    back_->SetWidth(settings["backW"].numberOr(maker_.stagew()));
    back_->SetHeight(settings["backH"].numberOr(maker_.stageh()));
  }
  const std::string frame = settings["className"].textOr(maker_.DefaultWindowClassName);
  if (frame.empty()) return;
  frame_ = maker_.fun.GetItemFromPool(CLASSPATH_SCROLLGRID);
  if (!frame_) return;
  frame_->Init({frame, maker_.fun.GetTexture(frame)});
  for (const auto* side : {"width", "height"}) {
    if (settings[side].toBool()) frame_->SetProperty(side, settings[side]);
  }
  AddAt(frame_, 0);
}

void SLWindowContain::ShowBack(double seconds) {
  if (!back_ || !parent()) return;
  maker_.tweens.RemoveTween(std::exchange(tweenKey_, ""));
  // Out before the index is read: a shade at 2 under a window at 3 leaves the window at 2, goes in
  // there and lifts it back to 3.
  back_->RemoveFromParent();
  parent()->AddAt(back_, parent()->indexOf(this));
  back_->SetAlpha(1);
  if (backTween_ && seconds > 0) Fade(seconds, true);
}

void SLWindowContain::HideBack(double seconds) {
  if (!back_) return;
  maker_.tweens.RemoveTween(std::exchange(tweenKey_, ""));
  if (backTween_ && seconds > 0) {
    Fade(seconds, false);
  } else {
    back_->RemoveFromParent();
  }
}

void SLWindowContain::Fade(double seconds, bool show) {
  const Value alpha = Value::List({"alpha", show ? 0 : 1, show ? 1 : 0});
  const Value tween = Value::Record({{"time", seconds},
                                     {"config", Value::List({alpha})},
                                     {"transition", show ? "easeIn" : "easeOut"}});
  tweenKey_ = maker_.tweens.AddTweenItem(back_, tween, {this, [=, this] {
                                                          tweenKey_.clear();
                                                          if (!show) back_->RemoveFromParent();
                                                        }});
}

void SLWindowContain::Dispose() {
  // Without seconds the shade leaves at once, and no new fade is started that would need `back_`
  // later.
  HideBack();
  if (const Ref<Widget> frame = std::exchange(frame_, {})) {
    frame->Dispose();
    maker_.fun.BackItemToPool(frame);
  }
  back_ = {};
  Container::Dispose();
}

}  // namespace ui
