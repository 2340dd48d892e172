#include "ui/motion/sl_tween_manager.h"

#include "base/events/error.h"
#include "base/events/guarded.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "device/device.h"
#include "device/screen/device_manager.h"
#include "ui/descriptions/sl_ui_maker_const_info.h"
#include "ui/motion/tween_values.h"
#include "ui/sl_ui_maker.h"

namespace ui {

using platform::draw2d::Transition;
using platform::draw2d::Tween;

namespace {

constexpr Text kMaskMove = "transitions_move_mask";

// Those of every node: a picture whose own "scaleX" stretches what it shows is scaled as a whole.
const base::Property& RowOf(Text property) {
  return *platform::draw2d::Node::Properties().Find(property);
}

Rect WindowOf(const Node& target, const Value& window) {
  if (!window.isRecord()) return {target.x(), target.y(), target.width(), target.height()};
  return {window["x"].numberOr(0), window["y"].numberOr(0), window["width"].numberOr(0),
          window["height"].numberOr(0)};
}

}  // namespace

SLTweenManager::Running SLTweenManager::Make(const Ref<Node>& target, const Value& tween) {
  const Text transition = tween["transition"].text();
  const bool isMask = transition == kMaskMove;
  const double seconds = tween["time"].numberOr(0);
  Running made;
  if (isMask) made.mask = base::MakeRef<MaskMove>(target, WindowOf(*target, tween["clipRect"]));
  made.tween = base::MakeRef<Tween>(
      target, seconds > 0 ? seconds : 1,
      isMask ? Transition::Linear : platform::draw2d::TransitionNamed(transition));
  if (const Value onUpdate = tween["onUpdate"]; onUpdate.function()) {
    made.tween->onUpdate = [onUpdate, arguments = tween["onUpdateArgs"]] {
      base::Guarded("step of a tween", [&] { onUpdate(arguments.items()); });
    };
  }
  return made;
}

std::string SLTweenManager::AddTweenItem(const Ref<Node>& target, const Value& tween,
                                         const base::Callback<>& done) {
  const Value config = TweenConfig(tween["config"]);
  if (!target || config.size() == 0) {
    done();
    return "";
  }
  const TweenState before(*target);
  for (const Value& entry : config.items()) {
    if (before.Find(entry[0].text())) continue;
    base::ReportError("tween", "property \"ori_" + entry[0].toText() + "\" is undefined!");
    done();
    return "";
  }
  const auto set = [&](const Value& entry, int side, const TweenState& state) {
    const Text property = entry[0].text();
    RowOf(property).set(*target, TweenValue(maker_, *target, property, entry[side], state));
  };
  // Its size at the end decides where the middle is then.
  for (const Value& entry : config.items()) {
    if (entry[0].text() != "x" && entry[0].text() != "y") set(entry, 2, before);
  }
  const TweenState after(*target);
  const auto& stage = maker_.game.ground.device.layers.stelvo;
  if (!stage || !maker_.constInfo.switch_tween()) {
    for (const Value& entry : config.items()) set(entry, 2, after);
    done();
    return "";
  }

  const std::string key = "tween" + std::to_string(made_++);
  const Running& running = running_[key] = Make(target, tween);
  for (const Value& entry : config.items()) {
    const Text property = entry[0].text();
    set(entry, 1, before);
    running.tween->Lead(RowOf(property), TweenValue(maker_, *target, property, entry[2], after));
  }
  target->Snap();
  running.tween->onEnd = {&maker_, [=, this](bool complete) { OnEnd(key, complete, done); }};
  running.tween->Start(stage->clock);
  return key;
}

void SLTweenManager::OnEnd(const std::string& key, bool complete, const base::Callback<>& done) {
  const auto ended = running_.extract(key);  // its mask goes after the callback
  if (complete) done();
}

void SLTweenManager::RemoveTween(Text key) {
  const auto found = running_.find(key);
  if (found == running_.end()) return;
  const auto stopped = running_.extract(found);
  stopped.mapped().tween->Stop();
}

}  // namespace ui
