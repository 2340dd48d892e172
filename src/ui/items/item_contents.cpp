#include "ui/items/item_contents.h"

#include <vector>

#include "base/events/error.h"
#include "ui/items/item_pictures.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"
#include "ui/sl_ui_maker.h"

namespace ui {

void ItemContents::Ask(ModuleRecord& module, ModuleItem& item, const Value& change) {
  const Value provider = SLUIMakerBaseFun::GetSenderCallback(module.sender, change["getFun"]);
  if (!provider.function()) throw base::DataError("getFun is not invalide");
  const int number = item.contentAsked = ++asked_;
  const Value answer =
      Value::FunctionOf([this, number, module = Weak<ModuleRecord>(&module),
                         item = Weak<ModuleItem>(&item)](std::span<const Value> arguments) {
        const Arguments given(arguments);  // the request, the content, a change
        if (!module || !item || item->contentAsked != number) return Value();
        item->contentAsked = 0;
        if (module->isRunning && given[1].toBool()) Fill(*module, *item, given[1], given[2]);
        return Value();
      });
  std::vector<Value> arguments = {answer, module.moduleName + "_" + item.key};
  if (const Value& more = change["getFunParam"]; !more.isNone()) arguments.push_back(more);
  provider(arguments);
}

void ItemContents::Fill(ModuleRecord& module, ModuleItem& item, const Value& content,
                        Value change) {
  const Node& node = *item.node;
  if (node.HasProperty("text")) {
    if (!change.isRecord()) change = Value::Record();
    change.Set("text", content);
  } else if (node.HasProperty("texture")) {
    const auto natural = [&](Text scale) { return node.GetProperty(scale).toNumber() == 1; };
    const bool resize = natural("scaleX") && natural("scaleY");  // no size was described
    maker_.itemPictures.Back(item);
    if (const auto bitmap = content.hostAs<Bitmap>()) {
      maker_.itemPictures.Show(module, item, Texture::Make(bitmap), resize);
    } else {
      maker_.itemPictures.ShowClass(module, item, content.text(), resize);
    }
  }
  if (!change.isRecord()) return;
  change.Set("key", item.key);
  maker_.ResetItemShow(module.moduleName, change);
}

}  // namespace ui
