#include "guild/parts/panel.h"

#include "base/properties/properties_builder.h"
#include "ui/descriptions/sl_ui_config_manager.h"

namespace guild {

Panel::Panel(Desk& desk, Text module, std::string file)
    : desk_(desk), module_(module), file_(std::move(file)) {}

Panel::~Panel() {
  if (open_) desk_.maker.ReleaseSLModuleUI(module_);
}

const base::PropertyTable& Panel::Properties() {
  static const base::PropertyTable table =
      base::PropertyTable::Of<Panel>("Panel")
          .Method<&Panel::tweenCallBack>("tweenCallBack", base::kData)
          .Method<&Panel::changeTabCallBack>("changeTabCallBack", base::kData);
  return table;
}

void Panel::Open() {
  if (std::exchange(open_, true)) return;
  desk_.maker.MakeUIByLoadConfig(module_, file_, {}, {this, &Panel::Touched}, this,
                                 {this, &Panel::Built});
}

void Panel::Built() {
  if (open_) OnBuilt();
}

void Panel::release() {
  if (std::exchange(open_, false)) desk_.maker.ReleaseSLModuleUI(module_);
}

void Panel::Show() {
  if (open_) desk_.maker.ShowSLModuleUI(module_, description()["mainConfig"]["tweenCfg"]);
}

void Panel::Hide() {
  if (open_) desk_.maker.HideSLModuleUI(module_, description()["hideTween"]);
}

void Panel::tweenCallBack(const std::string& which) {
  if (open_ && which == "hide") OnHidden();
}

void Panel::Set(Text key, Changes changes) {
  Value change = Value::Record(changes);
  change.Set("key", key);
  desk_.maker.ResetItemShow(module_, change);
}

const Value& Panel::description() const {
  const auto* entry = desk_.maker.GetModuleConfig(module_);
  return entry ? entry->data : Value::None();
}

core::Message Panel::MessageOf(const Value& box) const {
  core::Message message{.info = box["info"].textOr(""),
                        .title = box["title"].textOr(""),
                        .btns = {{"确定|1", "取消|1"}},
                        .input = box["input"].textOr("")};
  if (box["config"].isList()) message.otherDisplay = box["config"].Clone();
  return message;
}

}  // namespace guild
