// fight_result.h
// How a fight ended, over the whole screen: score, grade, prizes and a new level come in one after
// another. A tap hurries each of them. While the player is away it waits.
//
//   result_ = MakeRef<FightResult>(maker, reward, order.brief.ending, {this, &Stage::Quit});
#pragma once

#include "hud/result/fight_detail.h"
#include "hud/result/fight_lost.h"
#include "hud/result/fight_star.h"
#include "world/fight_order.h"

namespace hud {

class FightResult : public base::Counted {
 public:
  // `data`: {win, percent, totalScore, score, …, headPic, level, msg, prop, levelUp, timeOut,
  // pauseQuit}. Without it nothing ever happens.
  FightResult(ui::SLUIMaker& maker, const Value& data, const world::Ending& ending,
              base::Callback<> callBack = {});
  ~FightResult() override;

  // All goes, and the callback is called: once.
  void Release();

  enum class Part : std::uint8_t { TimeOut, Tip, Detail, Effect, Prize };

 private:
  void Build(const std::string& text);
  void LoadHead();
  void OnHead(const Ref<Texture>& head);
  void OnFrame();
  void Hurry();
  void Next();
  Ref<ResultPanel> Make(Part part);
  void Close();
  void OnClosed();
  void ShowHead();

  const Value data_;
  const std::string timeOutText_;
  const base::Callback<> callBack_;
  int win_ = 0;
  bool isLost_ = false;
  std::vector<Part> parts_;  // to come, the last first

  Ref<Sheet> sheet_;
  Ref<Node> panel_;
  Ref<Container> light_;
  Ref<FightStar> fightStar_;
  Ref<Node> msgText_;  // of the server
  Ref<Texture> headTexture_;
  Ref<Image> headImage_;

  Ref<ResultPanel> now_;  // hears the taps
  Ref<FightDetail> fightDetail_;
  Ref<ResultPanel> fightEffect_;
  Ref<FightLost> fightLost_;  // in its place
  int frame_ = 0;  // since the head was asked for
  bool isListening_ = false;
  base::Handle<> listening_;
  base::Scope scope_;
};

}  // namespace hud
