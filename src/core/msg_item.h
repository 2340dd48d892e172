// msg_item.h
// A message for the player, shown in a box of its own above every screen.
//
//   AddMsg("Not enough coins");
//   AddMsg({.info = "Sell it?", .btns = {{"Sell", "Keep"}}, .callBackFun = {this, &Bag::OnSell}});
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/events/callback.h"
#include "base/properties/properties.h"

namespace core {

// What the player chose. A box that is only closed answers the button -1; -2 is a touch on another
// item, after which the box stays open.
struct MsgAnswer {
  int button = -1;
  int option = -1;  // the chosen one of `options`; -1 also when the back key closed the box
  std::string input;
  std::string key;  // of the touched item among `otherDisplay`
};

struct Message {
  std::string info;  // simple markup is understood
  std::string title = {};
  int headId = -1;  // the picture beside the box: 0, 1, or -1 = any of the two
  // At most two captions, each with "|0" behind it when it cannot be pressed. None: "确定" if
  // somebody waits for the answer. An empty list: no buttons, and a tap anywhere closes it.
  std::optional<std::vector<std::string>> btns = {};
  base::Callback<const MsgAnswer&> callBackFun = {};
  // "caption|picture", one of which is chosen; an empty list has its place all the same.
  std::optional<std::vector<std::string>> options = {};
  int defOption = 0;
  std::string input = {};         // "label|picture" of a line to type in; empty: no such line
  base::Value otherDisplay = {};  // a list of more items for the box's description
};

// A message on its way to the box.
struct MsgItem : base::Host, Message {
  explicit MsgItem(Message message) : Message(std::move(message)) {}
};

}  // namespace core
