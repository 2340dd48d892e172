#include "social/room/chat_room_face.h"

#include "core/game_manager.h"
#include "core/ground.h"
#include "platform/draw2d/paint/symbol_library.h"
#include "platform/draw2d/tree/frame_clip.h"
#include "platform/draw2d/tree/touch.h"

namespace social {

ChatRoomFace::ChatRoomFace(ui::SLUIMaker& maker, const std::vector<ChatroomConfig::Face>& faces,
                           platform::draw2d::Point anchor,
                           base::Callback<const std::string&> clickFaceCall)
    : Popup(maker) {
  constexpr double SIZE = 54, STARTX = 8, STARTY = 10, kStep = SIZE + 11;
  constexpr int NUMPERLINE = 9;
  const Ref<Node> plate = AddSymbol("Cface_back", 0, 0);
  const Ref<Node> arrow = AddSymbol("CArrow_down", 0, plate->height() - kArrowOverlap);

  int shown = 0;
  for (const ChatroomConfig::Face& face : faces) {
    const Ref<Node> picture = maker.game.ground.library.Make(face.className);
    if (!picture) continue;
    picture->name = face.className;
    picture->SetWidth(SIZE);
    picture->SetHeight(SIZE);
    picture->SetPosition(STARTX + shown % NUMPERLINE * kStep, STARTY + shown / NUMPERLINE * kStep);
    picture->Listen(
        platform::draw2d::event::kClick,
        {this, [clickFaceCall, id = face.id](base::Event&) { clickFaceCall("/" + id); }});
    if (const auto clip = picture.as<platform::draw2d::FrameClip>()) clip->Stop();
    panel->Add(picture);
    ++shown;
  }

  // It stays inside of the right edge, and its arrow at the button.
  const double width = panel->width();
  const double x = std::min(anchor.x, maker.stagew() - width / 2 - 10);
  panel->SetPosition(x - width / 2, anchor.y - panel->height() - 5);
  arrow->SetX(anchor.x - panel->x() - arrow->width() / 2);
}

}  // namespace social
