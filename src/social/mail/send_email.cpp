#include "social/mail/send_email.h"

#include "core/game_manager.h"
#include "core/ground.h"
#include "core/mvc/facade.h"
#include "platform/draw2d/tree/touch.h"
#include "ui/widgets/typing/sl_flash_button.h"

namespace social {

using platform::draw2d::Rect;

namespace {

// Places count from the corner of the panel; the head stands out of it.
constexpr Rect kPanel{0, 0, 640, 300}, kText{121, 75, 490, 145};
constexpr Rect kCancel{347, 229, 100, 100}, kSend{473, 215, 120, 120};
constexpr int kLongest = 300;

}  // namespace

SendEmail::SendEmail(ui::SLUIMaker& maker, const std::string& receiver, const std::string& text,
                     base::Callback<const std::string&> callBackFun)
    : Popup(maker, 0.4), callBackFun_(std::move(callBackFun)) {
  AddSymbol("CwarningBack", 0, 0);
  AddSymbol("CtipPic2", -190, -243);
  AddSymbol("Cbubble", 278, -72);
  AddSymbol("CText_write", 353, -71);
  AddSymbol("Cfill_in", kText.x, kText.y);
  const auto to = LineOf("收件人 : " + receiver, 25, kCream, true, kText.width);
  to->SetPosition(kText.x + 4, 30);
  panel->Add(to);

  constexpr double kBorderX = 20, kBorderY = 10;
  text_ =
      MakeRef<TypingField>(maker.game, TypingField::Options{.width = kText.width - 2 * kBorderX,
                                                            .height = kText.height - 2 * kBorderY,
                                                            .maxChars = kLongest,
                                                            .multiline = true});
  text_->name = "text";
  text_->field->SetText(text);
  text_->SetPosition(kText.x + kBorderX, kText.y + kBorderY);
  panel->Add(text_);
  AddButton("cancel", "Cbtn_y_149", "Cbtn_y_p_149", "CText_cancel_80", kCancel, &SendEmail::Close);
  AddButton("send", "Cbtn_r_149", "Cbtn_r_p_149", "CText_send", kSend, &SendEmail::Send);
  panel->SetPosition(int((maker.stagew() - kPanel.width + 190) / 2),
                     int((maker.stageh() - kPanel.height + 134) / 2));
  Listen(platform::draw2d::event::kFrame, {this, [this](base::Event&) { StepAside(); }});
  // A finger that slips must not cost a letter.
  onBeside = {this, [this] {
                if (text_->field->text().empty()) Close();
              }};
}

void SendEmail::OnAdded() {
  Popup::OnAdded();
  text_->Begin();
}

void SendEmail::AddButton(const char* name, const char* up, const char* down, const char* label,
                          const Rect& area, void (SendEmail::*action)()) {
  const auto button = MakeRef<ui::SLFlashButton>(maker_.game.ground.library);
  button->name = name;
  button->Init(up, down);
  button->SetUpSize(area.width, area.height);
  button->SetDownSize(area.width, area.height);
  button->AddDisplay(label, 5);
  button->SetPosition(area.x, area.y);
  button->Listen(platform::draw2d::event::kClick,
                 {this, [this, action](base::Event&) { (this->*action)(); }});
  panel->Add(button);
}

// Messages lie below this layer, and are read first.
void SendEmail::StepAside() {
  const bool isSpokenTo = maker_.game.facade.hasBase();
  if (visible() != isSpokenTo) return;
  SetVisible(!isSpokenTo);
  isSpokenTo ? text_->field->Blur() : text_->Begin();
}

void SendEmail::Close() { RemoveFromParent(); }

void SendEmail::Send() {
  const Ref<SendEmail> keep(this);
  const std::string text = text_->field->text();
  Close();
  callBackFun_(text);
}

}  // namespace social
