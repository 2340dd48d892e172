#include "hud/overlays/revive.h"

#include <fmt/format.h>

#include <limits>

#include "common/rules/activity_rules.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "core/player/player.h"
#include "platform/app/application.h"
#include "ui/modules/modules.h"

namespace hud {

using base::Value;

namespace {

constexpr char kCoin[] = "prop535";
constexpr int kSecond = 30;              // frames
constexpr int kPatience = 20 * kSecond;  // for an offer that doesn't come

// Whoever strikes on while he falls has not answered: before a tap that counts comes a pause, or
// the offer has stood long enough to be read.
constexpr int kPause = kSecond / 2, kRead = 2 * kSecond;

}  // namespace

Revive::Revive(ui::SLUIMaker& maker, const world::Revival& terms, base::Callback<Answer> callBack)
    : Dialog(maker, "res/cfg/configRevive.cfg"),
      terms_(terms),
      callBack_(std::move(callBack)),
      relifeNum_(terms.times) {}

void Revive::ShowUI() {
  if (isOffered_) return;
  isOffered_ = true;
  if (relifeNum_ == 0 && !terms_.isFree) return Tell(Answer::Die);
  timeNum_ = terms_.seconds;
  frame_ = 0;
  auto& app = maker_.game.ground.app;
  offer_.Own(app.time.frames.EveryFrame({this, &Revive::OnFrame}));
  offer_.Own(app.pointers.Listen(platform::app::PointerStep::First, {this, &Revive::OnFinger}));
  if (!isBuilt_) return Load();
  Offer();
  if (isOffered_ && !isHeld_) Show();
}

void Revive::HideUI() {
  isOffered_ = false;
  offer_.Clear();
  if (isBuilt_) Hide();
}

void Revive::Hold(bool held) {
  if (std::exchange(isHeld_, held) == held || !isOffered_ || !isBuilt_) return;
  if (held) return Hide();
  appeared_ = pressed_ = frame_;  // it is to be read anew
  Show();
}

void Revive::Tell(Answer answer) {
  if (!std::exchange(isOffered_, false)) return;
  offer_.Clear();
  callBack_(answer);
}

// ---- What he owns, and the offer itself

void Revive::Load() {
  if (isOpen()) return;
  const core::Player& player = maker_.game.player;
  userMoney_ = player.Owns(protocol::Goods::Diamonds);
  propNum_ = player.items.Count(kCoin);
  Open();
}

void Revive::OnBuilt() {
  isBuilt_ = true;  // and about to be shown
  if (isOffered_) Offer();
  if (!isOffered_ || isHeld_) Hide();
}

int Revive::cost() const {
  return std::max(common::EntryByLevel(terms_.costs, saveTime_).intOr(1), 1);
}

std::optional<int> Revive::price(int coins) const {
  const double each = maker_.game.tables.item(kCoin)["buyPrice"].toNumber();
  if (!(each >= 0)) return std::nullopt;
  return static_cast<int>(std::min(coins * each, double(std::numeric_limits<int>::max())));
}

void Revive::Offer() {
  appeared_ = pressed_ = frame_;
  const int coins = cost();
  const std::optional<int> diamonds = price(coins);
  const bool hasCoins = propNum_ >= coins, canPay = relifeNum_ != 0 && (hasCoins || diamonds);
  if (!terms_.isFree && !hasCoins && (!diamonds || userMoney_ < *diamonds))
    return Tell(Answer::Die);
  const auto show = [this](std::initializer_list<const char*> keys, bool on) {
    for (const char* key : keys) Set(key, "visible", on);
  };
  show({"coin", "num"}, canPay && hasCoins);
  show({"zuanshi", "cost"}, canPay && !hasCoins);
  show({"cancel", "cancelText"}, !terms_.isFree);
  show({"relifeTip"}, terms_.isFree);
  Set("num", "text", std::to_string(propNum_));
  Set("cost", "text", std::to_string(diamonds.value_or(0)));
  const bool costsDiamonds = !hasCoins && diamonds;
  Set("info", "text",
      fmt::format("{}{}，即刻满血继续战斗！", costsDiamonds ? *diamonds : coins,
                  costsDiamonds ? "钻石" : "复活币"));
  Set("time", "text", std::to_string(timeNum_));
  if (!hasCoins) {
    constexpr int kAbovePrice = 355;
    Set("sureText", "y", kAbovePrice);
    if (terms_.isFree) Set("sureText", "className", "removeCD");
  }
  if (!canPay) {
    Set("sure", "event", 0);
    for (const char* state : {"upState", "downState"}) Set("sure", state, "btn_noneffect_120");
  }
}

// ---- The heart counts

void Revive::OnFrame() {
  if (isHeld_) return;
  ++frame_;
  if (!isBuilt_) {
    const bool failed = isOpen() && !maker_.modules.Find(moduleName());
    if (failed) Close();  // so that the next death tries again
    if (failed || frame_ >= kPatience) Tell(Answer::Die);
    return;
  }
  if (frame_ % kSecond != 0) return;
  if (--timeNum_ > 0) return Set("time", "text", std::to_string(timeNum_));
  if (!terms_.isFree) return Tell(Answer::Die);
  ++saveTime_;
  Tell(Answer::Relife);
}

void Revive::OnFinger(platform::app::PointerEvent& event) {
  if (event.phase != platform::app::PointerPhase::Began) return;
  isMeant_ = frame_ - std::exchange(pressed_, frame_) >= kPause || frame_ - appeared_ >= kRead;
}

void Revive::OnClick(std::string_view key) {
  if (!isMeant_ || isHeld_) return;
  if (key == "cancel") Tell(Answer::Die);
  if (key != "sure" || !isOffered_) return;
  Pay();
  Tell(Answer::PaidRelife);
}

// What the server will take: coins, or all of it in diamonds.
void Revive::Pay() {
  const int coins = cost();
  propNum_ >= coins ? propNum_ -= coins : userMoney_ -= price(coins).value_or(0);
  ++saveTime_;
  if (relifeNum_ > 0) --relifeNum_;
}

}  // namespace hud
