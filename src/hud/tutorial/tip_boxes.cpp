/*
 * Shows one picture at a time with two hands beside it, and moves a control together with the
 * thumb that works it. The images are made once, hidden, and boxes merely switch them on and place
 * them. `StartPopUpBox` clears the last box, places the hands and marks which parts move; `Tick`
 * then shows those parts frame by frame. Places are worked out from the pictures and hands, so the
 * hands must be set before a thumb is shown.
 */
#include "hud/tutorial/tip_boxes.h"

#include <fmt/format.h>

#include <cmath>

namespace hud {

using platform::draw2d::Point;

struct TipBoxes::Row {
  std::string_view name;
  int picture, hands;           // the second: the picture that the hands lie beside
  double rightEdge, top;        // of the right hand, from that picture's upper right corner
  std::initializer_list<Part> moves;
};

// `picture` and `hands` are indexes into `pictures_`. They differ for "attackKOTip", which shows
// picture 2 but lays the hands where picture 1 would have them. A row without moves is shown as a
// still.
const TipBoxes::Row TipBoxes::kBoxes[] = {
    {"joystickTip", 0, 0, 180, 100, {Joystick, LeftThumb}},
    {"attackTip", 1, 1, 150, 100, {Attack, RightThumb}},
    {"attackKOTip", 2, 1, 180, 100, {AttackKO, RightThumb}},
    {"attackKOBufferTip", 3, 3, 200, 100, {}},
    {"wuShuangBufferTip", 4, 4, 150, 100, {Attack, RightThumb}},
    {"wuShuangTip", 5, 5, 150, 70, {WuShuang, RightThumb}},
};

namespace {

constexpr int kEach = 5;  // ticks for each picture
// Indexes into a part's frames: the first order needs four of them, the second two, so a new part
// must have one of these counts.
constexpr int kToAndFro[] = {0, 1, 2, 3, 2, 1}, kPress[] = {0, 1, 0};

}  // namespace

TipBoxes::TipBoxes(const platform::draw2d::Atlas& atlas, platform::app::Size screen) {
  touchable = false;
  // The order of these calls is the order of drawing: hands at the back, then the pictures, then
  // controls and thumbs.
  const auto add = [&](const std::string& name) {
    const auto image = MakeRef<Image>(atlas.Get(name));
    image->SetVisible(false);
    Add(image);
    return image;
  };
  backLeftHandImage_ = add("hand_l");
  backRightHandImage_ = add("hand_r");
  for (int i = 0; i < kPictures; ++i) {
    pictures_[i] = add(fmt::format("guide{}", i + 1));
    pictures_[i]->SetPosition(std::floor((screen.width - pictures_[i]->width()) / 2),
                              std::floor((screen.height - pictures_[i]->height()) / 2));
  }
  constexpr struct {
    const char* name;
    int first, count;
  } kFrames[kParts] = {{"yaogan", 1, 4},   {"guide_gj", 0, 2}, {"guide_jueji", 0, 2},
                       {"guide_ws", 0, 2}, {"guide_lh", 1, 4}, {"guide_rh", 1, 2}};
  for (int part = 0; part < kParts; ++part) {
    const auto& [name, first, count] = kFrames[part];
    for (int i = first; i < first + count; ++i) {
      parts_[part].frames.push_back(atlas.Get(fmt::format("{}{}", name, i)));
    }
    parts_[part].image = add(fmt::format("{}{}", name, first));
  }
}

void TipBoxes::StartPopUpBox(std::string_view name) {
  // Comes before the search, so an unknown name closes the open box and shows nothing.
  ClosePopUpBox();
  const auto box = std::find_if(std::begin(kBoxes), std::end(kBoxes),
                                [&](const Row& row) { return row.name == name; });
  if (box == std::end(kBoxes)) return;
  pictures_[box->picture]->SetVisible(true);
  PlaceHands(*box);
  // These parts are still hidden here; they appear with the next `Tick`.
  for (const Part part : box->moves) parts_[part].moves = true;
  // A thumb that has nothing to do rests; only where nothing moves does the right one press.
  if (!parts_[LeftThumb].moves) ShowStill(LeftThumb, 0);
  if (parts_[LeftThumb].moves) ShowStill(RightThumb, 0);
  // Where nothing moves, the left thumb already rests, and the lines below show the control and
  // the right thumb in their pressed frame.
  if (box->moves.size() > 0) return;
  ShowStill(AttackKO, 1);
  ShowStill(RightThumb, 1);
}

void TipBoxes::PlaceHands(const Row& box) {
  const Image& beside = *pictures_[box.hands];
  backLeftHandImage_->SetPosition(beside.x() - 0.4 * backLeftHandImage_->width(), beside.y() + 50);
  // `rightEdge` counts back from the picture's right side: a picture at x 300, 360 wide, puts the
  // hand of "joystickTip" at 480.
  backRightHandImage_->SetPosition(beside.x() + beside.width() - box.rightEdge,
                                   beside.y() + box.top);
  for (const auto& hand : {backLeftHandImage_, backRightHandImage_}) {
    hand->SetVisible(true);
    hand->Snap();
  }
}

// Each control has its place on the picture that is about it.
Point TipBoxes::PlaceOf(Part part) const {
  // `across` and `down` are shares of the picture's size, `more` a fixed shift. For Attack on a
  // picture at 300, 100 of 400 by 200, this gives 590, 240.
  const auto on = [&](int picture, double across, double down, Point more = {}) {
    const Image& image = *pictures_[picture];
    return Point{image.x() + across * image.width() + more.x,
                 image.y() + down * image.height() + more.y};
  };
  const Image &left = *backLeftHandImage_, &right = *backRightHandImage_;
  switch (part) {
    case Joystick: return on(0, 0.2, 0.5, {0, 20});
    case Attack: return on(1, 0.7, 0.5, {10, 40});
    case AttackKO: return on(2, 0, 0, {325, 175});
    case WuShuang: return on(5, 0.72, 0.55);
    case LeftThumb: return {left.x() + 0.25 * left.width(), left.y() + 60};
    default: return {right.x(), right.y() + 30};
  }
}

void TipBoxes::ShowStill(Part part, std::size_t frame) { Show(parts_[part], frame, PlaceOf(part)); }

void TipBoxes::Show(Animated& part, std::size_t frame, Point place) {
  part.image->SetTexture(part.frames[frame]);
  // Frames may differ in size, so the image takes on that of the new one before it is placed.
  part.image->FitToTexture();
  part.image->SetPosition(place.x, place.y);
  part.image->SetVisible(true);
  part.image->Snap();
}

void TipBoxes::Tick() {
  for (int i = 0; i < kParts; ++i) {
    Animated& part = parts_[i];
    if (!part.moves) continue;
    const std::span<const int> order =
        part.frames.size() > 2 ? std::span<const int>(kToAndFro) : std::span<const int>(kPress);
    // A picture stays for 5 ticks: tick 12 gives 12 / 5 = 2, the third entry of the order. Six
    // entries make a round of 30 ticks, three make one of 15.
    Show(part, order[part.frame++ / kEach % order.size()], PlaceOf(Part(i)));
  }
}

void TipBoxes::ClosePopUpBox() {
  // Hides whatever was added to this container, so new images need no line of their own here.
  for (const auto& image : children()) image->SetVisible(false);
  for (Animated& part : parts_) part.moves = false;
}

}  // namespace hud
