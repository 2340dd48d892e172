/*
 * Builds a message as a module window, shows one at a time, and turns clicks, taps beside it and
 * Enter into an answer for the message's callback. Refresh builds the window out of sight and
 * LoadHead asks for the picture; OnHead brings it into view, with or without one. An answer
 * doesn't close the window: that takes Hide or the next Refresh. A message that comes during the
 * closing waits in next_ until OnHidden. shown_ numbers the windows, so late pictures and clicks
 * of a former one are passed over.
 */
#include "shell/messages/pop_up_box.h"

#include "base/codec/json.h"
#include "base/events/guarded.h"
#include "base/properties/properties_builder.h"
#include "base/text/text.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "core/player/server_clock.h"
#include "device/device.h"
#include "device/screen/device_manager.h"
#include "net/loads/cnet.h"
#include "platform/app/application.h"
#include "shell/messages/pop_up_items.h"
#include "ui/modules/modules.h"

namespace shell {

using base::Value;

namespace {

constexpr const char* kHeads[] = {"tipPic1", "tipPic2"};
constexpr std::int64_t kHeadMs = 15 * 60 * 1000;
constexpr char kTapBeside[] = "closePopUpBox";
constexpr int kAboveAll = 10'000;                      // whatever else waits for a tap beside it
constexpr ui::Rect kEverywhere{-1e6, -1e6, 2e6, 2e6};  // no tap is beside it
constexpr int kArmAfterFrames = 5;
constexpr double kLongestMs = 1000;  // that its closing takes, whatever becomes of its window
constexpr std::string_view kOption = "optionUp";

// Out of the middle of the stage, and back into it.
constexpr char kGrow[] = R"json({
  "time": 0.5, "transition": "easeOutBack", "noDelay": 1, "callback": "AddClickCall",
  "config": [["alpha", 0, 1], ["scaleX", 0, 1], ["scaleY", 0, 1],
             ["x", "stageCenterx", "now"], ["y", "stageCentery", "now"]]})json";
constexpr char kShrink[] = R"json({
  "time": 0.5, "callback": "OnHidden",
  "config": [["alpha", 1, 0], ["scaleX", 1, 0], ["scaleY", 1, 0],
             ["x", "now", "stageCenterx"], ["y", "now", "stageCentery"]]})json";

}  // namespace

// These names are how the animations reach the methods: "callback" in kGrow and kShrink must match
// the text here, not the name of the method.
const base::PropertyTable& PopUpBox::properties() const {
  static const base::PropertyTable table =
      base::PropertyTable::Of<PopUpBox>("PopUpBox")
          .Method<&PopUpBox::InputCallBack>("InputCallBack", base::kData)
          .Method<&PopUpBox::AwaitTapBeside>("AddClickCall", base::kData)
          .Method<&PopUpBox::OnHidden>("OnHidden", base::kData);
  return table;
}

// ---- Showing

void PopUpBox::Refresh(core::Message message) {
  // Only one message can wait; a later one takes its place.
  if (hiding_) {
    next_ = std::move(message);
    return;
  }
  Clear();
  message_ = std::move(message);
  // An answer given without choosing thus carries the default option.
  answer_ = {.option = message_->defOption};
  Build();
  LoadHead();
}

// What a server adds to a message may be nothing that can be built: the text shows all the same.
void PopUpBox::Build() {
  ++shown_;
  const auto make = [this] {
    Value settings = PopUpSettings();
    settings.Set("touchCallParam", shown_);
    maker_.MakeSLUIByConfig(kModule, PopUpItems(maker_, *message_), {}, settings,
                            {this, &PopUpBox::OnTouch}, this);
  };
  // The second try goes without the extra display and isn't guarded: if that fails too, the caller
  // gets the exception.
  if (!base::Guarded("message", make)) {
    message_->otherDisplay = {};
    make();
  }
  // Out of sight until the picture has come or failed. Meanwhile taps are already kept from the
  // windows below, though none can answer yet.
  maker_.HideSLModuleUI(kModule);
  HearTapsBeside(kEverywhere);
}

void PopUpBox::LoadHead() {
  core::GameManager& game = maker_.game;
  const std::int64_t now = game.clock.GetTime();
  int head = message_->headId;
  // -1 leaves the choice to the box, which keeps one head for a quarter of an hour while messages
  // follow each other. OnHidden forgets it. Other numbers outside the list mean no picture.
  if (head == -1) {
    if (!headIndex_ || saveTime_ + kHeadMs < now) {
      headIndex_ = game.ground.random.below(std::size(kHeads));
      saveTime_ = now;
    }
    head = *headIndex_;
  }
  if (head < 0 || head >= int(std::size(kHeads))) return OnHead(nullptr);
  const auto take = [this, shown = shown_](const Value& picture, const net::Request&) {
    if (shown == shown_) OnHead(picture.bytes());
  };
  const auto miss = [this, shown = shown_](const std::string&, const net::Request&) {
    if (shown == shown_) OnHead(nullptr);
  };
  game.ground.net.LoadBinary("res/nomalRes/msg/" + std::string(kHeads[head]) + ".atf", {this, take},
                             {this, miss});
}

