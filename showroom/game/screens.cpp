// The core at work: three placeholder screens, what lies above them, the back key, signed calls to
// a game server inside this page, and every notice that comes of it.
//
//   showroom screens                                      buttons, their keys, and Escape
//   showroom screens map message --picture message.png    presses buttons first
#include <fmt/format.h>

#include "base/codec/json.h"
#include "base/text/text.h"
#include "core/actions/back_key.h"
#include "core/ground.h"
#include "core/ground_options.h"
#include "core/names.h"
#include "core/server/game_server.h"
#include "device/device.h"
#include "device/system/native_application_manager.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/image.h"
#include "platform/draw2d/tree/shape.h"
#include "platform/draw2d/tree/touch.h"
#include "platform/media/mixer.h"
#include "protocol/request.h"
#include "showroom/game/guest.h"
#include "showroom/game/placeholders.h"
#include "showroom/sheet.h"
#include "tests/support/temporary.h"

namespace showroom {
namespace {

using namespace core;
using namespace platform::draw2d;
using base::Value;

constexpr std::uint32_t kInk = 0x141B2D, kNavy = 0x1B2947, kCream = 0xFFF3DC;
constexpr Rect kGame{16, 16, 800, 450}, kNotices{832, 8, 296, 616};

// The notices that are listed, each with the colour of its mark.
constexpr struct {
  Text module, name;
  std::uint32_t colour;
} kHeard[] = {
    {ModuleConfige::shell, ConstShell::changeState, 0x2BC4B6},
    {ModuleConfige::shell, ConstShell::cmdAct, 0x86B4E8},
    {ModuleConfige::shell, ConstShell::cmdData, 0x6CC644},
    {ModuleConfige::shell, ConstShell::cmdReturnAct, 0xF2545B},
    {ModuleConfige::msgbox, ConstMsgBox::cmdMsg, 0xFFB545},
    {ModuleConfige::msgbox, ConstMsgBox::closeCurMsg, 0xFFB545},
};

// The newest stands on top.
class NoticeList : public Container {
 public:
  void Tell(const std::string& name, const std::string& text, std::uint32_t colour) {
    constexpr int kRows = 10;
    constexpr double kRow = 54;
    const auto row = MakeRef<Container>();
    const auto mark = MakeRef<Shape>();
    mark->BeginFill(colour).RoundRect({0, 4, 6, kRow - 12}, 6).EndFill();
    row->Add(mark);
    row->Add(Line(name, 2, {.size = 16, .colour = colour, .bold = true}));
    row->Add(Line(text, 23, {.size = 15, .colour = kCream}));
    // The newest goes in at 0, so with ten rows already there the oldest becomes number 10 and is
    // dropped. That loop ends only because Dispose() takes the row out of the count.
    AddAt(row, 0);
    while (count() > kRows) at(kRows)->Dispose();
    for (int i = 0; i < count(); ++i) at(i)->SetY(kRow * i);
  }

 private:
  // One line of fixed size, starting at 14 to clear the mark, which is 6 wide. Without wrapping, a
  // long text runs on and the clip cuts it off at 242.
  static Ref<TextField> Line(const std::string& text, double y, const TextFormat& format) {
    constexpr double kWidth = 242, kHeight = 22;
    const auto line = MakeRef<TextField>(kWidth, kHeight);
    line->SetDefaultFormat(format);
    line->SetText(text);
    line->SetAlign(HAlign::Left);
    line->SetWordWrap(false);
    line->SetPosition(14, y);
    line->SetClip(Rect{0, 0, kWidth, kHeight});
    return line;
  }
};

// Hosts a game core of its own inside a page of the showroom. A click, a digit key and a word on
// the command line all run the same member function from kButtons, and the listed notices that
// follow come back through Listen() to the list on the right.
class Screens : public Sheet {
 public:
  explicit Screens(platform::app::Application& app)
      : Sheet(app, platform::app::PointerStep::ClassicNodes),
        app_(app),
        ground_(app, {.places = places_, .sound = platform::media::Mixer::Output::Clock}),
        game_(ground_),
        guest_(game_, folder_.path("server")) {
    // The order counts: the listeners go in before the modules bring their commands, so that a
    // notice is listed before it is answered. The modules must be there before the first state is
    // set, and the words are pressed last, once the hub has been asked for.
    FrameGame();
    AddButtons();
    Listen();
    AddPlaceholders(game_);
    guest_.SignIn();
    game_.SetState(STATE_HOUSE);
    for (const std::string& word : app.device.facts.arguments) Press(word);
  }

