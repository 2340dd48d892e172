// handler_xsc.h
// The way into a practice fight: one of its stages is chosen, the list of its files, the hero's
// numbers and the comments are fetched, and the map takes over from there.
#pragma once

#include "core/patterns/game_calls.h"

namespace hub {

class HandlerXSC : public base::Counted, private core::GameCalls {
 public:
  explicit HandlerXSC(core::GameManager& game) : GameCalls(game) {}

  // For a hero by his key in "roleCon". Nothing while another fight is being prepared. `failed` is
  // called after the player was told why there is none.
  void initStart(const std::string& roleId, const std::string& fightClass,
                 base::Callback<> failed = {});
  void Release();

 private:
  using Value = base::Value;
  void OnTable(const Value& table);
  void OnFiles(const Value& list);
  void OnFightData(core::NoticeEvent& event);
  void OnDanmu(core::NoticeEvent& event);
  void Send(core::Text type, std::string_view key, const Value& value);
  void Fail(const char* text);

  bool isRun_ = false;
  std::string roleId_, fightClass_;
  base::Callback<> callBackFun_;
  Value xscData_;  // the table "xinshoucun"; kept for the next time
  Value gameObj_;  // what the map gets
};

}  // namespace hub
