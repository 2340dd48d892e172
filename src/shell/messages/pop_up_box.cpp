#include "shell/messages/pop_up_box.h"

#include "base/codec/codec.h"
#include "base/text/text.h"
#include "core/game_manager.h"
#include "core/ground.h"

namespace shell {

using base::Value;

namespace {

constexpr const char* kHeads[] = {"tipPic1", "tipPic2"};
constexpr double kHeadStays = 900'000;  // ms until another one may come
constexpr char kBeside[] = "closePopUpBox";
constexpr std::uint32_t kCream = 0xFFF3DC, kInk = 0x141B2D;

// "caption|rest"
std::pair<std::string, std::string> Halves(const std::string& text) {
  const auto end = std::min(text.find('|'), text.size());
  return {text.substr(0, end), text.substr(std::min(end + 1, text.size()))};
}

Value Format(int size, std::uint32_t colour) {
  return Value::List({Value::List({"size", size}), Value::List({"color", colour}),
                      Value::List({"bold", true})});
}

// Out of the middle of the stage, and back there.
Value Passage(bool shows, const Value& callback) {
  const double from = shows ? 0 : 1, to = 1 - from;
  const char* begin = shows ? "stageCenterx" : "centerx";
  const char* end = shows ? "centerx" : "stageCenterx";
  const char* beginY = shows ? "stageCentery" : "centery";
  const char* endY = shows ? "centery" : "stageCentery";
  Value tween = Value::Record({{"time", 0.5},
                               {"config", Value::List({Value::List({"alpha", from, to}),
                                                       Value::List({"scaleX", from, to}),
                                                       Value::List({"scaleY", from, to}),
                                                       Value::List({"x", begin, end}),
                                                       Value::List({"y", beginY, endY})})},
                               {"callback", callback}});
  if (shows) tween.Set("transition", "easeOutBack");
  return tween;
}

}  // namespace

void PopUpBox::Refresh(const core::Message& message,
                       base::Callback<const core::MsgAnswer&> callBack) {
  Clear();
  callback_ = std::move(callBack);
  shown_ = true;
  items_ = Value::List();
  AddItem({{"key", "msgbox"},
           {"type", "draw"},
           {"className", "back_warning_all"},
           {"x", 0},
           {"y", 215},
           {"width", 640},
           {"height", 300}});
  AddItem({{"key", "headPic"}, {"type", "add"}, {"x", -190}, {"y", -28}, {"width", 483}, {"height", 328}});
  AddTitle(message.title.empty() ? "消息" : message.title);
  const bool alone = !message.options && message.input.empty() && message.otherDisplay.isNothing() &&
                     message.info.find('\n') == std::string::npos;
  if (!message.info.empty()) AddInfo(message.info, alone ? Place::Centre : Place::Top);
  AddOptions(message.options.value_or(std::vector<std::string>()), message.defOption);
  if (!message.input.empty()) {
    AddInput(message.input, message.info.empty() ? Place::Top : Place::Centre);
  }
  AddButtons(message.btns.value_or(std::vector<std::string>{"确定"}));
  for (const Value& item : message.otherDisplay.items()) items_.Push(item);

  maker_.MakeSLUIByConfig(kModule, items_, {},
                          Value::Record({{"top", 1},
                                         {"stopEvent", 1},
                                         {"evtPow", 10000},
                                         {"backColor", 0x80000000u},
                                         {"baseX", 125},
                                         {"baseY", 14}}),
                          {this, &PopUpBox::OnTouch}, this);
  maker_.HideSLModuleUI(kModule);
  LoadHead(message.headId);
}

void PopUpBox::AddItem(std::initializer_list<std::pair<std::string_view, Value>> description) {
  items_.Push(Value::Record(description));
}

// A text may be the name of a picture, or its digest.
std::string PopUpBox::PictureOf(const std::string& text) const {
  if (maker_.atlas.IsTextureExist(text)) return text;
  const std::string digest = base::Md5Bytes(text);
  return maker_.atlas.IsTextureExist(digest) ? digest : "";
}

void PopUpBox::AddTitle(const std::string& title) {
  AddItem({{"key", "bubble"}, {"type", "draw"}, {"className", "bubble"}, {"x", 278}, {"y", 143}});
  if (const std::string picture = PictureOf(title); !picture.empty()) {
    return AddItem({{"key", "titleTexture"},
                    {"type", "add"},
                    {"className", picture},
                    {"x", "@bubble.center@"},
                    {"y", 148},
                    {"event", 0}});
  }
  AddItem({{"key", "title"},
           {"type", "dytext"},
           {"x", "@bubble.center@"},
           {"y", 148},
           {"text", "<b>" + title + "</b>"},
           {"format", Format(28, kInk)}});
}

void PopUpBox::AddInfo(const std::string& info, Place place) {
  if (const std::string picture = PictureOf(info); !picture.empty()) {
    return AddItem({{"key", "infoImage"},
                    {"type", "add"},
                    {"className", picture},
                    {"x", "@msgbox.center@"},
                    {"y", "@msgbox.center@"}});
  }
  constexpr std::size_t kShort = 18;
  std::string text = info;
  if (place == Place::Centre) {
    text = Value(info).size() < kShort ? "<p align='center'><br><br>" + info + "</p>" : "<br>" + info;
  }
  const Value line = Value::Record({{"key", "infoText"},
                                    {"type", "dytext"},
                                    {"x", 0},
                                    {"y", 0},
                                    {"text", text},
                                    {"textWidth", 520},
                                    {"wordWrap", 1},
                                    {"multiline", 1},
                                    {"format", Format(25, kCream)}});
  AddItem({{"key", "infoScroll"},
           {"type", "child"},
           {"scroll", 1},
           {"event", 1},
           {"x", 70},
           {"y", 250},
           {"showW", 520},
           {"showH", 200},
           {"scrollType", 1},
           {"childCfgC", Value::List({line})}});
}

void PopUpBox::AddOptions(const std::vector<std::string>& options, int chosen) {
  optionLen_ = static_cast<int>(options.size());
  sltOption_ = chosen;
  for (int i = 0; i < optionLen_; ++i) {
    const auto [label, icon] = Halves(options[i]);
    const int x = optionLen_ == 3 ? 75 + 175 * i : 160 + 200 * i;
    const int letters = static_cast<int>(Value(label).size());
    const std::string number = std::to_string(i);
    AddItem({{"key", "optionUp" + number},
             {"type", "add"},
             {"className", "point_b_16"},
             {"upState", "point_b_16"},
             {"x", x},
             {"y", 345},
             {"clickSoundName", ""},
             {"event", 1},
             {"eventArea", Value::Record({{"x", x}, {"y", 315}, {"w", 130}, {"h", 60}})}});
    AddItem({{"key", "optionDown" + number},
             {"type", "add"},
             {"className", "point_r_16"},
             {"x", x},
             {"y", 345},
             {"clickSoundName", ""},
             {"visible", i == chosen}});
    AddItem({{"key", "optionText" + number},
             {"type", "dytext"},
             {"x", x + 30},
             {"y", 335},
             {"text", label},
             {"format", Format(25, kCream)}});
    if (icon.empty()) continue;
    AddItem({{"key", "optionSp" + number},
             {"type", "add"},
             {"className", icon},
             {"x", x + 40 + 25 * letters},
             {"y", 325},
             {"width", 54},
             {"height", 54}});
  }
}

void PopUpBox::AddInput(const std::string& input, Place place) {
  const auto [label, picture] = Halves(input);
  const bool centre = place == Place::Centre;
  if (!label.empty()) {
    AddItem({{"key", "inputNameBack"},
             {"type", "add"},
             {"className", "kuang_b_106"},
             {"x", 100},
             {"y", centre ? 325 : 260}});
    AddItem({{"key", "inputName"},
             {"type", "add"},
             {"className", picture},
             {"x", "@inputNameBack.center@"},
             {"y", "@inputNameBack.center@-10"}});
  }
  AddItem({{"key", "inputTextBack"},
           {"type", "add"},
           {"className", "kuang_fill_50"},
           {"x", 235},
           {"y", centre ? 310 : 240},
           {"width", 270},
           {"height", 70}});
  AddItem({{"key", "inputText"},
           {"type", "inputText"},
           {"x", "@inputTextBack.center@"},
           {"y", "@inputTextBack.center@"},
           {"width", 230},
           {"height", 35},
           {"format", Format(25, kInk)},
           {"inputChangeCall", "InputCallBack"}});
}

void PopUpBox::AddButtons(const std::vector<std::string>& captions) {
  struct Button {
    const char *key, *up, *down, *caption;
    int x, y, size, letters;
  };
  constexpr Button kButtons[] = {{"btn_y", "btn_r_120", "btn_r_p_120", "goOn", 462, 415, 149, 46},
                                 {"btn_r", "btn_y_119", "btn_y_p_119", "exit", 297, 430, 120, 38}};
  btnFlag_ = !captions.empty();
  for (std::size_t i = 0; i < std::min(captions.size(), std::size(kButtons)); ++i) {
    const Button& button = kButtons[i];
    const auto [caption, flag] = Halves(captions[i]);
    const bool enabled = flag.empty() || Value(flag).toInt() != 0;
    AddItem({{"key", button.key},
             {"type", "button"},
             {"x", button.x},
             {"y", button.y},
             {"backW", button.size},
             {"backH", button.size},
             {"upState", enabled ? button.up : "btn_noneffect_120"},
             {"downState", enabled ? button.down : "btn_noneffect_120"},
             {"shadowState", ""},
             {"clickSoundName", ""},
             {"event", enabled ? 1 : 0}});
    const std::string middle = "@" + std::string(button.key) + ".center@";
    if (const std::string picture = PictureOf(caption); !picture.empty()) {
      AddItem({{"key", "btnTexture" + std::to_string(i)},
               {"type", "add"},
               {"className", picture},
               {"x", middle},
               {"y", middle},
               {"event", 0}});
    } else {
      AddItem({{"key", button.caption},
               {"type", "dytext"},
               {"x", middle},
               {"y", middle},
               {"text", caption},
               {"format", Format(button.letters, kInk)}});
    }
  }
}

// ---- Coming and going

void PopUpBox::LoadHead(int headId) {
  core::GameManager& game = maker_.game;
  const double now = static_cast<double>(game.clock.GetTime());
  if (headIndex_ < 0 || saveTime_ + kHeadStays < now) {
    headIndex_ = game.ground.random.next() < 0.5 ? 0 : 1;
    saveTime_ = now;
  }
  const int head = headId == -1 ? headIndex_ : headId;
  if (head < 0 || head > 1) return Show(nullptr);
  scope_.Own(game.ground.files.ReadAsync(
      "res/nomalRes/msg/" + std::string(kHeads[head]) + ".atf", {this, &PopUpBox::Show}));
}

void PopUpBox::Show(base::Ref<base::Bytes> head) {
  if (!head) {
    maker_.ShowSLModuleUI(kModule);
    return ArmOutsideTap();
  }
  maker_.ResetAddItemTexture(kModule, "headPic", head, false);
  const base::Weak self(this);
  maker_.ShowSLModuleUI(kModule, Passage(true, Value::FunctionOf([self](auto) {
                                            if (const auto box = self.Lock()) box->ArmOutsideTap();
                                            return Value();
                                          })));
}

void PopUpBox::ArmOutsideTap() {
  constexpr int kFrames = 5;
  if (btnFlag_ || !shown_) return;
  const auto arm = [this] {
    const auto area = maker_.GetModuleArea(kModule);
    if (!area) return;
    const auto close = [this](const Value&) {
      callback_({.button = -1, .option = sltOption_, .input = inputStr_});
    };
    maker_.SetContainClickCall(*area, {this, close}, kBeside);
  };
  key_ = maker_.game.ground.delayCall.addFunFrame({this, arm}, 1, kFrames);
}

void PopUpBox::Clear() {
  scope_.Clear();
  maker_.game.ground.delayCall.dltFun(key_);
  maker_.RemoveClickCall(kBeside);
  if (shown_) maker_.ReleaseSLModuleUI(kModule);
  shown_ = btnFlag_ = false;
  sltOption_ = optionLen_ = 0;
  inputStr_.clear();
  callback_ = {};
}

void PopUpBox::Hide(const base::Callback<>& done) {
  if (!shown_) return done();
  callback_ = {};
  const device::DeviceManager& layers = maker_.game.ground.device.layers;
  for (const auto& stage : {layers.stelvo, layers.houseStelvo}) {
    closing_.Own(stage->LockTouches("message box"));
  }
  const base::Ref<PopUpBox> self(this);
  maker_.HideSLModuleUI(kModule, Passage(false, Value::FunctionOf([self, done](auto) {
                                           self->closing_.Clear();
                                           self->Clear();
                                           done();
                                           return Value();
                                         })));
}

// ---- Taps

void PopUpBox::OnTouch(const ui::ItemTouch& touch) {
  constexpr std::string_view kOption = "optionUp";
  if (touch.type != ui::SLMouseEvent::TYPE_CLICK) return;
  if (touch.key.starts_with(kOption)) return Choose(Value(touch.key.substr(kOption.size())).toInt());
  if (touch.key == "inputText") return;
  core::MsgAnswer answer{.button = -2, .option = sltOption_, .input = inputStr_};
  if (touch.key == "btn_y") answer.button = 0;
  if (touch.key == "btn_r") answer.button = 1;
  if (answer.button == -2) answer.key = std::string(touch.key);
  const auto callback = callback_;  // it may bring the next box
  callback(answer);
}

void PopUpBox::Choose(int option) {
  sltOption_ = option;
  for (int i = 0; i < optionLen_; ++i) {
    maker_.ResetItemShow(kModule, Value::Record({{"key", "optionDown" + std::to_string(i)},
                                                 {"visible", i == option}}));
  }
}

const base::PropertyTable& PopUpBox::properties() const {
  static const base::PropertyTable table = base::PropertyTable::Of<PopUpBox>("PopUpBox")
                                               .Method<&PopUpBox::InputCallBack>("InputCallBack",
                                                                                 base::kData);
  return table;
}

}  // namespace shell
