#include "ai/character/script_hooks.h"

#include <algorithm>

#include "base/events/guarded.h"

namespace ai {

base::Ref<script::DY> AcdScript::getCustCtrlObject(const CustScript& script) {
  base::Ref<script::DY> object;
  base::Guarded("script of a fighter", [&] {
    if (!known_.contains(script.className)) interpreter_.LoadFromString(script.source);
    known_.insert(script.className);
    object = interpreter_.New(script.className);
  });
  return object;
}

ScriptHooks::Hook& ScriptHooks::HookOf(const CustScript& script) {
  const auto known = std::find_if(hooks_.begin(), hooks_.end(),
                                  [&](const Hook& hook) { return hook.script == &script; });
  if (known != hooks_.end()) return *known;
  hooks_.push_back({&script, scripts_.getCustCtrlObject(script)});
  Call(hooks_.back(), "init");
  return hooks_.back();
}

void ScriptHooks::Call(Hook& hook, std::string_view method,
                       std::span<const base::Value> arguments) {
  if (!hook.object || !scripts_.mayRun(hook.script->className)) return;
  hook.object->call(method, arguments);
  if (!hook.object->passedLimit()) return;
  base::ReportError("script of a fighter", hook.script->className + " runs without end");
  scripts_.Stop(hook.script->className);
}

void ScriptHooks::runCustScript(const CustScript& script, const std::string& tag) {
  if (!script.exists()) return;
  Hook& hook = HookOf(script);
  arguments_.assign(1, tag);
  arguments_.insert(arguments_.end(), script.arguments.begin(), script.arguments.end());
  Call(hook, script.method, arguments_);
}

void ScriptHooks::clear() {
  for (Hook& hook : hooks_) Call(hook, "release");
  hooks_.clear();
}

}  // namespace ai
