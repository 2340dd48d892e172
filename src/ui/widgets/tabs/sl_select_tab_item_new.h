// sl_select_tab_item_new.h
// One tab of a bar: a back and a label for each of its two looks, normal and selected.
#pragma once

#include "ui/widgets/base/sl_glow_base.h"
#include "ui/widgets/texts/sl_textfield.h"

namespace ui {

class SLSelectTabItemNew : public SLGlowBase {
 public:
  // How the looks of a whole bar change.
  struct Style {
    int selectChangeType = 0;   // 0: one for the other; else the selected look covers the back
    bool backAutosize = false;  // the back is as wide as the label and `wordSpace` on both sides
    int wordSpace = 10;
    bool backSamesize = true;  // the selected back has the sizes of the normal one
    bool textSamePos = true;   // and its label the place
  };

  using SLGlowBase::SLGlowBase;

  // Both looks as data: {label, format, className, filter, width, height, unWidth, unHeight, alpha,
  // textlayout, textSpace}; "un…" are sizes while the tab is not selected. The selected look takes
  // over what it doesn't name of the first three. Then the numbers of `Style` in their order, and
  // whether labels are read as markup in any case.
  void Init(Arguments arguments) override;

  void SetTabSelectState(bool selected);

  void Dispose() override;

  static const base::PropertyTable& Properties();
  const base::PropertyTable& properties() const override { return Properties(); }

 private:
  struct Look {
    Ref<SLScrollGridItem> back;
    Ref<SLTextfield> label;
    std::optional<double> width, height, unWidth, unHeight;
    double textSpace = 0;
  };
  Look MakeLook(const Value& cfg, bool devFont);
  void Resize(bool selected);
  void PlaceLabels();
  double LabelX(const Look& look) const;

  Style style_;
  Look normal_, selected_;
  int textLayout_ = 0;
};

}  // namespace ui
