// compiler.h
// Compiles one method or snippet. Names that can only be locals are told apart here, so that
// running does not search for them; all others follow the language's order of look-up.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "script/compile/code.h"
#include "script/read/gnode.h"

namespace script {

class Compiler {
 public:
  // A function's body, with its parameters.
  static std::shared_ptr<Code> Function(const GNode& function);
  // Statements or one expression that run on an object with no method running: their variables are
  // fields. An expression's value is returned.
  static std::shared_ptr<Code> Loose(const GNode& node, std::string name);

 private:
  using Register = std::uint16_t;
  using Jumps = std::vector<std::size_t>;  // instructions whose way is still open

  // Something around the present statement that break, continue or return may leave.
  struct Exit {
    enum Kind { Loop, Switch, Try } kind;
    Jumps breaks = {}, continues = {};
    const GNode* last = nullptr;  // the finally block of a try
    // Inside, but not guarded by the try.
    std::vector<std::pair<std::size_t, std::size_t>> gaps = {};
  };
  // Gives intermediate registers back at the end of a block.
  class Scratch {
   public:
    explicit Scratch(Compiler& compiler) : compiler_(compiler), top_(compiler.top_) {}
    ~Scratch() { compiler_.top_ = top_; }

   private:
    Compiler& compiler_;
    std::size_t top_;
  };

  explicit Compiler(std::string name);
  std::shared_ptr<Code> Finish();

  void Statement(const GNode& node);
  void Statements(const GNode& block, std::size_t from = 0);
  using Combining = std::optional<Op>;  // of "+=" and the like
  void Assign(const GNode& node);
  void AssignSolid(const std::string& name, const GNode& value, Combining combining);
  void AssignName(const std::string& name, const GNode& value, Combining combining);
  void AssignMember(const GNode& target, const GNode& value, Combining combining);
  void Extend(const GNode& sum, Register local);  // adds all but the first operand
  void If(const GNode& node);
  void While(const GNode& node);
  void For(const GNode& node);
  void ForMembers(const GNode& node);
  void Loop(const GNode& body, const GNode& condition, const GNode* step);
  void Switch(const GNode& node);
  void Try(const GNode& node);
  void Leave(GNodeType how);
  void Return(const GNode& node);
  void RunFinally(std::size_t downTo);

  // The register in which a value stands: a local's own, unless `later` could change it meanwhile.
  Register Get(const GNode& node, const GNode* later = nullptr);
  void Into(const GNode& node, Register target);
  void Calculate(const GNode& node, Register target);
  void Combine(Op op, Register target, Register left, const GNode& right);
  Register Operand(const GNode& node);              // a constant stays one
  void Choose(const GNode& node, Register target);  // && and || as values
  void Truth(const GNode& node, Register target);   // a comparison as value
  // Jumps when the truth of the node is `when`, else goes on.
  void Condition(const GNode& node, bool when, Jumps& jumps);
  void Compare(const GNode& node, bool when, Jumps& jumps);
  void Read(const GNode& path, Register target);
  void Step(const GNode& step, Register object, Register target, bool last);
  // All steps of a path but the last; the register that holds what they lead to.
  Register Container(const GNode& path, const GNode* later);
  void Increment(const GNode& node, Register target, bool wanted);
  void IncrementSolid(const GNode& node, Register target, bool wanted);
  void Call(const GNode& node, Register target);
  void Construct(const GNode& node, Register target);
  void ListOf(const GNode& node, Register target);
  void RecordOf(const GNode& node, Register target);
  std::uint16_t Arguments(const GNode& call);

  void Emit(Op op, std::size_t a = 0, std::size_t b = 0, std::size_t c = 0);
  void Jump(Op op, Jumps& jumps, std::size_t a = 0, std::size_t b = 0);
  void Land(const Jumps& jumps, std::size_t place);
  void Land(const Jumps& jumps) { Land(jumps, here()); }
  std::size_t here() const { return code_->instructions.size(); }

  void CollectLocals(const GNode& node);
  // Finds the locals that always hold something where they are read: they need no looking through.
  void FindSolid(const GNode& node, std::unordered_set<std::string>& declared);
  void AddLocal(const std::string& name);
  std::uint16_t Site(const std::string& name);
  std::uint16_t Constant(const base::Value& value);
  // The local's register + 1, or 0.
  std::uint16_t slot(const std::string& name) const;
  bool solid(const std::string& name) const {
    return !loose_ && slot(name) && !weak_.contains(name);
  }
  Register Temp();

  std::shared_ptr<Code> code_ = std::make_shared<Code>();
  bool loose_ = false;
  int line_ = 0;
  std::size_t top_ = 0;  // the first free register
  std::unordered_map<std::string, std::uint16_t> slots_;
  std::unordered_map<std::string, std::uint16_t> sites_;
  std::unordered_set<std::string> weak_;  // locals that may hold nothing
  std::vector<Exit> exits_;
};

}  // namespace script
