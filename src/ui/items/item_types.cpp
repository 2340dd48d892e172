#include "ui/items/item_types.h"

#include "base/events/error.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"
#include "ui/place/layout.h"
#include "ui/sl_ui_maker.h"

namespace ui {

Value ItemMaking::callback(Text name) const {
  return SLUIMakerBaseFun::GetSenderCallback(module.sender, description[name]);
}

Value ItemMaking::format(Text name) const {
  const auto format = maker.GetTextformat(description[name]);
  return format ? Value(base::MakeRef<platform::draw2d::SharedFormat>(*format)) : Value();
}

Ref<Widget> ItemMaking::widget(Text classPath) const {
  const Ref<Widget> widget = maker.fun.GetItemFromPool(classPath);
  if (!widget) throw base::DataError("class has not defined:" + std::string(classPath));
  return widget;
}

double ItemMaking::size(Text name, const Node& of) const {
  return maker.layout.GetTruePosition(module.moduleName, description[name], &of, Layout::Axis::None,
                                      true);
}

double ItemMaking::place(Text name, const Node& of) const {
  return maker.layout.GetTruePosition(module.moduleName, description[name], &of,
                                      name == "x" ? Layout::Axis::X : Layout::Axis::Y,
                                      description["noResetBase"].toBool());
}

const ItemType* ItemTypeOf(Text name) {
  const ItemType* simple = SimpleItemType(name);
  return simple ? simple : CompositeItemType(name);
}

}  // namespace ui
