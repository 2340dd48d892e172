// module_builder.h
// Builds modules from their descriptions.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "ui/modules/item_types.h"

namespace ui {

class ModuleBuilder {
 public:
  explicit ModuleBuilder(SLUIMaker& maker) : maker_(maker) {}

  void MakeUIByLoadConfig(std::string_view module, std::string_view url,
                          const base::Ref<platform::draw2d::Container>& container,
                          const TouchFun& touchFun, const base::Weak<base::Host>& sender,
                          const base::Callback<>& built, bool force);
  void MakeSLUIByConfig(std::string_view module, const base::Value& items,
                        const base::Ref<platform::draw2d::Container>& container,
                        const base::Value& settings, const TouchFun& touchFun,
                        const base::Weak<base::Host>& sender, std::string_view parentModule);
  void MakeSLUIItemByCfg(std::string_view module, const base::Value& description,
                         const base::Ref<platform::draw2d::Container>& container);

 private:
  using Settings = const base::Value&;
  void OnDescription(const std::string& module, const base::Value& description, bool reload);
  void Build(ModuleRecord& module, const base::Value& items, Settings settings);
  void ReadSettings(ModuleRecord& module, Settings settings);
  void AddBacks(ModuleRecord& module, Settings settings);
  void AddItems(ModuleRecord& module, const base::Value& items, Settings settings);
  void Place(ModuleRecord& module, Settings settings);
  platform::draw2d::Point ScaleOf(const platform::draw2d::Container& parent, Settings settings);
  void Show(ModuleRecord& module, Settings settings);

  // What waits until all items of a module stand.
  using Later = std::vector<std::function<void()>>;
  void BuildItem(ModuleRecord& module, const base::Value& description,
                 const base::Ref<platform::draw2d::Container>& container, Later& later);
  // Gives an item without a key one, for good.
  std::string KeyOf(const ModuleRecord& module, base::Value description);
  void AddArea(const ItemMaking& making, ModuleItem& item, bool special);

  SLUIMaker& maker_;
  int addItemIndex_ = 0;  // for keys
};

}  // namespace ui
