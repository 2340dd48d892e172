// How a fight ends.
//
//   showroom result                 won with an S, and a new level
//   showroom result 3 4             with another grade (0 lost, 1 S … 4 C, 5 without) and kind (0 to 8)
//   showroom result 1 0 --picture result.png --frames 90
//
// A tap hurries it; when all is over it begins anew.
#include "core/server/configuration.h"
#include "hud/result/fight_result.h"
#include "showroom/ui/game_page.h"

namespace showroom {
namespace {

using base::Value;

// Shows a result made of fixed numbers; only grade and kind come from the command line, and they
// stay the same for each new round.
class ResultPage : public GamePage {
 public:
  explicit ResultPage(platform::app::Application& app) : GamePage(app) {
    const auto& words = app.device.facts.arguments;
    const auto word = [&](std::size_t index, int usual) {
      // A missing word gives the usual value. One that is no number gives 0, which as a grade
      // means lost.
      return words.size() > index ? std::atoi(words[index].c_str()) : usual;
    };
    win_ = word(0, 1);
    kind_ = word(1, 0);
  }

 private:
  void Open() override {
    game.configuration.lanConData =
        Value::Record({{"fight", Value::Record({{"LOST", "下次一定赢"}})}});
    Begin();
  }
  void Begin() {
    const Value prizes = Value::Record(
        {{"EXP", 100}, {"jinbi", 110}, {"icon_ZH", 1}, {"1", 2}, {"7", 1}, {"../x", 3}});
    // Both crit values are 6, so one that does not rise is among those that do.
    const Value levelUp = Value::Record({{"curLevel", 4}, {"nextLevel", 5},
                                         {"curAttack", 24}, {"nextAttack", 36},
                                         {"curDefense", 12}, {"nextDefense", 18},
                                         {"curCrit", 6}, {"nextCrit", 6},
                                         {"curBlood", 260}, {"nextBlood", 290}});
    Value data = Value::Record({{"win", win_}, {"percent", 86}, {"totalScore", 640}, {"score", 640},
                                {"headPic", "res/nomalRes/atlas/0.png"}});
    if (win_ != 0) {
      // totalScore replaces the 640 from above and is the sum of the six others: 4780 + 1000 + 200
      // + 980 + 2000 + 1000 = 9960. Change one and the total has to follow.
      for (const auto& [key, value] : {std::pair("totalScore", 9960), {"score", 4780},
                                       {"ctime", 1000}, {"combo", 200}, {"hitTimes", 980},
                                       {"deathTimes", 2000}, {"yhSkill", 1000}}) {
        data.Set(key, value);
      }
      // Names the next better grade: 2, an A, takes "SAB"[0], which is S, and 4, a C, takes B. 1
      // has nothing above it and 5 has no grade; their index would miss the three letters.
      if (win_ > 1 && win_ < 5) data.Set("msg", std::string("少挨 2 下，就是") + "SAB"[win_ - 2]);
      data.Set("prop", prizes);
      data.Set("levelUp", levelUp);
    } else {
      data.Set("msg", "强化一次衣服，再来就更稳");
    }
    // Begin() itself is the callback for the end, so each result that is over makes way for a new
    // one.
    result_ = base::MakeRef<hud::FightResult>(maker, data, world::Ending{.kind = kind_},
                                              base::Callback<>{this, [this] { Begin(); }});
  }

  int win_, kind_;
  base::Ref<hud::FightResult> result_;
};

const Page page("result", "How a fight ends: score, grade, prizes, a new level",
                OpenGamePage<ResultPage>);

}  // namespace
}  // namespace showroom
