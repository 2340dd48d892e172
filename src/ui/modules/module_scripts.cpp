#include "ui/modules/module_scripts.h"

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

void ModuleScripts::RegistAScript(Text given, const Value& scripts) {
  const std::string module(given);
  for (const Value& script : scripts.items()) {
    const std::string className = script["className"].textOr("");
    for (Value action : script["doAction"].items()) {
      if (action["className"].isNothing()) action.Set("className", className);
    }
    const std::string_view type = script["type"].text();
    if (type == "do") {
      maker_.scripts.DoAction(script["doAction"]);
    } else if (type != "regist") {
      continue;
    } else if (const std::string url = script["url"].textOr(""); url.empty()) {
      maker_.scripts.RegistClassByCode(script["codeStr"].textOr(""), script["doAction"]);
    } else {
      const auto done = [this, module, maker = Weak<SLUIMaker>(&maker_)](bool ok) {
        if (maker && !ok) maker_.ReleaseSLModuleUI(module);
      };
      maker_.scripts.RegistClassByLoad(className, url, script["doAction"], done);
    }
  }
}

script::ASCriptManager::Slots ModuleScripts::slots() {
  return {
      .load = maker_.game.ground.scripts.load,
      .TrueURL = [this](const std::string& url) { return maker_.files.GetTrueURL(url); },
      .ShowMsg = [this](const std::string& message) { maker_.game.AddMsg(message); },
  };
}

}  // namespace ui