void PopUpBox::OnHead(const base::Ref<base::Bytes>& picture) {
  // The picture may come when the message is already closing.
  if (!message_ || hiding_) return;
  if (picture) {
    maker_.ResetAddItemTexture(kModule, "headPic", picture, false);
    return maker_.ShowSLModuleUI(kModule, base::ParseJson(kGrow));
  }
  // Without a picture there is no growing, hence no "AddClickCall" at its end, and the taps are
  // awaited from here.
  maker_.ShowSLModuleUI(kModule);
  AwaitTapBeside();
}

void PopUpBox::AwaitTapBeside() {
  // A message with buttons is answered by them, so a tap beside it does nothing.
  if (!message_ || (message_->btns && !message_->btns->empty())) return;
  const auto arm = [this] {
    if (!OnlyTells(*message_)) {
      if (const auto area = maker_.GetModuleArea(kModule)) HearTapsBeside(*area);
    } else {  // a tap anywhere; the board hears its own, since a long text is dragged there
      HearTapsBeside(maker_.GetItemArea(kModule, "msgbox", -1, true));
      keys_ = maker_.game.ground.app.keys.Listen({this, &PopUpBox::OnKey}, kAboveAll);
    }
  };
  // `arm` reads message_ unasked. That holds because Clear cancels arming_ before it drops the
  // message.
  arming_ = maker_.game.ground.app.time.frames.AfterFrames(kArmAfterFrames, {this, arm});
}

// While a message shows, no window below it hears of them.
void PopUpBox::HearTapsBeside(const ui::Rect& area) {
  maker_.SetContainClickCall(area, {this, [this](const Value&) { Answer(-1); }}, kTapBeside, {},
                             true, kAboveAll);
}

// ---- Answers

void PopUpBox::OnTouch(const ui::ItemTouch& touch) {
  if (touch.type != ui::SLMouseEvent::TYPE_CLICK || !message_) return;
  if (touch.param.toInt() != shown_) return;  // the same tap has closed the message before
  if (OnlyTells(*message_)) return Answer(-1);
  const bool options = message_->options && !message_->options->empty();
  if (const auto at = touch.key.find(kOption); options && at != touch.key.npos) {
    // The digit after the name is the option: "optionUp2" gives 2. One digit is read, so options
    // run from 0 to 9.
    return Choose(base::DigitOf(touch.key[at + kOption.size()]));
  }
  // A click into the text field is for typing, not an answer.
  if (touch.key == "inputText") return;
  if (touch.key == "btn_y") return Answer(0);
  if (touch.key == "btn_r") return Answer(1);
  if (touch.key == "btn_close") return Answer(-1);
  // Anything else that is clicked is reported by its key with -2, for which MsgBox leaves the
  // message open.
  answer_.key = touch.key;
  Answer(-2);
}

void PopUpBox::OnKey(platform::app::KeyEvent& event) {
  if (!event.down || event.code != platform::app::key::kEnter) return;
  event.Stop();
  Answer(-1);
}

void PopUpBox::Choose(int option) {
  answer_.option = option;
  for (int i = 0; i < int(message_->options->size()); ++i) {
    maker_.ResetItemShow(kModule, Value::Record({{"key", "optionDown" + std::to_string(i)},
                                                 {"visible", i == option}}));
  }
}

void PopUpBox::Answer(int button) {
  if (!message_) return;
  answer_.button = button;
  const core::MsgAnswer answer = answer_;  // the callback may show the next message
  // Copied, because the callback may lead to Clear, which would destroy it with message_ while it
  // runs.
  const auto callBack = message_->callBackFun;
  callBack(answer);
}

// ---- Going

void PopUpBox::Clear() {
  arming_.Cancel();
  keys_.Cancel();
  maker_.RemoveClickCall(kTapBeside);
  maker_.ReleaseSLModuleUI(kModule);
  message_.reset();
}

void PopUpBox::Hide(base::Callback<> done) {
  if (!message_) return done();
  // A second call during the closing only changes who is told; the animation isn't started again.
  hidden_ = std::move(done);
  if (std::exchange(hiding_, true)) return;
  const device::DeviceManager& layers = maker_.game.ground.device.layers;
  for (const auto& stage : {layers.stelvo, layers.houseStelvo}) {
    if (stage) touches_.Own(stage->LockTouches("closing message"));
  }
  if (!maker_.modules.Find(kModule)) return OnHidden();
  // Shrinking takes half a second and ends in OnHidden by name. Should that not come, this timer
  // does the same after one second; whichever is later finds hiding_ false or has been cancelled.
  const auto longest =
      maker_.game.ground.app.time.timers.After(kLongestMs, {this, &PopUpBox::OnHidden});
  touches_.Own(longest);
  maker_.HideSLModuleUI(kModule, base::ParseJson(kShrink));
}

void PopUpBox::OnHidden() {
  if (!hiding_) return;
  Clear();
  headIndex_.reset();
  // Must fall before anyone is told, or a Refresh from there would put its message into next_
  // instead of showing it.
  hiding_ = false;
  touches_.Clear();
  std::exchange(hidden_, {})();
  // Whoever was told may have shown a message already; the waiting one then stays until the next
  // closing.
  if (next_ && !message_) Refresh(*std::exchange(next_, std::nullopt));
}

}  // namespace shell
