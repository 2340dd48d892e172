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

std::vector<std::string_view> Actions::Names() {
  std::vector<std::string_view> names;
  for (const Table table : {OfObjects(), OfFlow(), OfCamera(), OfControls()}) {
    for (const auto& [name, function] : table) names.push_back(name);
  }
  return names;
}

namespace {

// Most actions are done to somebody, whom their `id` names. For the others: the key that does, if any.
constexpr std::pair<std::string_view, const char*> kWhom[] = {
    {"showObject", ""},      {"removeObject", ""},        {"jumpTo", ""},
    {"script", ""},          {"addSceneArea", ""},        {"removeSceneArea", ""},
    {"addStaticTime", ""},   {"removeStaticTime", ""},    {"addSceneLine", "target"},
    {"removeSceneLine", "target"}};

std::string WhomItIsDoneTo(const base::Value& action, const EventContext& context) {
  const char* key = "id";
  for (const auto& [type, other] : kWhom) {
    if (type == action["type"].text()) key = other;
  }
  return GetRealID(action[key], context);
}

}  // namespace

void GameCopyBase::DoAction(const base::Value& action, const Context& context) {
  if (released_) return;
  static const auto kNobody = base::MakeRef<EventContext>();
  const EventContext& happened = context ? *context : *kNobody;
  const std::string whom = WhomItIsDoneTo(action, happened);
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