 private:
  struct Button {
    const char *name, *plate;
    void (Screens::*press)();
  };
  static const Button kButtons[8];

  void Hub() { game_.SetState(STATE_HOUSE); }
  void Map() { game_.SetState(STATE_MAP); }
  void Bag() { game_.SetState(STAGE_BAG); }
  void Back() { app_.lifecycle.Back(); }
  void Message() { game_.AddMsg("灯还亮着，回来就好。"); }
  void Busy() {
    game_.loadingTip.isShow() ? game_.HideLoadTip() : game_.ShowLoadTip("正在加载，请稍候...");
  }
  // The reply changes the player's record.
  void Save() {
    // step_ counts up, so each press writes a key of its own: guideRemember.step1, then
    // guideRemember.step2.
    Call(Request::SAVE_RECORD_VALUE,
         Value::Record(
             {{"vi", 0}, {"vk", fmt::format("guideRemember.step{}", ++step_)}, {"vv", 1}}));
  }
  // The reply orders the client to sign in again.
  void Relogin() {
    // The false session lasts for this one call and the true one is put back at once, so the
    // request has to take it up before CallCB() returns.
    const std::string session = std::exchange(game_.session.session, "expired");
    Call(Request::HEARTBEAT, Value::Record());
    game_.session.session = session;
  }

  void Call(Request request, const Value& payload) {
    // Set before the call, because the result clears it and could otherwise come first and be
    // overwritten.
    waiting_ = true;
    game_.server.CallCB(request, payload);
  }

  // By its word on the command line.
  void Press(std::string_view name) {
    // An unknown word presses nothing. Buttons that call no server leave waiting_ false, so the
    // condition of the wait below already holds.
    for (const Button& button : kButtons) {
      if (name == button.name) (this->*button.press)();
    }
    guest_.Await([this] { return !waiting_; });
  }

  void Listen() {
    for (const auto& [module, name, colour] : kHeard) {  // before those who answer
      const std::string title = fmt::format("{} {}", module, name);
      // The listener is registered under module and name joined without a space; the title with
      // the space is just for the list.
      game_.notice.addEventListener(
          fmt::format("{}{}", module, name),
          {this, [this, title, colour](NoticeEvent& event) { Note(title, colour, event.body); }});
    }
    // Any result ends the wait, whatever its flag says.
    game_.slots.panels.CallCBResult = [this](bool) { waiting_ = false; };
    game_.slots.channel.exit = [this] { AskToLeave(); };
    ground_.device.life.AddFun({this, [this](base::Event& event) {
                                  if (event.type == "Keyboard_Back") game_.backKey.Exit(true);
                                }});
    scope.Own(app_.keys.Listen({this, [this](platform::app::KeyEvent& event) {
                                  // '1' gives 0 and '8' gives 7, the same order as the buttons;
                                  // releases and other keys are left alone.
                                  const int place = event.code - '1';
                                  if (!event.down || place < 0 || place >= 8) return;
                                  (this->*kButtons[place].press)();
                                }}));
  }
  void AskToLeave() {
    // Stays set as long as the question is open. The callback clears it for any answer, also for
    // the -1 that the message box gives when it is closed from outside; only 0, the first button,
    // leaves the program.
    game_.session.isExiting = true;
    game_.AddMsg({.info = "要离开安全屋吗？",
                  .btns = {{"确定", "取消"}},
                  .callBackFun = {this, [this](const MsgAnswer& answer) {
                                    game_.session.isExiting = false;
                                    if (answer.button == 0) app_.lifecycle.Exit();
                                  }}});
  }

  void Card(const Rect& area, std::uint32_t rgb, double corner) {
    constexpr double kLine = 4;
    const auto card = MakeRef<Shape>();
    // The ink shape has the full size and the coloured one lies 4 inside it, which leaves a
    // border.
    card->BeginFill(kInk).RoundRect({0, 0, area.width, area.height}, corner + 2 * kLine).EndFill();
    card->BeginFill(rgb)
        .RoundRect({kLine, kLine, area.width - 2 * kLine, area.height - 2 * kLine}, corner)
        .EndFill();
    Add(card, area.x, area.y);
  }

