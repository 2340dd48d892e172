#include "ui/scripts/script_hands.h"

#include <algorithm>
#include <array>

#include "base/events/error.h"
#include "base/properties/properties_builder.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "core/mvc/facade.h"
#include "core/mvc/module_rows.h"
#include "core/names.h"
#include "core/scripts.h"
#include "device/device.h"
#include "device/screen/device_manager.h"
#include "platform/app/application.h"
#include "ui/items/guest_items.h"
#include "ui/modules/modules.h"
#include "ui/panels/sl_control_module.h"
#include "ui/panels/sl_control_pub.h"
#include "ui/sl_ui_maker.h"

namespace ui {
namespace {

using base::DataError;
using base::kScript;
using base::PropertyTable;
using Name = const std::string&;

const Ref<Node>& Given(const Ref<Node>& node) {
  if (!node) throw DataError("there is nothing to add");
  return node;
}

// Without all that leads further: records, objects, functions.
Value PlainOf(const Value& record) {
  Value plain = Value::Record();
  for (const auto& [name, value] : record.entries()) {
    if (value.kind() <= base::Kind::Text) plain.Set(name, value);
  }
  return plain;
}

// `SLUIMaker`. A module that is not there is no error: the player may have closed it.
class PanelHands : public base::Host {
 public:
  explicit PanelHands(SLUIMaker& maker) : maker_(&maker) {}

  const PropertyTable& properties() const override {
    static const PropertyTable table =
        PropertyTable::Of<PanelHands>("SLUIMaker")
            .Method<&PanelHands::ResetItemShow>("ResetItemShow", kScript)
            .Method<&PanelHands::RefreshSLUI>("RefreshSLUI", kScript)
            .Method<&PanelHands::GetItemAttri>("GetItemAttri", kScript)
            .Method<&PanelHands::ShowSLModuleUI>("ShowSLModuleUI", kScript)
            .Method<&PanelHands::HideSLModuleUI>("HideSLModuleUI", kScript)
            .Method<&PanelHands::AddItemToModule>("AddItemToModule", kScript)
            .Method<&PanelHands::RemoveItemFromModule>("RemoveItemFromModule", kScript);
    return table;
  }

 private:
  void ResetItemShow(Name module, const Value& change) {
    if (has(module)) maker_->ResetItemShow(module, change);
  }
  void RefreshSLUI(Name module, const Value& changes) {
    if (has(module)) maker_->RefreshSLUI(module, changes);
  }
  Value GetItemAttri(Name module, Name key, const Value& names) {
    if (!has(module) || !maker_->GetItemByKey(module, key)) return {};
    Value found = Value::Record();
    for (const Value& name : names.items()) {
      found.Set(name.text(), maker_->GetItemAttri(module, key, {name.text()})[name.text()]);
    }
    return PlainOf(found);  // what an item is made of stays with the maker
  }
  void ShowSLModuleUI(Name module, const Value& tween) {
    if (has(module)) maker_->ShowSLModuleUI(module, tween);
  }
  void HideSLModuleUI(Name module, const Value& tween) {
    if (has(module)) maker_->HideSLModuleUI(module, tween);
  }
  // It goes with the module, whoever still holds it.
  void AddItemToModule(Name module, const Ref<Node>& node, const Value& description, Name child) {
    if (!has(module)) return;
    const auto item = maker_->guests.AddItemToModule(module, Given(node), description, child);
    if (item) item->notRelease = false;
  }
  void RemoveItemFromModule(Name module, Name key) {
    if (has(module)) maker_->RemoveItemFromModule(module, key);
  }

  bool has(Name name) const {
    ModuleRecord* module = maker_ ? maker_->modules.Find(name) : nullptr;
    if (module && !maker_->control.isOpenToData(*module)) {
      throw DataError(name + " is no panel that scripts may touch");
    }
    return module;
  }

