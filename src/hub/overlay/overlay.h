// overlay.h
// The flat part of the hub, as the screen steers it: scenery, money, buttons, cards.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "base/events/callback.h"
#include "base/value/value.h"
#include "platform/draw2d/geometry.h"

namespace hub {

using base::Value;
using platform::draw2d::Point;
using platform::draw2d::Rect;

// A button was used. The hero's zone tells from where to where the finger went.
struct Order {
  std::string_view key;
  std::optional<Point> start = {}, end = {};  // surface units
  Value data = {};
};

class Overlay : public base::Counted {
 public:
  // What it tells.
  base::Callback<const Order&> dispatchEventFun;
  base::Callback<> openChat;            // the line of the chat was touched, on whatever screen
  base::Callback<> onLifeWinClosed;     // the stamina window
  base::Callback<> cardScrollMoveEnd;   // the card that the tutorial waits for is in front
  bool waitsForCard = false;            // the tutorial does

  // In this order: the scenery stands from the start, all else when the hub's files are there, the
  // buttons when the player may have them.
  virtual void initTopLayer() = 0;
  virtual void initBtns() = 0;
  // The book may be touched there; empty: nowhere.
  virtual void refreshXSCbtn(const Rect& area) = 0;
  // Tells what the book is for, until the next tap. False while it is not there.
  virtual bool ShowBookTip() { return false; }

  virtual void refreshTopCenter(std::int64_t gold, std::int64_t diamonds, std::int64_t stamina) = 0;
  virtual void refreshVIP() = 0;
  virtual void refreshHead(const std::string& url, int level, int state) = 0;
  virtual void refreshLevel(int level) = 0;
  virtual void refreshCornerIcon(std::string_view key, int num) = 0;
  virtual void refreshActivBtn(const std::string& url) = 0;
  virtual void refreshTaskBtn(const Value& task) = 0;  // {ico, act} or null
  virtual void refreshChatTextLine(const std::string& text) = 0;
  virtual void refreshAwakeSpr(double percent) = 0;
  virtual void releaseAwakeSpr() = 0;
  virtual void ShowAwakeSpr(bool on) = 0;  // with the sleeper

  // The stamina window.
  virtual void refreshLifeWin() = 0;  // opens it, or brings it up to date
  virtual bool restoreLifeWinVis() const = 0;
  virtual void ConfirmFillLife() = 0;

  // What shows, and what takes touches.
  virtual void LoadingVis(bool on) = 0;
  virtual void guideSprVis(bool on) = 0;  // how to change heroes, for who comes for the first time
  virtual void setUIBtnAlpha(double alpha) = 0;
  virtual void chatroomVis(bool on) = 0;
  virtual void cardScrollTouchable(bool on) = 0;
  virtual void ShowCards(bool on) = 0;
  virtual void ShowTop(bool on) = 0;  // head, money and ticker, which other screens leave free

  // For the tutorial. Places are in game units; none: the button is not there, or moves.
  virtual void setBtnVis(std::string_view key, bool on) = 0;
  virtual std::optional<Rect> getRectangle(std::string_view key) const = 0;
  virtual void cardScrollNowShow(int card) = 0;  // its place in `scrollBtnConfig`

  virtual void disposeAll() = 0;
};

}  // namespace hub
