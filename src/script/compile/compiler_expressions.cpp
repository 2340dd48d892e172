// Expressions.
#include "script/compile/compiler.h"

#include <algorithm>

#include "script/error.h"

namespace script {
namespace {

using Is = GNodeType;

// May running this change a local that was read before it?
bool Disturbs(const GNode& node) {
  // Calls and constructions count because the code they run is not known at this point.
  if (node.gtype == Is::INCREMENT || node.gtype == Is::PREINCREMENT || node.gtype == Is::FunCall ||
      node.gtype == Is::newClass) {
    return true;
  }
  // An answer from any depth counts, so `1 + b * a++` disturbs through its innermost part.
  return std::any_of(node.childs.begin(), node.childs.end(), Disturbs);
}

}  // namespace

// A bare local needs no instruction: its own register is handed out, and slot() counts from 1, so
// 1 is taken off. If `later` could change the local, the value is copied first: in `a + a++` the
// left side goes to a new register, while `a + b` uses both locals where they stand. A register
// made here is not given back by Get itself but by the Scratch of a caller, so it stays valid
// until that one ends.
Compiler::Register Compiler::Get(const GNode& node, const GNode* later) {
  if (node.isName() && slot(node[0].word) && !(later && Disturbs(*later))) {
    return static_cast<Register>(slot(node[0].word) - 1);
  }
  const Register made = Temp();
  Into(node, made);
  return made;
}

void Compiler::Into(const GNode& node, Register target) {
  // The target was taken by the caller, so it outlives this Scratch; what the parts of the
  // expression need is given back on return.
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
      // A constant is negated now, so `-5` is one Load of -5 and nothing is left to do when
      // running.
      if (node[0].isConstant()) return Emit(Op::Load, target, Constant(-node[0].value.toNumber()));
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
  // The place in the list is added to Op::Add, so Op must number these operators in the same
  // order: `-` is at 1 and becomes the one after Add, `%` is at 4. Just the first character of the
  // word is looked up, and it has to be in the list.
  const Op op = Op::Add + static_cast<int>(kOperators.find(node.word[0]));
  const Register left = Get(node[0], &node[1]);
  Combine(op, target, left, node[1]);
}

void Compiler::Combine(Op op, Register target, Register left, const GNode& right) {
  // The right side is finished before the target is written, so target and left may be the same
  // register, as they are for `a += b`.
  const Register operand = Operand(right);
  Emit(op, target, left, operand);
}

Compiler::Register Compiler::Operand(const GNode& node) {
  // kConstant marks the number as one of a constant, which saves a Load into a register.
  return node.isConstant() ? kConstant | Constant(node.value) : Get(node);
}

void Compiler::Choose(const GNode& node, Register target) {
  // The left side answers with its truth, the right side with its value.
  const bool both = node.word == "&&";
  // For `a && b` a true `a` jumps to the right side, and otherwise the result is false. For `a ||
  // b` a false `a` jumps there, and otherwise the result is true. Both ways meet at `done` with
  // the answer in the same register.
  const Register result = Temp();
  Jumps right, done;
  Condition(node[0], both, right);
  Emit(Op::Load, result, Constant(!both));
  Jump(Op::Jump, done);
  Land(right);
  Into(node[1], result);
  Land(done);
  Emit(Op::Copy, target, result);
}

void Compiler::Truth(const GNode& node, Register target) {
  const std::string& word = node.word;
  // These words must be answered before the jumps below. Condition hands a comparison that does
  // not begin with one of `=!<>` back to this method by way of Get and Into, so the two would
  // otherwise call each other without end.
  if (word == "is" || word == "instanceof" || word == "as" || word == "in") {
    const Register left = Get(node[0], &node[1]);
    const Register right = Get(node[1]);
    return Emit(word == "as" ? Op::AsA : word == "in" ? Op::In : Op::IsA, target, left, right);
  }
  Jumps yes, done;
  // Going on without a jump means false, so that constant comes first and the landing of `yes`
  // loads true.
  Condition(node, true, yes);
  Emit(Op::Load, target, Constant(false));
  Jump(Op::Jump, done);
  Land(yes);
  Emit(Op::Load, target, Constant(true));
  Land(done);
}

void Compiler::Condition(const GNode& node, bool when, Jumps& jumps) {
  const Scratch scratch(*this);
  // A negation costs no instruction; it turns round the truth that is waited for.
  if (node.gtype == Is::LOPNot) return Condition(node[0], !when, jumps);
  if (node.gtype == Is::COP && std::string_view("=!<>").find(node.word[0]) != std::string::npos) {
    return Compare(node, when, jumps);
  }
  if (node.gtype != Is::LOP) {
    const Register value = Get(node);
    return Jump(when ? Op::JumpIf : Op::JumpIfNot, jumps, value);
  }
  const bool both = node.word == "&&";
  // This holds for `a || b` awaited as true and for `a && b` awaited as false: each side gets its
  // own jump to the same goal.
  if (both != when) {  // either side alone decides
    Condition(node[0], when, jumps);
    return Condition(node[1], when, jumps);
  }
  // For `a && b` awaited as true, a false `a` settles the matter without a jump to the goal, so it
  // lands behind the test of `b`, where the code goes on. `a || b` awaited as false works the same
  // way with the truths exchanged.
  Jumps decided;
  Condition(node[0], !when, decided);
  Condition(node[1], when, jumps);
  Land(decided);
}

void Compiler::Compare(const GNode& node, bool when, Jumps& jumps) {
  const std::string& word = node.word;
  const Op op = word == "<"    ? Op::Less
                : word == "<=" ? Op::LessEqual
                : word == ">"  ? Op::Greater
                : word == ">=" ? Op::GreaterEqual
                               : Op::Equal;
  // There is no own operation for `!=`; it is Equal with the awaited truth reversed.
  if (word == "!=") when = !when;
  const Register left = Get(node[0], &node[1]);
  const Register right = Operand(node[1]);
  // The opposite of a comparison must stand directly before it in Op, since that is how the jump
  // for an untrue one is found.
  Jump(when ? op : op + -1, jumps, left, right);
}

void Compiler::Read(const GNode& path, Register target) {
  const std::string& first = path[0].word;
  if (path.childs.size() == 1) {
    if (const std::uint16_t local = slot(first)) return Emit(Op::Copy, target, local - 1);
    return first == "_super" ? Emit(Op::Super, target) : Emit(Op::Name, target, Site(first));
  }
  // A single named member of `this` is read by one instruction, without first bringing the object
  // into a register.
  if (first == "this" && path.childs.size() == 2 && path[1].gtype == Is::VarID) {
    return Emit(Op::Field, target, Site(path[1].word));
  }
  const Register object = Container(path, nullptr);
  Step(path.childs.back(), object, target, true);
}

Compiler::Register Compiler::Container(const GNode& path, const GNode* later) {
  const std::string& first = path[0].word;
  // With `a.b` and a solid `a`, the local's own register serves as the object. Longer paths may
  // not do this, because the steps below write over the object's register and would destroy the
  // local.
  const bool direct = path.childs.size() == 2 && solid(first) && !(later && Disturbs(*later));
  if (direct) return static_cast<Register>(slot(first) - 1);
  const Register object = Temp();
  // A lone `_super` comes here as a place to be written. It counts as a member of `this`, and the
  // caller uses the name itself as the last step.
  if (first == "this" || (first == "_super" && path.childs.size() == 1)) {
    Emit(Op::This, object);
  } else if (first == "_super") {
    Emit(Op::Super, object);
  } else {
    Emit(Op::Base, object, Site(first), slot(first));
  }
  // Each step replaces the object by what it leads to. For `a.b.c.d` the steps b and c are taken
  // here, and d is left to the caller.
  for (std::size_t i = 1; i + 1 < path.childs.size(); ++i) Step(path[i], object, object, false);
  return object;
}

void Compiler::Step(const GNode& step, Register object, Register target, bool last) {
  if (step.gtype != Is::Index) {
    // Object and target may be one register, as in Container. The steps on the way and the last
    // one have different operations.
    return Emit(last ? Op::Member : Op::Step, target, object, Site(step.word));
  }
  const Scratch scratch(*this);
  const Register key = Get(step[0]);
  Emit(last ? Op::Index : Op::StepIndex, target, object, key);
}

void Compiler::IncrementSolid(const GNode& node, Register target, bool wanted) {
  const bool before = node.gtype == Is::PREINCREMENT;
  const Op op = node.word == "++" ? Op::Add : Op::Subtract;
  const auto local = static_cast<Register>(slot(node[0][0].word) - 1);
  // The target can be the local itself, so the old value waits in its own register. In `a = a++`
  // with a at 5, 5 is put aside, a becomes 6, and the final copy makes it 5 again.
  const Register old = wanted && !before ? Temp() : target;
  if (wanted && !before) Emit(Op::ToNumber, old, local);
  Emit(op, local, local, kConstant | Constant(1));
  if (wanted && before) Emit(Op::ToNumber, target, local);
  if (old != target) Emit(Op::Copy, target, old);
}

void Compiler::Increment(const GNode& node, Register target, bool wanted) {
  const GNode& place = node[0];
  // What is not a place cannot be changed, so the expression is simply 0.
  if (place.gtype != Is::IDENT) return Emit(Op::Load, target, Constant(0));
  const std::string& name = place[0].word;
  if (place.isName() && solid(name)) return IncrementSolid(node, target, wanted);

  const bool before = node.gtype == Is::PREINCREMENT;
  const Op op = node.word == "++" ? Op::Add : Op::Subtract;
  // `nowhere` gathers the jumps for a place that does not exist; they skip both the reading and
  // the writing and give 0.
  Jumps nowhere, done;
  const Register value = Temp();
  const Register result = Temp();
  const bool bare = place.isName() && name != "_super";
  const GNode& last = place.childs.back();
  Register object = 0, key = 0;
  if (bare) {
    if (loose_) Jump(Op::JumpUnlessTarget, nowhere, Site(name));
    Emit(Op::Current, value, Site(name), slot(name));
  } else {
    // Object and key are each worked out once and kept for the read and the write, so `a[f()]++`
    // calls f once. The last step is passed along because its key could change the local the path
    // begins with.
    object = Container(place, &last);
    if (last.gtype == Is::Index) key = Get(last[0]);
    Jump(Op::JumpIfNothing, nowhere, object);
    if (last.gtype == Is::Index) {
      Emit(Op::StepIndex, value, object, key);
    } else {
      Emit(Op::Step, value, object, Site(last.word));
    }
  }
  if (wanted && !before) Emit(Op::ToNumber, result, value);
  Emit(op, value, value, kConstant | Constant(1));
  if (wanted && before) Emit(Op::ToNumber, result, value);
  if (bare) {
    Emit(Op::Set, value, Site(name), slot(name));
  } else if (last.gtype == Is::Index) {
    Emit(Op::SetIndex, object, key, value);
  } else {
    Emit(Op::SetMember, object, Site(last.word), value);
  }
  // A bare name in a method opens no such jump, so this part is then left out.
  if (!nowhere.empty()) {
    Jump(Op::Jump, done);
    Land(nowhere);
    Emit(Op::Load, result, Constant(0));
    Land(done);
  }
  // The target is written last because it may be the object's register: `a = a.n++` still needs
  // the old `a` for SetMember.
  if (wanted) Emit(Op::Copy, target, result);
}

std::uint16_t Compiler::Arguments(const GNode& call) {
  if (call.childs.size() < 2) return 0;
  // Arguments must stand in neighbouring registers, so even a local is copied into a new one. Into
  // gives back what it used, which puts the next argument right behind. There is no Scratch here:
  // the registers have to last until the caller has emitted its call.
  for (const GNode& argument : call[1].childs) Into(argument, Temp());
  return static_cast<std::uint16_t>(call[1].childs.size());
}

void Compiler::Call(const GNode& node, Register target) {
  const GNode& callee = node[0];
  const std::string& first = callee[0].word;
  const GNode& last = callee.childs.back();
  const std::size_t steps = callee.childs.size();
  // With register 7 free, `f(x, y)` puts x in 7 and y in 8, `o.f(x)` puts o in 7 and x in 8, and
  // `o[k](x)` puts o, k and x in 7 to 9. The result comes back in 7 each time.
  const auto place = static_cast<Register>(top_);  // the result's, and the first argument's

  if (steps == 1 || (steps == 2 && first == "this" && last.gtype == Is::VarID)) {
    const std::uint16_t count = Arguments(node);
    // Without arguments nothing has claimed the result's register yet.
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
  // The layout is that of a call by name: arguments from `place` on, and the new object in
  // `place`.
  const auto place = static_cast<Register>(top_);
  const std::uint16_t count = Arguments(node);
  if (count == 0) Temp();
  Emit(Op::New, place, Site(node[0].word), count);
  if (place != target) Emit(Op::Copy, target, place);
}

void Compiler::ListOf(const GNode& node, Register target) {
  // The list grows in its own register, since the items may still read the target, as in `a = [a,
  // 1]`.
  const Register list = Temp();
  Emit(Op::NewList, list);
  if (!node.childs.empty()) {
    for (const GNode& item : node[0].childs) {
      // Giving registers back after each item keeps a long list from using one for each of them.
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
  // The children alternate between key and value, so `{x: 1, y: 2}` has four and i is 0, then 2.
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
