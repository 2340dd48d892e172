// sl_combobox_ui_cfg.h
// The description that a combo box builds itself from.
#pragma once

#include "base/value/value.h"

namespace ui {

struct SLComboboxUICfg {
  // Entries that show: "maxShow" of them, else 3.
  static int ShownEntries(const base::Value& config);

  // config: {maxShow, layout, format, inputInfo, deleteIcon: {className}, selectGroup: {jiange,
  // scroll, showW, showH}}, and for each of inputBack, selectBack, selectGroup, selectArrow and
  // input what is to be another way: {className, x, y, width, height}.
  //
  // The list opens below the input; layout 1: above, 2: to its left, 3: to its right.
  static base::Value GetUIConfig(const base::Value& config);

  // Where the entry or the delete icon `index` stands; `above` is the entry before it, or -1.
  static std::string EntryY(int above, int gap);
  static std::string IconY(int index);
  static std::string EntryKey(int index) { return "forSelect_" + std::to_string(index); }
  static std::string IconKey(int index) { return "deleteBut_" + std::to_string(index); }
};

}  // namespace ui
