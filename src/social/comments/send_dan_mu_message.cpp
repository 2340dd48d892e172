#include "social/comments/send_dan_mu_message.h"

#include <fmt/format.h>

#include "core/game_manager.h"
#include "core/player/player.h"
#include "world/fight_order.h"
#include "world/objects/master.h"
#include "world/world.h"

namespace social {

using base::Value;
using protocol::Goods;

namespace {

constexpr int kDiamonds = 1, kGold = 98, kBigFont = 43;

constexpr struct {
  const char *button, *mark, *colour;
} kColours[] = {
    {"TC_WHITE", "TC_WHITEX", "0xffffff"},   {"TC_Y", "TC_YX", "0xffff00"},
    {"TC_G", "TC_GX", "0x008000"},           {"TC_BLUE", "TC_BLUEX", "0x0000ff"},
    {"TC_PURPLE", "TC_PURPLEX", "0x800080"}, {"TC_R", "TC_RX", "0xff0000"},
    {"TC_GARY", "TC_GARYX", "0x808080"},     {"TC_BLACK", "TC_BLACKX", "0x000000"},
};

}  // namespace

sendDanMuMessage::sendDanMuMessage(ui::SLUIMaker& maker, const world::World& world,
                                   const world::FightOrder& order)
    : Dialog(maker, "res/cfg/uiConfig_sendDanMuMessage.cfg"),
      world_(world),
      gameId_(order.level),
      nickname_(order.brief.playerName) {
  tapBeside = {this, [this] { clickCallback(nullptr); }};
}

void sendDanMuMessage::OnBuilt() {
  Set("zuanshinum", "text", kDiamonds);
  Set("jinbinum", "text", kGold);
}

void sendDanMuMessage::OnClick(std::string_view key) {
  if (key == "quxiao") return clickCallback(nullptr);
  if (key == "queding") return Send();
  if (key == "jizhu") return SwitchSize();
  if (key == "tc") return OpenColours(!isDoChangeColor_);
  for (std::size_t i = 0; i < std::size(kColours); ++i) {
    if (key == kColours[i].button) ChooseColour(i);
  }
}

// The tap that closes the message is none beside this panel.
void sendDanMuMessage::Tell(const std::string& text) {
  maker_.SetClickCallState(moduleName(), false);
  maker_.game.AddMsg(
      {.info = text, .title = "消息", .callBackFun = {this, [this](const core::MsgAnswer&) {
                                                        if (!isOpen()) return;
                                                        maker_.SetClickCallState(moduleName(),
                                                                                 true);
                                                      }}});
}

void sendDanMuMessage::Send() {
  const std::string text = TextOf("tcMessage");
  if (text.empty()) return Tell("请输入吐槽内容");
  const core::Player& player = maker_.game.player;
  if (isDisplay_ && player.Owns(Goods::Diamonds) < kDiamonds) return Tell("您的钻石不足");
  if (!isDisplay_ && player.Owns(Goods::Gold) < kGold) return Tell("您的金币不足");
  Value comment = Value::Record({{"text", fmt::format("{} : {}", nickname_, text)},
                                 {"level", gameId_},
                                 {"size", isDisplay_ ? 1 : 0}});
  if (isDisplay_) comment.Set("fontSize", kBigFont);
  if (!color_.empty()) comment.Set("color", color_);
  const auto hero = world_.master.Lock();
  comment.Set("masterPosX", hero ? static_cast<int>(hero->x()) : 0);
  comment.Set("masterPosY", hero ? static_cast<int>(hero->y()) : 0);
  comment.Set("masterPosZ", hero ? static_cast<int>(hero->z()) : 0);
  clickCallback(comment);
}

void sendDanMuMessage::SwitchSize() {
  isDisplay_ = !isDisplay_;
  for (const char* key : {"duihao", "zunshi", "zuanshinum"}) Set(key, "visible", isDisplay_);
  for (const char* key : {"jinbi", "jinbinum"}) Set(key, "visible", !isDisplay_);
}

// The chosen one stays in sight.
void sendDanMuMessage::OpenColours(bool open) {
  isDoChangeColor_ = open;
  Set("colorBackAll", "visible", open);
  Set("tip", "visible", !open && color_.empty());
  Set("colorBack", "visible", !open && !color_.empty());
  for (const auto& [button, mark, colour] : kColours) {
    Set(button, "visible", open || color_ == colour);
    Set(mark, "visible", color_ == colour);
  }
}

void sendDanMuMessage::ChooseColour(std::size_t chosen) {
  constexpr int kFirst = 222, kApart = 86;  // its plate
  color_ = kColours[chosen].colour;
  Set("colorBack", "x", kFirst + kApart * int(chosen));
  OpenColours(false);
}

}  // namespace social
