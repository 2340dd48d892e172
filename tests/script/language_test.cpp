// Small programs: what they print, or the value of `main`.
#include <malloc.h>

#include <fstream>

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "base/properties/properties_builder.h"
#include "script/error.h"
#include "script/library/builtins.h"
#include "script/script.h"
#include "tests/support/errors.h"

namespace script {
namespace {

using base::Value;

// Loads `class Main { members }` and gives what its method main returns, as JSON text.
std::string Main(Script& script, const std::string& members) {
  // The class is loaded anew under the same name each time, so one Script can serve a whole table
  // of programs. New finds it without its package.
  script.LoadFromString("package a.b { class Main { " + members + " } }");
  // The list around the result lets a single number or null be written as JSON: 2 becomes "[2]".
  // "?" stands for a value that has no JSON.
  return base::WriteJson(Value::List({script.New("Main")->call("main")})).value_or("?");
}

struct Program {
  const char* text;
  const char* result;  // as JSON, in a list
};

TEST(Language, Expressions) {
  // Several rows fix an order that differs from other languages: & binds tighter than +, so 6 & 3
  // + 1 is 2 + 1. When the left side decides || or &&, the result is true or false and not its
  // value, so 5 || 7 gives true, while 0 || 7 hands on the 7.
  const Program programs[] = {
      {"10 - 2 - 3 * 2", "[2]"},
      {"6 & 3 + 1", "[3]"},
      {"1 << 4 | 3", "[19]"},
      {"-7 % 3", "[-1]"},
      {"-2 * 3", "[-6]"},
      {"#ff + 0x10", "[271]"},
      {"'5' + 1", "[\"51\"]"},
      {"5 + '1'", "[\"51\"]"},
      {"'5' - 1", "[4]"},
      {"'10' == 10", "[true]"},
      {"'a' < 'b'", "[true]"},
      {"null == nothing", "[true]"},
      {"2 < 3 == true", "[false]"},  // groups to the right: 2 < (3 == true)
      {"!0 == true", "[true]"},
      {"5 || 7", "[true]"},
      {"0 || 7", "[7]"},
      {"'' && 7", "[false]"},
      {"1 && 7", "[7]"},
      {"1 && 0 || 3", "[3]"},  // 1 && (0 || 3)
      {"3.7 is Number && 3 is int && 'x' is String", "[true]"},
      {"3.5 as int", "[null]"},
      {"{a: 1, b: , c: [2, [3]]}", "[{\"a\":1,\"b\":\"\",\"c\":[2,[3]]}]"},
      {"'a\\'b'", "[\"a\\\\'b\"]"},  // only some signs are escapes
      {"parseInt('12px', 10) + parseFloat('0.5x')", "[12.5]"},
  };
  Script script;
  for (const Program& program : programs) {
    const std::string text = program.text;
    EXPECT_EQ(Main(script, "function main() { return " + text + "; }"), program.result) << text;
  }
}

TEST(Language, Statements) {
  // Some results need a trace. In the try loop, log grows to "0f", "0fef" and "0fef2"; the return
  // takes its value there, so the last finally no longer shows. In a++ + a the right side already
  // sees the 2, which makes 3. A text that is counted up gets a 1 behind it, so '5' becomes "51".
  // In the switch, '1' matches case 1, and the break inside the if leaves the switch.
  const Program programs[] = {
      {"function main() { var n = 0; for (var i = 0; i < 10; i++) { if (i == 3) { continue; } "
       "if (i == 6) { break; } n += i; } return n; }",
       "[12]"},
      {"function main() { var n = 0; while (n < 5) { for (var i = 0; i < 9; i++) { break; } n++; } "
       "return n; }",
       "[5]"},
      {"function main() { var s = ''; var o = {a: 1, b: 2}; for (var k in o) { s += k + o[k]; } "
       "for each (var v:int in [7, 8]) { s += v; } for (k in nothing) { s = 'x'; } return s + ('b' "
       "in o); }",
       "[\"a1b278true\"]"},
      {"function f(x) { var s = ''; switch (x) { case 1: s += 'a'; case 2: s += 'b'; break; "
       "case 3: if (true) { break; } s += 'c'; default: s += 'd'; } return s; } "
       "function main() { return f(1) + '|' + f('1') + '|' + f(2) + '|' + f(3) + '|' + f(4); }",
       "[\"ab|ab|b||d\"]"},
      {"function main() { var log = ''; for (var i = 0; i < 3; i++) { try { if (i == 1) { "
       "nothing.call(); } log += i; if (i == 2) { return log; } } catch (e) { log += 'e'; } "
       "finally { log += 'f'; } } }",
       "[\"0fef2\"]"},
      {"function main() { try { a.b(); } catch (e) { try { c.d(); } catch (e) { return 'in'; } } }",
       "[\"in\"]"},
      {"function main() { var a = [1, 2]; a[3] = 4; a.push(5); return [a.length, a.join('-')]; }",
       "[[5,\"1-2--4-5\"]]"},
      {"function main() { var a = 1; var b = a++ + a; var c = ++a; return [a, b, c, a--]; }",
       "[[3,3,3,3]]"},
      {"function main() { var t = '5'; t++; var o = {n: 1, l: [1]}; o.n++; o.l[0] += 4; --o.n; "
       "return [t, o.n, o.l[0], missing.x++]; }",
       "[[\"51\",1,5,0]]"},
      {"function main() { var t = '一二三'; return t.substr(1, 1) + t.charCodeAt(0); }",
       "[\"二19968\"]"},
      {"function main() { break; continue; return 1; }", "[1]"},
      {"function main() { new Main(); 1 + 2; return 3; }", "[3]"},
  };
  Script script;
  for (const Program& program : programs) {
    EXPECT_EQ(Main(script, program.text), program.result) << program.text;
  }
}

TEST(Language, NamesAndFields) {
  // In the row with f(4) and f(), the call without an argument finds its local n null and looks
  // through it to the field: it reads 1, and the 2 it assigns lands in the field, which is why the
  // last value is 2 as well. With f(4) the local holds a value and the field is left alone.
  const Program programs[] = {
      // A local that holds null is looked through.
      {"var x = 3; function main() { var x = null; return x; }", "[3]"},
      {"var x:String; var y = 'y'; function main() { return [x, y]; }", "[[0,\"y\"]]"},
      // One that is new may begin with the field of its name.
      {"var n = 4; var t = 'a'; var o = {all: {k: 1}}; function main() { var n = n; "
       "var t = t + 'b'; for (var o in o.all) { t += o; } return [n, t]; }",
       "[[4,\"abk\"]]"},
      // A bare name that is assigned goes where it lives, else becomes a local.
      {"var x = 1; function f() { x = 5; z = 6; return z; } function main() { "
       "return [f(), x, z]; }",
       "[[6,5,null]]"},
      {"var n = 1; function f(n) { n = n + 1; return n; } function main() { "
       "return [f(4), f(), n]; }",
       "[[5,2,2]]"},
      {"function Main(a, b) { this.sum = a + b; } var sum; function main() { "
       "return new Main(3, 4).sum; }",
       "?"},
      {"function Main(a, b) { this.sum = a + b; } function main() { var m = new Main(3, 4); "
       "return m.sum; }",
       "[7]"},
      {"function f() { return 1; } function main() { var a = f; var b = this.f; "
       "return [a == b, a()]; }",
       "[[true,null]]"},  // a call looks for members, not for locals
      {"function f(a, b) { return a + b; } function main() { return [f(1, 2, 3), f('a')]; }",
       "[[3,\"aundefined\"]]"},
      {"function bad() { var x = 1; nothing.call(); return x; } function main() { var x = 2; "
       "var r = bad(); return [x, r]; }",
       "[[2,null]]"},
      {"var log = ''; function f() { log += 'f'; } function g() { log += 'g'; } "
       "function main() { this.f = nothing; for (var i = 0; i < 2; i++) { f(); this.f = this.g; } "
       "this.f = 0; return log; }",
       "[\"fg\"]"},  // a function among the fields goes before the method
      {"private var p = 'public x'; public function main() { return p; }", "[\"public x\"]"},
  };
  Script script;
  // Has to live as long as the loop, since it collects what is reported while the programs run.
  const ReportedErrors errors;  // of the method `bad`
  for (const Program& program : programs) {
    std::string result;
    try {
      result = Main(script, program.text);
    } catch (const ScriptError&) {
      // A program that cannot be read gets the same sign as a value without JSON, so the table can
      // expect "?" for it. The row with new Main(3, 4).sum does.
      result = "?";
    }
    EXPECT_EQ(result, program.result) << program.text;
  }
}

TEST(Language, WhatCannotBeRead) {
  // The language is stricter than its look suggests: a body needs braces, a return its semicolon,
  // a try its catch or finally, and a function has to stand in a class. Neither a comma before the
  // closing brace nor a quoted key is allowed in a record.
  const char* const texts[] = {
      "class A { function f() { if (1) return 2; } }",
      "class A { function f() { return 1 } }",
      "class A { function f() { a.b().c; } }",
      "class A { function f() { return f(1)(2); } }",
      "class A { function f() { var o = {a: 1,}; } }",
      "class A { function f() { var o = {'a': 1}; } }",
      "class A { function f() { for (var k:String in o) { } } }",
      "class A { function f() { try { } } }",
      "class A { function f() { x = 'abc; } }",
      "class A { /* ",
      "class A { $ }",
      "class A {",
      "function f() { }",
  };
  Script script;
  for (const char* text : texts) {
    EXPECT_THROW(script.LoadFromString(text), ScriptError) << text;
    // A text that fails halfway may not leave a class behind. The same Script goes through all
    // texts, so a leftover would show here.
    EXPECT_FALSE(script.hasScript("A"));
  }
  try {
    script.LoadFromString("class A {\n function f() {\n  if (1) return 2;\n }\n}");
    FAIL();
  } catch (const ScriptError& error) {
    // The line in this message counts from zero: the faulty statement stands on the third line and
    // is told as 2. Errors of running scripts count from one.
    EXPECT_STREQ(error.what(), "A语法错误>行号:2,  if (1) return 2;，单词：return");
  }
}

TEST(Language, BoundsEndTheCallNotTheProgram) {
  // Each program would go on or grow without end in its own way: by loops, by calls, by memory, or
  // by an object that is its own _super, where a search for a name would go round. The second one
  // also shows that a script cannot catch the bound and carry on. Sorting a long list or searching
  // a long text does much work in one call, so it cannot be charged like a small step.
  const char* const programs[] = {
      "function main() { while (true) { } }",
      "function main() { while (true) { try { while (true) { } } catch (e) { } } }",
      "function main() { return main(); }",
      "function main() { return new Main(); } function Main() { new Main(); }",
      "function main() { var s = 'abcdefghijklmnop'; while (true) { s = s + s; } }",
      "function main() { var l = []; while (true) { l.push('abcdefghijklmnopqrst' + l.length); } }",
      "function main() { var l = []; l[1000000000] = 1; }",
      "function main() { var l = []; l.length = 100000; var all = []; "
      "while (true) { all.push(l.slice(0)); } }",
      "function main() { var l = []; l.length = 100000; while (true) { l.sort(); } }",
      "function main() { var s = 'abcdefghijklmnop'; while (s.length < 1000000) { s += s; } "
      "while (true) { s.indexOf('x'); } }",
      "function main() { _super = this; }",
      "function main() { var o = new Main(); o._super = this; _super = o; }",
  };
  Limits limits;
  // Twenty million steps and 64 MiB: enough for ordinary scripts, and used up quickly by these.
  limits.steps = 20'000'000;
  limits.memory = 64 << 20;
  Script script(limits);
  const ReportedErrors errors;
  for (const char* program : programs) {
    Main(script, program);
    // The result of the endless program does not matter. What counts is that the same Script loads
    // and runs the next one as if nothing had happened.
    EXPECT_EQ(Main(script, "function main() { return 1; }"), "[1]") << program;
  }
}

// Compares the printed tree letter by letter, indentation included. The expression is read as (a -
// 1) - ((-a) * 2): the minus sign belongs to a alone, the product comes next, and the subtractions
// group to the left.
TEST(Language, TheTreeOfAClass) {
  Script script;
  EXPECT_EQ(
      script.LoadFromString("class A { function f(a) { return a - 1 - -a * 2; } }")->toString(),
      R"(package {
class A{
  void function f
    dynamic parameters a
      word a
    statements {
      return return
        calculate -
          calculate -
            name
              word a
            constant 1
          calculate *
            minus -
              name
                word a
            constant 2
}
}
)");
}

TEST(Language, LongTextsAreBuiltAndReadLetterByLetter) {
  Script script;
  // The first letter takes three bytes in UTF-8 and the rest one each, so the place of a letter is
  // not the place of its byte. Copying the whole text for each added letter, or counting from its
  // start for each one read, would make the work grow with the square of the length.
  const char* const members =
      "var ab = 'ab'; function main() { var s = '名'; "
      "for (var i = 0; i < 60000; i++) { s += ab.charAt(i % 2); } "
      "var n = 0; for (i = 0; i < s.length; i++) { n += s.charCodeAt(i); } return n; }";
  // 30,000 times 97 and 30,000 times 98 make 5,850,000, and the first letter adds 21,517.
  EXPECT_EQ(Main(script, members), "[5871517]");
}

TEST(Language, ErrorsNameClassMethodAndLine) {
  Script script;
  script.LoadFromString("class Main {\n function f(a) {\n  var b = a;\n  b.go();\n }\n}");
  const auto main = script.New("Main");
  const ReportedErrors errors;
  main->call("f", {7});
  // Fails at the same place as the call before and is not reported again, although the value is
  // now 8. The text with the 7 is the only one expected from f.
  main->call("f", {8});
  main->call("g");
  // Unlike call, this is silent when the method does not exist.
  main->callIfThere("release");
  EXPECT_EQ(errors.texts, (std::vector<std::string>{"script Main.f, line 4: 7不存在go方法",
                                                    "script Main.g: there is no such method"}));
}

// Each call reaches the object that it names, also where one line meets several classes, and where
// one of them comes anew, as with each opening of a panel.
TEST(Script, EachObjectHasTheMethodsOfItsOwnClass) {
  Script script;
  // In one line hi is called on the other object, on this and by its bare name. What was found for
  // one of them must not be used for the next.
  const auto host = script.Bring(
      "class Host { var n = 'host'; function hi() { return n + '!'; } "
      "function meet(other) { return other.hi() + ' ' + this.hi() + ' ' + hi() + ' ' + other.hi(); "
      "} }");
  for (const std::string name : {"first", "second", "third"}) {
    // The former guest is gone, and his class with him.
    const auto guest =
        script.Bring("class Guest { var n = '" + name + "'; function hi() { return n; } }");
    // The second call meets the same guest again, so a method remembered from the first one is
    // tried as well.
    for (int calls = 0; calls < 2; ++calls) {
      EXPECT_EQ(host->call("meet", {guest}).toText(), name + " host! host! " + name);
    }
    // Now both sides are the host, at the very places where a guest of another class stood just
    // before.
    EXPECT_EQ(host->call("meet", {host}).toText(), "host! host! host! host!");
    script.Forgive();
  }
}

// A listener without end costs one run, and the script that woke it goes on.
TEST(Script, WhoPassesABoundIsNotCalledAgain) {
  Script script({.steps = 1'000'000});
  Value listener;
  int heard = 0;
  const auto bell = base::MakeRef<HostClass>("Bell");
  // Keeps the function it is given, so that ring can call it later from the script of somebody
  // else. count tells how often the listener really began to run.
  bell->members.Set("listen", Value::FunctionOf([&](auto given) { return listener = given[0]; }));
  bell->members.Set("ring", Value::FunctionOf([&](auto) { return listener({}); }));
  bell->members.Set("count", Value::FunctionOf([&](auto) { return ++heard; }));
  script.Allow(bell);
  const std::string endless =
      "class Sleeper { function Sleeper() { Bell.listen(wake); }\n"
      " function wake() { Bell.count(); while (true) { } } }";
  const auto sleeper = script.Bring(endless);
  const auto ringer = script.Bring("class Ringer { function go() { Bell.ring(); return 1; } }");

  const ReportedErrors errors;
  // The listener runs into the bound inside this call, yet the ringer comes back with its 1. The
  // second time the sleeper is passed over, so heard stays at 1 and there is one message.
  EXPECT_EQ(ringer->call("go").toInt(), 1);
  EXPECT_EQ(ringer->call("go").toInt(), 1);
  EXPECT_EQ(heard, 1);
  ASSERT_EQ(errors.texts.size(), 1);
  EXPECT_EQ(errors.texts[0],
            "script Sleeper.wake, line 2: the script runs too long; Sleeper is not called again");

  // The bar holds for the class and not for the object, so a fresh object made from the same text
  // is not run either.
  script.Bring(endless)->call("wake");
  EXPECT_EQ(heard, 1) << "the same class, brought by somebody else";
  // Lifts the bar. After it the sleeper is called once more, runs into the bound again, and heard
  // becomes 2.
  script.Forgive();
  script.Bring(endless)->call("wake");
  EXPECT_EQ(heard, 2) << "another stage";
}

// A little in each frame goes on for ever; much ends soon, and takes nobody along.
TEST(Script, WhatAllUseAndHoldIsBoundedTogether) {
  const struct {
    const char *what, *work;
    const char* told;  // none: he goes on
  } cases[] = {{"a few steps", "for (var i = 0; i < 5000; i++) { }", nullptr},
               {"a third of all steps", "for (var i = 0; i < 1000000; i++) { }", "runs too long"},
               {"memory that he gives back", "all = []; all.length = 10000;", nullptr},
               {"memory that he keeps", "var l = []; l.length = 10000; all.push(l);",
                "takes too much memory"}};
  for (const auto& [what, work, told] : cases) {
    // By the measure of the second case, a million turns are about a third of the steps, so 5,000
    // turns take some 17,000. Over 1,000 frames that is more than the ten million allowed: the
    // first case lasts only because Rest gives steps back. The lists that are kept would add up to
    // ten million entries, too many for 16 MiB.
    Script script({.steps = 10'000'000, .memory = 16 << 20});
    const ReportedErrors errors;
    const auto other = script.Bring("class Other { var n = 0; function go() { return ++n; } }");
    const auto worker = script.Bring(std::string("class Worker { var all = []; function go() { ") +
                                     work + " return 1; } }");
    int went = 0;
    for (int frames = 1; frames <= 1000; ++frames, script.Rest()) {
      // A call that is no longer made gives 0, so went counts the frames in which the worker
      // finished.
      went += worker->call("go").toInt();
      // The other object must answer in each frame, also in the one where the worker is stopped.
      // Its counter would fall behind the frames if a call were left out.
      ASSERT_EQ(other->call("go").toInt(), frames) << what;
    }
    EXPECT_EQ(went == 1000, told == nullptr) << what << ", " << went;
    // The worker is still called until the last frame after it was stopped, but the reason is told
    // once.
    ASSERT_EQ(errors.texts.size(), told ? 1u : 0u) << what;
    EXPECT_TRUE(!told || errors.texts[0].find(told) != std::string::npos) << errors.texts[0];
  }
}

// Whatever he keeps, the program has taken about as much for it as he may have.
TEST(Script, AllThatIsHeldCountsWithItsWholeWeight) {
#ifdef __SANITIZE_ADDRESS__
  GTEST_SKIP() << "the sanitiser has memory of its own";
#endif
  constexpr double kBound = 32 << 20;
  // Both parts are needed: large blocks are mapped on their own and are not counted among the
  // ordinary ones.
  const auto taken = [] { return double(mallinfo2().uordblks + mallinfo2().hblkhd); };
  // Each piece of script is the body of a loop over i and keeps its things in the list l, or
  // directly in all. The fields few, longer and all and the number n come from the worker below.
  const std::pair<const char*, const char*> cases[] = {
      {"numbers", "l.push(i);"},
      {"empty lists", "l.push([]);"},
      {"records of a kind", "l.push({x: i, y: 2, z: 3});"},
      {"names of their own",
       "var r = {a: 1}; r['n' + i] = 1; r['a longer name ' + i] = 2; l.push(r);"},
      {"one big record", "all['k' + n + '_' + i] = i;"},
      {"parts of lists", "l.push(few.slice(0, 1));"},
      {"texts", "l.push('more than fourteen letters ' + i);"},
      {"parts of texts", "var t = 'more than fourteen letters,' + i; l.push(t.split(','));"},
      {"changed texts", "var t = 'more than fourteen letters'; l.push(t.toUpperCase());"},
      {"joined texts", "l.push(longer.join(''));"},
      {"numbers as texts", "l.push(n.toFixed(20));"},
      {"letters", "var t = 'few'; l.push(t.split(''));"},
      {"objects", "l.push(new Thing());"},
      {"methods", "var t = new Thing(); l.push(t.f);"}};
  for (const auto& [what, keep] : cases) {
    Script script({.memory = std::size_t(kBound)});
    const ReportedErrors errors;
    // Loaded first, so that the worker can make objects of it.
    script.LoadFromString("class Thing { var a = 1; var b = 2; function f() { } }");
    const auto worker =
        script.Bring(std::string("class Worker { var few = [1, 2]; var longer = ['more', 'than', "
                                 "'fourteen']; var all = {}; function go(n) { var l = []; "
                                 "for (var i = 0; i < 1000; i++) { ") +
                     keep + " } all['l' + n] = l; return 1; } }");
    // Taken when script and worker already exist, so that only what the calls add is measured.
    const double before = taken();
    double most = 0;
    // Each call keeps a thousand more things until the bound stops it, and then it no longer gives
    // 1. Rest comes after each call so that the steps do not run out before the memory does.
    for (int n = 0; worker->call("go", {n}).toInt() == 1; ++n, script.Rest()) {
      most = std::max(most, taken() - before);
    }
    // With a bound of 32 MiB the real use has to end between 16 and 48. A thing that the script
    // counts too heavily would stop it too early, and one counted too lightly would let it take
    // far more than it may.
    EXPECT_GT(most, kBound / 2) << what;
    EXPECT_LT(most, kBound * 1.5) << what;
  }
}

TEST(Script, ATextThatIsNoClassIsToldAndGivesNoObject) {
  Script script;
  const ReportedErrors errors;
  // Nothing at all, a class without a name, and a class that can be read but whose field fails
  // when the object is made. Each gives no object and one message, and nothing is thrown.
  for (const char* text : {"", "class {", "class A { var x = y.z(); }"}) {
    EXPECT_FALSE(script.Bring(text)) << text;
  }
  EXPECT_EQ(errors.texts.size(), 3);
}

// A digest written in the language itself, as servers send them.
constexpr const char* kSign = R"(
class Sign {
  var k = [];
  var turns = [7, 12, 17, 22, 5, 9, 14, 20, 4, 11, 16, 23, 6, 10, 15, 21];
  function Sign() {
    for (var i = 1; i < 65; i++) {
      var s = Math.sin(i);
      if (s < 0) { s = -s; }
      k.push(Math.floor(s * 4294967296));
    }
  }
  function xor(a, b) { return (a | b) - (a & b); }
  function not(a) { return -1 - a; }
  function turn(x, n) { return (x << n) | ((x >> (32 - n)) & ((1 << n) - 1)); }
  function Encrypt(text, param) {
    text = text + param;
    var words = [];
    var count = ((text.length + 8) >> 6) + 1;
    for (var i = 0; i < count * 16; i++) { words.push(0); }
    for (i = 0; i < text.length; i++) {
      words[i >> 2] = words[i >> 2] | (text.charCodeAt(i) << (i % 4 * 8));
    }
    words[text.length >> 2] = words[text.length >> 2] | (128 << (text.length % 4 * 8));
    words[count * 16 - 2] = text.length * 8;
    var a = 1732584193; var b = -271733879; var c = -1732584194; var d = 271733878;
    for (var block = 0; block < words.length; block += 16) {
      var a0 = a; var b0 = b; var c0 = c; var d0 = d;
      for (var j = 0; j < 64; j++) {
        var f; var g;
        if (j < 16) { f = (b & c) | (not(b) & d); g = j; }
        else if (j < 32) { f = (d & b) | (not(d) & c); g = (5 * j + 1) % 16; }
        else if (j < 48) { f = xor(xor(b, c), d); g = (3 * j + 5) % 16; }
        else { f = xor(c, b | not(d)); g = 7 * j % 16; }
        var sum = a + f + k[j] + words[block + g] | 0;
        a = d; d = c; c = b;
        b = b + turn(a0 * 0 + sum, turns[(j >> 4) * 4 + j % 4]) | 0;
      }
      a = a + a0 | 0; b = b + b0 | 0; c = c + c0 | 0; d = d + d0 | 0;
    }
    return hex(a) + hex(b) + hex(c) + hex(d);
  }
  function hex(x) {
    var digits = '0123456789abcdef'; var s = '';
    for (var i = 0; i < 4; i++) {
      s += digits.charAt((x >> (i * 8 + 4)) & 15) + digits.charAt((x >> (i * 8)) & 15);
    }
    return s;
  }
})";

// The class computes MD5 out of what the language has: xor is (a | b) - (a & b), so 6 and 3 give 7
// - 2 = 5, not is -1 - a, and | 0 brings a sum back to 32 bits. Its result is held against the
// library's own. One wrong shift, precedence or sign on the way would change the digest.
TEST(Script, ASigningClassGivesTheServersDigest) {
  Script script;
  // The constructor builds its table with Math.sin, so Math has to be allowed before the object is
  // made.
  script.Allow(MathClass());
  script.LoadFromString(kSign);
  const auto sign = script.New("Sign");
  // The "k" is appended to each. The last text then has 59 letters, and (59 + 8 >> 6) + 1 makes
  // two blocks, while the short ones fit into one.
  for (const char* text :
       {"", "abc", "9c1185a5c5e9fc54612808977ee8f548b2258d31 and more than one"}) {
    EXPECT_EQ(sign->call("Encrypt", {text, "k"}).toText(), base::Md5(std::string(text) + "k"));
  }
}

// An object of the program that scripts may use through a table of names. Two numbers and a method
// are listed there; blinks is not, and secret carries the mark kData.
struct Lamp : base::Host {
  const base::PropertyTable& properties() const override {
    // Built on the first call and then shared by all lamps.
    static const base::PropertyTable table = base::PropertyTable::Of<Lamp>("lamp")
                                                 .Number<&Lamp::light>("light")
                                                 .Number<&Lamp::secret>("secret", base::kData)
                                                 .Method<&Lamp::Blink>("blink");
    return table;
  }
  // Returns the new total and not the number added, so the results below also tell what came
  // before.
  int Blink(int times) { return blinks += times; }
  double light = 1, secret = 42;
  int blinks = 0;
};

TEST(Script, DrivesAHostObjectThroughItsPropertyTable) {
  Script script;
  const auto lamp = base::MakeRef<Lamp>();
  script.LoadFromString(
      "class Driver { var own = 2; function go(lamp) { lamp.light += 0.5; "
      "return [lamp.blink(2), lamp.secret]; } "
      "function become(lamp) { _super = lamp; this.light = 9; own = own + 1; blink(1); "
      "return own; } }");
  const auto driver = script.New("Driver");
  // The lamp blinks twice and says 2. The secret is 42, but its mark keeps it from scripts, which
  // get null.
  EXPECT_EQ(base::WriteJson(driver->call("go", {lamp})), "[2,null]");
  EXPECT_EQ(lamp->light, 1.5);
  // With the lamp as its _super the driver finds light and blink there, while own stays its own
  // field and goes from 2 to 3. The one blink brings the total to 3.
  EXPECT_EQ(driver->call("become", {lamp}).toInt(), 3);
  EXPECT_EQ(lamp->light, 9);
  EXPECT_EQ(lamp->blinks, 3);
  // Without an argument the method gets 0, so the total stays at 3. The call with 2 further down
  // makes it 5.
  EXPECT_EQ(driver->CallMethod("blink", {}, base::kScript).toInt(), 3);
  // A method as a listener is the same function each time.
  EXPECT_TRUE(driver->getAFunc("go").same(driver->getAFunc("go")));
  EXPECT_EQ(driver->GetMethod("blink", base::kScript)({2}).toInt(), 5);
  EXPECT_TRUE(driver->GetMethod("go", base::kData).same(driver->getAFunc("go")));
}

TEST(Script, FindsItsClassesWhateverPackageItWrites) {
  Script script;
  script.Allow(MathClass());
  // Math was allowed without a package and is imported with one, and still it is found, also when
  // it is first put into a variable. 2 and 1 make 3.
  const auto one = script.Bring(
      "package a { import some.lib.Math; class One { function f() { var m = Math; "
      "return m.max(1, 2) + Math.min(1, 2); } } }");
  EXPECT_EQ(one->call("f").toInt(), 3);
}

TEST(Script, Snippets) {
  Script script;
  const Value five = 5;
  EXPECT_EQ(script.eval("1 + 2").toInt(), 3);
  // The values handed over appear as args inside the snippet.
  EXPECT_EQ(script.eval("args[0] * 2", std::span(&five, 1)).toInt(), 10);
  script.execute("var a = 1; var b = a + 1; function twice(x) { return x * 2; }");
  EXPECT_EQ(script.eval("twice(a + b)").toInt(), 6);
  // The same text once more: whatever the first run kept of it must not change the result.
  EXPECT_EQ(script.eval("twice(a + b)").toInt(), 6);
  // Unlike a method that is called on an object, a snippet passes its error on to the caller.
  EXPECT_THROW(script.eval("nothing.call()"), ScriptError);
  // The import behind it gives no value, so the result is still that of the first expression.
  EXPECT_EQ(script.eval("args[0]; import a.b", std::span(&five, 1)).toInt(), 5);

  // A new function replaces the old one also for those that have called it.
  script.execute("function four() { return twice(2); }");
  // The function is reached both through this and by its bare name, 4 each time. With the new
  // twice each gives 40, so a call that was already looked up has to notice the change.
  EXPECT_EQ(script.eval("this.four() + four()").toInt(), 8);
  script.execute("function twice(x) { return x * 20; }");
  EXPECT_EQ(script.eval("this.four() + four()").toInt(), 80);
  // A new global object begins without them.
  script.init(Value(), "class Other { function four() { return 1; } }");
  EXPECT_EQ(script.eval("this.four() + four()").toInt(), 2);
  // The variable went with the former global object, and its name now gives null and no error.
  EXPECT_EQ(script.eval("a").kind(), base::Kind::None);

  const Value data = Value::List({1, "a\"", true, nullptr, Value::List({2}),
                                  Value::Record({{"x", 1}, {"y", Value::List({nullptr})}})});
  // A null is written as nothing: two commas meet in the outer list, and a list that holds one
  // null looks empty. Decode refuses such a gap, so null does not make the way back.
  EXPECT_EQ(Script::encode(data), "[1,\"a\\\"\",true,,[2],{x:1,y:[]}]");
  // The dot belongs to the key: "b.c" is one name and not a path.
  EXPECT_EQ(script.decode("{a:[1,2],b.c:\"x\"}")["b.c"].toText(), "x");
  EXPECT_THROW(script.decode("[1,,2]"), ScriptError);
}

// Such as servers and levels bring along; the fuzzer starts from them.
TEST(Script, WholeScriptsRun) {
  const std::pair<const char*, const char*> scripts[] = {
      {"director", "a thug comes; a thug comes; now the boxer; ! 3"},
      {"panel", "<b>lamp 120 x1</b>\n<b>noodles 12 x3</b>\n<b>tea 4 (gone)</b>0"},
      {"proof", "12034|"}};
  for (const auto& [name, result] : scripts) {
    // The path is relative, so the test has to run from the folder that contains tests. A file
    // that cannot be opened leaves the class without main, and the comparison fails.
    std::ifstream file(std::string("tests/script/scripts/") + name + ".as");
    const std::string members(std::istreambuf_iterator<char>(file), {});
    Script script;
    script.LoadFromString("class Main { " + members + " }");
    const std::string told = script.New("Main")->call("main").toText();
    // Only the beginning is fixed; the message shows the whole text when it differs.
    EXPECT_TRUE(told.starts_with(result)) << name << ": " << told;
  }
}

TEST(Script, ClassesFromFilesHavePlainNames) {
  Script script;
  std::vector<std::string> asked;
  // Asked for the text of a class that is not loaded yet. Without a value there is no such file,
  // and New throws.
  script.readFile = [&](const std::string& name) -> std::optional<std::string> {
    asked.push_back(name);
    if (name != "Known") return std::nullopt;
    return "class Known { }";
  };
  EXPECT_EQ(script.New("Known")->className(), "Known");
  for (const char* name : {"../Known", "a/b", "", "Other"}) {
    EXPECT_THROW(script.New(name), ScriptError);
  }
  // Names with a slash and the empty one are refused before the reader is asked, so a script
  // cannot reach out of its folder with them. "Other" is a plain name and is asked for, but has no
  // file.
  EXPECT_EQ(asked, (std::vector<std::string>{"Known", "Other"}));
}

}  // namespace
}  // namespace script
