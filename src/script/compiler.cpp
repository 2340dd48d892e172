/*
 * Turns a parsed tree into code for a register machine: instructions with three 16-bit operands,
 * beside tables of constants and names. Function gives parameters and locals fixed registers,
 * finds out which locals can be used without asking at run time, and then emits the statements,
 * with temporaries stacked above the locals. Loose has no such registers and reaches its variables
 * by name. Expressions leave their value in a register chosen by the caller (Into) or by
 * themselves (Get). Conditions become jumps, gathered in lists that Land completes once the goal
 * is known, and exits_ tracks the enclosing loops, switches and tries.
 */
#include "script/compiler.h"

#include <algorithm>
#include <limits>

#include "script/error.h"

namespace script {
namespace {

using Is = GNodeType;

// Caps instructions, names and constants at 32767, so that an index fits an operand and a jump
// distance, forward or back, fits a signed 16-bit number.
constexpr std::size_t kMost = std::numeric_limits<std::int16_t>::max();

// Steps to a neighbour in the enum, so the callers rely on the order of Op: a calculation is
// followed by its form with a constant right side, and a comparison stands first in a group of
// four.
Op operator+(Op op, int forms) { return static_cast<Op>(static_cast<int>(op) + forms); }

// May running this change a local that was read before it?
bool Disturbs(const GNode& node) {
  // These are found at any depth: `b + f(1)` disturbs, `b + c` does not. Assignments need no
  // entry, since Into has no case for them inside an expression.
  if (node.gtype == Is::INCREMENT || node.gtype == Is::PREINCREMENT || node.gtype == Is::FunCall ||
      node.gtype == Is::newClass) {
    return true;
  }
  return std::any_of(node.childs.begin(), node.childs.end(), Disturbs);
}

// `a.b` is an IDENT as well, so the number of parts tells a bare name from a path.
bool isName(const GNode& node) { return node.gtype == Is::IDENT && node.childs.size() == 1; }
bool isKept(const GNode& node) {  // its value can stand in a constant
  return node.gtype == Is::ConstID;
}

// Can the value be none or null?
bool MayBeNothing(const GNode& value) {
  // The answer false is a promise on which the direct use of a local rests, so whatever is unsure,
  // such as a call, a name or `a && b`, has to fall to true.
  switch (value.gtype) {
    case Is::ConstID:
      return value.value.isNothing();
    case Is::MOP:
    case Is::LOPNot:
    case Is::Nagtive:
    case Is::newArray:
    case Is::newObject:
      return false;
    case Is::COP:
      return value.word == "as";
    default:
      return true;
  }
}

}  // namespace

// Something that break, continue or return may leave.
struct Compiler::Exit {
  // Switch is kept apart from Loop because continue passes through it. Try is listed so that a
  // jump out can run its finally block first.
  enum Kind { Loop, Switch, Try } kind;
  Jumps breaks, continues;
  const GNode* last = nullptr;                            // the finally block of a try
  // Pairs of instruction numbers, the second one excluded, in rising order because code is only
  // appended.
  std::vector<std::pair<std::size_t, std::size_t>> gaps;  // inside, but not guarded by the try
};

// Gives back the temporaries taken during its life by restoring top_, while the peak stays in
// code_->registers. A register taken inside must not be used after the scope, as the next Temp
// hands it out again.
class Compiler::Scratch {
 public:
  explicit Scratch(Compiler& compiler) : compiler_(compiler), top_(compiler.top_) {}
  ~Scratch() { compiler_.top_ = top_; }

