// script_hooks.h
// The scripts of a fighter's present character. Their errors go no further, and one that ran out of
// its bounds is not called again in this fight.
#pragma once

#include <set>
#include <string>
#include <vector>

#include "ai/character/combos.h"
#include "script/script.h"

namespace ai {

// The classes that were handed to the interpreter since the stage began.
class AcdScript {
 public:
  explicit AcdScript(script::Script& interpreter) : interpreter_(interpreter) {}

  void reset() {
    known_.clear();
    exhausted_.clear();
  }
  // Null for a script that cannot be read.
  base::Ref<script::DY> getCustCtrlObject(const CustScript& script);
  bool mayRun(const std::string& className) const { return !exhausted_.contains(className); }
  void Stop(const std::string& className) { exhausted_.insert(className); }

 private:
  script::Script& interpreter_;
  std::set<std::string> known_, exhausted_;
};

class ScriptHooks {
 public:
  explicit ScriptHooks(AcdScript& scripts) : scripts_(scripts) {}
  ~ScriptHooks() { clear(); }

  void runCustScript(const CustScript& script, const std::string& tag);
  // Ends the scripts of a character that is left.
  void clear();

 private:
  struct Hook {
    const CustScript* script;
    base::Ref<script::DY> object;  // null: cannot run
  };
  Hook& HookOf(const CustScript& script);
  void Call(Hook& hook, std::string_view method, std::span<const base::Value> arguments = {});

  AcdScript& scripts_;
  std::vector<Hook> hooks_;
  std::vector<base::Value> arguments_;
};

}  // namespace ai
