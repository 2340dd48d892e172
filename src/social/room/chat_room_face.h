// chat_room_face.h
// The panel above the face button: the faces that a message may have.
#pragma once

#include "social/chat/chatroom_config.h"
#include "social/parts/popup.h"

namespace social {

class ChatRoomFace : public Popup {
 public:
  // `clickFaceCall` hears the face as it is written, "/wx". The panel stands above `anchor`.
  ChatRoomFace(ui::SLUIMaker& maker, const std::vector<ChatroomConfig::Face>& faces,
               platform::draw2d::Point anchor, base::Callback<const std::string&> clickFaceCall);
};

}  // namespace social
