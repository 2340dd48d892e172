// areas.h
// Where modules and items stand, and what stands behind them.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "platform/draw2d/tree/quad.h"
#include "ui/module_record.h"

namespace ui {

class Areas {
 public:
  explicit Areas(SLUIMaker& maker) : maker_(maker) {}

  // On the surface or, with `gameUnits`, as touches are told; of a tab bar the tab `tab` alone.
  platform::draw2d::Rect GetItemArea(std::string_view module, std::string_view key, int tab,
                                     bool gameUnits) const;
  // Where the container stands in its parent, and how large it is with all that it holds.
  std::optional<platform::draw2d::Rect> GetModuleArea(std::string_view module) const;
  // The same without the module's own back.
  std::optional<platform::draw2d::Rect> GetModuleParentArea(std::string_view module) const;

  void SetCloseButVisible(std::string_view module, bool visible,
                          const base::Ref<platform::draw2d::Container>& container);

  std::string AddContainBack(const base::Ref<platform::draw2d::Container>& container,
                             std::uint32_t rgb, double width, double height, std::string name,
                             double alpha);
  void RemoveContainBack(std::string_view name);

 private:
  SLUIMaker& maker_;
  std::map<std::string, base::Ref<platform::draw2d::Quad>, std::less<>> backs_;
  int madeBacks_ = 0;
};

}  // namespace ui
