#include "ui/panels/panel_values.h"

#include "base/text/text.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "platform/storage/files.h"
#include "protocol/constants.h"
#include "ui/descriptions/sl_ui_maker_const_info.h"
#include "ui/modules/modules.h"
#include "ui/panels/sl_control_module.h"
#include "ui/sl_ui_maker.h"

namespace ui {

Value PanelValues::Fill(const Value& param) const {
  Value filled = Value::Record();
  for (const auto& [key, value] : param.entries()) GetCfgTypeVal(key, value, filled);
  return filled;
}

void PanelValues::GetCfgTypeVal(Text key, const Value& value, Value& out) const {
  if (key == "inputVal" || key == "comboboxVal") {
    const Text place = value.text();
    const std::size_t dot = place.find('.');
    if (dot == place.npos) return;
    const Text item = place.substr(dot + 1);
    out.Set(item, Typed(place.substr(0, dot), item));
  } else if (key == "act_platform") {
    out.Set(key, maker_.constInfo.PLATFORM_CURRENT());
  } else if (key == "UID") {
    out.Set(key, maker_.game.session.uid);
  } else if (key == "gameVer") {
    out.Set(key, protocol::ver);
  } else {
    out.Set(key, value);
  }
}

// The text of a field. A password is for the panel that asked for it, not for data that names the
// sign-in dialog.
std::string PanelValues::Typed(Text module, Text key) const {
  const Modules::Place place = maker_.modules.FindItem(module, key);
  if (!place) return "";
  const Ref<Node> field = place->found();
  const bool secret = field->GetProperty("isSecret").toBool();
  if (secret && !maker_.control.isOpenToData(*place.module)) return "";
  return field->GetProperty("text").textOr("");
}

std::string PanelValues::AddressOf(const std::string& url) const {
  if (maker_.game.ground.files.Exists(url)) return url;
  const std::string address = maker_.constInfo.GetFullNetURL(url);
  if (address == url) return url;
  const auto has = [&](Text part) { return address.find(part) != address.npos; };
  if (has("[") && has("]") && has("?")) return GetParamValue(address);
  if (!has(".php")) return address;
  return address + (has("?") ? "&" : "?") + "act_platform=" + maker_.constInfo.PLATFORM_CURRENT();
}

// "list.php?[UID,gameVer]": the names between the brackets get their values.
std::string PanelValues::GetParamValue(const std::string& url) const {
  const std::size_t open = url.find('['), close = url.find(']', open);
  std::string address = url.substr(0, open);
  bool first = address.ends_with("?");
  const Text names = Text(url).substr(open + 1, close - open - 1);
  for (const Text name : base::Split(names, ",")) {
    Value value = Value::Record();
    GetCfgTypeVal(name, name, value);
    if (!std::exchange(first, false)) address += "&";
    address += std::string(name) + "=" + base::EscapeForm(value[name].toText());
  }
  return address + "&k=" + base::NumberToText(maker_.game.ground.random.next());
}

}  // namespace ui
