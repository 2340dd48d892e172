/*
 * Builds four simple screens out of pictures and registers them with the game's modules. Each
 * screen lays out its pictures in init() through the helpers of one base class, which find a
 * picture, place it and turn a tap into a change of state. The message box works differently: a
 * command stores the message in the state record and then shows the panel, which reads the record
 * and, on closing, empties it before calling back.
 */
#include "showroom/game/placeholders.h"

#include "core/ground.h"
#include "core/module_parts.h"
#include "core/patterns/base_command.h"
#include "core/patterns/base_ui.h"
#include "core/states/state_records.h"
#include "platform/draw2d/paint/symbol_library.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/image.h"
#include "platform/draw2d/tree/quad.h"
#include "platform/draw2d/tree/shape.h"
#include "platform/draw2d/tree/touch.h"
#include "showroom/sheet.h"

namespace showroom {
namespace {

using namespace core;
using namespace platform::draw2d;

constexpr std::uint32_t kInk = 0x141B2D, kSteel = 0x5A6C92, kCream = 0xFFF3DC;

// Where a picture stands: one of a sheet by "hub/jinbi", a symbol of the library by "CtipPic1", or
// a file.
struct Piece {
  std::string_view picture;
  double x, y, width = 0;  // 0: as it is
  double alpha = 1;
  int opens = 0;  // the screen that a tap leads to
};

class Placeholder : public BaseUi {
 public:
  explicit Placeholder(GameManager& game) : BaseUi(game) {}
  // The sheets in sheets_ are kept, so a screen that is built again does not open its atlases
  // anew.
  void release() override { DisposeAll(); }

 protected:
  Ref<Node> Put(const Piece& piece) {
    const auto node = Make(piece.picture);
    node->SetPosition(piece.x, piece.y);
    // One scale for both axes keeps the proportions: a picture 256 wide with width 128 gets 0.5,
    // and its height halves too.
    if (piece.width > 0) node->SetScale(piece.width / node->width());
    node->SetAlpha(piece.alpha);
    Add(node);
    // The state is copied, since the piece is often a temporary that is gone by the time of the
    // tap.
    if (piece.opens) OnTap(node, [this, state = piece.opens] { game.SetState(state); });
    return node;
  }
  void Put(std::initializer_list<Piece> pieces) {
    for (const Piece& piece : pieces) Put(piece);
  }
  void OnTap(const Ref<Node>& node, std::function<void()> call) {
    node->Listen(event::kClick, {this, [call](base::Event&) { call(); }});
  }

  // Darkens what lies below and keeps touches from it.
  void Cover() {
    // Has to come before the pictures of the screen; added later, it would darken them as well.
    const auto shade = MakeRef<Quad>(STAGEW(), STAGEH(), 0);
    shade->SetAlpha(0.5);
    Add(shade);
  }

  // Around a point; cream letters have an outline.
  void Write(std::string_view text, Point middle, double size, std::uint32_t colour = kCream) {
    // The field is 500 wide and three letter sizes high, centred on the point: size 26 around
    // (242, 54) gives 500 by 78 at (-8, 15). So wide a field would catch taps meant for the
    // pictures under it, hence touchable is off.
    const auto field = MakeRef<TextField>(500, size * 3, text, "", size, colour, true);
    if (colour == kCream) field->SetEffects({Glow{kInk, 1, 4, 4, 20}});
    field->SetPosition(middle.x - 250, middle.y - size * 1.5);
    field->touchable = false;
    Add(field);
  }

 private:
  // Tries the symbol library first, then a path under res/, then a sheet: "hub/jinbi" opens
  // res/ui/hub once and takes jinbi from it. A name without a slash has to be in the library, or
  // the whole name would stand for both sheet and picture.
  Ref<Node> Make(std::string_view name) {
    if (const auto symbol = game.ground.library.Make(name)) return symbol;
    const platform::storage::Files& files = game.ground.files;
    const auto slash = name.find('/');
    if (name.starts_with("res/")) return MakeRef<Image>(Texture::Decode(files.Read(name)));
    Ref<Atlas>& sheet = sheets_[std::string(name.substr(0, slash))];
    if (!sheet) sheet = OpenAtlas(files, "res/ui/" + std::string(name.substr(0, slash)));
    return MakeRef<Image>(sheet->Get(name.substr(slash + 1)));
  }

  std::map<std::string, Ref<Atlas>> sheets_;
};

class Hub : public Placeholder {
 public:
  using Placeholder::Placeholder;
  void init() override {
    Put({{"more/house_bg", 0, 0},
         {"res/nomalRes/atlas/0.png", 10, 10, 128},
         {"hub/jinbi", 160, 34},
         {"hub/zunshi", 300, 34},
         {"hub/xin2", 420, 34},
         {"hub/vipPic", 520, 18}});
    Write("5000", {242, 54}, 26);
    Write("100", {368, 54}, 26);
    Write("60", {480, 54}, 26);
    PutCard("ROLE_BTN", {442, 165, 167}, 0);
    PutCard("FUBEN_BTN", {782, 165, 167}, STATE_MAP);
    Put({"hub/lightBlue", 584, 170, 222});
    PutCard("FIGHT_BTN", {584, 170, 222}, STATE_MAP);
    Put({{"hub/btn_BAOXIANG_BTN", 910, 524, 96, 1, STAGE_BAG},
         {"hub/btn_BAG_BTN", 1020, 524, 96, 1, STAGE_BAG},
         {"hub/tipnew", 1068, 518}});
  }

