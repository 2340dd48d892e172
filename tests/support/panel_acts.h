// panel_acts.h
// Hands what the game server sends about panels to their control. The shell does that in the game.
#pragma once

#include "base/codec/json.h"
#include "core/game_manager.h"
#include "core/mvc/facade.h"
#include "core/names.h"
#include "ui/panels/sl_control_module.h"
#include "ui/sl_ui_maker.h"

inline void HandOverPanelActs(ui::SLUIMaker& maker) {
  const auto take = [&maker](core::NoticeEvent& event) {
    for (const base::Value& act : event.body.items()) {
      const std::string_view text = act.text(), verb = text.substr(0, text.find('|'));
      const base::Value body = base::ParseJson(text.substr(std::min(verb.size() + 1, text.size())));
      if (verb == "crateUI") maker.control.LoadConfigCall(body["moduleName"].textOr(""), body);
      if (verb == "refreshUI") maker.control.RefreshAction(body);
    }
  };
  maker.game.facade.AddEventListener(core::ModuleConfige::shell, core::ConstShell::cmdReturnAct,
                                     {&maker, take});
}
