// areas.h
// Where modules and items stand, and what stands behind them.
#pragma once

#include <map>
#include <optional>
#include <string>

#include "platform/draw2d/tree/quad.h"
#include "ui/module_record.h"

namespace ui {

class Areas {
 public:
  explicit Areas(SLUIMaker& maker) : maker_(maker) {}

  // On the surface or, with `gameUnits`, as touches are told; of a tab bar the tab `tab` alone.
  Rect GetItemArea(Text module, Text key, int tab, bool gameUnits) const;
  // Where the container stands in its parent, and how large it is with all that it holds.
  std::optional<Rect> GetModuleArea(Text module) const;
  // The same without the module's own back.
  std::optional<Rect> GetModuleParentArea(Text module) const;

  void SetCloseButVisible(Text module, bool visible, const Ref<Container>& container);

  std::string AddContainBack(const Ref<Container>& container, std::uint32_t rgb, double width,
                             double height, std::string name, double alpha);
  void RemoveContainBack(Text name);

 private:
  SLUIMaker& maker_;
  std::map<std::string, Ref<platform::draw2d::Quad>, std::less<>> backs_;
  int madeBacks_ = 0;
};

}  // namespace ui
