// sl_select_tab.h
// A row or a column of tabs, one of which is selected. Items of any module can be tied to a tab:
// they show only with it. More tabs than the bar may show are scrolled.
#pragma once

#include <vector>

#include "ui/widgets/scroll/sl_scroll_area.h"
#include "ui/widgets/tabs/sl_select_tab_item_new.h"

namespace ui {

class SLSelectTab : public SLUIBase {
 public:
  using SLUIBase::SLUIBase;

  // A description {tabConfig: [{key, normalCfg, selectedCfg, useDeviceFont}, …], tabLayout,
  // tabSpace, resetPos, defaultSelect, changeType, autoSize, wordSpace, sameSize, textSamePos,
  // maxShowTabs, scrollShowW, scrollShowH, evtPow}, and what is called with the names of the bar
  // and of the tab that a player selects.
  void Init(Arguments arguments) override;
  Value clickCallback;

  // One out of range is the first; of a hidden one, the first that shows. Tells nobody.
  void SetSelectTab(int index);
  int GetSelectTab() const { return selected_; }  // -1: there are no tabs
  Ref<SLSelectTabItemNew> GetSelectItem(int index) const;

  // The tabs that show close up, unless told otherwise or where they stand at places of their own.
  bool isResetPos = true;
  void SetTabVisible(int index, bool visible, bool place = true);
  void SetAllTabVisible(const Value& visible, bool place = true);  // those missing in it are hidden
  void ResetAllTabVisible();

  // An item of a module that shows only while this tab is selected.
  bool SetItemToTab(int index, const std::string& module, const std::string& key);
  bool RemoveItemOfTab(int index, const std::string& module, const std::string& key);
  void SetTabShowShow(int index, bool show);
  void HideAllTabItem();
  void ShowAllTabItem();

  // Off: a bar that scrolls follows no finger.
  void SetEnabled(bool on);

  void SetTabAttriVal(int index, const std::string& property, const Value& value);
  // What flashes as a player selects a tab; surface units.
  void SetTabItemBlinkArea(int index, const Value& area);
  void SetTabItemBlinkAreas(const Value& areas);

  void TouchEventCallback(SLMouseEvent::Type type, double x, double y, bool active) override;
  void Dispose() override;

  static const base::PropertyTable& Properties();
  const base::PropertyTable& properties() const override { return Properties(); }

 private:
  struct Tie {
    std::string module, key;
    bool operator==(const Tie&) const = default;
  };
  struct Tab {
    Ref<SLSelectTabItemNew> item;
    std::optional<double> x, y;  // places of its own
    std::vector<Tie> ties;
  };
  bool has(int index) const { return index >= 0 && index < int(tabs_.size()); }
  double LengthOf(const Node& node) const { return across_ ? node.width() : node.height(); }
  void AddTab(const Value& config, const Value& entry);
  void Place(int gap);
  void PlaceAnew();
  void MakeScroll(const Value& config);
  void ScrollToSelected();
  int TabAt(platform::draw2d::Point own) const;
  void EndTouch(platform::draw2d::Point at, bool active);

  bool across_ = true;
  int tabSpace_ = 0;
  Ref<Container> mainContain_;
  std::vector<Tab> tabs_;
  int selected_ = -1;
  Ref<SLScrollArea> scroll_;
  int touched_ = -1;  // the tab on which the finger began
  platform::draw2d::Point began_;
};

}  // namespace ui
