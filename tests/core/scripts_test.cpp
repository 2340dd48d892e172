/*
 * Checks that script classes that arrive as source text can be loaded, called and used to sign a
 * text. The fixture's Encrypt passes a class name, its source in Base64 and the parameter 7 to
 * Scripts, and gets back either what the class returned or the plain "text". The Scripts object
 * lives as long as one test, so a class brought by one call is still there for the next, and
 * several checks depend on that order.
 */
#include "core/scripts.h"

#include "common/encoding.h"
#include "tests/support/errors.h"
#include "tests/support/fight/samples.h"
#include "tests/support/game.h"

namespace core {
namespace {

using base::Value;

struct ScriptsTest : testing::Test {
  TestGame test;
  Scripts& scripts = test.ground.scripts;

  std::string Encrypt(const std::string& name, const std::string& source) {
    return scripts.Encrypt("text", Value::Record({{"algorithmName", name},
                                                  {"algorithm", common::Base64Encode(source)},
                                                  {"algorithmParam", 7}}));
  }
};

TEST_F(ScriptsTest, ComeByAddress) {
  int loaded = 0;
  // The callback runs after a failed download too, so whoever waits for the class goes on; that
  // makes two calls for one class that came.
  scripts.signers.loadAsCriptSingleClass("http://s/gone.as", "Gone", [&] { ++loaded; });
  test.http->last().Fail("404");
  scripts.signers.loadAsCriptSingleClass("http://s/dice.as", "Dice", [&] { ++loaded; });
  test.http->last().Reply("class Dice { function Throw() { return Math.random() < 1; } }");
  EXPECT_EQ(loaded, 2);
  EXPECT_TRUE(scripts.signers.getASCriptClassWithName("Dice")->call("Throw").toBool());
}

TEST_F(ScriptsTest, SignWhateverElseHasTheSignersName) {
  const std::string sign = Sample("Sign.as", "content/src/files/server");
  // The sample signs with the MD5 of the text followed by the parameter, "text" + "7".
  const std::string proof = base::Md5("text7");
  EXPECT_EQ(Encrypt("Sign", sign), proof);
  // Panels and stages bring a class of the same name and then drop it; neither may touch the one
  // the signers hold.
  for (script::Script* other : {&scripts.panels, &scripts.stages}) {
    EXPECT_TRUE(other->Bring("class Sign { function Encrypt(text, param) { return 'mine'; } }"));
    other->DropShared("Sign");
  }
  EXPECT_EQ(Encrypt("Sign", sign), proof);
  EXPECT_EQ(Encrypt("Sign", "class Sign { }"), proof) << "the first source counts";
  EXPECT_EQ(Encrypt("", sign), "text");
  EXPECT_EQ(Encrypt("Coder",
                    "class Coder { function Encrypt(text) { "
                    "var code = Base64v3.encodeString(text); "
                    "return code + Base64v3.decodeToString(code); } }"),
            "dGV4dA==text");
}

TEST_F(ScriptsTest, LeaveTheTextUnsignedWhenTheirClassCannotWork) {
  // Greedy would not end by itself: its text grows from 4 characters to 12, then 32, so something
  // must stop the script.
  const std::pair<const char*, const char*> classes[] = {
      {"Empty", ""},
      {"Unreadable", "class Unreadable {"},
      {"Named", "class Otherwise { function Encrypt(text, param) { return 'x'; } }"},
      {"Idle", "class Idle { }"},
      {"Wrong", "class Wrong { function Encrypt(text, param) { return text.nothing.here; } }"},
      {"Mute", "class Mute { function Encrypt(text, param) { return 7; } }"},
      {"Greedy",
       "class Greedy { function Encrypt(text, param) { "
       "while (true) { text = Base64v3.encodeString(text + text); } } }"},
  };
  for (const auto& [name, source] : classes) {
    const ReportedErrors errors;
    EXPECT_EQ(Encrypt(name, source), "text") << name;
    // The second call meets a class that has failed before: the text stays plain again, and both
    // calls together report one error at most.
    EXPECT_EQ(Encrypt(name, source), "text") << name;
    EXPECT_LE(errors.texts.size(), 1) << name;
  }
}

}  // namespace
}  // namespace core
