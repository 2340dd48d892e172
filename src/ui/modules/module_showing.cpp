#include "ui/modules/module_showing.h"

#include <algorithm>

#include "base/events/guarded.h"
#include "ui/items/item_pictures.h"
#include "ui/modules/scroll_areas.h"
#include "ui/panels/sl_timer_manager.h"
#include "ui/pictures/sl_sound_manager.h"
#include "ui/place/sl_window_manager.h"
#include "ui/sl_ui_maker.h"
#include "ui/touches/touch_router.h"

namespace ui {

void ModuleShowing::ShowSLModuleUI(Text name, const Value& tween) {
  const Record module(maker_.modules.Find(name));
  if (!module || !module->initUI) return;
  module->isRunning = true;
  if (const auto window = module->parent.as<SLWindowContain>(); window && maker_.windows) {
    maker_.windows->AddToView(name, window, module->isTop);
  }
  module->parent->SetVisible(true);
  SetTouches(*module, true);
  maker_.touches.CheckParentEvtPow();
  ShowTied(*module, true);
  if (tween.isRecord()) return Start(module, tween, true);
  if (module->passage.running() && module->passage.hides()) {
    module->passage.PutBack(maker_, *module->parent);
  }
  // A show that was cut short has left it hidden.
  if (module->contContain && !module->passage.running()) module->contContain->SetVisible(true);
  if (maker_.windows) maker_.windows->ShowView(name);
  maker_.timers.StartEvent(name);
  maker_.itemPictures.LoadAll(*module);
  if (!module->passage.running()) module->passed(true);
}

void ModuleShowing::HideSLModuleUI(Text name, const Value& tween) {
  const Record module(maker_.modules.Find(name));
  if (!module || !module->initUI) return;
  maker_.scrolls.ResetModuleScrollState(*module, false);
  module->isRunning = false;
  maker_.touches.CheckParentEvtPow();
  ShowTied(*module, false);
  if (tween.isRecord()) return Start(module, tween, false);
  if (maker_.windows) maker_.windows->HideView(name);
  TakeAway(*module);
  module->passed(false);
}

void ModuleShowing::Start(const Record& module, const Value& description, bool show) {
  const Value tween = WithFunctions(description, module->sender);
  const double seconds = tween["time"].numberOr(-1);
  if (maker_.windows) {
    if (show) {
      maker_.windows->ShowView(module->moduleName, seconds);
    } else {
      maker_.windows->HideView(module->moduleName, seconds);
    }
  }
  if (show) {
    if (module->contContain) module->contContain->SetVisible(false);
    SetTouches(*module, false);
  }
  const Value& sound = tween["sound"];
  maker_.sounds.PlaySound(sound.textOr(show ? SOUND_TYPE_MAX : SOUND_TYPE_MIN));
  const auto done = [this, tween, show, module = module.get()] {
    module->passage.End(*module->parent);
    const bool asMeant = show ? Shown(*module) : Hidden(*module);
    if (!asMeant) return;
    CallBack(tween);
    module->passed(show);
  };
  module->passage.Start(maker_, module->parent, tween, !show, {module.get(), done});
}

bool ModuleShowing::Shown(ModuleRecord& module) {
  if (!module.isRunning) {
    HideSLModuleUI(module.moduleName, {});
    return false;
  }
  SetTouches(module, true);
  maker_.touches.CheckParentEvtPow();  // something may have opened above it meanwhile
  maker_.timers.StartEvent(module.moduleName);
  maker_.itemPictures.LoadAll(module);
  if (module.contContain) module.contContain->SetVisible(true);
  return true;
}

bool ModuleShowing::Hidden(ModuleRecord& module) {
  if (module.isRunning) return false;
  TakeAway(module);
  return true;
}

void ModuleShowing::TakeAway(ModuleRecord& module) {
  maker_.timers.PauseEvent(module.moduleName);
  if (maker_.windows) maker_.windows->RemoveView(module.moduleName);
  module.parent->SetVisible(false);
}

void ModuleShowing::SetTouches(ModuleRecord& module, bool on) {
  module.canTouch = on;
  maker_.scrolls.ResetModuleScrollState(module, on);
}

void ModuleShowing::TieModule(Text tied, Text owner) {
  ModuleRecord* module = maker_.modules.Find(owner);
  if (!module || !maker_.modules.Find(tied)) return;
  if (Leads(tied, owner)) {
    return base::ReportError("tied modules", std::string(tied) + " shows " + std::string(owner));
  }
  if (std::ranges::find(module->tieModule, tied) == module->tieModule.end()) {
    module->tieModule.emplace_back(tied);
  }
}

void ModuleShowing::RemoveTieModule(Text tied, Text owner) {
  if (ModuleRecord* module = maker_.modules.Find(owner)) std::erase(module->tieModule, tied);
}

bool ModuleShowing::Leads(Text from, Text to) const {
  if (from == to) return true;
  const ModuleRecord* module = maker_.modules.Find(from);
  return module && std::ranges::any_of(module->tieModule,
                                       [&](const std::string& tied) { return Leads(tied, to); });
}

void ModuleShowing::ShowTied(const ModuleRecord& module, bool show) {
  const auto tied = module.tieModule;
  for (const std::string& name : tied) {
    if (show) {
      ShowSLModuleUI(name, {});
    } else {
      HideSLModuleUI(name, {});
    }
  }
}

}  // namespace ui
