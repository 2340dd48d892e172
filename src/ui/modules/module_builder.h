// module_builder.h
// Builds modules from their descriptions.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/items/item_types.h"

namespace ui {

// Builds whole modules, from a file or from a description at hand, and single items for modules
// that already stand. The private steps run in the order of their declaration from Build to Show,
// and each relies on what the earlier ones left in the record. Nothing of a module is kept here;
// apart from the counter for keys, all state is in its ModuleRecord.
class ModuleBuilder {
 public:
  explicit ModuleBuilder(SLUIMaker& maker) : maker_(maker) {}

  void MakeUIByLoadConfig(Text module, Text url, const Ref<Container>& container,
                          const TouchFun& touchFun, const Sender& sender,
                          const base::Callback<>& built, bool force,
                          const base::Callback<bool>& passed);
  // Does nothing for an empty name or when `items` is no list. An empty `parentModule` makes a
  // module that is nobody's child.
  void MakeSLUIByConfig(Text module, const Value& items, const Ref<Container>& container,
                        const Value& settings, const TouchFun& touchFun, const Sender& sender,
                        Text parentModule);
  void MakeSLUIItemByCfg(Text module, const Value& description, const Ref<Container>& container);

 private:
  using Settings = const Value&;
  // Anything but a record counts as a failed load and removes the waiting module.
  void OnDescription(const std::string& module, const Value& description, bool reload);
  void Build(ModuleRecord& module, const Value& items, Settings settings);
  void ReadSettings(ModuleRecord& module, Settings settings);
  void AddBacks(ModuleRecord& module, Settings settings);
  void AddItems(ModuleRecord& module, const Value& items, Settings settings);
  void Place(ModuleRecord& module, Settings settings);
  Point ScaleOf(const Container& parent, Settings settings);
  void Show(ModuleRecord& module, Settings settings);

  // What waits until all items of a module stand.
  using Later = std::vector<std::function<void()>>;
  void BuildItem(ModuleRecord& module, Value description, const Ref<Container>& container,
                 Later& later);
  // Gives an item without a key one, for good.
  std::string KeyOf(const ModuleRecord& module, Value description);
  void AddArea(const ItemMaking& making, ModuleItem& item, bool special);

  SLUIMaker& maker_;
  // Shared by all modules of this builder and never set back, so a number is not given twice.
  int addItemIndex_ = 0;  // for keys
};

}  // namespace ui
