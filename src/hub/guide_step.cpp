/*
 * Takes the waiting tutorial step, adds to it where its targets stand and what a touch does, and
 * has the player pointed at them. Pointing may have to wait: for a hero who still runs or a card
 * that still turns, a flag is set, and the matching end-of-move call clears it and goes on. A
 * touch comes back through OnClick, which does the button's work and then reports the result.
 */
#include "hub/guide_step.h"

#include "core/states/state_records.h"
#include "hub/sf_config.h"
#include "ui/widgets/base/rect_value.h"

namespace hub {
namespace {

// What the tutorial calls two things that are no buttons.
constexpr std::string_view kNextHero = "model_next", kFrontCard = "cardNowShow";

}  // namespace

void GuideStep::HandleNewPlayer() {
  Value step = GetStateItem<core::StateSafeHouse>().guideCfg;
  if (!step.isRecord()) return;
  // Only a weak reference goes into the record, so a call after this object has gone does nothing.
  step.Set("clickCall", Value::FunctionOf([self = base::Weak<GuideStep>(this)](auto arguments) {
             if (self && !arguments.empty()) self->OnClick(arguments[0].textOr(""));
             return Value();
           }));
  std::string last;
  for (const std::string& key : step["list"].keys()) {
    overlay_->setBtnVis(key, true);
    const auto area = overlay_->getRectangle(key);
    Value target = step["list"][key];
    target.Set("rect", area ? ui::ValueOf(*area) : Value(nullptr));
    // The last key of the list decides what is waited for.
    last = key;
  }
  if (last == SfConfig::CLICK_AREA || last == kNextHero) {
    waitsForHero_ = true;
    // A hero who already stands would send no end of a move, so it is told here.
    if (heroes_->isStanding()) OnMoveOver();
  } else if (last == kFrontCard) {
    overlay_->waitsForCard = true;
    overlay_->cardScrollNowShow(step["list"][last]["showNum"].toInt());
  } else {
    Ready();
  }
}

// Measured anew: a card that still turned had no place.
void GuideStep::Ready() {
  const auto areaOf = [this](const std::string& key) {
    return overlay_->getRectangle(key).value_or(Rect{});
  };
  ui::PointAt(game, GetStateItem<core::StateSafeHouse>().guideCfg, areaOf,
              {this, &GuideStep::OnClick});
}

void GuideStep::OnMoveOver() {
  // The flag is cleared as it is read, so later arrivals do not point again.
  if (std::exchange(waitsForHero_, false)) Ready();
}

void GuideStep::cardScrollMoveEnd() {
  if (std::exchange(overlay_->waitsForCard, false)) Ready();
}

void GuideStep::OnClick(const std::string& key) {
  if (key == kNextHero) {
    overlay_->guideSprVis(false);
    heroes_->Turn(1);
  } else if (key == SfConfig::CLICK_AREA) {
    heroes_->OnModelClick();
  } else if (key == SfConfig::FILL_LIFE) {
    overlay_->ConfirmFillLife();
  } else {
    router_->dispatchEventFun({.key = key});
  }
  ClickResult(key, true);
}

}  // namespace hub
