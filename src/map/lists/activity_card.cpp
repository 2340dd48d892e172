#include "map/lists/activity_card.h"

#include "base/text/safe_path.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "platform/draw2d/motion/tween.h"
#include "platform/draw2d/tree/quad.h"
#include "ui/pictures/sl_texture_atlas.h"

namespace map {

using platform::draw2d::HAlign, platform::draw2d::Quad, platform::draw2d::VAlign;

namespace {

constexpr const char *kFolder = "res/map/fuben/", *kGate = "normal/temp/fb_smsl";
constexpr double kPictureWide = 202, kPictureTall = 270, kPictureY = 70;

}  // namespace

fbContainer::fbContainer(ui::SLUIMaker& maker, int instance, const std::string& picture,
                         const std::string& info)
    : instance(instance), maker_(maker) {
  Add(PictureOf(maker, "FB_back"));
  const double x = (kWide - kPictureWide) / 2;
  placeholder_ = MakeRef<Quad>(kPictureWide, kPictureTall, 0x555555);
  placeholder_->SetAlpha(0.5);
  placeholder_->SetPosition(x, kPictureY);
  Add(placeholder_);
  const auto text = MakeRef<TextField>(185, 66, info, "Microsoft YaHei", 22, 0xFFFFFF);
  text->SetAlign(HAlign::Left, VAlign::Top);
  text->SetPosition((kWide - 185) / 2, kPictureY + kPictureTall + 10);
  Add(text);

  const auto& files = maker.game.ground.files;
  const auto path = base::SafePath::Parse(picture);
  const std::string own = kFolder + (path ? path->text() : "none");
  // Both files of the pair must exist, or the gate's pair is loaded instead. A name that SafePath
  // refuses is looked up as "none".
  const bool there = files.Exists(own + ".atf") && files.Exists(own + ".xml");
  url_ = there ? own : kFolder + std::string(kGate);
  const auto address = [&](const char* end) { return Value::Record({{"url", url_ + end}}); };
  const Value pair = Value::List({address(".atf"), address(".xml")});
  maker.atlas.LoadSource(
      url_, Value::List({pair}),
      {this, [this](const std::string&, bool all, const std::string&) { OnPictures(all); }});
}

fbContainer::~fbContainer() { fade_.Cancel(); }

void fbContainer::OnPictures(bool there) {
  // Textures are named after the last part of the url: "normal/temp/fb_smsl" gives "fb_smsl_pic"
  // and "fb_smsl_title".
  const std::string name = url_.substr(url_.rfind('/') + 1);
  if (!there || !maker_.atlas.GetTexture(name + "_pic")) return;
  const auto picture = PictureOf(maker_, name + "_pic");
  picture->SetPosition(placeholder_->x(), kPictureY);
  picture->SetWidth(kPictureWide);
  picture->SetHeight(kPictureTall);
  AddAt(picture, indexOf(placeholder_.get()));
  placeholder_->SetVisible(false);
  picture->SetAlpha(0);
  fade_ = platform::draw2d::Tween::To(picture, 0.5, {{"alpha", 1}});
  // It is written from below to above, and hangs across the card.
  const auto title = PictureOf(maker_, name + "_title");
  // Turned by a quarter, width and height change places. The turned title reaches upwards from its
  // y, so y is 15 + tall to leave its upper edge at 15.
  const double wide = title->height(), tall = title->width();
  title->SetDegrees(-90);
  title->SetPosition((kWide - wide) / 2, 15 + tall);
  Add(title);
}

void fbContainer::AddRanking() {
  constexpr double kSide = 80, kIconWide = 58, kIconTall = 50;
  // The button covers y 360 to 440 and so hangs 10 below the card, outside what Holds covers.
  const double x = kWide - kSide, y = kTall + 10 - kSide;
  for (auto* face : {&up_, &down_}) {
    *face = PictureOf(maker_, face == &up_ ? "btn_g_120" : "btn_g_p_120");
    (*face)->SetWidth(kSide);
    (*face)->SetHeight(kSide);
    (*face)->SetPosition(x, y);
    Add(*face);
  }
  up_->name = "ranking";
  const auto icon = PictureOf(maker_, "awardJS");
  icon->SetWidth(kIconWide);
  icon->SetHeight(kIconTall);
  icon->SetPosition(x + (kSide - kIconWide) / 2, y + (kSide - kIconTall) / 2);
  Add(icon);
  Release();
}

void fbContainer::Press(Point inParent) {
  if (!onRanking(inParent)) return;
  up_->SetVisible(false);
  down_->SetVisible(true);
}

void fbContainer::Release() {
  // Cards without a ranking have no button, and the owner releases all its cards alike.
  if (!up_) return;
  up_->SetVisible(true);
  down_->SetVisible(false);
}

bool fbContainer::onRanking(Point inParent) const {
  if (!up_) return false;
  return Rect{x() + up_->x(), y() + up_->y(), up_->width(), up_->height()}.Contains(inParent);
}

bool fbContainer::Holds(Point inParent) const {
  return Rect{x(), y(), kWide, kTall}.Contains(inParent);
}

}  // namespace map
