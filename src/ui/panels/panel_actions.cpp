// What lists of actions can do: one row of the table each.
#include <map>

#include "base/codec/json.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "net/loads/cnet.h"
#include "script/as_script_manager.h"
#include "ui/descriptions/sl_ui_maker_const_info.h"
#include "ui/panels/sl_control_module.h"
#include "ui/panels/sl_control_pub.h"
#include "ui/pictures/sl_sound_manager.h"
#include "ui/place/layout.h"
#include "ui/sl_ui_maker.h"

namespace ui {
namespace {

// One list on its way.
struct Run {
  SLUIMaker& maker;
  const std::string& module;  // on whose behalf; "" for timers
  bool leaves = false;        // for another screen, once the list has ended

  void Host(Text name, std::initializer_list<Value> arguments) const {
    maker.host.CallFunction(name, arguments);
  }
};

void AddMsg(Run& run, const Value& action) {
  run.Host("ShowMsg", {action["info"], action["title"]});
}

void Expound(Run& run, const Value& action) {
  run.Host("ShowExpound", {action["title"], action["info"]});
}

void OpenModule(Run& run, const Value& action) {
  run.Host("OpenModule", {action});
  run.leaves = true;
}

void Notice(Run& run, const Value& action) {
  const Value& notice = action["param"];
  if (notice.size() >= 2) run.Host("DispatchEvent", {notice[0], notice[1], notice[2]});
}

void RunWeb(Run& run, const Value& action) {
  run.Host(action["system"].toBool() ? "RunWebSystem" : "RunWeb", {action["url"]});
}

void CloseUI(Run& run, const Value& action) { run.maker.control.ReleaseModule(action["keep"]); }

void CreateUI(Run& run, const Value& action) {
  SLControlModule& control = run.maker.control;
  if (action["keep"].isList()) control.ReleaseModule(action["keep"]);
  if (action["releaseAll"].toBool()) control.ReleaseModule();
  control.CreateUI(action["moduleName"].textOr(""), action["url"].textOr(""));
}

void RefreshUI(Run& run, const Value& action) {
  run.maker.RefreshSLUI(action["moduleName"].textOr(run.module), action["param"]);
}

void CallServer(Run& run, const Value& action) {
  run.maker.control.CallCB(run.module, action["cbType"], action["param"]);
}

void PlaySound(Run& run, const Value& action) {
  run.maker.sounds.PlaySound(action["soundURL"].text());
}

void RunScript(Run& run, const Value& action) { run.maker.scripts.DoAction(action["param"]); }

// An address of the web space or elsewhere; the reply is a list of changes.
void GetPhpData(Run& run, const Value& action) {
  SLUIMaker& maker = run.maker;
  const bool get = action["requestType"].text() == "GET";
  net::Request request{.address = maker.constInfo.GetFullNetURL(action["url"].textOr("")),
                       .method = get ? platform::net::Method::Get : platform::net::Method::Post};
  const Value fields = maker.control.values.Fill(action["param"]);
  for (const auto& [key, value] : fields.entries()) {
    request.form.emplace_back(
        key, value.isContainer() ? base::WriteJson(value).value_or("") : value.toText());
  }
  const auto ok = [&maker](const Value& reply, const net::Request&) {
    maker.control.HideTip();
    if (const auto bytes = reply.bytes()) {
      maker.control.RefreshAction(base::ParseJson(bytes->view()));
    }
  };
  const auto err = [&maker](const std::string&, const net::Request&) { maker.control.HideTip(); };
  maker.control.ShowTip(SLControlModule::LOADING_TIP);
  maker.game.ground.net.LoadURL(std::move(request), net::TYPE_BINARY, {&maker, ok}, {&maker, err});
}

// A tap beside the area closes the module; beside one that doesn't run it would be taken for good.
void ClickCall(Run& run, const Value& action) {
  SLUIMaker& maker = run.maker;
  const Value& area = action["area"];
  if (!area.isRecord() || !maker.control.IsModuleRun(run.module)) return;
  const auto place = [&](const char* side) {
    return maker.layout.GetTruePosition(run.module, area[side], nullptr);
  };
  const auto close = [&maker, module = run.module](const Value& param) {
    maker.control.RemoveRunModule(module);
    maker.control.DoAction(module, param["doAction"]);
  };
  maker.SetContainClickCall(
      {place("x"), place("y"), area["width"].toNumber(), area["height"].toNumber()},
      {&maker, close}, run.module, action["param"].isRecord() ? action["param"] : Value::Record());
}

const std::map<std::string_view, void (*)(Run&, const Value&)> kTypes = {
    {"addMsg", AddMsg},          // info, title
    {"expound", Expound},        // title, info
    {"openModule", OpenModule},  // moduleName, param: another screen; all panels go
    {"notice", Notice},          // param: [module, name, body]
    {"runWeb", RunWeb},          // url, system
    {"closeUI", CloseUI},        // keep: [module, …]
    {"createUI", CreateUI},      // moduleName, url; keep, releaseAll
    {"refreshUI", RefreshUI},    // moduleName, param: [change, …]
    {"getPHP", GetPhpData},      // url, param, requestType
    {"cb", CallServer},          // cbType, param
    {"playSound", PlaySound},    // soundURL
    {"asScript", RunScript},     // param: [script action, …]
    {"clickCall", ClickCall},    // area: {x, y, width, height}, param: {doAction}
};

}  // namespace

void SLControlModule::DoAction(const std::string& given, const Value& list) {
  const std::string module = given;  // both may go with the module
  const Value actions = list;
  Run run{maker_, module};
  for (std::size_t i = 0; i < actions.size(); ++i) {
    const Value action = actions[i];
    const auto type = kTypes.find(action["type"].text());
    if (type != kTypes.end()) type->second(run, action);
  }
  if (run.leaves) ReleaseModule();
}

void SLControlModule::RefreshAction(const Value& list) {
  const Value changes = list;
  for (std::size_t i = 0; i < changes.size(); ++i) {
    const Value change = changes[i];
    const Text type = change["type"].text();
    if (type == "refreshUI") maker_.RefreshSLUI(change["moduleName"].text(), change["refresh"]);
    if (type == "msg") maker_.host.CallFunction("ShowMsg", {change["info"], change["title"]});
  }
}

}  // namespace ui
