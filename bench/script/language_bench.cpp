// The interpreter beside Lua 5.4: the same small programs in both.
#include <benchmark/benchmark.h>

#include <lua.hpp>

#include "script/script.h"

namespace {

// Runs pairs of equivalent programs, one in the script language and one in Lua, and registers each
// pair under a common name such as "recursion/ours" and "recursion/lua". Ours wraps the members
// into a class and calls main on one object; Lua loads the chunk once and calls its global main.
// Loading and whatever the constructor or the chunk prepares stay outside the timed loop, so only
// main is compared.
struct Program {
  const char* name;
  const char* ours;  // members of a class; `main` runs
  const char* lua;   // defines the function main
};

// Both sides of a pair must do the same work, or the comparison means nothing. Loops have equal
// rounds, so i < 5000 faces 0 to 4999, and both texts end 23,890 characters long. Where a program
// has a function Main, that is the constructor and fills the data before timing; Lua does this at
// the top of its chunk. In "methods", n isn't reset and grows from round to round on both sides.
constexpr Program kPrograms[] = {
    {"recursion",
     "function fib(n) { if (n < 2) { return n; } return fib(n - 1) + fib(n - 2); } "
     "function main() { return fib(24); }",
     "local function fib(n) if n < 2 then return n end return fib(n - 1) + fib(n - 2) end "
     "function main() return fib(24) end"},
    {"methods",
     "var n = 0; function add(x) { this.n = this.n + x; } "
     "function main() { for (var i = 0; i < 100000; i++) { this.add(i); } return this.n; }",
     "local C = {} C.__index = C function C:add(x) self.n = self.n + x end "
     "local o = setmetatable({n = 0}, C) "
     "function main() for i = 0, 99999 do o:add(i) end return o.n end"},
    {"arithmetic",
     "function main() { var s = 0; for (var i = 0; i < 200000; i++) { s = (s * 3 + i) % 1000; } "
     "return s; }",
     "function main() local s = 0.0 for i = 0, 199999 do s = (s * 3 + i) % 1000 end return s end"},
    {"text",
     "function main() { var s = ''; for (var i = 0; i < 5000; i++) { s = s + i + ','; } "
     "return s.length; }",
     "function main() local s = '' for i = 0, 4999 do s = s .. i .. ',' end return #s end"},
    {"list",
     "function main() { var l = []; for (var i = 0; i < 20000; i++) { l[i] = i; } var s = 0; "
     "for (var j = 0; j < 5; j++) { for (i = 0; i < 20000; i++) { s += l[i]; } } return s; }",
     "function main() local l = {} for i = 0, 19999 do l[i] = i end local s = 0 "
     "for j = 0, 4 do for i = 0, 19999 do s = s + l[i] end end return s end"},
    {"record",
     "function main() { var s = 0; for (var i = 0; i < 20000; i++) { var p = {x: i, y: 2, z: 3}; "
     "p.x = p.x + p.y; s += p.x * p.z; } return s; }",
     "function main() local s = 0 for i = 0, 19999 do local p = {x = i, y = 2, z = 3} "
     "p.x = p.x + p.y s = s + p.x * p.z end return s end"},
    {"letters",
     "var t = ''; function Main() { for (var i = 0; i < 20000; i++) { t += i % 10; } } "
     "function main() { var s = 0; for (var i = 0; i < t.length; i++) { s += t.charCodeAt(i); } "
     "return s; }",
     "local t = string.rep('0123456789', 2000) "
     "function main() local s = 0 for i = 1, #t do s = s + t:byte(i) end return s end"},
    {"objects",
     "var x = 0; var y = 1; var tags = null; function Main(a) { x = a; } "
     "function main() { var s = 0; for (var i = 0; i < 10000; i++) { var o = new Main(i); "
     "s += o.x; } return s; }",
     "local C = {} C.__index = C local function new(a) "
     "local o = setmetatable({x = 0, y = 1, tags = nil}, C) o.x = a return o end "
     "function main() local s = 0 for i = 0, 9999 do local o = new(i) s = s + o.x end "
     "return s end"},
    {"each",
     "var l = []; function Main() { for (var i = 0; i < 20000; i++) { l.push(i); } } "
     "function main() { var s = 0; for each (var v in l) { s += v; } return s; }",
     "local l = {} for i = 1, 20000 do l[i] = i - 1 end "
     "function main() local s = 0 for _, v in ipairs(l) do s = s + v end return s end"},
};

void Ours(benchmark::State& state, const Program& program) {
  script::Script interpreter;
  interpreter.LoadFromString(std::string("class Main { ") + program.ours + " }");
  // Makes the object once, so members such as the list in "each" are filled here and merely read
  // by the timed calls.
  const auto object = interpreter.New("Main");
  for (auto _ : state) {
    // One interpreter serves all rounds, so its account is cleared before each call and doesn't
    // add up over a long run.
    interpreter.Forgive();  // what it has used
    benchmark::DoNotOptimize(object->call("main"));
  }
}

void Lua(benchmark::State& state, const Program& program) {
  lua_State* lua = luaL_newstate();
  luaL_openlibs(lua);
  // On failure the message lies on top of the stack. SkipWithError keeps the loop below from
  // running, so a missing main isn't called, and the state is still closed at the end.
  if (luaL_dostring(lua, program.lua)) state.SkipWithError(lua_tostring(lua, -1));
  for (auto _ : state) {
    lua_getglobal(lua, "main");
    // No arguments, one result. The call is unprotected: an error inside main would end the whole
    // process.
    lua_call(lua, 0, 1);
    // Takes the result off again; otherwise the stack would grow by one value in each round.
    lua_pop(lua, 1);
  }
  lua_close(lua);
}

// The lambda runs while the globals are set up, before the benchmarks are started; the constant
// exists only to trigger it. The table is constexpr and so is ready by then.
const bool kRegistered = [] {
  for (const Program& program : kPrograms) {
    benchmark::RegisterBenchmark((std::string(program.name) + "/ours").c_str(), Ours, program);
    benchmark::RegisterBenchmark((std::string(program.name) + "/lua").c_str(), Lua, program);
  }
  return true;
}();

}  // namespace
