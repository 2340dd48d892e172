// level_events.h
// What a level does when something happens: records of {type, condition, action}, in lists by type.
// A happening looks at the records of its own type only, and at each of them once.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "base/life/ref.h"
#include "base/value/value.h"
#include "writing/level/events.h"

namespace stage {

class GameCopyBase;

// What has happened, for conditions and actions. Delayed actions read it when they run.
struct EventContext : base::Counted {
  std::string target;  // to whom it happened
  std::string uid;     // the hero
  std::string self;    // whose record it is
  base::Value data;    // what else is known: {sceneStopID: …}
};
using Context = base::Ref<EventContext>;

struct LevelEvent : base::Counted {
  writing::Watch written;
  std::string owner, target;
  base::Value data;                        // the whole record
  const base::FieldTable* kind = nullptr;  // of its type; null: there is none
  writing::OnTimer timer;
  int count = 0, frame = 0;  // of a timer
  double interval = 0;       // ticks
};
using EventRef = base::Ref<LevelEvent>;

class LevelEvents {
 public:
  explicit LevelEvents(GameCopyBase& stage) : stage_(stage) {}

  // A record that its owner has already begins anew.
  EventRef PutEventInType(const base::Value& record, const std::string& owner);
  void Remove(const std::string& id);  // the first of that id
  void Remove(const EventRef& event);
  void Clear() { events_.clear(); }
  bool Has(std::string_view type) const { return events_.find(type) != events_.end(); }

  void Fire(std::string_view type, const std::string& target, const base::Value& data = {});
  void Tick();                                                  // timers
  void AddTime(const std::vector<std::string>& ids, int ticks);  // they fire later

  void DoActionArr(const base::Value& actions, const Context& context);
  bool CheckCondition(const writing::ConditionGroup& group, const EventContext& context) const;
  base::Value GetValueByName(const writing::Reference& asked, const EventContext& context) const;

 private:
  using List = std::vector<EventRef>;
  void Run(List& list, const Context& context, bool isTimer);
  bool Passes(LevelEvent& event, EventContext& context, const std::string& target,
              bool isTimer) const;

  GameCopyBase& stage_;
  std::map<std::string, List, std::less<>> events_;
  // Records that a firing has looked at; one inside another begins further on.
  List handled_;
};

// "target", "uid" and "self" of the context, or the id itself.
std::string GetRealID(std::string_view id, const EventContext& context);

}  // namespace stage
