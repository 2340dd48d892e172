/*
 * Checks two managers that load script classes and hand out their objects. The tests pass in the
 * functions that fetch the files, so they decide when a text arrives and can read the order of
 * events out of one string. Answers for the ScriptManager are held back and given by hand, those
 * for the ASCriptManager come at once, within the request. The classes are then used through their
 * instances, whose variables show whether an object was kept or made anew.
 */
#include "base/codec/json.h"
#include "script/as_script_manager.h"
#include "script/script_manager.h"
#include "tests/support/errors.h"

namespace script {
namespace {

using base::Value;

TEST(ScriptManager, ServesTheNewestRequestFirstAndSharesObjects) {
  Script script;
  std::string order;
  std::vector<std::function<void()>> answers;
  ScriptManager manager(script, [&](const auto& urls, auto answer) {
    for (const std::string& url : urls) order += url;
    answers.push_back([urls, answer] {
      Value texts = Value::Record();
      for (const std::string& url : urls) texts.Set(url, "class " + url + " { }");
      answer({texts});
    });
  });
  for (const char* name : {"A", "B", "C"}) {
    manager.loadAsCriptSingleClass(name, name,
                                   [&, name] { order += std::string("(") + name + ")"; });
  }
  // An answer can make the manager ask for the next file, which adds to answers while the loop
  // runs. So the loop goes by index and calls a copy: a growing vector may move its elements and
  // would destroy the function during its own call.
  for (std::size_t i = 0; i < answers.size(); ++i) {
    const auto answer = answers[i];
    answer();
  }
  // A is fetched at once while B and C wait. Its callback runs before the next request goes out,
  // and that one is C, the newest.
  EXPECT_EQ(order, "A(A)C(C)B(B)");

  EXPECT_EQ(manager.getASCriptClassWithName("A"), manager.getASCriptClassWithUrl("A"));
  EXPECT_NE(manager.getASCriptClassWithName("A", ScriptManager::NEWCLASS),
            manager.getASCriptClassWithName("A"));
  EXPECT_FALSE(manager.getASCriptClassWithName("D"));
}

TEST(ASCriptManager, LoadsOneAfterAnotherAndGoesOnAfterAFailure) {
  Script script;
  std::string log;
  ASCriptManager::Slots slots;
  slots.load = [&](const auto& urls, auto answer) {
    const Value texts = base::ParseJson(
        R"({"b.as":"class {", "a.as":"class Good { var n; function add(x) { n += x; } }"})");
    answer({texts, texts.has(urls[0]) ? "" : "404"});
  };
  slots.ShowMsg = [&](const std::string& message) { log += message + "\n"; };
  ASCriptManager manager(script, slots);
  const auto note = [&](bool ok) { log += ok ? "+" : "-"; };
  const Value actions = base::ParseJson(
      R"([{"className":"Good","type":"setParam","param":[{"name":"n","value":2}]},
          {"className":"Good","type":"doFun","funName":"add","param":[3]}])");
  const ReportedErrors errors;  // the text that is no class
  manager.RegistClassByLoad("Gone", "g.as", {}, note);
  manager.RegistClassByLoad("Bad", "b.as", {}, note);
  manager.RegistClassByLoad("Good", "a.as", actions, note);
  ASSERT_EQ(errors.texts.size(), 2);  // the file that is missing, the text that is no class
  EXPECT_NE(errors.texts[0].find("g.as: 404"), std::string::npos);
  // Only the missing file brings up a message, ahead of its "-". The broken text adds a bare "-",
  // and Good still gets its turn.
  EXPECT_EQ(log, "这个页面打不开，请稍后再试。\n--+");
  // The actions run in their order: setParam puts 2 into n, then add(3) makes it 5.
  EXPECT_EQ(manager.GetClassInstance("Good")->GetProperty("n", base::kScript).toInt(), 5);
  manager.DoAction(base::ParseJson(
      R"([{"className":"Bad","type":"deleteClass"}, {"className":"Good","type":"deleteClass"}])"));
  // Asking again after deleteClass gives a new object, whose n was never set and reads as 0.
  EXPECT_EQ(manager.GetClassInstance("Good")->GetProperty("n", base::kScript).toInt(), 0);
}

TEST(ASCriptManager, WhoWasGivenUpGetsAnotherChanceWithHisText) {
  Script script({.steps = 1000});
  ASCriptManager manager(script);
  const char* const text =
      "class Slow { var runs = 0; function run(n) { runs++; "
      "while (n > 0) { n--; } } }";
  const auto runs = [&](int turns) {
    manager.GetClassInstance("Slow")->call("run", {turns});
    return manager.GetClassInstance("Slow")->GetProperty("runs", base::kScript).toInt();
  };
  manager.RegistClassByCode(text);
  const ReportedErrors errors;
  // runs++ stands before the loop, so the call is counted although 10,000 turns go past the limit
  // of 1000 steps.
  EXPECT_EQ(runs(10'000), 1);
  EXPECT_EQ(runs(1), 1) << "not called again";
  manager.RegistClassByCode(text);  // its panel opens once more
  // 1 and not 2: the class starts over with a new object that counts from 0. Further down,
  // registering a class that works keeps its object, so the count reaches 3.
  EXPECT_EQ(runs(1), 1);
  EXPECT_EQ(runs(1), 2);
  manager.RegistClassByCode(text);
  EXPECT_EQ(runs(1), 3) << "who works goes on";
  EXPECT_EQ(errors.texts.size(), 1);
}

}  // namespace
}  // namespace script
