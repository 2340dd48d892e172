// as_script_manager.h
// The scripts of the user interface: one live object of each class, and lists of actions on them,
// as descriptions write them:
//
//   {className, type: "setParam", param: [{name, value}, …]}
//   {className, type: "doFun" or "callFun", funName, param: [argument, …]}
//   {className, type: "deleteClass"}
#pragma once

#include <deque>
#include <functional>
#include <map>
#include <string>

#include "script/script.h"

namespace script {

class ASCriptManager : public base::Counted {
 public:
  // The text of a class, or why it could not be had.
  struct Answer {
    std::optional<std::string> text;
    std::string error;
  };
  // What the user interface supplies; an empty slot does nothing, and without a loader every load
  // fails.
  struct Slots {
    std::function<void(const std::string& className, const std::string& url,
                       std::function<void(Answer)>)>
        load;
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
  base::Ref<DY> GetClassInstance(const std::string& className);
  // The object stays good for whoever holds it.
  void DeleteClassInstance(const std::string& className) { instances_.erase(className); }
  void DeleteAll() { instances_.clear(); }

 private:
  struct Item {
    std::string className, url;
    base::Value doAction;
    Done done;
  };
  void LoadNext();
  void Finish(const Item& item, const Answer& answer);

  Script& script_;
  Slots slots_;
  std::deque<Item> queue_;
  bool loading_ = false;
  std::map<std::string, base::Ref<DY>> instances_;
};

}  // namespace script
