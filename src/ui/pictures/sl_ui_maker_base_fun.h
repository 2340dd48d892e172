// sl_ui_maker_base_fun.h
// The toolbox of the user interface: things and pictures by name, a pool for what is used again,
// and small helpers.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "base/properties/properties.h"
#include "platform/draw2d/text/text_format.h"
#include "platform/draw2d/texture/texture.h"
#include "ui/widget.h"

namespace ui {

class SLUIMakerBaseFun {
 public:
  explicit SLUIMakerBaseFun(SLUIMaker& maker) : maker_(maker) {}

  // A widget by its class path, a used one first. It starts with `Init`. None: no such class.
  base::Ref<Widget> GetItemFromPool(std::string_view className);
  // The same as its own class.
  template <class T>
  base::Ref<T> GetItemFromPool(std::string_view className) {
    return GetItemFromPool(className).template as<T>();
  }
  // Disposed before; what is in the pool already stays there once.
  void BackItemToPool(const base::Ref<Widget>& widget);
  void ReleaseAll();

  // A picture of the atlases, else of the library, drawn at a size (-1: its own); shared by all.
  // None when nothing has this name.
  struct Drawn {
    double width = -1, height = -1;
    double scaleX = -1, scaleY = -1;  // win over the size
    std::vector<std::string> filters = {};
    double alpha = 1;
  };
  base::Ref<platform::draw2d::Texture> GetTexture(std::string_view className) {
    return GetTexture(className, Drawn());
  }
  base::Ref<platform::draw2d::Texture> GetTexture(std::string_view className, const Drawn& drawn);
  // 1 x 1, to be stretched.
  base::Ref<platform::draw2d::Texture> GetColorTexture(std::uint32_t argb);

  // A text format of [property, value] pairs.
  static platform::draw2d::TextFormat GetTextformat(const base::Value& pairs);
  // What a description names as a callback: a function stays, a name is a method that the sender's
  // property table lists. None when there is none.
  static base::Value GetSenderCallback(const base::Weak<base::Host>& sender,
                                       const base::Value& callback);
  // {className, x, y, width, height} of each picture that is stretched in nine parts.
  void RegistGridCfg(const base::Value& grids);

 private:
  SLUIMaker& maker_;
  std::map<std::string, std::vector<base::Ref<Widget>>, std::less<>> pool_;
  std::map<std::uint32_t, base::Ref<platform::draw2d::Texture>> colours_;
};

}  // namespace ui
