#include "stage/level/level_events.h"

#include <algorithm>
#include <cmath>

#include "protocol/fight_names.h"
#include "stage/game_copy_base.h"

namespace stage {

using base::MakeRef;
using base::Ref;
using base::Value;
using namespace protocol;

namespace {

constexpr std::string_view kBound[] = {kEventInit, kEventDie, kEventHit, kEventHited, kEventInput};

bool IsBound(std::string_view type) {
  return std::find(std::begin(kBound), std::end(kBound), type) != std::end(kBound);
}

// "7" and 7 are the same, and true is 1. A key that is missing on both sides is equal, and so is an
// empty text.
bool IsSameKey(const Value& written, const Value& happened) {
  const bool isNone = written.textOr("").empty(), wasNone = happened.textOr("").empty();
  return isNone || wasNone ? isNone == wasNone : base::LooseEqual(written, happened);
}

// Whether a timer fires at this count of ticks. Bonus time puts it below 0, where none does.
bool IsDue(const LevelEvent& timer, int frame) {
  return frame > 0 && (timer.interval <= 0 || std::fmod(frame, timer.interval) == 0);
}

// The same record of the same owner, which runs once a happening, however often it is added.
bool IsSame(const EventRef& one, const EventRef& other) {
  return one->data.same(other->data) && one->owner == other->owner;
}

}  // namespace

std::string GetRealID(std::string_view id, const EventContext& context) {
  return id == "target" ? context.target
         : id == "uid"  ? context.uid
         : id == "self" ? context.self
                        : std::string(id);
}

EventRef LevelEvents::PutEventInType(const Value& record, const std::string& owner) {
  const auto event = MakeRef<LevelEvent>();
  event->written = base::Read<writing::Watch>(record);
  const std::string& type = event->written.type;
  event->kind = writing::EventTable().KindOf(type);
  event->data = record;
  event->owner = owner;
  event->target = event->written.target.value_or(IsBound(type) ? owner : "");
  if (event->target == "self") event->target = owner;
  if (event->target == "uid") event->target = stage_.heroID();
  if (type == kEventTimer) {
    event->timer = base::Read<writing::OnTimer>(record);
    const auto& [interval, timeType, repeat, showTimer] = event->timer;
    event->interval = interval * (timeType == 1 ? stage_.world.constants.frameRateScale : 1);
    if (showTimer) {
      stage_.DoAction(Value::Record({{"type", "showTimer"}, {"time", interval}}), {});
    }
  }
  List& list = events_[type];
  const auto known = std::find_if(list.begin(), list.end(),
                                  [&](const EventRef& one) { return IsSame(one, event); });
  if (known == list.end()) {
    list.push_back(event);
  } else {
    *known = event;  // its timer begins anew
  }
  return event;
}

void LevelEvents::Remove(const std::string& id) {
  for (auto& [type, list] : events_) {
    const auto found = std::find_if(list.begin(), list.end(),
                                    [&](const EventRef& event) { return event->written.id == id; });
    if (found == list.end()) continue;
    list.erase(found);
    return;
  }
}

void LevelEvents::Remove(const EventRef& event) {
  const auto list = events_.find(event->written.type);
  if (list != events_.end()) std::erase(list->second, event);
}

void LevelEvents::Fire(std::string_view type, const std::string& target, const Value& data) {
  const auto list = events_.find(type);
  if (list == events_.end() || list->second.empty()) return;
  const auto context = MakeRef<EventContext>();
  context->target = target;
  context->uid = stage_.heroID();
  context->data = data;
  Run(list->second, context, false);
}

void LevelEvents::Tick() {
  const auto list = events_.find(kEventTimer);
  if (list == events_.end() || list->second.empty()) return;
  const bool isQuiet = std::all_of(list->second.begin(), list->second.end(), [](const EventRef& one) {
    const bool isSpent = one->timer.repeat != 0 && one->count >= one->timer.repeat;
    return isSpent || !IsDue(*one, one->frame + 1);
  });
  if (isQuiet) {  // nothing fires: no context is needed
    for (const EventRef& one : list->second) {
      if (one->timer.repeat == 0 || one->count < one->timer.repeat) ++one->frame;
    }
    return;
  }
  const auto context = MakeRef<EventContext>();
  context->uid = stage_.heroID();
  context->data = Value::Record();
  Run(list->second, context, true);
}

void LevelEvents::AddTime(const std::vector<std::string>& ids, int ticks) {
  const auto list = events_.find(kEventTimer);
  if (list == events_.end()) return;
  for (const EventRef& event : list->second) {
    if (std::find(ids.begin(), ids.end(), event->written.id) != ids.end()) event->frame -= ticks;
  }
}

bool LevelEvents::Passes(LevelEvent& event, EventContext& context, const std::string& target,
                         bool isTimer) const {
  if (isTimer) {
    if (event.timer.repeat != 0 && event.count >= event.timer.repeat) return false;
    if (!IsDue(event, ++event.frame)) return false;
    context.data.Set("timerCount", ++event.count);
    return true;
  }
  if (IsBound(event.written.type) && event.target != target) return false;
  const auto isSame = [&](const base::Field& field) {
    return IsSameKey(event.data[field.name], context.data[field.name]);
  };
  return !event.kind || std::ranges::all_of(event.kind->fields, isSame);
}

// An action may add or remove records of this very list: passes go on until one runs nothing.
void LevelEvents::Run(List& list, const Context& context, bool isTimer) {
  const std::size_t begin = handled_.size();
  const std::string target = context->target;
  for (bool again = true; again;) {
    again = false;
    for (std::size_t i = 0; i < list.size(); ++i) {
      const EventRef event = list[i];
      const bool isHandled = std::any_of(handled_.begin() + begin, handled_.end(),
                                         [&](const EventRef& one) { return IsSame(one, event); });
      if (isHandled) continue;
      handled_.push_back(event);
      if (!Passes(*event, *context, target, isTimer)) continue;
      context->self = event->target;
      if (!IsBound(event->written.type)) context->target = event->target;
      const auto [condition, action] = base::Read<writing::Reaction>(event->data);  // as it is now
      if (condition && !CheckCondition(*condition, *context)) continue;
      again = true;
      DoActionArr(action, context);
    }
  }
  handled_.resize(std::min(begin, handled_.size()));
}

namespace {

// A film is to be seen before the result of the same list.
void SeeFilmsFirst(std::vector<Value>& actions) {
  const auto typeOf = [](const Value& action) { return action["type"].text(); };
  if (std::ranges::find(actions, "script", typeOf) == actions.end()) return;
  std::ranges::stable_partition(
      actions, [](std::string_view type) { return type != "win" && type != "failed"; }, typeOf);
}

}  // namespace

void LevelEvents::DoActionArr(const Value& actions, const Context& context) {
  std::vector<Value> list(actions.items().begin(), actions.items().end());
  SeeFilmsFirst(list);
  for (const Value& action : list) {
    const double delay = action["delay"].numberOr(0) * stage_.world.constants.frameRateScale;
    if (delay == 0 || std::isnan(delay)) {
      stage_.DoAction(action, context);
      continue;
    }
    const base::Weak<GameCopyBase> stage(&stage_);
    stage_.world.delay.DelayCall(std::max(delay, 1.0), [stage, action, context] {
      if (const auto running = stage.Lock()) running->DoAction(action, context);
    });
  }
}

}  // namespace stage
