// prop_msg_box.h
// The card of one item: its picture, what it is, how many of them, and what to do with it. Bag and
// shop open it, and so may letters:
//
//   box.showMsg({.name = "热汤面", .showPic = PropPicUrl(1), .info = "…",
//                .buts = {{RED_BUTTON, USE_TEXT}, {YELLOW_BUTTON, THROW_TEXT}},
//                .maxNum = 3, .callBack = {this, &Bag::OnAnswer}});
#pragma once

#include <deque>
#include <optional>
#include <vector>

#include "heroes/shared/parts.h"
#include "shell/dialog.h"

namespace heroes {

enum ButtonStyle { RED_BUTTON, YELLOW_BUTTON };
enum ButtonText {
  OK_TEXT,
  BUY_TEXT,
  EXCHANGE_TEXT,
  SELL_TEXT,
  USE_TEXT,
  DELETE_TEXT,
  GET_TEXT,
  THROW_TEXT
};

class PropMsgBox : public shell::Dialog {
 public:
  static constexpr int MIN_NUM = 1, MAX_NUM = 99;

  // Two at most. With a price it shows what so many pieces cost.
  struct Button {
    ButtonStyle style = RED_BUTTON;
    ButtonText text = OK_TEXT;
    int unitPrice = 0;
    std::string unit = {};  // the picture of the currency
  };
  struct Request {
    std::string name, showPic, info;  // `showPic`: an address
    std::vector<Button> buts = {Button()};
    int maxNum = 0;  // up to how many the player may choose; 0: he is not asked
    // The place of the button, and how many; -1: the screen that asked has closed the card. Who
    // just closes it says nothing.
    base::Callback<int, int> callBack = {};
  };

  explicit PropMsgBox(ui::SLUIMaker& maker);

  // In place of the one that shows; one that waits for its description waits in line.
  void showMsg(Request request);
  // The screen that asked goes.
  void hide();

 private:
  void OnBuilt() override;
  void OnPress(std::string_view key) override;
  void OnClick(std::string_view key) override;
  void OnHidden() override;

  void ShowNext();
  void Dismiss();
  void Answer(int button);

  // What it shows.
  void Change(std::string_view key,
              std::initializer_list<std::pair<std::string_view, Value>> changes);
  void ShowInfo();
  void ShowButton(int index);
  void ShowPrice(int index, const Button& button);

  // How many.
  int most() const;
  void SetNum(int num);
  void AskNum();
  void Repeat();
  void ForgetTip();

  std::deque<Request> waiting_;
  std::optional<Request> shown_;
  bool built_ = false, hiding_ = false;
  int num_ = MIN_NUM;
  // A button that is held counts on.
  int direction_ = 0, heldFrames_ = 0;
  base::Scope held_;
};

}  // namespace heroes
