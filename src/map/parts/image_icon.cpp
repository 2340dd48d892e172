/*
 * Draws one icon, list row or bubble, whose kind decides which parts get built. The constructor
 * builds the fixed parts and `frame_`, the box by which the picture is placed and touches are
 * tested. Pictures arrive later, from the atlas, an address or a player's head, and all pass
 * through `setImgTexture` and `Place`. Parts that a kind lacks stay null, so the setters can be
 * called on any kind and skip what is not there.
 */
#include "map/parts/image_icon.h"

#include <algorithm>

#include "base/text/text.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "core/player/player_lookup.h"
#include "ui/pictures/sl_filters_manager.h"
#include "ui/pictures/sl_texture_atlas.h"

namespace map {

using platform::draw2d::Bitmap, platform::draw2d::ColourMatrix, platform::draw2d::HAlign;

namespace {

constexpr std::uint32_t kWhite = 0xFFFFFF, kBlack = 0x141B2D, kNameColour = 0x613E08;
constexpr const char *kFont = "Microsoft YaHei", *kDigits = "青铃兄T黄卡", *kRank = "青铃兄T白卡";
// Indexed by `Mark`, so the order must match that enum; NONE is turned away before the lookup.
constexpr const char* kMarks[] = {"point_r_16", "point_b_16", "right_r"};

// So much narrower than its frame is the picture.
double MarginOf(imageIcon::Kind kind) {
  // Taken off the width once, not on each side: a ROLE of 90 leaves 85 for its picture, a PROP of
  // 80 leaves 70.
  return kind == imageIcon::ROLE ? 5 : kind == imageIcon::PLAYER ? 36 : 10;
}

// Gives whole units, so that parts do not land between pixels: 90 and 85 give 2. A part larger
// than its room gets a negative offset and sticks out on both sides.
double Middle(double room, double size) { return int(room - size) >> 1; }

}  // namespace

imageIcon::imageIcon(ui::SLUIMaker& maker, Kind kind, Mark mark) : maker_(maker), kind_(kind) {
  Build(mark);
}

// ---- Its parts

void imageIcon::Build(Mark mark) {
  // Only ROLE and BUFF heed the mark.
  switch (kind_) {
    case ROLE: return BuildIcon(90, mark);
    case BUFF: return BuildIcon(100, mark);
    case PROP: return BuildIcon(80, NONE);
    case PLAYER: return BuildPlayer();
    case LIST: return BuildRow(true);
    case LIST0: return BuildRow(false);
    case TIP: return BuildBubble("back_edit_all");
    case BUBBLE: return BuildBubble("bubble_level");
  }
}

void imageIcon::BuildIcon(double size, Mark mark) {
  frame_ = {0, 0, size, size};
  Add(PanelOf(maker_, "kuang_dan_all", size, size));
  if (kind_ != ROLE) {
    // The box ends 4 units before the right edge. On a PROP of 80 it starts at -9, left of the
    // frame, which leaves long numbers more room.
    rank_ = AddText({size - 89, kind_ == BUFF ? 4.0 : 2.0, 85, 25}, kind_ == BUFF ? 25 : 22, kWhite,
                    kDigits);
    rank_->SetAlign(HAlign::Right);
  }
  if (kind_ == ROLE) {
    stamp_ = PictureOf(maker_, "levelComplete");
    stamp_->SetScale(1.3);
    stamp_->SetPosition(Middle(size, stamp_->width()), Middle(size, stamp_->height()));
  }
  if (kind_ == BUFF) {
    const auto strip = MakeRef<Container>();
    strip->Add(PanelOf(maker_, "back_yuan_all", size, size));
    const auto none = MakeRef<TextField>(size, size, "无", kFont, 25, kWhite, true);
    strip->Add(none);
    strip_ = strip;
  }
  if (mark != NONE) {
    mark_ = PictureOf(maker_, kMarks[mark]);
    const double out = 20;  // so far it sticks out
    // A ROLE has its mark beside the frame, from x 92 on; a BUFF has it over the lower right
    // corner, 20 units out both ways.
    mark_->SetPosition(kind_ == ROLE ? size + 2 : size - mark_->width() + out,
                       kind_ == ROLE ? size - mark_->height() - 2 : size - mark_->height() + out);
  }
  // The order of adding is the order of drawing, so the mark lies on top. Parts start hidden until
  // their setter shows them, except the mark of a ROLE.
  for (const Ref<Node>& part : {stamp_, strip_, mark_}) {
    if (!part) continue;
    part->SetVisible(part == mark_ && kind_ == ROLE);
    Add(part);
  }
}

void imageIcon::BuildPlayer() {
  constexpr double kTop = 25, kBar = 162, kBubble = 40;
  const auto frame = PictureOf(maker_, "pic_154");
  // The frame starts 25 units down because the score bubble rises above it. `frame_` keeps that
  // offset, and `Place` and `Holds` count on it.
  frame_ = {0, kTop, frame->width(), frame->height()};
  frame->SetY(kTop);
  Add(frame);
  const auto bar = PanelOf(maker_, "back_hui_all", kBar, 44);
  // The bar lies half over the frame's lower edge.
  const double barX = Middle(frame_.width, kBar), barY = frame_.bottom() - bar->height() / 2;
  bar->SetPosition(barX, barY);
  Add(bar);
  name_ = AddText({barX, barY, kBar, bar->height()}, 22, kNameColour, kFont);
  const auto bubble = PictureOf(maker_, "bubble_level");
  const double x = frame_.width - kBubble;
  bubble->SetPosition(x, 0);
  Add(bubble);
  const auto label = PictureOf(maker_, "highestScore");
  label->SetPosition(x + 25, 14);
  Add(label);
  score_ = AddText({x + 25, 40, 140, 28}, 26, kBlack, kFont);
  constexpr const char* kMask = "res/nomalRes/mask/mask_head.atf";
  const auto mask = Texture::Decode(maker_.game.ground.files.Read(kMask), {.file = kMask});
  // Without a mask the player's picture is still shown, merely uncut.
  if (mask) mask_ = MakeRef<Image>(mask);
}

void imageIcon::BuildRow(bool ranked) {
  constexpr double kWide = 565, kLine = 48;
  frame_ = {0, 0, kWide, 50};
  const auto line = PictureOf(maker_, "line_610");
  line->SetWidth(kWide);
  line->SetY(kLine);
  Add(line);
  // A ranked row keeps its number short of x 130, since the small head stands at 150. The other
  // row has no such gap and gives its first text the space up to 170.
  rank_ = ranked ? AddText({50, 10, 80, 30}, 28, kWhite, kRank) : AddText({20, 10, 150, 30}, 24, kBlack, kFont);
  name_ = AddText({185, 10, 210, 30}, 23, kNameColour, kFont);
  score_ = AddText({410, 10, 140, 30}, 26, kBlack, kFont);
  for (const auto& field : {name_, score_}) field->SetBold(true);
}

void imageIcon::BuildBubble(const char* name) {
  const bool isTip = kind_ == TIP;
  const Ref<Node> back = isTip ? Ref<Node>(PanelOf(maker_, name, 300, 140))
                               : Ref<Node>(PictureOf(maker_, name));
  frame_ = {0, 0, back->width(), back->height()};
  Add(back);
  if (!isTip) {
    rank_ = AddText({10, 15, frame_.width - 20, 50}, 26, kBlack, kFont);
    return;
  }
  // A tip is the one kind whose text wraps, within 280 by 100.
  rank_ = AddText({10, 15, 280, 100}, 20, kBlack, kFont);
  rank_->SetWordWrap(true);
  rank_->SetAlign(HAlign::Left);
}

Ref<TextField> imageIcon::AddText(const Rect& box, double size, std::uint32_t colour,
                                  const char* font) {
  const auto field = MakeRef<TextField>(box.width, box.height, "", font, size, colour);
  field->SetWordWrap(false);
  field->SetPosition(box.x, box.y);
  Add(field);
  return field;
}

// ---- Its picture

void imageIcon::setImg(Text name) { setImgTexture(maker_.atlas.GetTexture(name)); }

void imageIcon::setImgTexture(const Ref<Texture>& texture) {
  // An absent texture leaves the present picture as it was.
  if (!texture) return;
  if (!picture_) {
    picture_ = MakeRef<Image>();
    // Index 1 relies on the back or frame having been added first; marks, stamp and texts stay
    // above the picture.
    AddAt(picture_, 1);  // just above the frame
  }
  picture_->SetTexture(texture);
  Place();
}

// The picture comes through a callback; if loading fails, the icon keeps what it shows.
void imageIcon::setImgByPath_PNG(const std::string& url) {
  maker_.game.ground.net.LoadPhoto(
      url,
      {this, [this](const Value& picture, const net::Request&) {
         setImgTexture(Texture::Make(picture.hostAs<Bitmap>()));
       }},
      {this, [](const std::string&, const net::Request&) {}});
}

// The head is looked up under the same uid in the answer. A failed answer, or one without a head,
// changes nothing.
void imageIcon::setUserIcon(const std::string& uid) {
  const auto show = [this, uid](int code, const Value& players) {
    const auto head = players[uid]["headBmd"].hostAs<Bitmap>();
    if (code == core::PlayerLookup::CODE_SUCCESS && head) setImgTexture(Texture::Make(head));
  };
  maker_.game.players.GetUsrHeadOrNickName({uid}, {this, show}, 1);
}

// Before a picture is set, this gives the texture that also serves as a PLAYER's frame, so the
// caller has something to draw.
Ref<Texture> imageIcon::getImgTexture() const {
  return picture_ ? picture_->texture() : maker_.atlas.GetTexture("pic_154");
}

void imageIcon::Place() {
  picture_->FitToTexture();
  // Applied on each placing, so that a picture which comes after `setGray` turns grey too.
  if (gray_) picture_->SetFilter(ColourMatrix::Grey());
  if (kind_ == LIST) {
    constexpr double kHead = 36;
    picture_->SetWidth(kHead);
    // A head in a row is forced to a square of 36, whatever its proportions.
    picture_->SetHeight(kHead);
    picture_->SetPosition(150, 6);
    return picture_->Snap();
  }
  const double room = frame_.width - MarginOf(kind_);
  // Back to natural size first; otherwise the scale of an earlier placing would enter the
  // measurement.
  picture_->SetScale(1);
  // The longer side fills the room and proportions are kept. A PROP has room for 70, so a texture
  // of 140 by 100 is scaled by 0.5 to 70 by 50 and stands at 5, 15. The 1.0 prevents a division by
  // zero for an empty picture.
  picture_->SetScale(room / std::max({picture_->width(), picture_->height(), 1.0}));
  picture_->SetPosition(Middle(frame_.width, picture_->width()),
                        frame_.y + Middle(frame_.height, picture_->height()));
  picture_->Snap();
  if (!mask_) return;
  // In the picture's own space, in which it has its natural size.
  mask_->SetWidth(picture_->content().width);
  mask_->SetHeight(picture_->content().height);
  picture_->SetMask(mask_);
}

void imageIcon::setGray() {
  // Remembered for pictures still to come; nothing here turns it off again.
  gray_ = true;
  if (picture_) picture_->SetFilter(ColourMatrix::Grey());
}

// ---- Its texts and marks

void imageIcon::setNum(const std::string& text, std::optional<std::uint32_t> colour, bool glow) {
  // "3|||name|||500" fills rank, name and score of a row. A PLAYER has no rank and takes
  // "name|||500". Parts left out become empty and wipe the old text, so each call must bring all
  // of them.
  const auto parts = base::Split(text, "|||");
  const auto part = [&](std::size_t index) {
    return index < parts.size() ? std::string(parts[index]) : std::string();
  };
  const bool isPlayer = kind_ == PLAYER;
  if (rank_) rank_->SetText(part(0));
  if (name_) SetName(part(isPlayer ? 0 : 1), colour, glow);
  if (score_) score_->SetText(part(isPlayer ? 1 : 2));
}

void imageIcon::SetName(const std::string& name, std::optional<std::uint32_t> colour, bool glow) {
  name_->SetText(name);
  // With no colour given, the field keeps the one it has. Likewise, a call without `glow` does not
  // remove effects set earlier.
  if (colour) name_->SetColour(*colour);
  if (glow) {
    name_->SetEffects(maker_.filters.GetFilters(
        Value::List({"GlowFilters_Coffee", "DropShadowFilters_Coffee"})));
  }
}

void imageIcon::SetSelected(bool on) {
  if (mark_) mark_->SetVisible(on);
}
void imageIcon::SetNotEnough(bool on) {
  if (strip_) strip_->SetVisible(on);
}
void imageIcon::SetComplete(bool on) {
  if (stamp_) stamp_->SetVisible(on);
}

// Tests the frame alone, moved and scaled into the parent's space; a bubble or mark that sticks
// out does not count. A PLAYER at y 40 with scale 0.5 begins at 40 + 25 * 0.5 = 52.5.
bool imageIcon::Holds(Point inParent) const {
  return Rect{x() + frame_.x * scaleX(), y() + frame_.y * scaleY(), frame_.width * scaleX(),
              frame_.height * scaleY()}
      .Contains(inParent);
}

}  // namespace map
