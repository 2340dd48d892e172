// log_view.h
// The chat's log as the player sees it: lines to flick through, whose names, links and voices can
// be tapped.
#pragma once

#include "core/ground.h"
#include "platform/draw2d/text/paragraphs/text_flow.h"
#include "social/chat/chat_room_record.h"
#include "ui/widgets/scroll/ios_scroll_area.h"

namespace social {

class LogView : public ChatLogView {
 public:
  LogView(core::Ground& ground, ChatRoomRecord& record, double width, double height,
          platform::draw2d::TextFormat format);

  void Append(ChatLine& line) override;
  void Show(const std::deque<base::Ref<ChatLine>>& lines) override;

 private:
  void Add(ChatLine& line);
  void ScrollToEnd();
  void OnTap(const platform::draw2d::Paragraph::Hit& hit);

  ChatRoomRecord& record_;
  const double width_, height_;
  const base::Ref<platform::draw2d::TextFlow> flow_;
  const base::Ref<ui::IOSScrollArea> area_;
};

}  // namespace social
