// script_hooks.h
// The scripts of a fighter's present character.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "ai/character/combos.h"
#include "script/script.h"

namespace ai {

// Their texts by class name, since the stage began: the first one of a name counts.
class AcdScript {
 public:
  explicit AcdScript(script::Script& interpreter) : interpreter_(interpreter) {}

  void reset() { sources_.clear(); }
  // Null for a script that cannot be read.
  base::Ref<script::DY> getCustCtrlObject(const CustScript& script) {
    const auto known = sources_.try_emplace(script.custScriptCName, script.custScriptStr).first;
    return interpreter_.Bring(known->second);
  }

 private:
  script::Script& interpreter_;
  std::map<std::string, std::string> sources_;
};

class ScriptHooks {
 public:
  explicit ScriptHooks(AcdScript& scripts) : scripts_(scripts) {}
  ~ScriptHooks() { clear(); }

  // Its object comes, and hears `init`, whether it is called later or not.
  void Begin(const CustScript& script) {
    if (script.exists()) ObjectOf(script);
  }
  void runCustScript(const CustScript& script, const std::string& tag);
  // Ends the scripts of a character that is left.
  void clear();

 private:
  struct Hook {
    const CustScript* script;
    base::Ref<script::DY> object;  // null: cannot run
  };
  base::Ref<script::DY> ObjectOf(const CustScript& script);

  AcdScript& scripts_;
  std::vector<Hook> hooks_;
  std::vector<base::Value> arguments_;
};

}  // namespace ai
