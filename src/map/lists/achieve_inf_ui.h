// achieve_inf_ui.h
// What there is to achieve in a stage, and which hero has done it. A tap beside it closes it.
#pragma once

#include <functional>

#include "map/map_data.h"
#include "map/parts/image_icon.h"

namespace map {

class achieveInfUI : public baseMap {
 public:
  static constexpr const char* CLOSE = "close";  // what it tells

  achieveInfUI(ui::SLUIMaker& maker, MapData& data);

  // Pictures of heroes, which belong to somebody else.
  std::function<Ref<Texture>(const std::string& hero)> getRoleTexture;

  void Open(const Value& achievements, const Value& roles);
  void release() override;

 private:
  void uiCallBack() override { refreshUI(); }
  void OnShown() override;
  void onTouch(const ui::ItemTouch& touch) override;
  void CloseMe();

  void refreshUI();
  Ref<Container> RowOf(const Value& achievement) const;

  MapData& data_;
  Value achievements_, roles_;
  Ref<Container> infSp_;
};

// Has this hero done what is asked? A condition is his when one of the steps of its path is his key.
bool HasAchieved(const Value& record, const Value& demand, const std::string& hero);

}  // namespace map