  // The game's layers, made smaller.
  void FrameGame() {
    Card({kGame.x - 8, kGame.y - 8, kGame.width + 16, kGame.height + 16}, 0x5A6C92, 16);
    const auto place = [this](Container& layer, double width, double height) {
      // The layers do not get the paper's scale by themselves, so it is worked in here. At paper
      // scale 1 the layer of 1136 by 640 gets 800 / 1136, about 0.704, and 450 / 640, about 0.703.
      // The clip is given in the layer's own units, from before the scaling.
      layer.SetPosition(kGame.x * paper->scaleX(), kGame.y * paper->scaleY());
      layer.SetScaleX(kGame.width * paper->scaleX() / width);
      layer.SetScaleY(kGame.height * paper->scaleY() / height);
      layer.SetClip(Rect{0, 0, width, height});
    };
    place(*game_.layers.uiCtn, 1136, 640);
    place(*ground_.device.layers.topCtn, stage->width(), stage->height());  // of the busy sign
  }

  void AddButtons() {
    const auto common = OpenAtlas(ground_.files, "res/ui/common");
    for (int i = 0; i < 8; ++i) {
      // Four to a row: i = 5 stands second in the second row, at x 214 and y 556.
      const double x = kGame.x - 8 + 206 * (i % 4), y = 484 + 72 * (i / 4);
      const auto plate = MakeRef<Image>(common->Get(kButtons[i].plate));
      plate->SetWidth(196);
      plate->SetHeight(66);
      plate->Listen(event::kClick,
                    {this, [this, i](base::Event&) { (this->*kButtons[i].press)(); }});
      Add(plate, x, y);
      const auto label = MakeRef<TextField>(196, 58, "", "", 24, kCream, true);
      label->SetHtml(fmt::format("{} <font size='15'>{}</font>", kButtons[i].name, i + 1));
      label->SetEffects({Glow{kInk, 1, 4, 4, 20}});
      // Taps go through to the plate, which has the listener.
      label->touchable = false;
      Add(label, x, y);
    }
    Card(kNotices, kNavy, 16);
    Title(kNotices.x + 20, kNotices.y + 14, "Notices");
    Add(notices_, kNotices.x + 16, kNotices.y + 54);
  }

  void Note(const std::string& name, std::uint32_t colour, const Value& body) {
    // A number as body is taken for a change of state; the text then comes from the facade, not
    // from the number.
    notices_->Tell(name, body.isNumber() ? StateText() : TextOf(body), colour);
  }
  static std::string TextOf(const Value& body) {
    if (body.isNothing()) return "";
    if (const auto message = body["msgItem"].hostAs<MsgItem>()) return message->info;
    // If there is an updataArr, it alone is written. The quotes are dropped to save room, so
    // {"a":1} becomes {a:1}, and what cannot be written as JSON gives an empty text.
    const auto json = base::WriteJson(body.has("updataArr") ? body["updataArr"] : body);
    return base::ReplaceAll(json.value_or(""), "\"", "");
  }
  // "16 map + msgbox"
  std::string StateText() const {
    const int state = game_.facade.curState();
    std::string text = std::to_string(state);
    // Each row whose default state matches adds its name, so there may be several or none.
    for (const ModuleRow& row : ModuleConfige::MODULE_MAP()) {
      if (row.defaultState == state) text += " " + row.name;
    }
    for (const std::string& name : game_.facade.curBaseUiList()) text += " + " + name;
    return text;
  }

  platform::app::Application& app_;
  // From here to the guest each member is built from earlier ones, so their order must stay. They
  // are destroyed in reverse, and the folder outlives the ground and the game that use it.
  const Temporary folder_;  // the game's own player stays as he is
  const platform::storage::Files::Places places_{
      .application = platform::storage::Files::UsualPlaces().application,
      .storage = folder_.path("player")};
  Ground ground_;
  GameManager game_;
  Guest guest_;
  const Ref<NoticeList> notices_ = MakeRef<NoticeList>();
  bool waiting_ = false;  // for the server
  int step_ = 0;
};

// The order here also sets the place on the page and the digit key: "busy" is sixth, so it answers
// to 6.
constexpr Screens::Button Screens::kButtons[8] = {
    {"hub", "CPublic_btn_blue", &Screens::Hub},
    {"map", "CPublic_btn_blue", &Screens::Map},
    {"bag", "CPublic_btn_blue", &Screens::Bag},
    {"back", "CPublic_btn_gray", &Screens::Back},
    {"message", "CPublic_btn_green", &Screens::Message},
    {"busy", "CPublic_btn_green", &Screens::Busy},
    {"save", "CPublic_btn_red", &Screens::Save},
    {"relogin", "CPublic_btn_red", &Screens::Relogin},
};

const Page page("screens", "Placeholder screens on the whole core, with a game server",
                [](platform::app::Application& app) { return MakeRef<Screens>(app); });

}  // namespace
}  // namespace showroom
