// user_operate_box.h
// The card of a player, and what one can do with him: write to him, follow or block him. One's own
// card leads to the settings.
#pragma once

#include "core/patterns/game_calls.h"
#include "social/parts/popup.h"

namespace social {

class UserData;

class UserOperateBox : public Popup, core::GameCalls {
 public:
  // Sums of them say which buttons are wanted.
  enum Button {
    BUTTON_MAIL = 1,
    BUTTON_PERSON = 2,  // private chat
    BUTTON_ATTENTION = 4,
    BUTTON_BLACK = 8,
    BUTTON_ATTENTION_CANCEL = 16,
    BUTTON_BLACK_CANCEL = 32,
    BUTTON_BLACK_SET = 64,  // the own page of the settings
    kStranger = BUTTON_MAIL | BUTTON_PERSON | BUTTON_ATTENTION | BUTTON_BLACK,
  };

  // Of the wanted buttons those that fit who the player is: nobody is followed twice.
  UserOperateBox(ui::SLUIMaker& maker, const UserData& users, std::string name, std::string uid,
                 int buttons);

  // These two are the screen's to do. It closes the card after every button.
  base::Callback<> writeMail, talk;
  base::Callback<> done;

 private:
  struct Look;
  int Fitting(int buttons) const;
  void AddText(const std::string& text, double size, const platform::draw2d::Rect& frame);
  void AddButtons(int buttons);
  void LookUpHead();
  void ShowHead(const Ref<Texture>& picture);
  void Press(int button);

  const UserData& users_;
  const std::string nowShowName_, nowShowUID_;
};

}  // namespace social
