// machine.h
// Runs compiled methods. Script methods that call each other take no stack of the program; all runs
// together are bounded in steps, depth and memory, and passing a bound ends one with an error.
#pragma once

#include <memory>
#include <vector>

#include "base/value/value.h"
#include "script/compile/code.h"
#include "script/dy.h"
#include "script/library/natives.h"
#include "script/run/budget.h"

namespace script {

class Script;

class Machine {
 public:
  Machine(Script& script, const Limits& limits);

  // A method; an error in it is told and gives none.
  base::Value Call(DY& self, Method& method, std::span<const base::Value> arguments);
  // Sets a new object's fields, in the order of their declaration.
  void Initialise(DY& self);
  bool isIdle() const { return frames_.empty(); }
  void Renew() { budget_.Renew(); }
  void Rest() { budget_.Rest(); }
  // A snippet, on an object with no method running; errors reach the caller.
  base::Value Run(DY& self, const std::shared_ptr<Code>& code);

 private:
  static constexpr std::size_t kRegisters = 1 << 16;

  struct Frame {
    Code* code;
    const Instruction* next;
    base::Value* registers;
    base::Value* result;  // where the caller wants it
    DY* self;
    bool entry;  // called from the program
    bool loose;  // a snippet: its errors are the caller's
  };
  struct Target;   // where a name that is assigned lives
  struct Running;  // what the loop works with

  void Enter(DY& self, Code& code, base::Value* registers, std::size_t arguments,
             base::Value* result);
  void Leave();
  base::Value Start(DY& self, Code& code, std::span<const base::Value> arguments, bool loose);
  void Loop();
  // After an error: goes on in a handler or a caller; false when the run has ended.
  bool Recover(const Instruction* at);
  static int LineOf(const Frame& frame);
  static std::string Where(const Frame& frame);
  std::size_t HeldByAll() const;
  void GiveUp(DY& self, const std::string& where, std::string_view why);

  // The slow ways of the instructions.
  void Other(Instruction i);  // what no loop waits for
  // An operand's value; a local that holds nothing is looked through.
  base::Value Seen(std::uint16_t operand);
  void Add(Instruction i);
  base::Value Calculate(Op op, const base::Value& left, const base::Value& right);
  bool Compare(Op op, const base::Value& left, const base::Value& right);
  // Counts the work that long texts and lists make where a single value is wanted.
  void Weigh(const base::Value& value);
  base::Value Named(const Site& site);
  base::Value BaseOf(const Site& site);
  base::Value CallBaseOf(const Site& site);
  base::Value MemberOf(const base::Value& object, const base::Value& name, bool last);
  base::Value MethodOf(DY& object, std::string_view name);  // as a function; none without one
  Target Find(const Site& site, std::uint16_t local);
  void Write(const base::Value& object, const base::Value& name, const base::Value& value);
  base::Value New(Site& site, std::span<const base::Value> arguments);
  Method* OwnMethod(Site& site);
  base::Value CallNamed(const Site& site, std::span<const base::Value> arguments);
  base::Value CallSite(Site& site, const base::Value& object,
                       std::span<const base::Value> arguments);
  base::Value CallOn(const base::Value& object, const base::Value& name,
                     std::span<const base::Value> arguments);

  Script& script_;
  const std::size_t deepest_;
  Budget budget_;
  Natives natives_;
  std::unique_ptr<base::Value[]> registers_;
  std::vector<Frame> frames_;
  int entries_ = 0;  // runs within runs, through functions of the program
};

}  // namespace script
