#include "ui/pictures/sl_ui_maker_base_fun.h"

#include <algorithm>

#include "ui/sl_ui_maker.h"

namespace ui {

using base::Ref;
using base::Value;
using platform::draw2d::Texture;

Ref<Widget> SLUIMakerBaseFun::GetItemFromPool(std::string_view className) {
  const auto free = pool_.find(className);
  if (free == pool_.end() || free->second.empty()) {
    const Ref<Widget> made = maker_.widgets.Make(className, maker_);
    if (made) made->classPath = className;
    return made;
  }
  Ref<Widget> widget = std::move(free->second.back());
  free->second.pop_back();
  return widget;
}

void SLUIMakerBaseFun::BackItemToPool(const Ref<Widget>& widget) {
  if (!widget || widget->classPath.empty()) return;
  widget->SetPosition(0, 0);
  widget->SetPivot(0, 0);
  widget->SetScale(1);
  widget->SetRotation(0);
  widget->SetAlpha(1);
  widget->SetVisible(true);
  widget->SetFilter({});
  widget->SetClip({});
  widget->touchable = true;
  auto& free = pool_[widget->classPath];
  if (std::ranges::find(free, widget) == free.end()) free.push_back(widget);
}

void SLUIMakerBaseFun::ReleaseAll() {
  pool_.clear();
  colours_.clear();
}

Ref<Texture> SLUIMakerBaseFun::GetTexture(std::string_view className, const Drawn&) {
  return maker_.atlas.GetTexture(className);
}

Ref<Texture> SLUIMakerBaseFun::GetColorTexture(std::uint32_t argb) {
  Ref<Texture>& texture = colours_[argb];
  if (!texture) texture = Texture::OfColour(argb);
  return texture;
}

platform::draw2d::TextFormat SLUIMakerBaseFun::GetTextformat(const Value& pairs) {
  const auto format = base::MakeRef<platform::draw2d::SharedFormat>();
  for (const Value& pair : pairs.items()) format->SetProperty(pair[0].text(), pair[1]);
  return format->format;
}

Value SLUIMakerBaseFun::GetSenderCallback(const base::Weak<base::Host>& sender,
                                          const Value& callback) {
  if (callback.function()) return callback;
  return sender && !callback.text().empty() ? sender->GetMethod(callback.text()) : Value();
}

void SLUIMakerBaseFun::RegistGridCfg(const Value& grids) {
  for (const Value& grid : grids.items()) {
    maker_.grids.RegistScaleGrid(grid["className"].text(),
                                 {grid["x"].toNumber(), grid["y"].toNumber(),
                                  grid["width"].toNumber(), grid["height"].toNumber()});
  }
}

}  // namespace ui
