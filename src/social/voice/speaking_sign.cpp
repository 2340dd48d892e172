#include "social/voice/speaking_sign.h"

#include "core/game_manager.h"
#include "core/ground.h"
#include "platform/app/application.h"
#include "platform/draw2d/paint/symbol_library.h"
#include "platform/draw2d/tree/shape.h"

namespace social {
namespace {

constexpr double kSide = 240, kIconY = 18, kTipY = 154, kTipHeight = 32, kCountdownY = 190;

constexpr struct {
  const char *icon, *tip;
} kLooks[] = {{"YUYIN_HT_Client", "手指上滑，取消发送"},
              {"YUYIN_back_Client", "松开手指，取消发送"},
              {"YUYIN_mark_Client", "说话时间太短"}};

}  // namespace

SpeakingSign::SpeakingSign(ui::SLUIMaker& maker)
    : maker_(maker),
      tip_(LineOf("", 20, 0xFFFFFF, true)),
      countdown_(LineOf("", 26, 0xFFB545, true)) {
  touchable = false;
  SetVisible(false);
  SetPosition((maker.stagew() - kSide) / 2, (maker.stageh() - kSide) / 2);
  Add(PlateOf(maker, kSide, kSide));
  for (std::size_t i = 0; i < std::size(kLooks); ++i) {
    icons_[i] = maker.game.ground.library.Make(kLooks[i].icon);
    if (!icons_[i]) icons_[i] = MakeRef<Container>();
    icons_[i]->SetPosition((kSide - icons_[i]->width()) / 2, kIconY);
    Add(icons_[i]);
  }
  constexpr double kBarWidth = 195;
  const auto bar = MakeRef<platform::draw2d::Shape>();
  bar->BeginFill(0x8B1E2B).RoundRect({(kSide - kBarWidth) / 2, kTipY, kBarWidth, kTipHeight}, 12);
  bar_ = bar;
  for (const Ref<Node>& node : {bar_, Ref<Node>(tip_), Ref<Node>(countdown_)}) Add(node);
}

void SpeakingSign::Show(Look look, int countdown) {
  constexpr double kTooShortMs = 1000;
  look_ = look;
  hides_.Cancel();
  SetVisible(look != kNone);
  if (look == kNone) return;
  for (int i = 0; i < int(std::size(kLooks)); ++i) icons_[i]->SetVisible(i == look);
  bar_->SetVisible(look == kCancel);
  SetLine(tip_, kLooks[look].tip, kTipY);
  SetLine(countdown_, countdown > 0 ? std::to_string(countdown) : "", kCountdownY);
  if (parent()) parent()->SetIndex(Ref<Node>(this), parent()->count() - 1);
  if (look != kTooShort) return;
  hides_ = scope_.Own(
      maker_.game.ground.app.time.timers.After(kTooShortMs, {this, [this] { Show(kNone); }}));
}

void SpeakingSign::SetLine(const Ref<TextField>& line, const std::string& text, double y) {
  line->SetText(text);
  line->SetPosition((kSide - line->width()) / 2, y + (kTipHeight - line->height()) / 2);
  line->Snap();
}

}  // namespace social
