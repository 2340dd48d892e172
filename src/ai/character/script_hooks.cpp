#include "ai/character/script_hooks.h"

#include <algorithm>

namespace ai {

// What a script does may end the character, and with it the hooks.
base::Ref<script::DY> ScriptHooks::ObjectOf(const CustScript& script) {
  const auto known = std::find_if(hooks_.begin(), hooks_.end(),
                                  [&](const Hook& hook) { return hook.script == &script; });
  if (known != hooks_.end()) return known->object;
  const base::Ref<script::DY> object = scripts_.getCustCtrlObject(script);
  hooks_.push_back({&script, object});
  if (object) object->callIfThere("init");
  return object;
}

void ScriptHooks::runCustScript(const CustScript& script, const std::string& tag) {
  if (!script.exists()) return;
  const base::Ref<script::DY> object = ObjectOf(script);
  if (!object) return;
  arguments_.assign(1, tag);
  // Copies: all who have this character share the records.
  for (const base::Value& argument : script.custScriptPList) arguments_.push_back(argument.Clone());
  object->call(script.custScriptFName, arguments_);
}

void ScriptHooks::clear() {
  for (const Hook& hook : std::exchange(hooks_, {})) {
    if (hook.object) hook.object->callIfThere("release");
  }
}

}  // namespace ai