 private:
  Compiler& compiler_;
  std::size_t top_;
};

Compiler::Compiler(std::string name) { code_->name = std::move(name); }

// Parameters come first, so that parameter n has register n, then the other locals, so that
// temporaries start above them. FindSolid must have seen the whole body before anything is
// emitted, since a name found weak at the end is weak at the start too.
std::shared_ptr<Code> Compiler::Function(const GNode& function) {
  Compiler compiler(function.word);
  Code& code = *compiler.code_;
  const GNode& parameters = function[0];
  for (const GNode& parameter : parameters.childs) {
    compiler.AddLocal(parameter.word);
    compiler.weak_.insert(parameter.word);  // an argument may be missing
  }
  code.parameters = static_cast<std::uint16_t>(parameters.childs.size());
  compiler.CollectLocals(function[1]);
  std::unordered_set<std::string> declared;
  compiler.FindSolid(function[1], declared);
  compiler.Statements(function[1]);
  return compiler.Finish();
}

// With loose_ set, slot answers 0 for each name, which sends reads and writes down the paths by
// name. A block ends with none; a single expression returns its value.
std::shared_ptr<Code> Compiler::Loose(const GNode& node, std::string name) {
  Compiler compiler(std::move(name));
  compiler.loose_ = true;
  if (node.gtype == Is::Stms) {
    compiler.Statements(node);
  } else {
    compiler.Emit(Op::Return, compiler.Get(node));
  }
  return compiler.Finish();
}

// The closing ReturnNone serves a body that runs off its end and gives jumps behind the last
// statement something to land on. code_ is moved out, so this comes last and only once.
std::shared_ptr<Code> Compiler::Finish() {
  Emit(Op::ReturnNone);
  return std::move(code_);
}

// Names

void Compiler::AddLocal(const std::string& name) {
  // Slots count from 1 so that 0 can mean no local; the register is the slot minus one. After two
  // parameters the slots are 1 and 2, the registers 0 and 1, and top_ is 2. Since top_ is reset
  // here, no temporary may be in use yet.
  slots_[name] = ++code_->locals;
  sites_[name] = static_cast<std::uint16_t>(code_->sites.size());
  code_->sites.push_back({.name = name});
  top_ = code_->registers = code_->locals;
}

// Blocks make no difference here: the same name in two blocks shares one register.
void Compiler::CollectLocals(const GNode& node) {
  const bool increment = node.gtype == Is::INCREMENT || node.gtype == Is::PREINCREMENT;
  if (node.gtype == Is::VarDecl || node.gtype == Is::CATCH) {
    const std::string& name = node.gtype == Is::CATCH ? node[0].word : node.word;
    if (!slots_.contains(name)) AddLocal(name);
  } else if ((node.gtype == Is::AssignStm || increment) && isName(node[0])) {
    // Becomes a local when the name stands nowhere else.
    const std::string& name = node[0][0].word;
    if (!slots_.contains(name) && name != "_super") AddLocal(name);
    if (node.gtype == Is::AssignStm && node.word == "=" && MayBeNothing(node[1])) {
      weak_.insert(name);
    }
  }
  for (const GNode& child : node.childs) CollectLocals(child);
}

// Follows the program in order with the names surely declared so far and marks a name used outside
// that set as weak. In `{ var a = 1; } b = a;` the a joins only the block's copy of the set, so
// the later use makes it weak for the whole function.
void Compiler::FindSolid(const GNode& node, std::unordered_set<std::string>& declared) {
  switch (node.gtype) {
    case Is::VarDecl:
      declared.insert(node.word);
      return;  // 0
    case Is::AssignStm:
      // The value is walked before the name counts as declared: `var a = a + 1` reads a too early
      // and makes it weak.
      FindSolid(node[1], declared);
      if (node[0].gtype != Is::VarDecl) return FindSolid(node[0], declared);
      if (node.word != "=" || MayBeNothing(node[1])) weak_.insert(node[0].word);
      declared.insert(node[0].word);
      return;
    case Is::ForEACHStm:
    case Is::CATCH:
      weak_.insert(node[0].word);
      break;
    case Is::IDENT:
      if (!declared.contains(node[0].word)) weak_.insert(node[0].word);
      break;
    default:
      break;
  }
  // What a block, loop or branch declares need not have run when the program is past it; only the
  // start of a counted loop always runs.
  const bool closed = node.gtype == Is::Stms || node.gtype == Is::ForInStm ||
                      node.gtype == Is::CASE || node.gtype == Is::DEFAULT;
  std::unordered_set<std::string> inner;
  if (closed) inner = declared;
  for (const GNode& child : node.childs) FindSolid(child, closed ? inner : declared);
}

std::uint16_t Compiler::slot(const std::string& name) const {
  if (loose_) return 0;
  const auto found = slots_.find(name);
  return found == slots_.end() ? 0 : found->second;
}

std::uint16_t Compiler::Site(const std::string& name) {
  // emplace leaves the number of a known name alone. For a new name the size taken here is the
  // index of the entry pushed next.
  const auto [found, isNew] = sites_.emplace(name, static_cast<std::uint16_t>(code_->sites.size()));
  if (isNew) code_->sites.push_back({.name = name});
  if (code_->sites.size() > kMost) throw LimitError(code_->name + " has too many names");
  return found->second;
}

std::uint16_t Compiler::Constant(const base::Value& value) {
  std::vector<base::Value>& all = code_->constants;
  // An equal constant further back than 32 entries is merely stored again.
  const auto from = all.size() > 32 ? all.end() - 32 : all.begin();  // near ones are enough
  auto found = std::find_if(from, all.end(), [&](const auto& known) { return known.same(value); });
  if (found == all.end()) found = all.insert(found, value);
  if (all.size() > kMost) throw LimitError(code_->name + " has too many constants");
  return static_cast<std::uint16_t>(found - all.begin());
}

Compiler::Register Compiler::Temp() {
  // Hands out the lowest free register. Scratch lowers top_ again, so the highest count ever
  // reached is kept apart in registers.
  const std::size_t free = top_++;
  if (top_ > 1000) throw LimitError(code_->name + " needs too many registers");
  code_->registers = std::max(code_->registers, static_cast<std::uint16_t>(top_));
  return static_cast<Register>(free);
}

// Instructions

void Compiler::Emit(Op op, std::size_t a, std::size_t b, std::size_t c) {
  if (here() == kMost) throw LimitError(code_->name + " is too long");
  const auto number = [](std::size_t n) { return static_cast<std::uint16_t>(n); };
  // Instructions and lines grow together, so that the number of an instruction also finds its
  // source line.
  code_->instructions.push_back({op, number(a), number(b), number(c)});
  code_->lines.push_back(line_);
}

void Compiler::Jump(Op op, Jumps& jumps, std::size_t a, std::size_t b) {
  // The third operand belongs to the distance that Land fills in, so a jump can carry only two
  // operands of its own.
  jumps.push_back(here());
  Emit(op, a, b);
}

void Compiler::Land(const Jumps& jumps, std::size_t place) {
  for (const std::size_t jump : jumps) {
    // Counts from the instruction after the jump. A jump at 10 to place 14 stores 3; one back to
    // place 4 stores -7, which the cast turns into 65529, the same 16 bits.
    code_->instructions[jump].c = static_cast<std::uint16_t>(place - jump - 1);
  }
}

// Statements

void Compiler::Statements(const GNode& block, std::size_t from) {
  for (std::size_t i = from; i < block.childs.size(); ++i) Statement(block[i]);
}

void Compiler::Statement(const GNode& node) {
  // Also frees what the methods called below take. Loops, switches and tries rely on their
  // registers staying taken until then.
  const Scratch scratch(*this);
  line_ = node.line;
  switch (node.gtype) {
    case Is::Stms:
      return Statements(node);
    case Is::VarDecl: {
      const Register zero = loose_ ? Temp() : static_cast<Register>(slot(node.word) - 1);
      // A declaration without a value sets the variable to 0, again on each pass when it stands in
      // a loop.
      Emit(Op::Load, zero, Constant(0));
      if (loose_) Emit(Op::Declare, zero, Site(node.word));
      return;
    }
    case Is::AssignStm:
      return Assign(node);
    case Is::IfElseStm:
      return If(node);
    case Is::WhileStm:
      return While(node);
    case Is::ForStm:
      return For(node);
    case Is::ForInStm:
    case Is::ForEACHStm:
      return ForMembers(node);
    case Is::SWITCH:
      return Switch(node);
    case Is::TRY:
      return Try(node);
    case Is::BREAK:
    case Is::CONTINUE:
      return Leave(node.gtype);
    case Is::ReturnStm:
      return Return(node);
    case Is::importStm:
      return Emit(Op::Import, 0, Site(node.word));
    case Is::INCREMENT:
    case Is::PREINCREMENT:
      return Increment(node, Temp(), false);
    default:
      // An expression on its own runs for its effects, and its value is dropped with the register.
      Into(node, Temp());
  }
}

void Compiler::Assign(const GNode& node) {
  const GNode& target = node[0];
  const GNode& value = node[1];
  // `-=` gives 1 and so Add + 2. For `=` the -1 is raised to 0 below and op stays unused.
  const int combine =
      node.word == "=" ? -1 : static_cast<int>(std::string("+-*/%").find(node.word[0]));
  const Op op = Op::Add + 2 * std::max(combine, 0);
  const std::string& name = target.gtype == Is::VarDecl ? target.word : target[0].word;

  if (target.gtype == Is::VarDecl || (isName(target) && solid(name))) {
    if (loose_) {
      const Register made = Get(value);
      return Emit(Op::Declare, made, Site(name));
    }
    const auto local = static_cast<Register>(slot(name) - 1);
    if (combine < 0) return Into(value, local);
    // The local is read after the right side has run: with a at 1, `a += a++` first makes a 2,
    // then adds the old 1 and gives 3.
    const Register more = Get(value);
    return Emit(op, local, local, more);
  }
  if (isName(target) && name != "_super") {
    // Whether such a name means the local is settled at run time, so the instructions get both its
    // site and its slot, which is 0 when there is no local.
    const Register result = Temp();
    if (combine >= 0) {
      const Register more = Get(value);
      Emit(Op::Current, result, Site(name), slot(name));
      Emit(op, result, result, more);
    } else {
      Into(value, result);
    }
    return Emit(Op::Set, result, Site(name), slot(name));
  }

  // The place is found before the value.
  const bool own = target.childs.size() == 2 && name == "this";
  // In `_super = x` the path has a single part, so last is `_super` itself, Container yields this
  // object, and the write becomes a SetMember named `_super`.
  const GNode& last = target.childs.back();
  const Register object = own ? 0 : Container(target, &value);
  // Container and key are told of the value still to come. In `a[i] = i++` with i at 2 the key is
  // copied first, so element 2 is set although i is 3 by then.
  const Register key = last.gtype == Is::Index ? Get(last[0], &value) : 0;
  Register made = Get(value);
  if (combine >= 0) {
    // The result goes into present and not into made, because made may be the register of a local.
    const Register present = Temp();
    if (last.gtype == Is::Index) {
      if (own) Emit(Op::This, present);
      Emit(Op::StepIndex, present, own ? present : object, key);
    } else {
      if (own) Emit(Op::This, present);
      Emit(Op::Step, present, own ? present : object, Site(last.word));
    }
    Emit(op, present, present, made);
    made = present;
  }
  if (last.gtype != Is::Index) {
    return own ? Emit(Op::SetField, made, Site(last.word))
               : Emit(Op::SetMember, object, Site(last.word), made);
  }
  if (!own) return Emit(Op::SetIndex, object, key, made);
  const Register self = Temp();
  Emit(Op::This, self);
  Emit(Op::SetIndex, self, key, made);
}

void Compiler::If(const GNode& node) {
  Jumps done;
  for (std::size_t i = 0; i < node.childs.size(); ++i) {
    const GNode& part = node[i];
    if (part.gtype != Is::ELSEIF) {
      Statements(part);
      break;
    }
    Jumps next;
    line_ = part.line;
    {
      // Frees the temporaries of the condition before the body is compiled.
      const Scratch scratch(*this);
      Condition(part[0], false, next);
    }
    Statements(part[1]);
    // The last part needs no jump, as it already ends where done lands.
    if (i + 1 < node.childs.size()) Jump(Op::Jump, done);
    Land(next);
  }
  Land(done);
}

// The condition stands behind the body, so that each pass jumps once.
void Compiler::Loop(const GNode& body, const GNode& condition, const GNode* step) {
  Jumps start, again;
  // The layout is jump, body, step, condition, so a condition that is false at once skips the
  // body. continue lands on the step, or on the condition if there is no step; break lands behind
  // the condition.
  Jump(Op::Jump, start);
  exits_.push_back({Exit::Loop, {}, {}, nullptr, {}});
  const std::size_t begin = here();
  Statements(body);
  Land(exits_.back().continues);
  if (step) Statement(*step);
  Land(start);
  {
    const Scratch scratch(*this);
    line_ = condition.line;
    Condition(condition, true, again);
    Land(again, begin);
  }
  Land(exits_.back().breaks);
  exits_.pop_back();
}

void Compiler::While(const GNode& node) { Loop(node[1], node[0], nullptr); }

void Compiler::For(const GNode& node) {
  Statement(node[0]);
  Loop(node[3], node[1], &node[2]);
}

void Compiler::ForMembers(const GNode& node) {
  // Three neighbouring registers stay reserved for the whole loop, though the instructions name
  // only the first. The collection is worked out once, before begin, so the jump back does not
  // repeat it.
  const Register pass = Temp();
  Temp();
  Temp();
  const std::string& name = node[0].word;
  const Register member = loose_ ? Temp() : static_cast<Register>(slot(name) - 1);
  Into(node[1], pass);
  Emit(Op::Each, pass);

  exits_.push_back({Exit::Loop, {}, {}, nullptr, {}});
  const std::size_t begin = here();
  Jumps out, again;
  Jump(node.gtype == Is::ForInStm ? Op::NextKey : Op::NextValue, out, pass, member);
  if (loose_) Emit(Op::Declare, member, Site(name));
  Statements(node[2]);
  Land(exits_.back().continues);
  Jump(Op::Jump, again);
  Land(again, begin);
  Land(out);
  Land(exits_.back().breaks);
  exits_.pop_back();
}

// First the questions, then the bodies, which fall through to the next one.
void Compiler::Switch(const GNode& node) {
  // A temporary of its own keeps the subject unchanged even if the question of a case changes the
  // variable it came from.
  const Register subject = Temp();
  Into(node[0], subject);
  std::vector<Jumps> entries(node.childs.size());
  Jumps missed;
  for (std::size_t i = 1; i < node.childs.size(); ++i) {
    const Scratch scratch(*this);
    if (node[i].gtype == Is::DEFAULT) {
      Jump(Op::Jump, entries[i]);
      break;
    }
    line_ = node[i].line;
    const Register wanted = Get(node[i][0]);
    Jump(Op::IfEqual, entries[i], subject, wanted);
  }
  Jump(Op::Jump, missed);
  exits_.push_back({Exit::Switch, {}, {}, nullptr, {}});
  for (std::size_t i = 1; i < node.childs.size(); ++i) {
    Land(entries[i]);
    // Child 0 of a CASE is its question, so its body starts at 1.
    Statements(node[i], node[i].gtype == Is::CASE ? 1 : 0);
  }
  Land(missed);
  Land(exits_.back().breaks);
  exits_.pop_back();
}

void Compiler::Try(const GNode& node) {
  const GNode* last = node.childs.size() > 2 ? &node[2] : nullptr;
  const GNode& handler = node[1];
  const Register error = Temp();

  // Runs a block so that an error in it lands behind it, past the jump that skips the landing.
  const auto guard = [&](const GNode& block, Jumps& done) {
    exits_.push_back({Exit::Try, {}, {}, last, {}});
    const std::size_t from = here();
    // A try inside the block adds its ranges during this call, so inner ranges stand before outer
    // ones in handlers.
    Statements(block);
    Jump(Op::Jump, done);
    std::size_t start = from;
    // An empty gap at the end closes the last range. With from at 10, one gap from 14 to 17 and
    // the end at 20, the ranges are 10 to 14 and 17 to 20, and both land at 20.
    exits_.back().gaps.emplace_back(here(), here());
    for (const auto& [gapFrom, gapTo] : exits_.back().gaps) {
      if (gapFrom > start) {
        code_->handlers.push_back({static_cast<std::uint16_t>(start),
                                   static_cast<std::uint16_t>(gapFrom),
                                   static_cast<std::uint16_t>(here()), error});
      }
      start = gapTo;
    }
    exits_.pop_back();
  };

  Jumps done;
  guard(node[0], done);
  const std::string& name = handler[0].word;
  if (loose_) {
    Emit(Op::Declare, error, Site(name));
  } else {
    Emit(Op::Copy, slot(name) - 1, error);
  }
  if (!last) {
    Statements(handler[1]);
    return Land(done);
  }
  // The handler is guarded too, so an error in it runs the finally block and is thrown on from the
  // same register. Both blocks, when they end well, land behind the Throw, on a second copy of the
  // finally block.
  guard(handler[1], done);
  Statements(*last);
  Emit(Op::Throw, error);
  Land(done);
  Statements(*last);
}

// What stands in the finally blocks between here and the exit `downTo` runs before a jump out.
void Compiler::RunFinally(std::size_t downTo) {
  // An exit is taken off before its finally block is compiled, so a return in that block sees only
  // the outer exits and does not run the block again without end. The code made here becomes a gap
  // of each try already left; otherwise an error in it would land in the handler of a try that is
  // over.
  std::vector<Exit> left;
  while (exits_.size() > downTo) {
    left.push_back(std::move(exits_.back()));
    exits_.pop_back();
    const std::size_t from = here();
    if (left.back().last) Statements(*left.back().last);
    if (left.back().kind != Exit::Try) continue;
    for (Exit& exit : left) exit.gaps.emplace_back(from, here());
  }
  // left starts with the innermost exit, so emptying it from the back restores the old order.
  for (; !left.empty(); left.pop_back()) exits_.push_back(std::move(left.back()));
}

void Compiler::Leave(GNodeType how) {
  const auto leaves = [&](const Exit& exit) {
    return exit.kind == Exit::Loop || (exit.kind == Exit::Switch && how == Is::BREAK);
  };
  const auto found = std::find_if(exits_.rbegin(), exits_.rend(), leaves);
  if (found == exits_.rend()) return;  // there is nothing to leave
  // This is one more than the index of the exit found, so RunFinally keeps that exit. For a try
  // inside a loop it is 1: the finally block runs and exits_[0] gets the jump. The reference is
  // taken afterwards because RunFinally changes the vector.
  const std::size_t index = exits_.rend() - found;
  RunFinally(index);
  Exit& exit = exits_[index - 1];
  Jump(Op::Jump, how == Is::BREAK ? exit.breaks : exit.continues);
}

void Compiler::Return(const GNode& node) {
  if (node.childs.empty()) {
    RunFinally(0);
    return Emit(Op::ReturnNone);
  }
  const bool guarded =
      std::any_of(exits_.begin(), exits_.end(), [](auto& exit) { return exit.last; });
  Register value;
  if (guarded) {
    // Get could answer with the register of a local that a finally block still changes. For
    // `return a` with `a = 5` in that block, the copy keeps the old value.
    value = Temp();
    Into(node[0], value);
  } else {
    value = Get(node[0]);
  }
  RunFinally(0);
  Emit(Op::Return, value);
}

// Expressions

Compiler::Register Compiler::Get(const GNode& node, const GNode* later) {
  // A local is answered in place without a copy, so callers may read the register but not write to
  // it. If later may change the local, its present value is copied instead.
  if (isName(node) && slot(node[0].word) && !(later && Disturbs(*later))) {
    return static_cast<Register>(slot(node[0].word) - 1);
  }
  const Register made = Temp();
  Into(node, made);
  return made;
}

// A branch may write target only after reading its operands, because target can be a local that
// they use. It was taken outside, so Scratch does not free it.
void Compiler::Into(const GNode& node, Register target) {
  const Scratch scratch(*this);
  switch (node.gtype) {
    case Is::ConstID:
      return Emit(Op::Load, target, Constant(node.value));
    case Is::IDENT:
      return Read(node, target);
    case Is::MOP:
      return Calculate(node, target);
    case Is::COP:
      return Truth(node, target);
    case Is::LOP:
      return Choose(node, target);
    case Is::LOPNot: {
      const Register value = Get(node[0]);
      return Emit(Op::Not, target, value);
    }
    case Is::Nagtive: {
      if (isKept(node[0])) return Emit(Op::Load, target, Constant(-node[0].value.toNumber()));
      const Register value = Get(node[0]);
      return Emit(Op::Minus, target, value);
    }
    case Is::INCREMENT:
    case Is::PREINCREMENT:
      return Increment(node, target, true);
    case Is::FunCall:
      return Call(node, target);
    case Is::newClass:
      return Construct(node, target);
    case Is::newArray:
      return ListOf(node, target);
    case Is::newObject:
      return RecordOf(node, target);
    default:
      throw ScriptError("解析出错=未知的语句");
  }
}

void Compiler::Calculate(const GNode& node, Register target) {
  constexpr std::string_view kOperators = "+-*/%&|<>";
  // The position in the string picks the operation: `*` is at 2, which gives Add + 4. A new
  // operator must keep string and enum in step.
  const Op op = Op::Add + 2 * static_cast<int>(kOperators.find(node.word[0]));
  // In `a + a++` with a at 1, the left side is copied first and the sum is 2; read in place after
  // the increment it would be 3.
  const Register left = Get(node[0], &node[1]);
  if (isKept(node[1])) return Emit(op + 1, target, left, Constant(node[1].value));
  const Register right = Get(node[1]);
  Emit(op, target, left, right);
}

void Compiler::Choose(const GNode& node, Register target) {
  // The left side answers with its truth, the right side with its value.
  const bool both = node.word == "&&";
  const Register result = Temp();
  Jumps right, done;
  Condition(node[0], both, right);
  // `0 && x` gives false and `5 || x` gives true, not 5, while `5 && x` goes on to give x itself.
  Emit(Op::Load, result, Constant(!both));
  Jump(Op::Jump, done);
  Land(right);
  Into(node[1], result);
  Land(done);
  Emit(Op::Copy, target, result);
}

void Compiler::Truth(const GNode& node, Register target) {
  const std::string& word = node.word;
  // These must remain the words that Condition does not take as comparisons. Another such word
  // would go from Condition through Get and Into back to this method without end.
  if (word == "is" || word == "instanceof" || word == "as" || word == "in") {
    const Register left = Get(node[0], &node[1]);
    const Register right = Get(node[1]);
    return Emit(word == "as" ? Op::AsA : word == "in" ? Op::In : Op::IsA, target, left, right);
  }
  Jumps yes, done;
  Condition(node, true, yes);
  Emit(Op::Load, target, Constant(false));
  Jump(Op::Jump, done);
  Land(yes);
  Emit(Op::Load, target, Constant(true));
  Land(done);
}

// Jumps if the truth of node equals when and falls through otherwise, so comparisons and logic
// need no stored truth value.
void Compiler::Condition(const GNode& node, bool when, Jumps& jumps) {
  const Scratch scratch(*this);
  if (node.gtype == Is::LOPNot) return Condition(node[0], !when, jumps);
  if (node.gtype == Is::COP && std::string_view("=!<>").find(node.word[0]) != std::string::npos) {
    return Compare(node, when, jumps);
  }
  if (node.gtype != Is::LOP) {
    const Register value = Get(node);
    return Jump(when ? Op::JumpIf : Op::JumpIfNot, jumps, value);
  }
  const bool both = node.word == "&&";
  if (both != when) {  // either side alone decides
    Condition(node[0], when, jumps);
    return Condition(node[1], when, jumps);
  }
  // For `a && b` with when true, a false a jumps to decided, past the test of b, and only a true b
  // joins jumps. `||` with when false works the same way with the senses turned.
  Jumps decided;
  Condition(node[0], !when, decided);
  Condition(node[1], when, jumps);
  Land(decided);
}

void Compiler::Compare(const GNode& node, bool when, Jumps& jumps) {
  const std::string& word = node.word;
  Op op = word == "<"    ? Op::Less
          : word == "<=" ? Op::LessEqual
          : word == ">"  ? Op::Greater
          : word == ">=" ? Op::GreaterEqual
                         : Op::Equal;
  if (word == "!=") when = !when;
  // The plain form jumps if the comparison fails, 2 more if it holds, and 1 more takes a constant
  // on the right. `a < 3` with when true becomes Less + 3. `!=` is Equal with the sense turned.
  if (when) op = op + 2;
  const Register left = Get(node[0], &node[1]);
  if (isKept(node[1])) return Jump(op + 1, jumps, left, Constant(node[1].value));
  const Register right = Get(node[1]);
  Jump(op, jumps, left, right);
}

void Compiler::Read(const GNode& path, Register target) {
  const std::string& first = path[0].word;
  if (path.childs.size() == 1) {
    // Even a weak local is read straight from its register; only a name without a slot is looked
    // up.
    if (const std::uint16_t local = slot(first)) return Emit(Op::Copy, target, local - 1);
    return first == "_super" ? Emit(Op::Super, target) : Emit(Op::Name, target, Site(first));
  }
  if (first == "this" && path.childs.size() == 2 && path[1].gtype == Is::VarID) {
    return Emit(Op::Field, target, Site(path[1].word));
  }
  const Register object = Container(path, nullptr);
  Step(path.childs.back(), object, target, true);
}

// Works out all but the last part of the path: a.b for `a.b.c`. A solid local with one step behind
// it is used in place, unless later may change it.
Compiler::Register Compiler::Container(const GNode& path, const GNode* later) {
  const std::string& first = path[0].word;
  const bool direct = path.childs.size() == 2 && solid(first) && !(later && Disturbs(*later));
  if (direct) return static_cast<Register>(slot(first) - 1);
  const Register object = Temp();
  if (first == "this" || (first == "_super" && path.childs.size() == 1)) {
    Emit(Op::This, object);
  } else if (first == "_super") {
    Emit(Op::Super, object);
  } else {
    Emit(Op::Base, object, Site(first), slot(first));
  }
  // Source and target are the same register, so a long path needs no more than one for its
  // objects.
  for (std::size_t i = 1; i + 1 < path.childs.size(); ++i) Step(path[i], object, object, false);
  return object;
}

void Compiler::Step(const GNode& step, Register object, Register target, bool last) {
  if (step.gtype != Is::Index) {
    return Emit(last ? Op::Member : Op::Step, target, object, Site(step.word));
  }
  const Scratch scratch(*this);
  const Register key = Get(step[0]);
  Emit(last ? Op::Index : Op::StepIndex, target, object, key);
}

void Compiler::Increment(const GNode& node, Register target, bool wanted) {
  const bool before = node.gtype == Is::PREINCREMENT;
  const Op op = node.word == "++" ? Op::AddK : Op::SubtractK;
  const GNode& place = node[0];
  const std::uint16_t one = Constant(1);
  // Something that is no place, as in `5++`, gives 0, and its operand is not evaluated.
  if (place.gtype != Is::IDENT) return Emit(Op::Load, target, Constant(0));

  const std::string& name = place[0].word;
  if (isName(place) && solid(name)) {
    const auto local = static_cast<Register>(slot(name) - 1);
    // In `a = a++` target is the local itself. With a at 5, old keeps 5, a becomes 6 and the last
    // Copy puts 5 back; kept in target, the 5 would be lost.
    const Register old = wanted && !before ? Temp() : target;
    if (wanted && !before) Emit(Op::ToNumber, old, local);
    Emit(op, local, local, one);
    if (wanted && before) Emit(Op::ToNumber, target, local);
    if (old != target) Emit(Op::Copy, target, old);
    return;
  }

  Jumps nowhere, done;
  const Register value = Temp();
  const Register result = Temp();
  const bool bare = isName(place) && name != "_super";
  const GNode& last = place.childs.back();
  Register object = 0, key = 0;
  if (bare) {
    if (loose_) Jump(Op::JumpUnlessTarget, nowhere, Site(name));
    Emit(Op::Current, value, Site(name), slot(name));
  } else {
    object = Container(place, &last);
    if (last.gtype == Is::Index) key = Get(last[0]);
    // If the container is nothing, the read and the write are skipped and the result is 0. The key
    // has been worked out by then, so its effects remain.
    Jump(Op::JumpIfNothing, nowhere, object);
    if (last.gtype == Is::Index) {
      Emit(Op::StepIndex, value, object, key);
    } else {
      Emit(Op::Step, value, object, Site(last.word));
    }
  }
  if (wanted && !before) Emit(Op::ToNumber, result, value);
  Emit(op, value, value, one);
  if (wanted && before) Emit(Op::ToNumber, result, value);
  if (bare) {
    Emit(Op::Set, value, Site(name), slot(name));
  } else if (last.gtype == Is::Index) {
    Emit(Op::SetIndex, object, key, value);
  } else {
    Emit(Op::SetMember, object, Site(last.word), value);
  }
  if (!nowhere.empty()) {
    Jump(Op::Jump, done);
    Land(nowhere);
    Emit(Op::Load, result, Constant(0));
    Land(done);
  }
  if (wanted) Emit(Op::Copy, target, result);
}

std::uint16_t Compiler::Arguments(const GNode& call) {
  if (call.childs.size() < 2) return 0;
  // Into frees its own temporaries, so the arguments lie side by side in order. Get would not do,
  // as it may answer with a local somewhere else.
  for (const GNode& argument : call[1].childs) Into(argument, Temp());
  return static_cast<std::uint16_t>(call[1].childs.size());
}

void Compiler::Call(const GNode& node, Register target) {
  const GNode& callee = node[0];
  const std::string& first = callee[0].word;
  const GNode& last = callee.childs.back();
  const std::size_t steps = callee.childs.size();
  // With top_ at 6, `f(1, 2)` has its arguments in 6 and 7 and its result in 6. `a.b(1, 2)` has
  // the object in 6 and the arguments in 7 and 8; `a[k](1)` has the key in 7 and the argument in
  // 8.
  const auto place = static_cast<Register>(top_);  // the result's, and the first argument's

  if (steps == 1 || (steps == 2 && first == "this" && last.gtype == Is::VarID)) {
    const std::uint16_t count = Arguments(node);
    // Without arguments nothing has taken place yet, so it is reserved here for the result.
    if (count == 0) Temp();
    Emit(steps == 1 ? Op::CallName : Op::CallThis, place, Site(last.word), count);
  } else {
    Temp();
    if (first == "this") {
      Emit(Op::This, place);
    } else if (first == "_super") {
      Emit(Op::Super, place);
    } else {
      Emit(Op::CallBase, place, Site(first), slot(first));
    }
    for (std::size_t i = 1; i + 1 < steps; ++i) Step(callee[i], place, place, false);
    const bool computed = last.gtype == Is::Index;
    if (computed) Into(last[0], Temp());
    const std::uint16_t count = Arguments(node);
    Emit(computed ? Op::CallIndex : Op::CallMember, place, computed ? 0 : Site(last.word), count);
  }
  if (place != target) Emit(Op::Copy, target, place);
}

void Compiler::Construct(const GNode& node, Register target) {
  // Laid out like a call by name, with the result over the first argument.
  const auto place = static_cast<Register>(top_);
  const std::uint16_t count = Arguments(node);
  if (count == 0) Temp();
  Emit(Op::New, place, Site(node[0].word), count);
  if (place != target) Emit(Op::Copy, target, place);
}

void Compiler::ListOf(const GNode& node, Register target) {
  // The list grows in a temporary because target may be a local that an item reads: `a = [a]` must
  // push the old a.
  const Register list = Temp();
  Emit(Op::NewList, list);
  if (!node.childs.empty()) {
    for (const GNode& item : node[0].childs) {
      // One register serves the items in turn, so a long list does not reach the limit in Temp.
      const Scratch scratch(*this);
      const Register made = Get(item);
      Emit(Op::Push, list, made);
    }
  }
  Emit(Op::Copy, target, list);
}

void Compiler::RecordOf(const GNode& node, Register target) {
  // All records of this place share their keys.
  base::Value keys = base::Value::Record();
  // Children come in pairs, key then value. The constant carries the keys with null, and the
  // values are stored below one by one.
  for (std::size_t i = 0; i < node.childs.size(); i += 2) keys.Set(node[i].word, nullptr);
  const Register record = Temp();
  Emit(Op::NewRecord, record, Constant(keys));
  for (std::size_t i = 0; i < node.childs.size(); i += 2) {
    const Scratch scratch(*this);
    const Register made = Get(node[i + 1]);
    Emit(Op::SetMember, record, Site(node[i].word), made);
  }
  Emit(Op::Copy, target, record);
}

}  // namespace script
