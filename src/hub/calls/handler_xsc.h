// handler_xsc.h
// The way into a practice fight: one of its stages is chosen, the list of its files, the hero's
// numbers and the comments are fetched, and the map takes over from there.
#pragma once

#include "hub/calls/doors.h"

namespace hub {

class HandlerXSC : public base::Counted, private core::GameCalls {
 public:
  explicit HandlerXSC(core::GameManager& game) : GameCalls(game), doors_(game) {}

  // For a hero by his key in "roleCon". Nothing while another fight is being prepared. `failed` is
  // called after the player was told why there is none.
  void initStart(const std::string& roleId, const std::string& fightClass,
                 base::Callback<> failed = {});
  // Nobody waits for it any more.
  void Release();

 private:
  using Value = base::Value;
  void OnFiles(const Value& list);
  void OnFightData(const Value& result);
  void OnDanmu(const Value& comments);
  void Fail(const char* text);

  Doors doors_;
  bool isRun_ = false;
  std::string roleId_, fightClass_;
  base::Callback<> callBackFun_;
  Value stage_, files_;  // what the map gets
  base::Scope preparing_;
  base::Handle<> busy_;
};

}  // namespace hub
