// Statements.
#include "script/compile/compiler.h"

#include <algorithm>

#include "script/error.h"

namespace script {

using Is = GNodeType;

namespace {

// Does the value neither look at this local nor run anything that could fail half-way?
bool LeavesAlone(const GNode& value, const std::string& name) {
  // Extend writes to the local after each operand, so a later operand must not read it. With s as
  // "x" and a as "y", `s + a + s` added in place would give "xyxy" instead of "xyx". Apart from
  // constants only paths are allowed, and the keys inside them are tested in the same way.
  if (value.isConstant()) return true;
  return value.gtype == Is::IDENT && value[0].word != name &&
         std::all_of(value.childs.begin() + 1, value.childs.end(), [&](const GNode& step) {
           return step.gtype == Is::VarID || LeavesAlone(step[0], name);
         });
}

// Is the value `name + a + b …`? Then a text can grow in its place.
bool Extends(const GNode& value, const std::string& name) {
  // Sums lean to the left, so the search goes down the left side and has to end at the name: `s +
  // a + b` qualifies, `a + s` does not. A plain `s = s` qualifies too and produces no instruction.
  if (value.isName()) return value[0].word == name;
  return value.gtype == Is::MOP && value.word == "+" && LeavesAlone(value[1], name) &&
         Extends(value[0], name);
}

}  // namespace

void Compiler::Extend(const GNode& sum, Register local) {
  if (sum.isName()) return;
  // The innermost sum comes first, which keeps the order of the operands: `s + a + b` adds a to s
  // and then b.
  Extend(sum[0], local);
  const Scratch scratch(*this);
  Combine(Op::Add, local, local, sum[1]);
}

void Compiler::Statements(const GNode& block, std::size_t from) {
  for (std::size_t i = from; i < block.childs.size(); ++i) Statement(block[i]);
}

void Compiler::Statement(const GNode& node) {
  // Registers used by one statement are free again for the next.
  const Scratch scratch(*this);
  line_ = node.line;
  switch (node.gtype) {
    case Is::Stms:
      return Statements(node);
    case Is::VarDecl: {
      // A declaration without a value sets 0. Loose code has no register for the variable and
      // writes the field of that name.
      const Register zero = loose_ ? Temp() : static_cast<Register>(slot(node.word) - 1);
      Emit(Op::Load, zero, Constant(0));
      if (loose_) Emit(Op::SetField, zero, Site(node.word));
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
      // Nobody wants the value here, so the steps that would keep it are left out.
      return Increment(node, Temp(), false);
    default:
      Into(node, Temp());
  }
}

void Compiler::Assign(const GNode& node) {
  const GNode& target = node[0];
  const GNode& value = node[1];
  Combining combining;
  if (node.word != "=") {
    // As in Calculate, the order of these characters must match the numbering in Op, beginning
    // with Add.
    combining = Op::Add + static_cast<int>(std::string("+-*/%").find(node.word[0]));
  }
  const bool isNew = target.gtype == Is::VarDecl;
  const std::string& name = isNew ? target.word : target[0].word;
  // A declaration always takes this way, even if its local is not solid. `_super` is kept from the
  // way by name below and is written as a member of `this`.
  if (isNew || (target.isName() && solid(name))) return AssignSolid(name, value, combining);
  if (target.isName() && name != "_super") return AssignName(name, value, combining);
  AssignMember(target, value, combining);
}

void Compiler::AssignSolid(const std::string& name, const GNode& value, Combining combining) {
  // solid() is false in loose code, so what arrives here is a declaration, and it becomes a field.
  if (loose_) {
    const Register made = Get(value);
    return Emit(Op::SetField, made, Site(name));
  }
  const auto local = static_cast<Register>(slot(name) - 1);
  // The local is both left side and target; Combine has the right side ready before it writes.
  if (combining) return Combine(*combining, local, local, value);
  // A new one may begin with the field of its name.
  solid(name) && Extends(value, name) ? Extend(value, local) : Into(value, local);
}

void Compiler::AssignName(const std::string& name, const GNode& value, Combining combining) {
  const Register result = Temp();
  if (combining) {
    // The right side runs before the present value is read, so in `n += f()` a change that f makes
    // to n is counted.
    const Register more = Get(value);
    Emit(Op::Current, result, Site(name), slot(name));
    Emit(*combining, result, result, more);
  } else {
    Into(value, result);
  }
  Emit(Op::Set, result, Site(name), slot(name));
}

// The place is found before the value.
void Compiler::AssignMember(const GNode& target, const GNode& value, Combining combining) {
  // `this.x = v` can be written without the object in a register. The 0 that `object` then holds
  // is never used as one.
  const bool own = target.childs.size() == 2 && target[0].word == "this";
  const GNode& last = target.childs.back();
  const Register object = own ? 0 : Container(target, &value);
  // If the value changes the local used as key, the key is copied first. `a[i] = i++` with i at 2
  // writes 2 to place 2 and leaves i at 3.
  const Register key = last.gtype == Is::Index ? Get(last[0], &value) : 0;
  Register made = Get(value);
  if (combining) {
    const Register present = Temp();
    // `present` serves twice: it holds `this` until the read replaces it with the member's value.
    if (own) Emit(Op::This, present);
    if (last.gtype == Is::Index) {
      Emit(Op::StepIndex, present, own ? present : object, key);
    } else {
      Emit(Op::Step, present, own ? present : object, Site(last.word));
    }
    Emit(*combining, present, present, made);
    made = present;
  }
  if (last.gtype != Is::Index) {
    return own ? Emit(Op::SetField, made, Site(last.word))
               : Emit(Op::SetMember, object, Site(last.word), made);
  }
  if (!own) return Emit(Op::SetIndex, object, key, made);
  // Writing by key needs an object in a register, so `this` is fetched after all.
  const Register self = Temp();
  Emit(Op::This, self);
  Emit(Op::SetIndex, self, key, made);
}

void Compiler::If(const GNode& node) {
  Jumps done;
  for (std::size_t i = 0; i < node.childs.size(); ++i) {
    const GNode& part = node[i];
    // A part that is not a condition with its block is the closing else, and nothing can follow
    // it.
    if (part.gtype != Is::ELSEIF) {
      Statements(part);
      break;
    }
    Jumps next;
    line_ = part.line;
    {
      // The registers of the condition are given back before the body is compiled.
      const Scratch scratch(*this);
      Condition(part[0], false, next);
    }
    Statements(part[1]);
    // The last part needs no jump, as it already ends where the others are sent.
    if (i + 1 < node.childs.size()) Jump(Op::Jump, done);
    Land(next);
  }
  Land(done);
}

// The condition stands behind the body, so that each pass jumps once.
void Compiler::Loop(const GNode& body, const GNode& condition, const GNode* step) {
  Jumps start, again;
  Jump(Op::Jump, start);
  exits_.push_back({Exit::Loop});
  const std::size_t begin = here();
  Statements(body);
  // `continue` lands before the step, so a for loop still advances. The exit is fetched anew
  // through back(), since nested statements push to exits_ and can move its elements.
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
  // The start runs once, outside the loop. The children are start, condition, step and body, in
  // that order.
  Statement(node[0]);
  Loop(node[3], node[1], &node[2]);
}

void Compiler::ForMembers(const GNode& node) {
  // The two registers behind `pass` are reserved as well and stay so until the statement ends, so
  // nothing in the body is placed there.
  const Register pass = Temp();
  Temp();
  Temp();
  const std::string& name = node[0].word;
  const Register member = loose_ ? Temp() : static_cast<Register>(slot(name) - 1);
  Into(node[1], pass);
  Emit(Op::Each, pass);

  exits_.push_back({Exit::Loop});
  const std::size_t begin = here();
  Jumps out, again;
  Jump(node.gtype == Is::ForInStm ? Op::NextKey : Op::NextValue, out, pass, member);
  // Loose code has no local to fill, so each pass stores the member in the field before the body
  // runs.
  if (loose_) Emit(Op::SetField, member, Site(name));
  Statements(node[2]);
  // `continue` lands on the jump back, which leads to fetching the next member.
  Land(exits_.back().continues);
  Jump(Op::Jump, again);
  Land(again, begin);
  Land(out);
  Land(exits_.back().breaks);
  exits_.pop_back();
}

// First the questions, then the bodies, which fall through to the next one.
void Compiler::Switch(const GNode& node) {
  // The subject always gets its own copy, so that a question which changes a local cannot change
  // what the later ones are compared with.
  const Register subject = Temp();
  Into(node[0], subject);
  // Entries are numbered like the children. Number 0 is the subject and stays empty.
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
    Jump(Op::Equal, entries[i], subject, wanted);
  }
  Jump(Op::Jump, missed);
  exits_.push_back({Exit::Switch});
  for (std::size_t i = 1; i < node.childs.size(); ++i) {
    Land(entries[i]);
    // The first child of a case is its question, which has already been compiled above.
    Statements(node[i], node[i].gtype == Is::CASE ? 1 : 0);
  }
  Land(missed);
  Land(exits_.back().breaks);
  exits_.pop_back();
}

void Compiler::Try(const GNode& node) {
  const GNode* last = node.childs.size() > 2 ? &node[2] : nullptr;
  const GNode& handler = node[1];
  // Taken before both guarded blocks, this register stays reserved through the handler and the
  // finally block, where Throw still needs it.
  const Register error = Temp();

  // Runs a block so that an error in it lands behind it, past the jump that skips the landing.
  const auto guard = [&](const GNode& block, Jumps& done) {
    exits_.push_back({.kind = Exit::Try, .last = last});
    const std::size_t from = here();
    Statements(block);
    Jump(Op::Jump, done);
    std::size_t start = from;
    // An empty gap at the end closes the last range, so the loop needs no extra step after it. A
    // block from 10 to 30 with a gap from 18 to 22 gets two handlers, 10 to 18 and 22 to 30, both
    // landing at 30.
    exits_.back().gaps.emplace_back(here(), here());
    for (const auto& [gapFrom, gapTo] : exits_.back().gaps) {
      // A gap that begins where the last one ended leaves nothing to guard between them.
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
    Emit(Op::SetField, error, Site(name));
  } else {
    Emit(Op::Copy, slot(name) - 1, error);
  }
  if (!last) {
    Statements(handler[1]);
    return Land(done);
  }
  // With a finally block the handler is guarded too. An error in it lands on the first copy of
  // that block, after which it is thrown on; the second copy serves both blocks when they end
  // normally. Jumps out get copies of their own from RunFinally.
  guard(handler[1], done);
  Statements(*last);
  Emit(Op::Throw, error);
  Land(done);
  Statements(*last);
}

// What stands in the finally blocks between here and the exit `downTo` runs before a jump out.
void Compiler::RunFinally(std::size_t downTo) {
  // The exits are taken off while a finally block is compiled. A return inside that block then
  // sees just what lies around the try, and does not run the same block again without end.
  std::vector<Exit> left;
  while (exits_.size() > downTo) {
    left.push_back(std::move(exits_.back()));
    exits_.pop_back();
    const std::size_t from = here();
    if (left.back().last) Statements(*left.back().last);
    if (left.back().kind != Exit::Try) continue;
    // This code lies within the ranges of all the tries left so far, so each of them gets the gap.
    // Otherwise an error in a finally block would land in a handler that has already been left.
    for (Exit& exit : left) exit.gaps.emplace_back(from, here());
  }
  // The statements that follow are still inside these exits, so they go back, outermost first, in
  // their old order.
  for (; !left.empty(); left.pop_back()) exits_.push_back(std::move(left.back()));
}

void Compiler::Leave(GNodeType how) {
  const auto leaves = [&](const Exit& exit) {
    // `continue` passes over a switch and goes to the loop around it.
    return exit.kind == Exit::Loop || (exit.kind == Exit::Switch && how == Is::BREAK);
  };
  const auto found = std::find_if(exits_.rbegin(), exits_.rend(), leaves);
  if (found == exits_.rend()) return;  // there is nothing to leave
  // This counts from 1: with a loop, a try and a switch open, the loop gives 1, so RunFinally
  // leaves it standing and it is found at index 0.
  const std::size_t index = exits_.rend() - found;
  RunFinally(index);
  // The reference is taken after RunFinally, which removes exits and puts them back.
  Exit& exit = exits_[index - 1];
  Jump(Op::Jump, how == Is::BREAK ? exit.breaks : exit.continues);
}

void Compiler::Return(const GNode& node) {
  if (node.childs.empty()) {
    RunFinally(0);
    return Emit(Op::ReturnNone);
  }
  // A finally block may change the local that is returned, so the value is copied before it runs.
  // With `return a` and a finally that sets a to 2, the earlier value is returned.
  const bool guarded =
      std::any_of(exits_.begin(), exits_.end(), [](auto& exit) { return exit.last; });
  Register value;
  if (guarded) {
    value = Temp();
    Into(node[0], value);
  } else {
    value = Get(node[0]);
  }
  RunFinally(0);
  Emit(Op::Return, value);
}

}  // namespace script
