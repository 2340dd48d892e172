// chapter_page.h
// One of the two pages on which chapters are shown: a panel with the chapter's map, its stages, and
// marks that point the way. `wordMap` fills it and leads it across the screen.
#pragma once

#include <vector>

#include "map/parts/image_icon.h"
#include "map/parts/marks.h"
#include "platform/draw2d/motion/tween.h"

namespace map {

class ChapterPage : public base::Counted {
 public:
  static constexpr double kWide = 1120;  // with its margins, in game units
  static constexpr double kMapWide = 1024, kMapTall = 512;

  explicit ChapterPage(ui::Panel& panel) : maker_(panel.maker()), panel_(panel) {}

  int chapter = -1;  // which it shows; -1: none

  // Its panel stands: marks, badge and the dark ground come to it.
  void Furnish();
  void Release();

  struct Stage {
    std::string grade, label;
    int type = 0;
    newNumRec::State state = newNumRec::TYPE_NORMAL;
    Point place;
  };
  // Without a picture the stages stand on the dark ground.
  void ShowMap(const Ref<Texture>& picture, const std::vector<Stage>& stages, double alpha,
               bool fadeIn);
  void ShowTitle(const Ref<Texture>& picture);
  enum class Gift { None, Locked, Ready, Half };  // half: the first of two is taken
  void ShowGift(Gift gift);
  void Clear();

  void Set(Text item, ui::Panel::Changes changes) { panel_.Set(item, changes); }
  void SetShown(std::initializer_list<Text> items, bool visible);
  Rect AreaOf(Text item) const { return maker_.GetItemArea(panel_.module(), item, -1, true); }
  imageIcon& player() const { return *player_; }
  // A touch in the space of the map's picture; a point there as touches are told.
  Point OnMap(double x, double y) const;
  Rect FromMap(const Rect& area) const;
  int StageAt(Point onMap) const;  // -1: none

  // Where it stands, in game units.
  double x() const { return window()->x(); }
  void Park(double x, double alpha);  // jumps there
  void MoveTo(double x) { window()->SetX(x); }
  // `tween`: {time, transition}.
  void Lead(double x, double alpha, const Value& tween, double delay = 0,
            base::Callback<> done = {});
  void Stop();
  bool isMoving() const { return way_ && !way_->isComplete(); }

 private:
  Ref<Container> window() const { return maker_.GetModuleParent(panel_.module()); }
  void AddItem(const Ref<Node>& node, Text item, Point place, Text child, bool touches = false);
  void OnFrame(base::Event&);

  ui::SLUIMaker& maker_;
  ui::Panel& panel_;
  Ref<Container> mapSp_;
  std::vector<Ref<newNumRec>> nodes_;
  Ref<shine> shine_, guide_, giftShine_;
  Ref<imageIcon> player_;
  Ref<platform::draw2d::Tween> way_;
  base::Handle<> frames_, fade_;
};

}  // namespace map
