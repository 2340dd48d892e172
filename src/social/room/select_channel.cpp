#include "social/room/select_channel.h"

#include <algorithm>

#include "platform/draw2d/tree/quad.h"
#include "platform/draw2d/tree/touch.h"
#include "social/chat/chat_room_record.h"

namespace social {

namespace {

constexpr SelectChannel::Choice kChoices[] = {
    {ChatRoomRecord::MSGTYPE_WORLD, "CText_word", "world_b"},
    {ChatRoomRecord::MSGTYPE_GROUP, "CText_unio", "union_b"},
};

}  // namespace

const SelectChannel::Choice* SelectChannel::ChoiceOf(int channel) {
  const auto found = std::ranges::find(kChoices, channel, &Choice::channel);
  return found == std::end(kChoices) ? nullptr : found;
}

SelectChannel::SelectChannel(ui::SLUIMaker& maker, int channel, platform::draw2d::Point anchor,
                             base::Callback<int> chosen)
    : Popup(maker) {
  constexpr double kWidth = 150, kLeastHeight = 100, POSNUM = 30;
  double y = POSNUM;
  std::vector<Ref<Node>> labels;
  for (const Choice& choice : kChoices) {
    if (choice.channel == channel) continue;
    const Ref<Node> label = AddSymbol(choice.label, 0, y);
    label->SetX((kWidth - label->width()) / 2);
    // Each takes half the room to its neighbours.
    const double top = labels.empty() ? 0 : y - POSNUM / 2;
    const double bottom = y + label->height() + POSNUM / 2;
    const auto area = MakeRef<platform::draw2d::Quad>(kWidth, bottom - top);
    area->SetAlpha(0);
    area->SetY(top);
    area->name = choice.picture;
    area->Listen(platform::draw2d::event::kClick,
                 {this, [chosen, channel = choice.channel](base::Event&) { chosen(channel); }});
    panel->Add(area);
    labels.push_back(label);
    y += label->height() + POSNUM;
  }
  const Ref<Node> plate = AddPlate(kWidth, std::max(y, kLeastHeight));
  panel->SetIndex(plate, 0);
  const Ref<Node> arrow = AddSymbol("CArrow_down", 0, 0);
  arrow->SetPosition((kWidth - arrow->width()) / 2, plate->height() - kArrowOverlap);
  panel->SetPosition(anchor.x - kWidth / 2,
                     anchor.y - plate->height() - arrow->height() + kArrowOverlap);
}

}  // namespace social
