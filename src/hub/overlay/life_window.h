// life_window.h
// How much stamina there is, when more comes, and a button to fill it up for diamonds. While it is
// open it counts down, and gives the player each point as it falls due.
#pragma once

#include "hub/data/stamina.h"
#include "hub/overlay/board.h"

namespace hub {

class LifeWindow : public base::Counted {
 public:
  // What it tells: a point is due, as an update of the record; the player has said yes; he wants
  // diamonds; it has closed.
  base::Callback<> onFill, onDiamonds, onClosed;

  explicit LifeWindow(Board& board) : board_(board) {}

  void refreshLifeWin();  // opens it, or brings it up to date; closes it when nothing is missing
  bool restoreLifeWinVis() const { return bool(restoreLifeWin_); }
  void ConfirmFillLife();
  void hideLifeWin();
  void disposeAll();

 private:
  Stamina stamina() const;
  void Build();
  Ref<Container> AddButton(std::string_view key, const char* back, double x);
  Ref<TextField> AddLine(double x, double y, double width, double size, const char* font,
                         std::uint32_t colour, std::string_view text = "");
  void ShowNumbers(const Stamina& stamina);
  void PlaceLines();

  void startTimeTL(const Stamina& stamina);
  void restoreLifeTimeEvent();
  void AddPoint();

  void MsgCallBack(const core::MsgAnswer& answer);
  void lifeFillMsgCallBack(const core::MsgAnswer& answer);

  Board& board_;
  Ref<Container> restoreLifeWin_, panel_;
  Ref<TextField> life_, next_, nextText_, need_, all_, allText_, price_;
  Ref<Image> diamond_;
  int intavalTime_ = 0, oneTLTime_ = 0, allTLTime_ = 0;  // seconds
  base::TimerHandle seconds_;
  base::Scope scope_;
};

}  // namespace hub
