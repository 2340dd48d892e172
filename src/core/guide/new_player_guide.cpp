#include "core/guide/new_player_guide.h"

#include <algorithm>

#include "base/events/guarded.h"
#include "base/value/value_path.h"
#include "core/ground.h"
#include "core/mvc/facade.h"
#include "core/names.h"
#include "core/player/player.h"
#include "core/server/game_server.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "protocol/request.h"

namespace core {

using base::Value;

namespace {

constexpr int kAnyState = 0x7FFFFFFF;
constexpr int kTries = 5;

}  // namespace

NewPlayerGuide::NewPlayerGuide(GameManager& game)
    : game_(game),
      mask_(base::MakeRef<GuideMask>(game.ground.app, game.ground.device.layers,
                                     game.layers.guideCtn, game.ground.library)) {}

// ---- From beginning to end

void NewPlayerGuide::GuideStart() {
  constexpr int kAllParts = ~0;
  if (!game_.session.isLogin || shutDown_ || isGuide() || wait_ == Wait::Server) return;
  run_.Clear();
  run_.Own(game_.player.Listen(kAllParts, {this, &NewPlayerGuide::OnChange}));
  run_.Own(game_.facade.Listen(ModuleConfige::shell, ConstShell::changeState,
                               {this, &NewPlayerGuide::OnState}));
  const Value& guides = game_.tables["localPubinfo"]["guide_new"];
  if (guides_.isNone() && guides.isRecord()) guides_ = guides.Clone();
  Select();
}

void NewPlayerGuide::GuideRelease() {
  LeaveScreen();
  run_.Clear();
  mask_->Hide();
  curGuideKey_.clear();
  needShowMsg_.clear();
  wait_ = Wait::Nothing;
}

void NewPlayerGuide::GiveUp() {
  shutDown_ = true;
  GuideRelease();
}

// ---- Which guide

void NewPlayerGuide::Select() {
  const Player& player = game_.player;
  if (isGuide() || wait_ == Wait::Server || game_.facade.curState() == STATE_GAME) return;
  if (!player.account.data().isRecord()) return;
  wait_ = Wait::Nothing;
  for (const Value& name : guides_["order"].items()) {
    const std::string key = name.toText();
    Value guide = guides_[key];
    if (!guide.isRecord() || player.account.knowsGuide(key)) continue;
    if (player.Meets(guide["endDemand"])) return Save(key);
    wait_ = Wait::Record;
    if (!player.Meets(guide["startDemand"])) continue;
    guide.Set("index", 0);
    curGuideKey_ = key;
    tries_ = 0;
    return DoGuide();
  }
}

// ---- One step after another

Value NewPlayerGuide::step() const {
  const Value& guide = guides_[curGuideKey_];
  return guide["step"][guide["index"].toInt()];
}

void NewPlayerGuide::DoGuide() {
  if (!isGuide()) return;
  wait_ = Wait::Nothing;
  if (game_.player.Meets(guides_[curGuideKey_]["endDemand"])) return Save(curGuideKey_);
  Value step = this->step();
  if (!step.isRecord()) {
    wait_ = Wait::Record;  // until the end's demand is met
    return;
  }
  const int now = game_.facade.curState();
  if (game_.facade.hasBase() || now == STATE_GAME ||
      !(now & step["startState"].intOr(kAnyState))) {
    wait_ = Wait::State;
    return;
  }
  const int state = step["state"].toInt();
  const base::Ref<CState> record = game_.facade.GetStateItem(state);
  if (!record) return GiveUp();
  for (const auto& [name, value] : step["setState"].entries()) record->SetProperty(name, value);
  record->guideCfg = step;
  if (step["sound"].toBool()) game_.PlaySound(step["sound"].toText());
  if (step["list"].isRecord()) return Highlight(step, state);

  wait_ = Wait::Outcome;
  const auto told = [self = base::Weak<NewPlayerGuide>(this)](std::span<const Value> outcome) {
    const auto guide = self.Lock();
    if (!guide) return Value();
    guide->ClickResult(outcome.empty() ? "" : outcome[0].textOr(""),
                       outcome.size() < 2 || outcome[1].toBool());
    return Value();
  };
  step.Set("ClickResult", Value::FunctionOf(told));
}

// Where the player can't get on, be it that the screen only says a message, he is left alone until
// the next fight is over.
void NewPlayerGuide::Highlight(const Value& step, int state) {
  if (tries_++ == kTries) return GuideRelease();
  wait_ = Wait::Screen;
  mask_->Show({}, {});
  patience_.Cancel();
  if (step["isNoTimeoutId"].toInt() == 0) LosePatience();
  game_.facade.SetState(state, game_.facade.GetStateItem(state));
}

void NewPlayerGuide::LosePatience() {
  if (patience_.active()) return;
  const auto end = [this] {
    if (wait_ == Wait::Screen) GiveUp();
  };
  patience_ = run_.Own(game_.ground.app.time.timers.After(kPatienceMs, {this, end}));
}

// Under a veil without a place to tap nobody gets on.
bool NewPlayerGuide::HasPlace(const Value& targets) const {
  const auto screen = game_.ground.device.equipment.gameSize();
  return std::ranges::any_of(targets.items(), [&](const Value& target) {
    const Value& rect = target["rect"];
    const double x = rect["x"].toNumber(), y = rect["y"].toNumber();
    const double width = rect["width"].toNumber(), height = rect["height"].toNumber();
    return width > 0 && height > 0 && x < screen.width && y < screen.height && x + width > 0 &&
           y + height > 0;
  });
}

// The screen has measured its targets.
void NewPlayerGuide::ShowMask(const Value& measured) {
  if (wait_ != Wait::Screen) return;
  const Value step = this->step();
  if (measured.isRecord() && !measured.same(step)) base::path::Merge(step, measured);
  if (!HasPlace(step["list"])) return LosePatience();  // it may still come
  patience_.Cancel();
  wait_ = Wait::Player;
  mask_->Show(step["list"], {this, &NewPlayerGuide::OnGesture});
}

void NewPlayerGuide::OnGesture(const std::string& key) {
  if (wait_ != Wait::Player) return;
  mask_->Hide();
  wait_ = Wait::Outcome;
  const Value call = step()["clickCall"];
  if (call.function()) base::Guarded("action of the tutorial", [&] { call({key}); });
}

void NewPlayerGuide::ClickResult(const std::string& key, bool ok) {
  if (wait_ != Wait::Outcome || !isGuide()) return;
  if (ok) tries_ = 0;
  LeaveScreen();
  const Value step = this->step();
  const Value& target = step["list"][key];
  if (target.isRecord()) return GoOn(target[ok ? "nextIndex" : "errNextIndex"]);
  const Value result = step[ok ? "result1" : "result0"];
  if (!result.isRecord()) return GiveUp();  // the data does not say how it goes on
  if (const std::string message = result["msg"].textOr(""); !message.empty()) {
    if (game_.facade.curState() == STATE_GAME) {
      needShowMsg_ = message;
    } else {
      game_.AddMsg(message);
    }
  }
  GoOn(result["nextIndex"]);
}

// It would go on leading the player to what the step points at.
void NewPlayerGuide::LeaveScreen() {
  const auto record = game_.facade.GetStateItem(step()["state"].toInt());
  if (record) record->guideCfg = nullptr;
}

void NewPlayerGuide::GoOn(const Value& next) {
  const bool ends = step()["saveGuide"].toBool();
  Value guide = guides_[curGuideKey_];
  guide.Set("index", next.toInt());
  wait_ = Wait::Nothing;
  ends ? Save(curGuideKey_) : DoGuide();
}

// ---- The end of a guide, which the server remembers

void NewPlayerGuide::Save(std::string guide) {
  LeaveScreen();
  curGuideKey_.clear();
  wait_ = Wait::Server;
  // Whoever signs out meanwhile is not called any more.
  const auto again = [this, guide] {
    if (wait_ == Wait::Server) Save(guide);
  };
  const auto failed = [this, again] {
    if (wait_ == Wait::Server) {
      run_.Own(game_.ground.app.time.timers.After(kPatienceMs, {this, again}));
    }
  };
  const auto answered = [this, guide, failed](const Value& reply, const net::Request&) {
    if (wait_ != Wait::Server) return;
    game_.server.CarryOut(reply);
    if (!game_.player.account.knowsGuide(guide)) return failed();
    wait_ = Wait::Nothing;
    Select();
  };
  game_.server.CallCB(Request::SAVE_RECORD_VALUE,
                      Value::Record({{"vi", 0}, {"vk", "guideRemember." + guide}, {"vv", 1}}),
                      {this, answered},
                      {this, [failed](const std::string&, const net::Request&) { failed(); }}, false);
}

// ---- Notices

void NewPlayerGuide::OnChange() {
  if (wait_ != Wait::Record) return;
  wait_ = Wait::Nothing;
  isGuide() ? DoGuide() : Select();
}

void NewPlayerGuide::OnState(NoticeEvent&) {
  if (const std::string message = std::exchange(needShowMsg_, ""); !message.empty()) {
    game_.AddMsg(message);
  }
  if (wait_ == Wait::State) return DoGuide();
  if (wait_ != Wait::Screen && wait_ != Wait::Player) return;
  // The step has led to its screen; anything else puts it off.
  const bool there = game_.facade.curState() == step()["state"].toInt();
  if (there && !game_.facade.hasBase()) return;
  if (there && wait_ == Wait::Player) --tries_;  // news came between: he could have got on
  patience_.Cancel();
  mask_->Hide();
  DoGuide();
}

}  // namespace core
