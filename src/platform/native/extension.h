// extension.h
// What the device or a store adds to the program, reached by name: notifications, sharing, payment.
// The desktop has none.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "base/events/event.h"
#include "base/events/guarded.h"

namespace platform::native {

// How an extension speaks up by itself, also when it answers a call later.
struct StatusEvent : base::Event {
  StatusEvent(std::string code, std::string level)
      : Event("status"), code(std::move(code)), level(std::move(level)) {}
  std::string code, level;
};

// Dispatches "status" as a `StatusEvent`, never inside a call.
class Extension : public base::Dispatcher {
 public:
  // Throws with the extension's own text when the call fails there.
  virtual base::Value Call(std::string_view function, std::span<const base::Value> arguments) = 0;
  base::Value Call(std::string_view function, std::initializer_list<base::Value> arguments = {}) {
    return Call(function, std::span(arguments.begin(), arguments.size()));
  }
  // A fixed value of the extension, such as the code of an outcome; none when unknown.
  virtual base::Value constant(std::string_view /*name*/) const { return {}; }
};

// For calls whose failure must not disturb the game: it is reported and gives nothing, and so does
// an extension that is not here.
inline std::optional<base::Value> TryCall(const base::Ref<Extension>& extension,
                                          std::string_view function,
                                          std::initializer_list<base::Value> arguments = {}) {
  std::optional<base::Value> answer;
  if (extension) {
    base::Guarded(function, [&] { answer = extension->Call(function, arguments); });
  }
  return answer;
}

// The extensions of this build. One that is not here is a normal state.
class Extensions {
 public:
  void Add(std::string_view id, base::Ref<Extension> extension) {
    extensions_.insert_or_assign(std::string(id), std::move(extension));
  }
  // Empty when there is none.
  base::Ref<Extension> Find(std::string_view id) const {
    const auto found = extensions_.find(id);
    return found == extensions_.end() ? nullptr : found->second;
  }

 private:
  std::map<std::string, base::Ref<Extension>, std::less<>> extensions_;
};

}  // namespace platform::native
