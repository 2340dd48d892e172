// as_script_manager.h
// The scripts of the user interface: classes that come one after another, and lists of actions on
// the one object of each, as descriptions write them:
//
//   {className, type: "setParam", param: [{name, value}, …]}
//   {className, type: "doFun" or "callFun", funName, param: [argument, …]}
//   {className, type: "deleteClass"}
#pragma once

#include <deque>
#include <functional>
#include <string>

#include "script/script.h"
#include "script/texts.h"

namespace script {

class ASCriptManager : public base::Counted {
 public:
  // What the user interface supplies; an empty slot does nothing, and without a loader every load
  // fails.
  struct Slots {
    TextLoader load;
    std::function<std::string(const std::string& url)> TrueURL;  // where a file really lies
    std::function<void(const std::string& message)> ShowMsg;
  };
  using Done = std::function<void(bool ok)>;

  explicit ASCriptManager(Script& script, Slots slots = {})
      : script_(script), slots_(std::move(slots)) {}

  // Loads a class and runs the actions; with a live object of that class the actions run at once.
  // Requests are served one after another, the oldest first.
  void RegistClassByLoad(std::string className, std::string url, base::Value actions = {},
                         Done done = {});
  // Throws ScriptError when the text is no class.
  void RegistClassByCode(std::string_view text, const base::Value& actions = {});

  // Makes the objects that it needs. Throws ScriptError for a class that is not there.
  void DoAction(const base::Value& actions);
  base::Ref<DY> GetClassInstance(const std::string& className) { return script_.Shared(className); }
  void DeleteClassInstance(const std::string& className) { script_.DropShared(className); }
  void DeleteAll() { script_.DropShared(); }

 private:
  struct Item {
    std::string className, url;
    base::Value doAction;
    Done done;
  };
  void LoadNext();
  void Finish(const Item& item, const Texts& texts);

  Script& script_;
  Slots slots_;
  std::deque<Item> queue_;
  bool loading_ = false;
};

}  // namespace script
