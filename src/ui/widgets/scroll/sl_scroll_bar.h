// sl_scroll_bar.h
// A value that is set by a block on a track: dragged, moved by arrows at both ends, by taps on the
// track, or by the mouse wheel.
//
// All that it shows is a module of its own, built from a description.
#pragma once

#include "ui/widgets/base/sl_ui_base.h"

namespace ui {

class SLScrollBar : public SLUIBase {
 public:
  // The keys of its items.
  static constexpr const char *BLOCK_UP = "scrollBar_block_up",
                              *BLOCK_DOWN = "scrollBar_block_down",
                              *BLOCK_BLOCK = "scrollBar_block_block",
                              *BLOCK_BACK = "scrollBar_block_back";
  static constexpr double SIZE_MIN_BLOCK = 30;
  static constexpr double MOVEBLOCK_LARGE = 0.2, MOVEBLOCK_SMALL = 0.1;  // of the block's way

  using SLUIBase::SLUIBase;

  // {direction: 0 down, 1 across, scrollBack, upBlock, downBlock, scrollBlock, noAutoSize,
  // minPageSize, pageSize, min, max, value, largeChange, smallChange, scrollCall}, the touch
  // priority of the module that it stands in, and whose method "scrollCall" may name. A part is
  // {className or pureColor, x, y, width, height} in plain numbers. Throws when there is no block,
  // or neither a track nor both arrows.
  //
  // The steps are added to the value. Those that nobody gives are lengths of the block's way: one
  // tap leads to the end.
  void Init(Arguments arguments) override;

  const std::string& moduleName() const { return moduleName_; }
  double nowValue() const { return value_; }
  void SetNowValue(double value);
  // A larger page makes a longer block, unless "noAutoSize" was set.
  double pageSize() const { return pageSize_; }
  void SetPageSize(double size);
  // None of these moves the block.
  int direction = 0;
  double minValue = 0, maxValue = 1;
  double minPageSize = SIZE_MIN_BLOCK;
  double largeChange = 0, smallChange = 0;

  bool enabled() const { return enabled_; }
  void SetEnabled(bool on);

  void Dispose() override;

  static const base::PropertyTable& Properties();
  const base::PropertyTable& properties() const override { return Properties(); }

 private:
  void ReadTrack(const Value& config);
  void Build(const Value& config, int evtPow);
  bool across() const { return direction != 0; }
  double travel() const { return room_ - length_; }
  double fraction() const;
  double AlongOf(double x, double y) const;
  void PlaceBlock(double at);
  void Tell();

  void OnItem(const ItemTouch& touch);
  void OnStage(const ItemTouch& touch);
  void OnTap(const ItemTouch& touch);
  void OnWheel(base::Event& event);

  std::string moduleName_;
  bool autoSize_ = true, enabled_ = false;
  double value_ = 0, pageSize_ = 0;
  Value scrollCall_;  // (value, share of the way)

  // Along the bar: where the block's way begins, how long the track is, the block and its place.
  double start_ = 0, room_ = 0, length_ = 0, at_ = 0;
  std::optional<double> grabbed_;  // where on the block the finger holds it
  base::Handle<> wheel_;
};

}  // namespace ui
