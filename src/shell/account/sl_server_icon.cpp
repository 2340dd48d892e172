/*
 * Builds one tile from back frame, shining frame, optional badge, name fields and optional house,
 * then switches it between two sets of measures. The constructor creates the parts once and ends
 * with SetSelected(false), which gives the back frame its first texture and lays everything out. A
 * later SetSelected merely swaps texture, sizes and places, and leaves the letters to ShowName.
 */
#include "shell/account/sl_server_icon.h"

#include <cmath>

#include "base/text/text.h"
#include "ui/pictures/sl_texture_atlas.h"

namespace shell {

using base::MakeRef;
using platform::draw2d::Image;
using platform::draw2d::TextField;

namespace {

constexpr const char* kStates[] = {"recommend", "server_new", "hot"};
constexpr double kFrameX = -3, kBadgeX = -28;
constexpr double kNumberX = -40, kNumberWidth = 60;  // the column in which the number stands
constexpr double kNameFromFrame = -7, kNameStepX = 17;

// How the chosen tile differs from the others.
struct Look {
  double frameY, badgeY, firstTextY, textStep, letters;
  double homeX, homeY, homeSize;
};
constexpr Look kPlain{34, 32, 61, 29, 25, 28, 174, 45},
    kSelected{9, 7, 36, 29 * 1.23, 32, 35, 179, 56};

}  // namespace

SLServerIcon::SLServerIcon(ui::SLUIMaker& maker, const std::string& serverName, int serverCut,
                           bool isLast)
    : maker_(maker), isLast_(isLast) {
  backShow_ = MakeRef<Image>();
  backShow_->SetDegrees(ROTATION);
  Add(backShow_);
  selectShow_ = ui::PanelOf(maker, "kuang_siade_all", 258, 87);
  selectShow_->SetDegrees(ROTATION);
  selectShow_->SetPosition(kFrameX, kSelected.frameY);
  Add(selectShow_);
  // An index outside the table gives a tile without a badge, so serverStateShow_ stays empty and
  // SetSelected has to test it.
  if (serverCut >= 0 && serverCut < int(std::size(kStates))) {
    serverStateShow_ = MakeRef<Image>(maker.atlas.GetTexture(kStates[serverCut]));
    Add(serverStateShow_);
  }

  // Cuts "12.abcd" into "12." and then one character for each field. Without a dot, find gives
  // npos, which wraps to 0 when 1 is added: the number field stays empty and the signs start at
  // the beginning. Signs after the fourth are dropped.
  std::size_t end = serverName.find('.') + 1;  // 0 without a number
  for (int i = 0; i < TEXTNUM; ++i) {
    const std::size_t begin = i == 0 ? 0 : end;
    if (i > 0 && end < serverName.size()) base::NextCharacter(serverName, end);
    const std::string text = serverName.substr(begin, end - begin);
    serverNames_[i] =
        MakeRef<TextField>(kNumberWidth, 50, text, "", kPlain.letters, 0x000000, true);
    serverNames_[i]->SetWordWrap(false);
    serverNames_[i]->SetAlign(platform::draw2d::VAlign::Top);
    Add(serverNames_[i]);
  }
  // The house takes the place of the fourth sign, so a name that fills all the fields goes without
  // it.
  const bool hasRoom = serverNames_.back()->text().empty();
  if (isLast_ && hasRoom) {
    home_ = MakeRef<Image>(maker.atlas.GetTexture("home_56"));
    Add(home_);
  }
  SetSelected(false);
}

void SLServerIcon::SetSelected(bool selected) {
  const Look& look = selected ? kSelected : kPlain;
  const std::string frame =
      std::string(isLast_ ? "kuang_y_" : "kuang_g_") + (selected ? "257" : "208");
  backShow_->SetTexture(maker_.atlas.GetTexture(frame));
  backShow_->FitToTexture();
  backShow_->SetPosition(kFrameX, look.frameY);
  selectShow_->SetVisible(selected);
  if (serverStateShow_) serverStateShow_->SetPosition(kBadgeX, look.badgeY);
  if (home_) {
    home_->SetPosition(look.homeX, look.homeY);
    home_->SetWidth(look.homeSize);
    home_->SetHeight(look.homeSize);
  }
  ShowName(selected);
  Snap();
}

// Down the slanted frame, one sign below the other. Each stands in the middle of its box.
void SLServerIcon::ShowName(bool selected) {
  const Look& look = selected ? kSelected : kPlain;
  for (int i = 0; i < TEXTNUM; ++i) {
    TextField& text = *serverNames_[i];
    // The size must be set before textWidth() is read below, or the place would be reckoned from
    // the old letters.
    text.SetFontSize(look.letters);
    const double left = kFrameX + kNameFromFrame + kNameStepX * (i - 1);
    // Shifts the box so that the centred sign itself begins at `left`. For i = 1, left is -10; a
    // sign 20 wide puts the box at -10 - (60 - 20) / 2 = -30.
    const double x = i == 0 ? kNumberX : left - (kNumberWidth - text.textWidth()) / 2;
    text.SetPosition(x, look.firstTextY + look.textStep * i);
  }
}

void SLServerIcon::Dispose() {
  selectShow_->Dispose();
  Container::Dispose();
}

}  // namespace shell
