/*
 * Holds two pictures of a button, of which Press shows one at a time, with a label and a frame
 * fitted to them. Sizes flow from the label: SetLabel measures it, ResizeFaces derives the faces,
 * SetFaceSize passes the size on to both pictures and the frame, and CentreLabel comes last
 * because it needs the finished face. Touches come in through TouchEventCallback, called from
 * outside or, after SetSelfTouchFun, by OnTouch. Most methods do nothing before Init, as the
 * pictures and the label do not exist until then.
 */
#include "ui/widgets/sl_button.h"

#include <algorithm>

#include "base/numbers/rounding.h"
#include "base/properties/properties_builder.h"
#include "platform/draw2d/tree/touch.h"
#include "protocol/button_faces.h"
#include "ui/pictures/sl_sound_manager.h"
#include "ui/widgets/texts/format_value.h"

namespace ui {

using base::Cut;
using platform::draw2d::TextField;
using platform::draw2d::TextFormat;
using platform::draw2d::Touch;
using platform::draw2d::TouchPhase;

namespace {

// Labels without a look of their own are lettered like those that are painted.
constexpr platform::draw2d::Glow kInkLine{
    .colour = 0x141B2D, .blurX = 3, .blurY = 3, .strength = 20};

// Null for a name that is not in the table; SetFace then takes the name itself for a texture,
// while SetColor ignores it.
const protocol::ButtonFace* FaceNamed(std::string_view shortName) {
  const auto found =
      std::ranges::find(protocol::kButtonFaces, shortName, &protocol::ButtonFace::name);
  return found == std::end(protocol::kButtonFaces) ? nullptr : found;
}

}  // namespace

void SLButton::Init(Arguments arguments) {
  if (!InitBase()) return;
  setButtonClickSound(std::string(SOUND_TYPE_BUTTON));
  const Value& up = arguments[0];
  const Value& down = arguments[3].isNothing() ? up : arguments[3];
  const int border = arguments[7].toInt();
  autoSize_ = arguments[2].boolOr(true);
  labelCenter = true;

  InitShadow(arguments[4].textOr(DEFSHADOW), border > 0 ? border : SHADOWSIZE);
  up_ = MakeFace(up, arguments[5]);
  down_ = MakeFace(down, arguments[6]);

  label_ = base::MakeRef<TextField>(TextField::Classic{});
  label_->SetAutoSize(TextField::AutoSize::FromLeft);
  label_->touchable = false;
  if (arguments[9].isNothing()) {
    label_->SetDefaultFormat({.bold = true});
    label_->SetEffects({kInkLine});
  }
  // Without a format the label takes the one named "button", and a format that cannot be found
  // falls back to an empty TextFormat.
  const Value& format = arguments[9].isNothing() ? Value("button") : arguments[9];
  label_->SetDefaultFormat(FormatOf(maker_, format).value_or(TextFormat()));
  // Added after both faces, so that it lies over them.
  Add(label_);
  // Needs both faces and label_, since it measures the one and resizes the others.
  SetLabel(arguments[1].textOr(""));
  Press(false);
}

SLButton::Face SLButton::MakeFace(const Value& source, const Value& placement) {
  const protocol::ButtonFace* named = FaceNamed(source.text());
  Face face{base::MakeRef<SLScrollGridItem>(maker_), placement["scaleX"].numberOr(1),
            placement["scaleY"].numberOr(1)};
  // Only faces that are not round are looked up here; any other text goes to the image as it was
  // given.
  const bool isShort = named && !named->isRound;
  face.image->Init({isShort ? std::string_view(named->picture) : source.text(), source.host()});
  // The factors are also kept in Face: later sizes are set as plain widths and heights and have to
  // be multiplied by them again.
  face.image->SetScaleX(face.scaleX);
  face.image->SetScaleY(face.scaleY);
  face.image->SetPosition(placement["x"].numberOr(0), placement["y"].numberOr(0));
  Add(face.image);
  return face;
}

// ---- Sizes

void SLButton::SetLabel(const std::string& markup) {
  if (!running()) return;
  // An empty label becomes a blank, while hasLabel_ remembers that it was empty, so ResizeFaces
  // leaves the faces at the size of their picture instead of wrapping them around the blank.
  label_->SetHtml(markup.empty() ? " " : markup);
  hasLabel_ = !markup.empty();
  ResizeFaces();
  // The frame goes with the pressed face, so it takes its place and size from down_ and not from
  // up_.
  SetShadowPos(Cut(down_.image->x()), Cut(down_.image->y()));
  CentreLabel(true, true);
}

void SLButton::ResizeFaces() {
  const auto around = [](double label, int margin, int least, int most, double scale) {
    // A label 100 wide with a margin of 30 needs 160; one of 40 needs 100 and is raised to the
    // least width of 126.
    const double size = std::max<double>(least, label + 2 * margin);
    // The upper limit is applied last and so wins over the least size: with a limit of 150 the 160
    // becomes 150. Scaling follows, so limits and margins count in unscaled units.
    return Cut((most > 0 ? std::min<double>(size, most) : size) * scale);
  };
  if (hasLabel_ && autoSize_) {
    const Rect& label = label_->content();
    SetFaceSize(around(label.width, labelPos_x, backMinWidth, maxWidth_, up_.scaleX),
                around(label.height, labelPos_y, backMinHeight, maxHeight_, up_.scaleY));
  } else {
    // Takes over the present size of the upper face, which brings the pressed one and the frame
    // into line with it.
    SetFaceSize(Cut(up_.image->width()), Cut(up_.image->height()));
  }
}

void SLButton::SetFaceSize(int width, int height) {
  up_.image->SetWidth(width);
  up_.image->SetHeight(height);
  // The given size already holds the scale of up_, and the pressed face is scaled from there: 160
  // with a scaleX of 0.9 gives 144.
  down_.image->SetWidth(width * down_.scaleX);
  down_.image->SetHeight(height * down_.scaleY);
  SetShadowSize(Cut(down_.image->width()), Cut(down_.image->height()));
}

void SLButton::SetBackW(int width) {
  // 0 is refused because a maxWidth_ of 0 stands for no limit.
  if (!running() || width <= 0) return;
  maxWidth_ = width;
  // The new width is still unscaled, but the height is read back from the picture with its scale
  // in it and must not be multiplied again.
  SetFaceSize(Cut(width * up_.scaleX), Cut(up_.image->height()));
  CentreLabel(true, false);
}

void SLButton::SetBackH(int height) {
  if (!running() || height <= 0) return;
  maxHeight_ = height;
  // As in SetBackW with the axes exchanged: here the width is the one read back.
  SetFaceSize(Cut(up_.image->width()), Cut(height * up_.scaleY));
  CentreLabel(false, true);
}

void SLButton::CentreLabel(bool across, bool down) {
  if (!labelCenter) return;
  const Rect& label = label_->content();
  // The upper face is the measure even while the other one shows. At x 0 and 160 wide, with a
  // label of 100, it puts the label at 30.
  const Node& face = *up_.image;
  if (across) label_->SetX(face.x() + base::Half(face.width() - label.width));
  if (down) label_->SetY(face.y() + base::Half(face.height() - label.height));
  label_->Snap();
}

// ---- Faces

void SLButton::SetColor(const std::string& shortName) {
  const protocol::ButtonFace* named = FaceNamed(shortName);
  // An unknown short name leaves both faces as they are.
  if (!running() || !named) return;
  up_.image->ResetTexture(named->picture);
  down_.image->ResetTexture(named->picture);
  ResizeFaces();
}

void SLButton::SetFace(const Face& face, const std::string& name) {
  if (!running()) return;
  const protocol::ButtonFace* named = FaceNamed(name);
  face.image->ResetTexture(named ? named->picture : name);
  ResizeFaces();
}

void SLButton::SetUpState(const std::string& name) { SetFace(up_, name); }
void SLButton::SetDownState(const std::string& name) { SetFace(down_, name); }

// ---- Touches

void SLButton::TouchEventCallback(SLMouseEvent::Type type, double x, double y, bool active) {
  if (!running()) return;
  if (type == SLMouseEvent::TYPE_DOWN) {
    Press(true);
  } else if (type == SLMouseEvent::TYPE_UP) {
    // Sounds at each release that arrives, whatever `active` says; the action of the button is not
    // started here.
    PlaySound();
    Press(false);
  } else {
    SLGlowBase::TouchEventCallback(type, x, y, active);
  }
}

// Needs both faces and the label, so Init calls it at its end. The label takes the scale of the
// pressed face, to shrink or grow together with it.
void SLButton::Press(bool down) {
  up_.image->SetVisible(!down);
  down_.image->SetVisible(down);
  SetShadowShow(down);
  label_->SetScaleX(down ? down_.scaleX : 1);
  label_->SetScaleY(down ? down_.scaleY : 1);
  label_->Snap();
}

void SLButton::SetSelfTouchFun() {
  Listen(platform::draw2d::event::kTouch, {this, &SLButton::OnTouch});
}

void SLButton::OnTouch(base::Event& event) {
  for (const Touch& touch : platform::draw2d::TouchEvent::Of(event).touches) {
    // The first finger that begins on the button is kept; others are passed over until it has
    // ended.
    if (!finger_ && touch.phase == TouchPhase::Began && Contains(touch.target.get())) {
      finger_ = touch.id;
      TouchEventCallback(SLMouseEvent::TYPE_DOWN, 0, 0, true);
    } else if (finger_ == touch.id && touch.ends()) {
      finger_.reset();
      // The zeros do no harm: the branches for down and up read no coordinates.
      TouchEventCallback(SLMouseEvent::TYPE_UP, 0, 0, true);
    }
  }
}

void SLButton::Dispose() {
  SLGlowBase::Dispose();
  up_ = down_ = {};
  label_.reset();
  finger_.reset();
  // Back to the defaults, so that limits and margins of this use do not carry over to the next
  // Init. labelCenter and autoSize_ are missing here because Init sets them itself.
  backMinWidth = DEF_MINSIZE_W, backMinHeight = DEF_MINSIZE_H;
  labelPos_x = DEF_LABELPOS_X, labelPos_y = DEF_LABELPOS_Y;
  maxWidth_ = maxHeight_ = 0;
}

const base::PropertyTable& SLButton::Properties() {
  // Entries with nullptr can be set by name but not read. The plain numbers only change what the
  // next label or face is measured with.
  static const base::PropertyTable table =
      base::PropertyTable::Of<SLButton>("SLButton", &SLGlowBase::Properties())
          .Text<nullptr, &SLButton::SetLabel>("label")
          .Text<nullptr, &SLButton::SetColor>("color")
          .Text<nullptr, &SLButton::SetUpState>("upState")
          .Text<nullptr, &SLButton::SetDownState>("downState")
          .Whole<nullptr, &SLButton::SetBackW>("backW")
          .Whole<nullptr, &SLButton::SetBackH>("backH")
          .Whole<&SLButton::backMinWidth>("backMinWidth")
          .Whole<&SLButton::backMinHeight>("backMinHeight")
          .Whole<&SLButton::labelPos_x>("labelPos_x")
          .Whole<&SLButton::labelPos_y>("labelPos_y")
          .Bool<&SLButton::labelCenter>("labelCenter")
          .Method<&SLButton::SetSelfTouchFun>("SetSelfTouchFun");
  return table;
}

}  // namespace ui
