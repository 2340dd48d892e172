// chat_room.h
// The chat's screen: what was said, on four tabs, and the line in which the player answers. Log,
// lists and connection outlive it; see chat/chat.h.
#pragma once

#include "core/patterns/base_ui.h"
#include "social/chat/chat.h"
#include "social/parts/popup.h"
#include "social/parts/typing_field.h"
#include "social/voice/voice_button.h"
#include "ui/panel.h"

namespace social {

class ChatRoom : public core::BaseUi {
 public:
  ChatRoom(core::GameManager& game, ui::SLUIMaker& maker, Chat& chat);

  void init() override;
  void release() override;

  // Back to where it was opened.
  static void Leave(core::GameManager& game);

  const base::PropertyTable& properties() const override;

 private:
  void OnShown();
  void SelectTabFun(const std::string& bar, const std::string& tab);
  void OnClickTab(const std::string& bar, const std::string& tab);

  void OnTouch(const ui::ItemTouch& touch);
  void Act(std::string_view item);
  void ShowVoiceMode(bool on);

  // What the player says, and to whom.
  void SendMessage();
  void SetInputChannel(int channel);
  void ChangeToPersonTalk(const std::string& uid, const std::string& name);
  void PlaceInput();

  // One at a time; the former one goes. Meanwhile nobody types below it.
  void Open(const Ref<Popup>& popup);
  void ClosePopup();
  void OpenChannels();
  void OpenFaces();
  void OpenNames(UserData::List list);
  void OpenCard(const std::string& uid, const std::string& name);
  void WriteMail(const std::string& uid, const std::string& name, const std::string& text = "");

  ui::SLUIMaker& maker_;
  Chat& chat_;
  ui::Panel panel_;
  std::string lastTouchKey_;  // the item on which the touch began
  Ref<TypingField> input_;
  Ref<TextField> target_;  // "[name]" before the input, in private chat
  platform::draw2d::Rect inputArea_;
  Ref<VoiceButton> voice_;
  Ref<Popup> popup_;
  bool typesOn_ = false;  // he did when it opened
};

}  // namespace social
