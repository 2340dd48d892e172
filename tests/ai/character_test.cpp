// How characters are read: formats, conditions, directions.
#include <gtest/gtest.h>

#include "ai/angles.h"
#include "ai/character/characters.h"
#include "ai/role/acd_role.h"
#include "base/codec/json.h"
#include "protocol/fight_names.h"
#include "tests/support/fight/plain_fight.h"

namespace ai {
namespace {

using base::ParseJson;
using base::Value;

// Angles grow from +x towards -z, so +z is 270 and the diagonal between +z and +x is 315. The last
// case fixes the answer for no direction at all: 270, as for +z.
TEST(AnglesTest, DirectionsOnTheGround) {
  const struct {
    double x, z, angle;
  } cases[] = {{1, 0, 0}, {0, -1, 90}, {-1, 0, 180}, {0, 1, 270}, {1, 1, 315}, {0, 0, 270}};
  for (const auto& [x, z, angle] : cases) EXPECT_NEAR(getDirect(x, z), angle, 1e-9) << x << z;
  // Turning has to go the same way round as getDirect counts: +x turned by 90 is -z, whose angle
  // is 90.
  const Point turned = rotateVector3D({1, 0, 0}, 90);
  EXPECT_NEAR(turned.z, -1, 1e-9);
  EXPECT_EQ(getResizeAngle(-30), 330);
  // Whole turns come out as 360, not as 0, so callers can't count on a result below 360.
  EXPECT_EQ(getResizeAngle(720), 360);
}

// The content tool lets these pass.
TEST(CharacterTest, KnowsAllTermsThatMayBeWritten) {
  // Each term is read with nothing but its type, so Read has to find the rule even if every other
  // key is absent. A name added to the list without a rule fails here.
  for (const std::string_view type : protocol::kAiTerms) {
    EXPECT_TRUE(Term::Read(Value::Record({{"type", type}})).rule) << type;
  }
}

// A sample for each kind of clip. Names may carry a number, as "pickUp_1" does.
TEST(CharacterTest, ClipsTellWhatAFighterDoes) {
  const std::pair<const char*, ActionNameKey> cases[] = {
      {"readySide", ActionNameKey::READY},       {"walkBack", ActionNameKey::MOVE},
      {"gather", ActionNameKey::ATTACK},         {"hitFlyOut", ActionNameKey::BEATEN},
      {"pickUp_1", ActionNameKey::BE_THROWN},    {"die", ActionNameKey::CAN_DO_NOTHING},
      {"FastRun", ActionNameKey::CAN_DO_NOTHING}};
  for (const auto& [clip, key] : cases) EXPECT_EQ(KeyOfAction(clip), key) << clip;
}

TEST(CharacterTest, OldFormatsAreBroughtUpToDateAndStayAsTheyWere) {
  // The combo only names its list "jab", its terms lack "enemyExist", and the steps have no end.
  // Bringing it up to date has to mend all three.
  const Value old = ParseJson(R"({"charNum":1,"char0":{
      "ctrlListGroup":{"jab":{"ctrlNum":2,"ctrl0":{"delay":0,"direct":{"type":"faceCd","coord":"enemyCd"}},
                              "ctrl1":{"delay":1,"a":1}}},
      "actCombineGroup":{"actCombineNum":1,"actCombine0":{"ctrlList":"jab",
                         "term":{"termNum":1,"term0":{"type":"hpMore"}}}}}})");
  // Taken before the conversion, to show that LatestVersion works on a copy and leaves its
  // argument alone.
  const std::string before = *base::WriteJson(old);
  const Value combo = LatestVersion(old)["char0"]["actCombineGroup"]["actCombine0"];
  EXPECT_EQ(*base::WriteJson(old), before);
  EXPECT_EQ(combo["weight"].toInt(), 1);
  // The new term goes in front, so hpMore moves from term0 to term1.
  EXPECT_EQ(combo["term"]["term0"]["type"].text(), "enemyExist");
  EXPECT_EQ(combo["term"]["term1"]["type"].text(), "hpMore");
  // The two steps of "jab" now stand in the combo itself, with a closing one behind them: ctrl0,
  // ctrl1 and ctrl2.
  EXPECT_EQ(combo["ctrlNum"].toInt(), 3);
  EXPECT_EQ(combo["ctrl2"]["end"].toInt(), 1);
  EXPECT_EQ(combo["ctrl0"]["direct"]["justTurnDirect"].toInt(), 1);
}

TEST(CharacterTest, Conditions) {
  PlainFight fight;
  fight.Add("hero", "master", {0, 0, 0}, {}).life = 40;
  auto& monster = fight.Add("m", "monster", {90, 0, 0}, ParseJson(R"({"ver":"1.4","charNum":1})"));
  monster.life = 29;
  // It must stay 90 away from the hero, for the conditions about distance below.
  monster.speed = 0;
  fight.control.reset();
  // An enemy is known only from the 31st tick on; with fewer, "enemyExist" and the distances would
  // not hold.
  for (int i = 0; i < 31; ++i) fight.Tick();
  FSMAcdRole& role = *fight.control.group().getArcadeRole("m");
  // The lives 40 and 29 return in these cases. For calcMode, 29 - 29 is 0 and holds, 29 - 30 is -1
  // and does not. Missing numbers, an unknown type and a role that is not there make a condition
  // false, not an error.
  const std::pair<const char*, bool> cases[] = {
      {R"({"type":"hpLessScale","hpScale":0.3})", true},
      {R"({"type":"hpMoreScale"})", false},
      {R"({"type":"enemyExist"})", true},
      {R"({"type":"teammateExist"})", false},
      {R"({"type":"roleExist","roleTag":"master"})", true},
      {R"({"type":"disFEnemyLess","dis":100})", true},
      {R"({"type":"disFEnemyMore","dis":100000})", false},
      {R"({"type":"enemyNearMore","num":0})", true},
      {R"({"type":"gameRtMore","time":31})", false},
      {R"({"type":"calcMode","calc":"curHp-29","reKey":["curHp"]})", true},
      {R"({"type":"calcMode","calc":"curHp-30","reKey":["curHp"]})", false},
      {R"({"type":"calcMode","calc":"5>3"})", true},
      {R"({"type":"calcMode"})", false},
      {R"({"type":"rDataCompare","data0":{"sDataKey":"life"},"rst":"<","data1":30})", true},
      {R"({"type":"rDataCompare","data0":{"roleTag":"enemy","sDataKey":"life"},"rst":"==","data1":40})",
       true},
      {R"({"type":"rDataCompare","data0":{"roleTag":"nobody","sDataKey":"life"},"rst":"!=","data1":4})",
       false},
      {R"({"type":"unknown"})", false},
  };
  for (const auto& [condition, holds] : cases) {
    const std::string text = std::string(R"({"termNum":1,"term0":)") + condition + "}";
    EXPECT_EQ(TermGroup::Read(ParseJson(text)).caseMatchTermGroup(role), holds) << condition;
  }
  // A term that is announced but absent counts as not met, while a group without terms is always
  // met.
  EXPECT_FALSE(TermGroup::Read(ParseJson(R"({"termNum":1})")).caseMatchTermGroup(role));
  EXPECT_TRUE(TermGroup::Read({}).caseMatchTermGroup(role));
}

}  // namespace
}  // namespace ai
