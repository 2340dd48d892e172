// image_icon.h
// The small picture of the map's panels: a hero, an item, a player, a row of a ranking. Its kind is
// chosen once; what it shows comes from the atlases, a file, a player's profile, or is lent to it.
//
//   const auto icon = MakeRef<imageIcon>(maker, imageIcon::PROP);
//   icon->setImgByPath_PNG("res/nomalRes/props/1.png");
//   icon->setNum("12");
#pragma once

#include "map/parts/container.h"
#include "platform/draw2d/text/text_field.h"

namespace map {

using platform::draw2d::Image;
using platform::draw2d::TextField;

class imageIcon : public Container {
 public:
  enum Kind { ROLE, BUFF, PROP, PLAYER, TIP, LIST, LIST0, BUBBLE };
  enum Mark { NONE = -1, ROLE_DO, ROLE_UNDO, BUFF_SET };

  explicit imageIcon(ui::SLUIMaker& maker, Kind kind = BUFF, Mark mark = NONE);

  // The last one that comes counts.
  void setImg(Text name);
  void setImgTexture(const Ref<Texture>& texture);
  void setImgByPath_PNG(const std::string& url);
  void setUserIcon(const std::string& uid);
  // What it shows, to be lent to others; a frame while there is nothing.
  Ref<Texture> getImgTexture() const;

  void setGray();  // for good
  // The texts of its kind, joined by "|||", and the look of a name.
  void setNum(const std::string& text, std::optional<std::uint32_t> colour = {}, bool glow = false);

  // Marks it as chosen, as out of stock, as done.
  bool selected() const { return mark_ && mark_->visible(); }
  void SetSelected(bool on);
  void SetNotEnough(bool on);
  void SetComplete(bool on);

  // Is this point of the parent's space on its frame?
  bool Holds(Point inParent) const;
  Rect frame() const { return frame_; }  // in the own space

 private:
  void Build(Mark mark);
  void BuildIcon(double size, Mark mark);
  void BuildPlayer();
  void BuildRow(bool ranked);
  void BuildBubble(const char* name);
  Ref<TextField> AddText(const Rect& box, double size, std::uint32_t colour, const char* font = "");
  void Place();
  void SetName(const std::string& name, std::optional<std::uint32_t> colour, bool glow);

  ui::SLUIMaker& maker_;
  const Kind kind_;
  Rect frame_;
  bool gray_ = false;
  Ref<Image> picture_;
  Ref<Node> mark_, strip_, stamp_;
  Ref<Node> mask_;
  Ref<TextField> rank_, name_, score_;  // `rank_` is also the count of an item
};

}  // namespace map
