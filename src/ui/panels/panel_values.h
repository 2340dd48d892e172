// panel_values.h
// What descriptions name when they write a request, instead of writing it out:
//
//   inputVal, comboboxVal   "module.item": what the player typed or chose, under the item's key
//   act_platform            "ios", "android" or "pc"
//   UID, gameVer            who plays, and which version
//
// Any other key stands for its own value.
#pragma once

#include <string>

#include "ui/widget.h"

namespace ui {

class PanelValues {
 public:
  explicit PanelValues(SLUIMaker& maker) : maker_(maker) {}

  // A request's record, filled in.
  Value Fill(const Value& param) const;
  // Where a description is to be had: a file of the device or a whole address as it stands, else an
  // address of the server's web space, which is told the platform.
  std::string AddressOf(const std::string& url) const;

 private:
  void GetCfgTypeVal(Text key, const Value& value, Value& out) const;
  std::string GetParamValue(const std::string& url) const;
  std::string Typed(Text module, Text key) const;

  SLUIMaker& maker_;
};

}  // namespace ui
