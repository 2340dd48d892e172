// sl_combobox.h
// A field with a list that drops down: an entry that is tapped comes into the field, and may have a
// cross to delete it. The open list dims what lies behind it, and a tap beside it closes it.
//
// All that it shows is a module of its own, built from a description.
#pragma once

#include "platform/draw2d/text/text_format.h"
#include "platform/draw2d/tree/quad.h"
#include "ui/widgets/base/sl_ui_base.h"

namespace ui {

class SLScrollArea;

class SLCombobox : public SLUIBase {
 public:
  using SLUIBase::SLUIBase;

  // The configuration (see sl_combobox_ui_cfg.h), the touch priority of the module that it stands
  // in, InputChangeCall, DeleteItemCall.
  void Init(Arguments arguments) override;

  // Functions of data: the text is another one; an entry was deleted.
  Value InputChangeCall, DeleteItemCall;
  const std::string& moduleName() const { return moduleName_; }

  std::string text() const;
  void SetText(const std::string& text);
  // The entries: the caller's own list, from which the player deletes.
  void SetSelectGroup(const Value& entries);
  // The text in one place of the list.
  void SetSelectItem(int index, const std::string& text, bool layOut = true);

  void Dispose() override;

  static const base::PropertyTable& Properties();
  const base::PropertyTable& properties() const override { return Properties(); }

 private:
  void Change(std::string_view key, std::string_view property, const Value& value);
  void SetInputFormat(const Value& format) { Change("input", "inputFormat", format); }
  void SetInputUseDevFont(const Value& on) { Change("input", "inputUseDevFont", on); }
  void SetInputTip(const Value& tip) { Change("input", "inputTip", tip); }
  void SetInput(const Value& on) { Change("input", "input", on); }

  Ref<SLScrollArea> ScrollArea() const;
  Value RowOf(double width) const;
  void Toggle();
  void Dim(bool on);
  void OnTouch(const ItemTouch& touch);
  void Choose(int index);
  void Delete(int index);
  void LayOut();
  void FitScroll(int entries);

  std::string moduleName_;
  int evtPow_ = 0;
  Value entries_;
  int maxShowNum_ = 0, gap_ = 0;
  bool scrolls_ = false;
  double windowHeight_ = 0;              // of a list that scrolls
  double fullHeight_ = 0;                // of as many entries as may show
  Value row_;                            // where an entry takes touches
  platform::draw2d::TextFormat format_;  // of entries that are not too long for it
  bool open_ = false;
  std::optional<Rect> listArea_;  // game units, from the first opening
  Ref<platform::draw2d::Quad> backQuad_;
};

}  // namespace ui
