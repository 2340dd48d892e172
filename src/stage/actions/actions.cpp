#include "stage/actions/actions.h"

#include "base/events/guarded.h"
#include "writing/level/actions.h"

namespace stage {

Actions::Function Actions::Find(std::string_view type) {
  for (const Table table : {OfObjects(), OfFlow(), OfCamera(), OfControls()}) {
    for (const auto& [name, function] : table) {
      if (name == type) return function;
    }
  }
  return nullptr;
}

void GameCopyBase::DoAction(const base::Value& action, const Context& context) {
  if (released_) return;
  static const auto kNobody = base::MakeRef<EventContext>();
  const EventContext& happened = context ? *context : *kNobody;
  const std::string whom =
      GetRealID(action[writing::WhomKey(action["type"].text())].textOr(""), happened);
  if (!placements.IsAwaited(whom)) return Perform(action, happened);
  const auto kept = base::MakeRef<EventContext>();  // the other one goes on to further records
  kept->target = happened.target;
  kept->uid = happened.uid;
  kept->self = happened.self;
  kept->data = happened.data;
  placements.Postpone(whom, [this, action, kept] { Perform(action, *kept); });
}

void GameCopyBase::Perform(const base::Value& action, const EventContext& context) {
  if (released_) return;
  const base::Ref<GameCopyBase> keep(this);
  const std::string type = action["type"].textOr("");
  base::Guarded("action " + type, [&] {
    const auto own = actions_.find(type);
    if (own != actions_.end()) return own->second(action, context);
    if (const Actions::Function function = Actions::Find(type)) function(*this, action, context);
  });
}

}  // namespace stage
