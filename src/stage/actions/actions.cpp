#include "stage/actions/actions.h"

#include "base/events/guarded.h"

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
  const base::Ref<GameCopyBase> keep(this);
  static const auto kNobody = base::MakeRef<EventContext>();
  const EventContext& happened = context ? *context : *kNobody;
  const std::string type = action["type"].textOr("");
  base::Guarded("action " + type, [&] {
    const auto own = actions_.find(type);
    if (own != actions_.end()) return own->second(action, happened);
    if (const Actions::Function function = Actions::Find(type)) function(*this, action, happened);
  });
}

}  // namespace stage
