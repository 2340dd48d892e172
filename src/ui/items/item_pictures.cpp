#include "ui/items/item_pictures.h"

#include <array>

#include "ui/items/item_changes.h"
#include "ui/pictures/sl_load_manager.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"
#include "ui/sl_ui_maker.h"

namespace ui {

void ItemPictures::ShowClass(ModuleRecord& module, ModuleItem& item, Text className, bool resize) {
  const Ref<Texture> texture = maker_.fun.GetTexture(className);
  const double rotation = item.node->rotation();
  item.node->SetRotation(0);  // the sizes are those of the upright picture
  const double width = item.node->width(), height = item.node->height();
  // A picture of nine parts is cut anew: it does not take another texture as it is.
  if (item.node->HasProperty("ResetTexture")) {
    item.node->CallMethod("ResetTexture", std::array<Value, 2>{className, texture});
  } else {
    item.node->SetProperty("texture", texture);
  }
  if (resize) {
    item.node->CallMethod("readjustSize", {});
  } else if (width > 0 && height > 0) {
    item.node->SetWidth(width);
    item.node->SetHeight(height);
  }
  item.node->SetRotation(rotation);
  if (resize) maker_.changes.Resized(module, item);
}

void ItemPictures::Show(ModuleRecord& module, ModuleItem& item, const Ref<Texture>& texture,
                        bool resize) {
  item.node->SetProperty("texture", texture ? texture : maker_.GetDefaultShow());
  if (resize) item.node->CallMethod("readjustSize", {});
  item.node->Snap();
  if (resize) maker_.changes.Resized(module, item);
}

void ItemPictures::SetUrl(ModuleItem& item, const std::string& url, const std::string& pngFormat) {
  Back(item);
  item.picture = base::MakeRef<ItemPicture>();
  item.picture->url = url;
  item.picture->pngFormat = pngFormat;
}

void ItemPictures::Load(ModuleRecord& module, ModuleItem& item) {
  const Ref<ItemPicture> picture = item.picture;
  if (!picture || picture->loaded || module.passage.running()) return;
  picture->loaded = true;
  const auto show = [this, module = Weak<ModuleRecord>(&module), item = Weak<ModuleItem>(&item),
                     picture = Weak<ItemPicture>(picture)](const Ref<Texture>& texture,
                                                           const std::string& error) {
    if (!module || !item || !picture || !texture || !error.empty()) return;
    Show(*module, *item, texture, item->readjustSize);
  };
  maker_.pictures.LoadPic(picture->url, {&maker_, show}, picture->pngFormat);
}

void ItemPictures::LoadAll(ModuleRecord& module) {
  const auto items = module.items;  // an answer inside the call may change them
  for (const Ref<ModuleItem>& item : items) Load(module, *item);
}

void ItemPictures::Back(ModuleItem& item) {
  const Ref<ItemPicture> picture = std::move(item.picture);
  if (picture && picture->loaded) maker_.pictures.BackPic(picture->url);
}

}  // namespace ui