  const Weak<SLUIMaker> maker_;
};

// A screen that the player goes to by himself, too. It is told plain values: a record could bring a
// call that the screen makes when it closes.
Value ScreenOf(const Value& order) {
  const std::string name = order["moduleName"].textOr("");
  const auto row = std::ranges::find(core::kScreenRows, name, &core::ScreenRow::name);
  if (row == std::end(core::kScreenRows) || !(row->traits & core::ForScripts)) {
    throw DataError("\"" + name + "\" is no screen that scripts may open");
  }
  return Value::Record({{"moduleName", name}, {"param", PlainOf(order["param"])}});
}

// `SLControlPub`.
class GameHands : public base::Host {
 public:
  explicit GameHands(SLUIMaker& maker) : maker_(&maker) {}

  const PropertyTable& properties() const override {
    static const PropertyTable table =
        PropertyTable::Of<GameHands>("SLControlPub")
            .Method<&GameHands::CallFunction>("CallFunction", kScript);
    return table;
  }

 private:
  Value CallFunction(Name name, Arguments arguments) {
    static constexpr std::array<Text, 5> kOpen = {"ShowMsg", "ShowExpound", "OpenModule",
                                                  "ShowLoadingTip", "HideLoadingTip"};
    if (std::ranges::find(kOpen, name) == kOpen.end()) {
      throw DataError(name + " is not for scripts");
    }
    if (!maker_) return {};
    if (name.ends_with("LoadingTip")) patience_.Cancel();
    if (name == "ShowLoadingTip") {
      const auto hide = [this] { maker_->host.CallFunction("HideLoadingTip"); };
      patience_ = maker_->game.ground.app.time.timers.After(kPatience, {&*maker_, hide});
    }
    if (name == "OpenModule") return maker_->host.CallFunction(name, {ScreenOf(arguments[0])});
    return maker_->host.CallFunction(name, arguments);
  }

  // The busy sign takes all touches: a script that fails to hide it must not lock the player out.
  static constexpr double kPatience = 10'000;  // ms

  const Weak<SLUIMaker> maker_;
  base::TimerHandle patience_;
};

// `_root`.
class Root : public base::Host {
 public:
  explicit Root(core::GameManager& game) {
    container_->name = "_root";
    container_->touchable = false;
    game.ground.device.layers.stelvoParticleContain->Add(container_);
    game.facade.AddEventListener(core::ModuleConfige::shell, core::ConstShell::cmdAct,
                                 {this, &Root::OnAct});
  }

  const PropertyTable& properties() const override {
    static const PropertyTable table = PropertyTable::Of<Root>("_root")
                                           .Method<&Root::addChild>("addChild", kScript)
                                           .Method<&Root::removeChild>("removeChild", kScript);
    return table;
  }

 private:
  // The next player finds nothing of what stood there for this one.
  void OnAct(core::NoticeEvent& event) {
    if (event.body["type"].text() == "relogin") container_->DisposeAll();
  }
  void addChild(const Ref<Node>& node) {
    if (container_->count() == kMost) throw DataError("_root is full");
    container_->Add(Given(node));
  }
  void removeChild(const Ref<Node>& node) { container_->Remove(node); }

  // A script that never stops adding must not slow the game down for as long as it runs.
  static constexpr int kMost = 100;

  const Ref<Container> container_ = base::MakeRef<Container>();
};

// A class whose one object is had by `GetInstance()`.
Ref<script::HostClass> ClassOf(const char* name, const Ref<base::Host>& instance) {
  const auto type = base::MakeRef<script::HostClass>(name);
  type->members.Set("GetInstance",
                    Value::FunctionOf([instance](std::span<const Value>) { return instance; }));
  return type;
}

}  // namespace

void HandToScripts(SLUIMaker& maker) {
  core::Ground& ground = maker.game.ground;
  ground.scripts.panels.Allow(ClassOf("SLUIMaker", base::MakeRef<PanelHands>(maker)));
  ground.scripts.panels.Allow(ClassOf("SLControlPub", base::MakeRef<GameHands>(maker)));
  ground.scripts.panels.init(base::MakeRef<Root>(maker.game));
}

}  // namespace ui
