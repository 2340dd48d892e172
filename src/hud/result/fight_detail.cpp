#include "hud/result/fight_detail.h"

#include <fmt/format.h>

#include "platform/draw2d/motion/tween.h"
#include "ui/pictures/sl_filters_manager.h"

namespace hud {

using platform::draw2d::HAlign, platform::draw2d::VAlign;

namespace {

constexpr int kHead = 128, kZoom = 3;  // the head comes in so many frames
constexpr char kGap[] = "        ";

}  // namespace

FightDetail::FightDetail(Sheet& sheet, const Ref<Texture>& head, const std::string& title,
                         const std::string& body, int win, base::Callback<> done)
    : ResultPanel(sheet, Afterwards::Stays, std::move(done)),
      title_(title),
      body_(body),
      win_(win),
      place_{sheet.CentreX(650) + 90.0, double(sheet.CentreY(kHead))} {
  if (head) head_ = Piece(MakeRef<Image>(head), 0, 0, false);
  const double top = sheet.CentreY(320);
  titleText_ = Piece(Line(340, 100, 38), place_.x + 225, top + 50);
  bodyText_ = Piece(Line(300, 300, 28), place_.x + 280, top + 100);
  // Rays of the badge turn behind them.
  const auto ink = sheet.maker.filters.GetFilters(Value::List({"GlowFilters_Ink"}));
  for (const auto& text : {titleText_, bodyText_}) {
    text->SetAlign(HAlign::Left, VAlign::Top);
    text->SetEffects(ink);
  }
  bodyText_->SetFormat({.leading = -2});
  bodyText_->SetDefaultFormat({.leading = -2});
  Play();
}

bool FightDetail::Step(int frame) {
  const int step = frame - 1, typed = step - kZoom;
  const int body = static_cast<int>(body_.size()), title = static_cast<int>(title_.size());
  if (step == 1) sheet_.PlaySound("res/sound/fight_head.mp3");
  if (step >= 1 && step <= kZoom) ShowHead(step);
  if (typed == 1 && body > 0) typing_ = sheet_.PlaySound("res/sound/fight_word.mp3");
  if (typed >= 1 && typed <= body) ShowBody(typed);
  const int named = typed - body - 1;  // a frame's rest between both
  if (named >= 1) ShowTitle(named);
  if (named < title) return true;
  sheet_.StopSound(typing_);
  return false;
}

void FightDetail::Complete() {
  sheet_.StopSound(typing_);
  ShowHead(kZoom);
  ShowBody(static_cast<int>(body_.size()));
  ShowTitle(static_cast<int>(title_.size()));
}

// A grade's head drops onto the board, any other fades in.
void FightDetail::ShowHead(int step) {
  if (!head_) return;
  const bool drops = win_ >= 1 && win_ <= 4;
  head_->SetAlpha(drops ? 1 : step * 0.34);
  Stamp(*head_, (drops ? kZoom + 1 - step : 1) * kHead / head_->texture()->width(),
        {place_.x + kHead, place_.y + kHead});
}

void FightDetail::ShowBody(int characters) {
  const std::string typed = base::ReplaceAll(body_.sub(0, characters), "n", "\n");
  bodyText_->SetText(base::ReplaceAll(typed, "@", kGap));
}

// The total shines when the fight is won.
void FightDetail::ShowTitle(int characters) {
  const std::string typed = title_.sub(0, characters);
  const std::size_t gap = typed.find('@');
  if (gap == typed.npos) return titleText_->SetText(typed);
  titleText_->SetHtml(fmt::format("{}{}<font color='#{:06X}'>{}</font>", typed.substr(0, gap), kGap,
                                  win_ == 0 ? kCream : kAmber, typed.substr(gap + 1)));
}

void FightDetail::HideToRelease() {
  for (const auto& text : {titleText_, bodyText_}) {
    platform::draw2d::Tween::To(text, 0.1, {{"alpha", 0}});
  }
}

}  // namespace hud
