// question.h
// "Shall it be so?", and what it costs.
#pragma once

#include "base/text/text.h"
#include "core/game_manager.h"

namespace guild {

inline void Confirm(core::GameManager& game, std::string text, base::Callback<> confirmed) {
  game.AddMsg({.info = std::move(text),
               .btns = {{"确定|1", "取消|1"}},
               .callBackFun = [confirmed](const core::MsgAnswer& answer) {
                 if (answer.button == 0) confirmed();
               }});
}

// A question of which a screen's description tells text, input and more.
inline core::Message MessageOf(const base::Value& box) {
  core::Message message{.info = box["info"].textOr(""),
                        .title = box["title"].textOr(""),
                        .btns = {{"确定|1", "取消|1"}},
                        .input = box["input"].textOr("")};
  if (box["config"].isList()) message.otherDisplay = box["config"].Clone();
  return message;
}

// Puts a cost {type, num} into its places of a text; `texts` has the names of the currencies.
inline std::string WithCost(std::string text, const base::Value& cost, const base::Value& texts) {
  text = base::ReplaceFirst(text, "@costMoney@", cost["num"].textOr("0"));
  return base::ReplaceFirst(text, "@costType@", texts["costType"][cost["type"].toInt()].textOr(""));
}

}  // namespace guild