 private:
  // A card is three pictures at one place, such as hub/card_ROLE_BTN and the same with _back and
  // _name. Each gets the tap, so it does not matter which of them is hit.
  void PutCard(const std::string& name, const Rect& place, int opens) {
    for (const char* layer : {"", "_back", "_name"}) {
      Put({"hub/card_" + name + layer, place.x, place.y, place.width, 1, opens});
    }
  }
};

class Map : public Placeholder {
 public:
  using Placeholder::Placeholder;
  void init() override {
    Cover();
    const auto frame = MakeRef<Shape>();
    frame->BeginFill(kInk).RoundRect({46, 102, 1044, 532}, 24).EndFill();
    frame->BeginFill(kSteel).RoundRect({50, 106, 1036, 524}, 20).EndFill();
    Add(frame);
    Put({{"res/map/levelMap/0.atf", 56, 112},
         {"res/map/gamelevelicon/gamelevelicon1.atf", 421, 29, 295},
         {"fight/blueBtn", 193, 439},
         {"fight/greenBtn", 525, 449, 83},
         {"fight/lightYE", 517, 433, 94, 0.6},
         {"fight/grayBtn", 863, 423},
         {"common/CPublic_closeButton", 1040, 16, 64, 1, STATE_HOUSE}});
    Write("1-1", {232, 470}, 24);
    Write("1-2", {564, 482}, 28);
    Write("1-3", {902, 454}, 24);
  }
};

class Bag : public Placeholder {
 public:
  using Placeholder::Placeholder;
  void init() override {
    constexpr int kItems[] = {1, 2, 3, 4, 5, 6, 7, 8, 535, 536};
    Cover();
    Put({{"CwarningBack", 208, 160, 720}, {"Cbubble", 300, 92}});
    Write("背包", {430, 126}, 30, kInk);
    for (int i = 0; i < 10; ++i) {
      // Five to a row: i = 7 is third in the second row, at x 516 and y 352. The item, 80 wide, is
      // moved in by 12, half of 104 - 80, to stand in the middle of its frame.
      const double x = 268 + 124 * (i % 5), y = 222 + 130 * (i / 5);
      Put({"fight/kuang_hui_50", x, y, 104});
      Put({"res/nomalRes/props/" + std::to_string(kItems[i]) + ".png", x + 12, y + 10, 80});
    }
    Put({"common/CPublic_closeButton", 890, 134, 64, 1, STATE_HOUSE});
  }
};

class MessageBox : public Placeholder {
 public:
  explicit MessageBox(GameManager& game) : Placeholder(game) {
    AddEventListener(ModuleConfige::msgbox, ConstMsgBox::closeCurMsg,
                     {this, [this](NoticeEvent&) { Close(-1); }});
  }
  void init() override {
    // The record must hold a message whenever the box is built, by init() or by refresh().
    const MsgItem& message = *GetStateItem<StateMsgBox>().msgItem;
    Cover();
    Put({{"CwarningBack", 343, 267}, {"CtipPic1", 153, 24}, {"Cbubble", 621, 195}});
    Write(message.title.empty() ? "消息" : message.title, {751, 228}, 30, kInk);
    Write(message.info, {690, 380}, 25);
    PutButton("Cbtn_r_149", {805, 467, 149}, "CWord_sure", 0);
    // Only the number of btns counts here; the words on the buttons are fixed pictures.
    const bool asks = message.btns && message.btns->size() > 1;
    if (asks) PutButton("Cbtn_y_149", {640, 482, 120}, "CWord_cancel", 1);
  }
  void refresh() override {
    release();
    init();
  }

 private:
  void PutButton(std::string_view plate, const Rect& place, std::string_view word, int number) {
    OnTap(Put({plate, place.x, place.y, place.width}), [this, number] { Close(number); });
    // Seven tenths of the plate, centred: on a plate 149 wide the word is 104.3 wide and starts
    // 22.35 in. It lets touches through to the plate, which has the listener.
    const double width = place.width * 0.7;
    Put({word, place.x + (place.width - width) / 2, place.y + place.width * 0.27, width})
        ->touchable = false;
  }
  void Close(int button) {
    // Taken out first, so a second close finds nothing and calls nobody back, and a new message
    // put up by the callback is not wiped. A button of -1 means closed without an answer.
    const auto message = std::exchange(GetStateItem<StateMsgBox>().msgItem, {});
    HideBaseUi(ModuleConfige::msgbox);
    if (message) message->callBackFun({.button = button});
  }
};

class CmdMessage : public BaseCommand {
 public:
  using BaseCommand::BaseCommand;
  void execute(NoticeEvent& event) override {
    // Stored before the panel is shown, because init() reads it.
    GetStateItem<StateMsgBox>().msgItem = event.body["msgItem"].hostAs<MsgItem>();
    ShowBaseUi(ModuleConfige::msgbox);
  }
};

}  // namespace

void AddPlaceholders(GameManager& game) {
  game.Module(ModuleConfige::safehouse).Ui<Hub>();
  game.Module(ModuleConfige::map).Ui<Map>();
  game.Module(ModuleConfige::bag).Ui<Bag>();
  game.Module(ModuleConfige::msgbox).Ui<MessageBox>().Command<CmdMessage>(ConstMsgBox::cmdMsg);
}

}  // namespace showroom
