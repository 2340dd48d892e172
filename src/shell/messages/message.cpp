/*
 * Builds a box with two buttons once and refills it for each message. Refresh sets title, text and
 * head, then takes fingers and keys ahead of other listeners; Hide gives them back. A press is
 * sorted by area and followed until that finger lifts, and it counts only if it ends in the area
 * where it began. The outcome goes through Answer, which closes the box and then tells `callback`.
 */
#include "shell/messages/message.h"

#include <algorithm>

#include "core/ground.h"
#include "core/player/server_clock.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "platform/draw2d/paint/symbol_library.h"
#include "platform/draw2d/text/measure.h"
#include "shell/messages/pop_up_items.h"

namespace shell {

using platform::app::PointerPhase;
using platform::draw2d::Quad;
using platform::draw2d::Rect;
using platform::draw2d::TextField;

namespace {

constexpr double kInfoWidth = 520, kInfoHeight = 185;
// In the panel's coordinates, for drawing and for hit tests alike. The larger button ends at 415 +
// 149 = 564, the height of kPanel.
constexpr Rect kGoOnArea{462, 415, 149, 149}, kExitArea{297, 430, 120, 120};
constexpr Rect kPanel{0, 0, 640, 564};           // with its buttons
constexpr double kHeadLeft = 190, kHeadUp = 28;  // the head stands out of the panel
constexpr const char* kHeads[] = {"CtipPic1", "CtipPic2"};
constexpr std::int64_t kHeadMs = 15 * 60 * 1000;

}  // namespace

Message::Message(core::GameManager& game) : game_(game) {}

// ---- Building

void Message::Init() {
  // The stage is measured once, here; later calls keep this layout.
  if (panel_) return;
  const device::Size stage = game_.ground.device.equipment.gameSize();
  shade_ = base::MakeRef<Quad>(stage.width, stage.height, 0x000000);
  shade_->SetAlpha(0.5);
  Add(shade_);
  panel_ = base::MakeRef<Container>();
  // Centres panel and head together. On 1280 by 800 the panel stands at 415, 132: the head then
  // begins at 225, and 225 are left on the right as well.
  panel_->SetPosition(int((stage.width - kPanel.width + kHeadLeft) / 2),
                      int((stage.height - kPanel.height + kHeadUp) / 2));
  Add(panel_);

  back_ = AddPicture(panel_, "CwarningBack", 0, 215);
  head_ = base::MakeRef<Container>();
  panel_->Add(head_);
  bubble_ = AddPicture(panel_, "Cbubble", 278, 143);
  title_ = base::MakeRef<TextField>(260, 45, "", "", 28, 0x141B2D, true);
  title_->SetWordWrap(false);
  title_->SetPosition(278, 146);
  panel_->Add(title_);

  const auto view = base::MakeRef<Container>();
  view->SetPosition(60, 250);
  view->Add(base::MakeRef<Quad>(kInfoWidth, kInfoHeight));
  // An unseen ground that gives the view its full size, however short the text is.
  view->at(0)->SetAlpha(0);
  content_ = base::MakeRef<Container>();
  text_ = base::MakeRef<TextField>(TextField::Classic{kInfoWidth, kInfoHeight});
  text_->SetWordWrap(true);
  text_->SetDefaultFormat({.size = 25, .colour = 0xFFF3DC, .bold = true});
  content_->Add(text_);
  view->Add(content_);
  scroll_ = base::MakeRef<ui::IOSScrollArea>(game_.ground.app);
  view->Add(scroll_);
  scroll_->SetWidth(kInfoWidth);
  scroll_->SetHeight(kInfoHeight);
  scroll_->SetItem(content_);
  panel_->Add(view);

  exit_ = AddButton("btn_r", "Cbtn_y_149", "Cbtn_y_p_149", "CWord_cancel", kExitArea, {316, 469});
  goOn_ = AddButton("btn_y", "Cbtn_r_149", "Cbtn_r_p_149", "CWord_sure", kGoOnArea, {488, 464});
}

base::Ref<platform::draw2d::Node> Message::AddPicture(const Ref<Container>& to, const char* symbol,
                                                      double x, double y) {
  auto picture = game_.ground.library.Make(symbol);
  // A symbol the library lacks becomes an empty node, so callers can place and hide the result
  // without asking.
  if (!picture) picture = base::MakeRef<Container>();
  picture->SetPosition(x, y);
  to->Add(picture);
  return picture;
}

Message::Button Message::AddButton(const char* name, const char* up, const char* down,
                                   const char* word, const Rect& area, Point wordAt) {
  Button button{base::MakeRef<Container>(), {}};
  button.node->name = name;
  panel_->Add(button.node);
  for (const char* face : {up, down}) {
    // The second pass overwrites `down`, which thus ends as the pressed face. It lies over the
    // other one, so ShowPressed needs to switch only this face; the word is added last and stays
    // above both.
    button.down = AddPicture(button.node, face, area.x, area.y);
    button.down->SetWidth(area.width);
    button.down->SetHeight(area.height);
  }
  AddPicture(button.node, word, wordAt.x, wordAt.y);
  return button;
}

// ---- Showing

void Message::Refresh(const std::string& title, const std::string& info, Choice beside) {
  Init();
  beside_ = beside;
  SetVisible(true);
  ShowHead();
  bubble_->SetVisible(!title.empty());
  title_->SetDefaultFormat({.size = TitleSize(title)});
  title_->SetHtml(title);
  back_->SetVisible(!info.empty());
  ShowInfo(info);
  ShowPressed(kNothing);
  finger_.reset();
  // Refresh may come while the box still shows: without this, the listeners of the last message
  // would answer too.
  hands_.Clear();
  auto& app = game_.ground.app;
  hands_.Own(app.pointers.Listen(platform::app::PointerStep::Classic, {this, &Message::OnPointer},
                                 kAboveAll));
  hands_.Own(app.keys.Listen({this, &Message::OnKey}, kAboveAll));
  app.textEntry.Blur();  // who typed below it would go on there
}

void Message::ShowHead() {
  const std::int64_t now = game_.clock.GetTime();
  // The time is that of the choice and isn't renewed by use: a head chosen at 0 still serves at
  // 900000 ms, and the next message after that draws again.
  if (!saveTime_ || *saveTime_ + kHeadMs < now) {
    headIndex_ = game_.ground.random.below(std::size(kHeads));
    saveTime_ = now;
  }
  head_->DisposeAll();
  AddPicture(head_, kHeads[headIndex_], -kHeadLeft, -kHeadUp);
}

// One paragraph stands in the middle, in lines of equal length; more begin at the top left.
void Message::ShowInfo(const std::string& info) {
  constexpr double kMargins = 8;
  const bool one = info.find('\n') == info.npos;
  // The margins are taken off the limit and added back to the result, so the field is at most
  // kInfoWidth wide.
  const double width = one ? kMargins + platform::draw2d::EvenWidth(info, text_->defaultFormat(),
                                                                    kInfoWidth - kMargins)
                           : kInfoWidth;
  text_->SetWidth(width);
  text_->SetX(int((kInfoWidth - width) / 2));
  text_->SetHtml(one ? "<p align='center'><br><br>" + info + "</p>"
                     : "<p align='left'>" + info + "</p>");
  text_->SetY(one ? 0 : 20);
  text_->SetHeight(text_->textHeight() + 30);
  // At least as high as the view: a text of 100 makes a field of 130 and an item of 185, while one
  // of 300 makes 330, more than the view holds.
  scroll_->setItemSize(0, 0, kInfoWidth, std::max(text_->height(), kInfoHeight));
}

void Message::Hide() {
  hands_.Clear();
  SetVisible(false);
}

// ---- Fingers

Message::Press Message::PressAt(Point at) const {
  // The head stands out of kPanel, so a tap on that part counts as beside the box.
  if (kExitArea.Contains(at)) return kOnExit;
  if (kGoOnArea.Contains(at)) return kOnGoOn;
  return kPanel.Contains(at) ? kNothing : kBeside;
}

void Message::ShowPressed(Press press) {
  pressed_ = press;
  exit_.down->SetVisible(press == kOnExit);
  goOn_.down->SetVisible(press == kOnGoOn);
}

// Nothing below the box hears of a press. One finger is followed at a time; one that rests gives
// way to the next.
void Message::OnPointer(platform::app::PointerEvent& event) {
  const Press press = PressAt({event.game.x - panel_->x(), event.game.y - panel_->y()});
  if (event.phase == PointerPhase::Began) {
    event.Stop();
    // Another finger is swallowed but not followed, so it can't change the pressed button.
    if (finger_ && !game_.ground.app.pointers.rests(*finger_)) return;
    finger_ = event.id;
    ShowPressed(press);
  }
  if (!event.ends() || event.id != finger_) return;
  finger_.reset();
  // Kept before ShowPressed clears it. A finger that came down on one button and lifts on the
  // other answers nothing.
  const Press began = pressed_;
  ShowPressed(kNothing);
  if (event.phase == PointerPhase::Cancelled) return;
  if (press != began || press == kNothing) return;
  Answer(press == kOnExit ? kExit : press == kOnGoOn ? kGoOn : beside_);
}

// Enter closes news. Who asks is answered by his buttons.
void Message::OnKey(platform::app::KeyEvent& event) {
  if (!event.down || event.code != platform::app::key::kEnter) return;
  event.Stop();
  // beside_ is kGoOn for news and kExit for a question; Enter is kept from those below in both
  // cases.
  if (beside_ == kGoOn) Answer(kGoOn);
}

void Message::Answer(Choice choice) {
  // Hidden first, because the callback may call Refresh, and a later Hide would take away the new
  // message's listeners.
  Hide();
  callback(choice);
}

}  // namespace shell
