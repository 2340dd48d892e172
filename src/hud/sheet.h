// sheet.h
// A layer over the whole screen, on which an overlay is laid out in units of the game: above all
// screens, below messages. Nothing beneath it hears a touch. It goes with `Dispose`, and all that
// stands on it.
#pragma once

#include <string>

#include "control/widgets/digit_txt.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/texture/atlas.h"
#include "platform/draw2d/tree/container.h"
#include "platform/draw2d/tree/image.h"
#include "ui/sl_ui_maker.h"

namespace core {
struct Ground;
}

namespace hud {

using base::MakeRef;
using base::Ref;
using base::Value;
using control::DigitTxt;
using platform::draw2d::Container;
using platform::draw2d::Image;
using platform::draw2d::Node;
using platform::draw2d::TextField;
using platform::draw2d::Texture;

inline constexpr std::uint32_t kCream = 0xFFF3DC, kAmber = 0xFFB545, kGreen = 0x6CC644;

class Sheet : public Container {
 public:
  explicit Sheet(ui::SLUIMaker& maker);

  ui::SLUIMaker& maker;
  const int gameWidth, gameHeight;

  core::Ground& ground() const;
  Ref<Texture> picture(std::string_view name) const;
  // One that fills the screen, behind what is added later.
  Ref<Image> AddBack(const Ref<Texture>& texture);
  // Middles without their fraction, so that pictures stay sharp.
  int CentreX(double wide) const { return static_cast<int>(gameWidth - wide) >> 1; }
  int CentreY(double tall) const { return static_cast<int>(gameHeight - tall) >> 1; }

  // The key of the play, or "".
  std::string PlaySound(const std::string& sound) const;
  void StopSound(std::string& key) const;  // forgets it; without a key nothing stops
  base::Handle<> EveryFrame(base::Callback<> call) const;
  base::Handle<> WhileSeen(base::Callback<> call) const;  // the player is not away
};

// One line in a box, centred both ways.
Ref<TextField> Line(double width, double height, double size, std::string_view text = "",
                    std::string_view font = "");

// A text that is too long for one line: wrapped, and as large as its box has room for.
void Wrap(TextField& text, double largest);

// A sheet of pictures whose names are plain numbers or words: they stay among themselves. `path` has
// no ending; without its files it is empty.
Ref<platform::draw2d::Atlas> ReadAtlas(const ui::SLUIMaker& maker, const std::string& path);

}  // namespace hud
