#include "world/event_source.h"

#include "base/events/error.h"
#include "base/properties/properties_builder.h"
#include "common/maths/math_ex.h"
#include "world/objects/blow.h"
#include "world/objects/scene_object.h"

namespace world {

using base::Name;
using base::Ref;
using base::Value;

namespace {

Value Told(SceneObject* fighter) { return Ref<base::Host>(fighter); }

// A blow as scripts know it.
Value Told(const HitReport& report) {
  const Blow& blow = report.blow;
  Value data = Value::Record({{"life", blow.life}, {"isCrit", blow.isCrit}});
  if (blow.attackPos) data.Set("attackPos", common::DataOf(*blow.attackPos));
  if (report.type == Name(WorldEvent::HIT)) {
    data.Set("defencer", Told(&report.defencer));
  } else {
    data.Set("attacker", Told(blow.attacker));
    data.Set("buffer", blow.buffer);
  }
  return data;
}

// A function of a script that listens. The interpreter gives the same one for a method as long as
// somebody holds it, so it is found again.
struct Ear {
  Value function;

  const void* key() const { return function.function().get(); }
  void operator()(base::Event& event) const {
    const auto* blow = dynamic_cast<const HitReport*>(&event);
    function({Value::Record({{"type", event.type.text()},
                             {"data", blow ? Told(*blow) : event.data.Clone()},
                             {"target", Ref<base::Host>(event.target)}})});
  }
};

}  // namespace

const base::PropertyTable& EventSource::Properties() {
  using S = EventSource;
  static const base::PropertyTable table =
      base::PropertyTable::Of<S>("EventSource")
          .Method<&S::AddEventListener>("addEventListener", base::kScript)
          .Method<&S::RemoveEventListener>("removeEventListener", base::kScript)
          .Method<&S::HasEventListener>("hasEventListener", base::kScript);
  return table;
}

// The writer of a script reads what is wrong with his call.
void EventSource::AddEventListener(const std::string& type, const Value& function, int priority) {
  const Name known = Name::Known(type);
  if (known.empty()) throw base::DataError("there is no event \"" + type + "\"");
  if (!function.function()) throw base::DataError("who listens must be a function");
  if (base::Scope* scope = subscriptions()) scope->Own(Listen(known, Ear{function}, priority));
}

void EventSource::RemoveEventListener(const std::string& type, const Value& function) {
  Unlisten(Name::Known(type), Ear{function});
}

bool EventSource::HasEventListener(const std::string& type) const {
  return hasListener(Name::Known(type));
}

}  // namespace world
