#include "ui/modules/module_scripts.h"

#include "base/events/guarded.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "core/scripts.h"
#include "ui/pictures/sl_file_manager.h"
#include "ui/sl_ui_maker.h"
#include "ui/touches/sl_keyboard_event.h"

namespace ui {

ModuleScripts::ModuleScripts(SLUIMaker& maker, SLKeyboardEvent& keys) : maker_(maker) {
  const auto forget = [this](const platform::app::KeyEvent& key) {
    if (key.shift) maker_.scripts.DeleteAll();
  };
  keys.AddKeyboardEvent(true, {&maker, forget}, {'D', 'd'});
}

// One that cannot work leaves the others, and the module, as they are.
void ModuleScripts::RegistAScript(Text given, const Value& scripts) {
  const std::string module(given);
  for (const Value& script : scripts.items()) {
    base::Guarded("a script of " + module, [&] { Regist(module, script); });
  }
}

void ModuleScripts::Regist(const std::string& module, const Value& script) {
  const std::string className = script["className"].textOr("");
  for (Value action : script["doAction"].items()) {
    if (action["className"].isNothing()) action.Set("className", className);
  }
  const std::string_view type = script["type"].text();
  if (type == "do") return maker_.scripts.DoAction(script["doAction"]);
  if (type != "regist") return;
  const std::string url = script["url"].textOr("");
  if (url.empty()) {
    return maker_.scripts.RegistClassByCode(script["codeStr"].textOr(""), script["doAction"]);
  }
  const auto done = [this, module, maker = Weak<SLUIMaker>(&maker_)](bool ok) {
    if (maker && !ok) maker_.ReleaseSLModuleUI(module);
  };
  maker_.scripts.RegistClassByLoad(className, url, script["doAction"], done);
}

script::ASCriptManager::Slots ModuleScripts::slots() {
  return {
      .load = maker_.game.ground.scripts.load,
      .TrueURL = [this](const std::string& url) { return maker_.files.GetTrueURL(url); },
      .ShowMsg = [this](const std::string& message) { maker_.game.AddMsg(message); },
  };
}

}  // namespace ui
