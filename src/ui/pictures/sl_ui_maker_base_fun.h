// sl_ui_maker_base_fun.h
// The toolbox of the user interface: widgets and pictures by name, those that were used before
// first, and small helpers for what descriptions write.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "platform/draw2d/text/text_format.h"
#include "ui/pictures/text_box.h"

namespace ui {

class SLUIMakerBaseFun {
 public:
  explicit SLUIMakerBaseFun(SLUIMaker& maker) : maker_(maker) {}

  // ---- Widgets by their class path. They start with `Init`. None: no such class.
  Ref<Widget> GetItemFromPool(Text className);
  template <class T>
  Ref<T> GetItemFromPool(Text className) {
    return GetItemFromPool(className).template as<T>();
  }
  // Disposed before; what is in the pool already stays there once.
  void BackItemToPool(const Ref<Widget>& widget);

  // ---- Pictures. Shared by all who ask for them.

  // How one of the library is drawn.
  struct Drawn {
    double width = -1, height = -1;   // -1: its own
    double scaleX = -1, scaleY = -1;  // win over the size
    Value filters = {};               // names or filters
    double alpha = 1;
  };
  // One of the atlases, else one of the library. None when nothing has this name.
  Ref<Texture> GetTexture(Text className) { return GetTexture(className, Drawn()); }
  Ref<Texture> GetTexture(Text className, const Drawn& drawn);
  // Forgets one of the library, in its own size.
  void ClearItemTexture(Text className);
  // 1 x 1, to be stretched.
  Ref<Texture> GetColorTexture(std::uint32_t argb);

  void ReleaseAll();

  // ---- Texts
  static Ref<Bitmap> createStrCacheBmd(const std::string& html, const TextStyle& style = {});
  static Point GetTextSize(const std::string& html, const TextStyle& style = {});
  // A format of [property, value] pairs.
  static platform::draw2d::TextFormat GetTextformat(const Value& pairs);

  // ---- Descriptions

  // What one names as a callback: a function stays, a name is a method that the sender's property
  // table lists. None when there is none.
  static Value GetSenderCallback(const Sender& sender, const Value& callback);
  // {className, x, y, width, height} of each picture that is stretched in nine parts.
  void RegistGridCfg(const Value& grids);

 private:
  struct Symbol {
    double width = 0, height = 0;
    std::map<std::string, Ref<Texture>> textures;  // by size, filters and alpha
  };
  Symbol* SymbolOf(Text className);
  Ref<Bitmap> Draw(const std::string& className, int width, int height, const Drawn& drawn) const;

  SLUIMaker& maker_;
  std::map<std::string, std::vector<Ref<Widget>>, std::less<>> pool_;
  std::map<std::string, Symbol, std::less<>> symbols_;
  std::map<std::uint32_t, Ref<Texture>> colours_;
};

}  // namespace ui
