#include "social/room/user_operate_box.h"

#include "core/ground.h"
#include "core/player/player_lookup.h"
#include "core/states/state_records.h"
#include "platform/draw2d/tree/shape.h"
#include "platform/draw2d/tree/touch.h"
#include "social/chat/proxy_chat_room.h"
#include "social/chat/user_data.h"
#include "ui/widgets/typing/sl_flash_button.h"

namespace social {

using platform::draw2d::Rect;

namespace {

constexpr double kRight = 20, kBetween = 10, kRowTop = 177, kSize = 120;  // of the row of buttons
constexpr Rect kBlock{412, 47, 45, 45};                                   // in the corner
constexpr Rect kID{140, 22, 280, 46}, kName{178, 82, 242, 70}, kHead{14, 14, 144, 144};

}  // namespace

struct UserOperateBox::Look {
  Button button;
  const char *up, *down, *label;
};

UserOperateBox::UserOperateBox(ui::SLUIMaker& maker, const UserData& users, std::string name,
                               std::string uid, int buttons)
    : Popup(maker, 0.6),
      GameCalls(maker.game),
      users_(users),
      nowShowName_(std::move(name)),
      nowShowUID_(std::move(uid)) {
  const Ref<Node> back = AddSymbol("Cback_437", 0, 0);
  AddSymbol("Cdankuang", kID.x, kID.y);
  AddSymbol("Ckuang_g", kName.x, kName.y);
  AddSymbol("Chead_b", kHead.x, kHead.y);
  AddText("ID：" + nowShowUID_, 20, kID);
  AddText(nowShowName_, 25, kName);
  panel->SetPosition(int((maker.stagew() - back->width()) / 2),
                     int((maker.stageh() - back->height()) / 2));
  AddButtons(Fitting(buttons));
  LookUpHead();
}

void UserOperateBox::AddText(const std::string& text, double size, const Rect& frame) {
  constexpr double kBorder = 14;
  const auto line = LineOf(text, size, kInk, true, frame.width - 2 * kBorder);
  line->SetPosition(int(frame.x + (frame.width - line->width()) / 2),
                    int(frame.y + (frame.height - line->height()) / 2));
  panel->Add(line);
}

int UserOperateBox::Fitting(int buttons) const {
  const bool black = users_.IsBlack(nowShowUID_), followed = users_.IsAttention(nowShowUID_);
  if (black || followed) buttons &= ~(BUTTON_ATTENTION | BUTTON_BLACK);
  if (black) buttons = (buttons & ~BUTTON_PERSON) | BUTTON_BLACK_CANCEL;
  if (followed) buttons |= BUTTON_ATTENTION_CANCEL;
  return buttons;
}

// From the right edge, the last one first.
void UserOperateBox::AddButtons(int buttons) {
  constexpr const char *kYellow = "Cbtn_y_149", *kYellowDown = "Cbtn_y_p_149";
  static constexpr Look kLooks[] = {
      {BUTTON_BLACK_SET, kYellow, kYellowDown, "CsetUser"},
      {BUTTON_BLACK_CANCEL, kYellow, kYellowDown, "Ccancel_unopen"},
      {BUTTON_ATTENTION_CANCEL, kYellow, kYellowDown, "Ccancel_attention"},
      {BUTTON_BLACK, "Cbtn_r_149", "Cbtn_r_p_149", "Cmark_heng"},
      {BUTTON_ATTENTION, kYellow, kYellowDown, "CText_attention"},
      {BUTTON_PERSON, kYellow, kYellowDown, "CText_chat"},
      {BUTTON_MAIL, "Cbtn_g", "Cbtn_g_p", "CText_email"},
  };
  double x = panel->at(0)->width() - kRight;
  for (const Look& look : kLooks) {
    if (!(buttons & look.button)) continue;
    const bool corner = look.button == BUTTON_BLACK;
    const auto button = MakeRef<ui::SLFlashButton>(game.ground.library);
    const double size = corner ? kBlock.width : kSize;
    button->name = std::to_string(look.button);
    button->Init(look.up, look.down);
    button->SetUpSize(size, size);
    button->SetDownSize(size, size);
    if (corner) {
      button->AddDisplay(look.label, 7, 3);
      button->SetPosition(kBlock.x, kBlock.y);
    } else {
      button->AddDisplay(look.label);
      button->SetPosition(x - kSize, kRowTop);
      x -= kSize + kBetween;
    }
    button->Listen(platform::draw2d::event::kClick,
                   {this, [this, which = look.button](base::Event&) { Press(which); }});
    panel->Add(button);
  }
}

// ---- His head

void UserOperateBox::LookUpHead() {
  const auto take = [this](int code, const Value& players) {
    const auto picture = players[nowShowUID_]["headBmd"].hostAs<platform::draw2d::Bitmap>();
    if (code == core::PlayerLookup::CODE_SUCCESS && picture) ShowHead(Texture::Make(picture));
  };
  constexpr int kHeads = 1;
  game.players.GetUsrHeadOrNickName({nowShowUID_}, {this, take}, kHeads);
}

// In the hole of its frame. The heads stand a little low in their pictures.
void UserOperateBox::ShowHead(const Ref<Texture>& picture) {
  constexpr double kHole = 58, kWide = 152, kLow = 8;
  const auto head = MakeRef<Image>(picture);
  const double scale = kWide / std::min(head->width(), head->height());
  const double x = head->width() / 2, y = head->height() / 2 + kLow / scale;
  const auto hole = MakeRef<platform::draw2d::Shape>();
  hole->BeginFill(0xFFFFFF).Circle({x, y}, kHole / scale).EndFill();
  head->SetMask(hole);
  head->SetScale(scale);
  head->SetPosition(kHead.x + kHead.width / 2 - x * scale, kHead.y + kHead.height / 2 - y * scale);
  panel->Add(head);
}

// ---- What the buttons do

void UserOperateBox::Press(int button) {
  const Ref<UserOperateBox> keep(this);  // some lead to another screen
  // Both lists may have changed since the card was shown.
  const bool black = users_.IsBlack(nowShowUID_), followed = users_.IsAttention(nowShowUID_);
  const auto proxy = GetProxy<ProxyChatRoom>();
  switch (button) {
    case BUTTON_MAIL:
      break;
    case BUTTON_PERSON:
      talk();
      break;
    case BUTTON_ATTENTION:
      black ? AddMsg(game.configuration.text("chatroom", "attentionBlack"))
            : proxy->Attention(nowShowUID_, ProxyChatRoom::kAdd);
      break;
    case BUTTON_BLACK:
      followed ? AddMsg(game.configuration.text("chatroom", "blackAttention"))
               : proxy->AskToBlock(nowShowUID_, nowShowName_);
      break;
    case BUTTON_ATTENTION_CANCEL:
      proxy->Attention(nowShowUID_, ProxyChatRoom::kRemove);
      break;
    case BUTTON_BLACK_CANCEL:
      proxy->BlackList(nowShowUID_, ProxyChatRoom::kRemove);
      break;
    case BUTTON_BLACK_SET: {
      constexpr int kOwnPage = 1;
      auto& settings = GetStateItem<core::StateSet>();
      settings.type = kOwnPage;
      settings.closeToOpenModule = core::STATE_CHARROOM;
      SetState(core::STATE_GAMESET);
      break;
    }
  }
  done();
  if (button == BUTTON_MAIL) writeMail();
}

}  // namespace social
