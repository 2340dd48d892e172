/*
 * Shows lines of markup on a strip by swapping two text fields. SetText fills the field that is
 * not in use and LayOut places it below the visible part; TextMoving then lifts both by the same
 * amount, so the new line pushes the old one out. The hint lies beside them in the tree, and
 * SetShowTime shows either it or the lines. InitText builds the parts and ReleaseText drops them,
 * after which they can be built again.
 */
#include "shell/ticker/text_show.h"

#include <algorithm>
#include <cmath>

#include "base/text/text.h"
#include "platform/draw2d/text/layout/markup.h"
#include "platform/draw2d/text/measure.h"

namespace shell {

namespace {

constexpr char kHint[] = "在这里可以看到聊天室里其他玩家的发言哦~";
constexpr double kLetters = 22, kLeading = 6;
constexpr std::uint32_t kWhite = 0xFFFFFF;
// Where a line comes to rest, from where it starts below the strip, and how far it moves a frame.
constexpr double kRestY = 5, TextFieldY = 3, kStep = 5;
constexpr double kLinesY = 2, kHintY = 5, kRoom = 10;
constexpr double kMargins = 4;  // beside the text of a field

}  // namespace

TextShow::Line::Line() : TextField(Classic{}) {
  SetMultiline(false);
  SetAutoSize(AutoSize::FromLeft);
  SetDefaultFormat({.size = kLetters, .colour = kWhite, .leading = kLeading});
}

void TextShow::Line::SetHtml(std::string_view markup) {
  // `room` must be set before this runs, as SetText does: the text is cut to it less the margins,
  // so a room of 416 leaves 412 for letters.
  platform::draw2d::StyledText text = platform::draw2d::ReadMarkup(markup, defaultFormat());
  platform::draw2d::Shorten(text, room - kMargins);
  Show(std::move(text));
}

void TextShow::InitText(int width) {
  // `textCon_` marks a strip that is built. SetText calls this with no width, so a width given
  // earlier stays.
  if (textCon_) return;
  width_ = width > 0 ? width : kWidth;
  back_ = base::MakeRef<platform::draw2d::Quad>(width_, TextBackHeight);
  back_->SetAlpha(0);
  Add(back_);
  textCon_ = base::MakeRef<Container>();
  textCon_->SetY(kLinesY);
  for (auto& line : textField_) {
    line = base::MakeRef<Line>();
    textCon_->Add(line);
  }
  Add(textCon_);
  AddHint();
  touchable = false;
  SetShowTime(false);
}

// On a narrow strip in smaller letters.
void TextShow::AddHint() {
  hint_ = base::MakeRef<TextField>(TextField::Classic{});
  hint_->SetAutoSize(TextField::AutoSize::FromLeft);
  hint_->SetDefaultFormat({.size = kLetters, .colour = kWhite});
  hint_->SetText(kHint);
  // Measured after the text is set. A hint 520 wide on a strip of 416 is scaled to 0.8; a shorter
  // one is not enlarged.
  hint_->SetScale(std::min(1.0, width_ / hint_->width()));
  hint_->SetY(kHintY);
  Add(hint_);
}

void TextShow::ReleaseText() {
  DisposeAll();
  textCon_ = {};
  back_ = {};
  for (auto& line : textField_) line = {};
  hint_ = {};
  textIndex_ = 0;
  textMoving_ = false;
  // The next line counts as the first again and does not rise from below.
  clipHeight_ = 0;
}

void TextShow::SetShowTime(bool on) {
  if (!textCon_) return;
  hint_->SetVisible(on);
  textCon_->SetVisible(!on);
}

std::string TextShow::text() const {
  if (!textCon_) return "";
  return hint_->visible() ? hint_->text() : textField_[textIndex_]->text();
}

// ---- Lines

void TextShow::SetText(const std::string& text, bool left, int width) {
  InitText();
  if (text.empty()) return;
  // A line that is still rising is put at rest first, so that the next one pushes it from its
  // proper place.
  if (textMoving_) textField_[textIndex_]->SetY(kRestY);
  textIndex_ = 1 - textIndex_;
  textMoving_ = true;
  Line& line = *textField_[textIndex_];
  line.room = width > 0 ? width : width_;
  line.SetHtml(WithFaceInWords(text));
  LayOut(int(line.room), left);
}

// The chat writes its faces as pictures, for which this line has no room. The first one counts.
std::string TextShow::WithFaceInWords(const std::string& text) const {
  // This is the form that PictureMarkup in the chat writes, so both must change together. A match
  // with an empty name or another ending is passed over, and the search goes on behind it.
  constexpr std::string_view kBegin = "<img src=\"class_", kEnd = "\"></img>";
  for (auto at = text.find(kBegin); at != text.npos; at = text.find(kBegin, at + 1)) {
    const auto name = at + kBegin.size();
    const auto end = std::find_if_not(text.begin() + name, text.end(), [](unsigned char c) {
      return c < 128 && (std::isalnum(c) || c == '_');
    });
    const std::string face(text.begin() + name, end);
    if (face.empty() || text.compare(name + face.size(), kEnd.size(), kEnd) != 0) continue;
    return text.substr(0, at) + slots_.chat.GetIconDesc(face) +
           text.substr(name + face.size() + kEnd.size());
  }
  return text;
}

void TextShow::LayOut(int width, bool left) {
  TextField& line = *textField_[textIndex_];
  // The new line starts below the clip of the line before it. If that line was 28 high, its clip
  // was 38 and the new one starts at 41. For the first line the old clip is 0, so it starts at 3,
  // almost at rest.
  const double below = std::exchange(clipHeight_, line.height() + kRoom);
  back_->Resize(width, TextBackHeight);
  textCon_->SetClip(platform::draw2d::Rect{0, 0, double(width), clipHeight_});
  const bool centred = alignVaule_ == kByLine ? !left : alignVaule_ == kCentre;
  // A line of 400 on a width of 650 begins at 125. The floor keeps to whole units, and a line
  // wider than its room begins at 0.
  const double room = std::floor((width - line.width()) / 2);
  line.SetPosition(centred ? std::max(room, 0.0) : 0, TextFieldY + below);
  line.Snap();
}

void TextShow::TextMoving() {
  if (!textMoving_) return;
  const double left = textField_[textIndex_]->y() - kRestY;
  textMoving_ = left > kStep;
  for (const auto& line : textField_) line->SetY(line->y() - std::min(left, kStep));
}

}  // namespace shell
