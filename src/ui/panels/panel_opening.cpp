// From a name to a panel that stands: its description, its packs, its atlases, its items.
#include "base/events/guarded.h"
#include "ui/descriptions/sl_ui_config_manager.h"
#include "ui/panels/sl_control_module.h"
#include "ui/panels/sl_control_pub.h"
#include "ui/pictures/sl_texture_atlas.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"
#include "ui/sl_ui_maker.h"

namespace ui {

// While a description opens others.
class SLControlModule::Leading {
 public:
  Leading(SLControlModule& control, const Ref<Way>& way)
      : control_(control), before_(std::exchange(control.leading_, way)) {}
  ~Leading() { control_.leading_ = before_; }

 private:
  SLControlModule& control_;
  const Ref<Way> before_;
};

// ---- The description

void SLControlModule::CreateUI(const std::string& module, const std::string& url,
                               const base::Callback<>& failFun, const Created& createdCall,
                               const Value& callParam) {
  Panel& panel = panels_[module];
  panel = {panel.description, failFun, createdCall, callParam};
  for (const Way* way = leading_.get(); way; way = way->from.get()) {
    if (way->url != url) continue;
    base::ReportError("panel " + module, url + " leads back to itself");
    return Fail(module);
  }
  const auto way = base::MakeRef<Way>();
  way->url = url;
  way->from = leading_;
  const auto take = [this, way](const std::string& name, const Value& description, bool reload) {
    if (reload) RemoveRunModule(name);
    Handle(name, description, way);
  };
  ShowTip(LOADING_TIP);
  loads_ = true;
  maker_.descriptions.LoadUIConfig(module, values.AddressOf(url), {this, take});
}

void SLControlModule::CallCbCreateUI(const std::string& module, Value request,
                                     const base::Callback<>& failFun, const Created& createdCall,
                                     const Value& callParam) {
  Panel& panel = panels_[module];
  panel = {panel.description, failFun, createdCall, callParam};
  Value param = request["param"].isRecord() ? request["param"] : Value::Record();
  param.Set("moduleName", module);
  ShowTip(LOADING_TIP);
  CallCB(module, request["cbType"], param);
}

void SLControlModule::CallCB(const std::string& module, const Value& cbType, const Value& param) {
  const auto way = base::MakeRef<Way>();
  way->again = bool(leading_);
  const auto answered = [=, this, ran = IsModuleRun(module),
                         maker = Weak<SLUIMaker>(&maker_)](std::span<const Value> outcome) {
    if (!maker) return Value();
    EndRequest();
    const bool closed = ran && !IsModuleRun(module);  // meanwhile, by the player
    if (!outcome[0].toBool() && !closed && !module.empty()) Handle(module, {}, way);
    return Value();
  };
  maker_.host.CallFunction("CallCB", {cbType, values.Fill(param), Value::FunctionOf(answered)});
}

void SLControlModule::CallCBResult(bool) { EndRequest(); }

// The reply may have opened a panel, whose pictures come after it.
void SLControlModule::EndRequest() {
  if (!loads_) HideTip();
}

void SLControlModule::LoadConfigCall(const std::string& module, const Value& description) {
  if (module.empty()) return base::ReportError("panel", "a description without moduleName");
  Handle(module, description, base::MakeRef<Way>());
}

void SLControlModule::Handle(const std::string& module, const Value& given, const Ref<Way>& way) {
  HideTip();
  Panel& panel = panels_[module];
  if (given.isRecord()) panel.description = given;
  Value description = panel.description;
  if (!description.isRecord()) return Fail(module);
  maker_.fun.RegistGridCfg(description["grid9Config"]);
  maker_.fun.RegistGridCfg(description["mainConfig"]["grid9Config"]);
  if (const Value& error = description["err"]; !error.isNothing()) {
    return ShowError(error.toText());
  }
  const auto loaded = [=, this](bool whole) mutable {
    if (whole) description.Set("sourcePackLoaded", true);
    LoadAtlases(module, way);
  };
  if (!description["sourcePack"].size() || description["sourcePackLoaded"].toBool()) {
    return LoadAtlases(module, way);
  }
  packs_->Load(description["sourcePack"], description["loadPackShowPct"].boolOr(true),
               {this, loaded});
}

// ---- What it needs

void SLControlModule::LoadAtlases(const std::string& module, const Ref<Way>& way) {
  const Value description = panels_[module].description;
  if (description["sourceRefresh"].size() && !description["sourceRefreshed"].toBool()) return;
  const Value& atlases = description["sourceConfig"];
  if (!atlases.size()) return CreateUIFun(module, way);
  for (const Value& pair : atlases.items()) {
    Value picture = pair[0];
    if (!picture.has("pngFormat")) picture.Set("pngFormat", description["pngFormat"]);
  }
  const auto loaded = [=, this](const std::string&, bool ok, const std::string& error) {
    HideTip();
    if (ok) {
      CreateUIFun(module, way);
    } else {
      ShowError(error);
    }
  };
  ShowTip(LOADING_SRCTIP);
  loads_ = true;
  maker_.atlas.LoadSource(module, atlases, {this, awaited_.Guard(loaded)});
}

// ---- The panel itself

void SLControlModule::CreateUIFun(const std::string& module, const Ref<Way>& way) {
  const Panel panel = panels_[module];
  const Value& description = panel.description;
  if (!description.isRecord()) return;
  if (const std::string next = description["loadForCreate"].textOr(""); !next.empty()) {
    const Leading leading(*this, way);
    return CreateUI(description["moduleName"].textOr(module), next);
  }
  if (!base::Guarded("panel " + module, [&] { Build(module, description); })) {
    return panel.failFun();
  }
  panel.createdCall(panel.callParam);
  if (way->again) return;
  const Leading leading(*this, way);
  DoAction(module, description["refreshConfig"]);
}

void SLControlModule::Build(const std::string& module, Value description) {
  const Value& scripts = description["aScriptConfig"];
  if (!scripts.isNothing() && !description.has("childConfig")) {
    maker_.RegistAScript(module, scripts);
    if (!description["setBaseUiState"].boolOr(true)) return;
  } else {
    if (!description["mainConfig"].isRecord()) description.Set("mainConfig", Value::Record());
    Value settings = description["mainConfig"];
    if (!settings["touchCallParam"].isRecord()) settings.Set("touchCallParam", Value::Record());
    Value param = settings["touchCallParam"];
    if (!param.has("moduleName")) param.Set("moduleName", module);
    maker_.MakeSLUIByConfig(module, description["childConfig"], {}, settings,
                            {this, &SLControlModule::ModuleTouchCall}, this);
  }
  if (!IsModuleRun(module)) nowRunModules_.push_back(module);
  maker_.host.CallFunction("SetBaseUiState", {module, 1});
}

// ---- What the player sees meanwhile

void SLControlModule::ShowTip(Text text) const {
  constexpr std::uint32_t kShade = 0x88334C4D;  // ARGB
  maker_.host.CallFunction("ShowLoadingTip", {text, kShade});
}

void SLControlModule::HideTip() {
  loads_ = false;
  maker_.host.CallFunction("HideLoadingTip");
}

void SLControlModule::ShowError(Text text) const {
  maker_.host.CallFunction("ShowMsg", {text, ""});
  maker_.host.CallFunction("CloseWebUI");
}

void SLControlModule::Fail(const std::string& module) const {
  ShowError(LOADERROR_CONFIG);
  const auto panel = panels_.find(module);
  if (panel != panels_.end()) base::Callback<>(panel->second.failFun)();
}

}  // namespace ui
