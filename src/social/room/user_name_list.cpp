#include "social/room/user_name_list.h"

#include <cmath>
#include <numbers>

#include "core/game_manager.h"
#include "core/ground.h"
#include "platform/draw2d/tree/quad.h"
#include "platform/draw2d/tree/touch.h"
#include "ui/widgets/scroll/ios_scroll_area.h"

namespace social {

using platform::draw2d::PressEvent;

namespace {

constexpr double kWidth = 150, kHeight = 320;             // of the panel
constexpr double kRowWidth = 125, kRow = 30, kStep = 50;  // from one name to the next
constexpr double kLeft = 13, kTop = 30, kSeen = 270;
constexpr double kChatTop = 64;  // on a screen of 640

}  // namespace

UserNameList::UserNameList(ui::SLUIMaker& maker, const std::vector<UserNameItem>& players,
                           platform::draw2d::Point anchor,
                           base::Callback<const UserNameItem&> picked)
    : Popup(maker), userDataArr_(players), picked_(std::move(picked)) {
  AddPlate(kWidth, kHeight);
  const Ref<Node> arrow = AddSymbol("CArrow_down", 0, 0);
  const double length = arrow->height(), breadth = arrow->width();
  arrow->SetRotation(-std::numbers::pi / 2);
  // Level with the button, as far as the chat's panel reaches.
  const double top = std::max(anchor.y - kHeight / 2, (maker.stageh() - 640) / 2 + kChatTop);
  arrow->SetPosition(kWidth - kArrowOverlap, anchor.y - top + breadth / 2);

  const auto view = MakeRef<Container>();
  view->SetPosition(kLeft, kTop);
  for (std::size_t i = 0; i < userDataArr_.size(); ++i) {
    const auto name = LineOf(userDataArr_[i].userName, 20, kCream, false, kRowWidth);
    name->SetPosition((kRowWidth - name->width()) / 2, kStep * double(i));
    rows_->Add(name);
  }
  const double height = std::max(kStep * double(players.size() - 1) + kRow + 5, kSeen);
  const auto back = MakeRef<platform::draw2d::Quad>(kRowWidth, height);
  back->SetAlpha(0);  // a finger may also drag beside the names
  rows_->AddAt(back, 0);
  view->Add(rows_);
  const auto scroll = MakeRef<ui::IOSScrollArea>(maker.game.ground.app);
  view->Add(scroll);
  scroll->SetWidth(kRowWidth);
  scroll->SetHeight(kSeen);
  scroll->SetItem(rows_);
  scroll->setItemSize(0, 0, kRowWidth, height);
  panel->Add(view);
  rows_->Listen(platform::draw2d::event::kPress, {this, &UserNameList::OnPress});
  rows_->Listen(platform::draw2d::event::kClick, {this, &UserNameList::OnClick});

  panel->SetPosition(anchor.x - kWidth - length + kArrowOverlap, top);
}

void UserNameList::OnPress(base::Event& event) { pressed_ = PressEvent::Of(event).onStage; }

void UserNameList::OnClick(base::Event& event) {
  constexpr double kTap = 10;  // units that a finger may slip
  const auto& click = PressEvent::Of(event);
  const auto way = click.onStage - pressed_;
  const int row = int(std::floor(click.local.y / kStep));
  const bool onName =
      row >= 0 && row < int(userDataArr_.size()) && click.local.y - row * kStep < kRow;
  if (onName && std::hypot(way.x, way.y) <= kTap) picked_(UserNameItem(userDataArr_[row]));
}

}  // namespace social
