// item_pictures.h
// What picture an item shows: one by name, one that a screen brings, or one by address, which is
// asked for once the module has come to rest.
#pragma once

#include <string>

#include "platform/draw2d/texture/texture.h"
#include "ui/module_record.h"

namespace ui {

class ItemPictures {
 public:
  explicit ItemPictures(SLUIMaker& maker) : maker_(maker) {}

  // By name. The item keeps its size or, with `resize`, takes that of the picture.
  void ShowClass(ModuleRecord& module, ModuleItem& item, Text className, bool resize);
  // None: a transparent one.
  void Show(ModuleRecord& module, ModuleItem& item, const Ref<Texture>& texture, bool resize);

  // By address; nothing is loaded yet.
  void SetUrl(ModuleItem& item, const std::string& url, const std::string& pngFormat);
  // Asks for what has not been asked for; while the module moves, all wait.
  void Load(ModuleRecord& module, ModuleItem& item);
  void LoadAll(ModuleRecord& module);
  // The item needs its picture by address no more.
  void Back(ModuleItem& item);

 private:
  SLUIMaker& maker_;
};

}  // namespace ui
