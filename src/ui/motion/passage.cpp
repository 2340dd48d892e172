#include "ui/motion/passage.h"

#include "base/events/guarded.h"
#include "ui/motion/sl_tween_manager.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"
#include "ui/sl_ui_maker.h"

namespace ui {
namespace {

void DrawAsOne(Node& node, bool on) {
  if (auto* container = dynamic_cast<Container*>(&node)) container->asLayer = on;
}

}  // namespace

void Passage::Start(SLUIMaker& maker, const Ref<Node>& node, const Value& tween, bool hide,
                    const base::Callback<>& done) {
  Stop(maker);
  if (faded_ && !hide) Stand(*node);
  if (!place_) place_ = {node->x(), node->y(), node->scaleX(), node->scaleY(), node->alpha()};
  const std::string_view preset = tween["config"].text();
  faded_ |= preset == "FADE_IN" || preset == "FADE_OUT";
  hides_ = hide;
  if (faded_) DrawAsOne(*node, true);
  const std::string key = maker.tweens.AddTweenItem(node, tween, done);
  if (!key.empty()) key_ = key;  // else it is over, and the next one may be under way
}

void Passage::Stop(SLUIMaker& maker) { maker.tweens.RemoveTween(std::exchange(key_, "")); }

void Passage::PutBack(SLUIMaker& maker, Node& node) {
  Stop(maker);
  Stand(node);
  Forget(node);
}

void Passage::End(Node& node) {
  key_.clear();
  if (hides_ && faded_) Stand(node);
  Forget(node);
}

void Passage::Forget(Node& node) {
  if (faded_) DrawAsOne(node, false);
  place_.reset();
  faded_ = false;
}

void Passage::Stand(Node& node) const {
  if (!place_) return;
  node.SetPosition(place_->x, place_->y);
  node.SetScaleX(place_->scaleX);
  node.SetScaleY(place_->scaleY);
  node.SetAlpha(place_->alpha);
  node.Snap();
}

Value WithFunctions(const Value& tween, const Sender& sender) {
  Value own = Value::Record();
  for (const auto& [key, value] : tween.entries()) own.Set(key, value);
  for (const auto* key : {"callback", "onUpdate"}) {
    own.Set(key, SLUIMakerBaseFun::GetSenderCallback(sender, tween[key]));
  }
  return own;
}

void CallBack(const Value& tween) {
  const Value& arguments = tween["callbackArgs"];
  base::Guarded("end of a tween", [&] {
    if (arguments.isNothing()) {
      tween["callback"]();
    } else {
      tween["callback"]({arguments});
    }
  });
}

}  // namespace ui
