#include "platform/native/scripted_extension.h"

#include <stdexcept>

#include "base/codec/json.h"

namespace platform::native {

ScriptedExtension::ScriptedExtension(base::Timers& timers, base::Value script)
    : script(std::move(script)), timers_(timers) {}

base::Value ScriptedExtension::Call(std::string_view function,
                                    std::span<const base::Value> arguments) {
  base::Value given = base::Value::List();
  for (const base::Value& argument : arguments) given.Push(argument);
  const std::string list = base::WriteJson(given).value_or("[]");
  calls_.push_back(std::string(function) + "(" + list.substr(1, list.size() - 2) + ")");

  const base::Value line = script["functions"][function];
  if (const base::Value& error = line["error"]; !error.isNothing()) {
    throw std::runtime_error(error.toText());
  }
  for (const base::Value& status : line["status"].items()) {
    // Answers never come inside the call.
    timers_.After(0, {this, [this, status] { Status(status[0].toText(), status[1].toText()); }});
  }
  const base::Value& answer = line["answer"];
  if (answer.function()) return answer(arguments);
  return answer.isNone() ? base::Value(nullptr) : answer;
}

void ScriptedExtension::Status(const std::string& code, const std::string& level) {
  StatusEvent event(code, level);
  Dispatch(event);
}

}  // namespace platform::native
