// code.h
// What a method is compiled to: instructions for a machine with registers. The first registers are
// the parameters, then come the other local names, then room for intermediate values.
#pragma once

#include <set>
#include <span>
#include <string>
#include <vector>

#include "base/value/value.h"

namespace script {

class GenTree;
struct Method;
class Letters;
using TextFunction = base::Value (*)(const Letters& text, std::span<const base::Value> arguments);

// r = registers, k = constants, s = sites; `a`, `b`, `c` are the instruction's numbers.
enum class Op : std::uint16_t {
  // Jump when r[a] compares so with operand b; the first of each pair when it does not.
  NotLess,
  Less,
  NotLessEqual,
  LessEqual,
  NotGreater,
  Greater,
  NotGreaterEqual,
  GreaterEqual,
  NotEqual,
  Equal,

  // r[a] = r[b] op operand c
  Add,
  Subtract,
  Multiply,
  Divide,
  Modulo,
  And,
  Or,
  ShiftLeft,
  ShiftRight,

  Load,       // r[a] = k[b]
  Copy,       // r[a] = r[b]; a local that holds nothing is looked through, as in every reading
  This,       // r[a] = the object
  Super,      // r[a] = what holds the object's fields
  Name,       // r[a] = the value of name s[b], which is no local
  Base,       // r[a] = the first step of a path, name s[b]; local c - 1, if any, goes first
  CallBase,   // the same for the path of a call
  Field,      // r[a] = this.s[b]
  Member,     // r[a] = r[b].s[c]; Field, Member and Index give methods too
  Index,      // r[a] = r[b][r[c]]
  Step,       // as Member, on the way to a later step
  StepIndex,  // as Index, on the way to a later step

  Current,    // r[a] = what an assignment to name s[b] would replace; local c - 1, if any
  Set,        // name s[b] = r[a]; local c - 1, if any
  SetField,   // this.s[b] = r[a]
  SetMember,  // r[a].s[b] = r[c]
  SetIndex,   // r[a][r[b]] = r[c]

  Minus,     // r[a] = -r[b]
  ToNumber,  // r[a] = r[b] as number
  Not,       // r[a] = !r[b]
  IsA,       // r[a] = r[b] is r[c]
  AsA,       // r[a] = r[b] as r[c]
  In,        // r[a] = r[b] in r[c]

  // Jumps, also those above, go c instructions on or back, counted from the next one.
  Jump,
  JumpIf,  // when r[a]
  JumpIfNot,
  JumpIfNothing,     // when r[a] is none or null
  JumpUnlessTarget,  // when name s[a] stands nowhere, so that nothing could be assigned

  NewList,    // r[a] = []
  Push,       // r[b] goes behind the list r[a]
  NewRecord,  // r[a] = a record with the keys of k[b]
  New,        // r[a] = new s[b](r[a] … c arguments)
  // Calls: the arguments stand from r[a], behind the object where there is one; the result is r[a].
  CallName,    // s[b](…c)
  CallThis,    // this.s[b](…c)
  CallMember,  // r[a].s[b](…c)
  CallIndex,   // r[a][r[a + 1]](…c)

  Each,       // r[a], r[a + 1], r[a + 2]: begins a pass over the members of r[a]
  NextKey,    // r[b] = the next name; jumps when there is none
  NextValue,  // r[b] = the next value; likewise
  Import,     // binds name s[b]
  Throw,      // the error r[a] goes on
  Return,     // r[a]
  ReturnNone,
};

// The operation so many places behind another one.
inline Op operator+(Op op, int places) { return static_cast<Op>(static_cast<int>(op) + places); }

// An operand is a register or, with this bit, a constant.
constexpr std::uint16_t kConstant = 0x8000;

struct Instruction {
  Op op;
  std::uint16_t a = 0, b = 0, c = 0;
};

// A name in the text, with what was found there last time.
struct Site {
  base::Value name;
  std::uint32_t place = 0;            // among the members of the record that was asked
  std::uint64_t fieldsWithout = 0;    // keys of an object that has no such field
  std::uint64_t bindingsWithout = 0;  // keys of a class that binds no such function
  Method* method = nullptr;           // of the object itself
  std::uint64_t theirClass = 0;       // the class of another object that was called,
  Method* theirMethod = nullptr;      // and its method
  TextFunction letters = nullptr;     // that texts have by this name
  GenTree* made = nullptr;            // the class of this name, as long as
  int definitions = 0;                // no other has come since
};

// Errors between `from` and `to` go on at `target`, with the error in a register.
struct Handler {
  std::uint16_t from, to, target, error;
};

struct Code {
  std::string name;
  std::vector<Instruction> instructions;
  std::vector<int> lines;  // of each instruction, counted from 0
  std::vector<base::Value> constants;
  std::vector<Site> sites;        // the first ones name the locals
  std::vector<Handler> handlers;  // inner ones first
  std::uint16_t parameters = 0, locals = 0, registers = 0;
  std::set<int> wrongLines;  // whose errors have been told
};

}  // namespace script
