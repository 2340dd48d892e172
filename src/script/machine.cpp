/*
 * Runs compiled scripts on registers. Calls from the program enter through Start, which lays the
 * arguments behind the registers in use, pushes a frame and runs Loop until that frame returns;
 * calls between scripts mostly push a frame within the same Loop. Instructions take a short way
 * for numbers, lists and members at a remembered place, and otherwise fall back on the slower
 * lookups by name. An exception goes to Recover, which finds a handler, ends the frame or throws
 * on. Steps and memory are counted over the outermost run and shared by the runs inside it.
 */
#include "script/machine.h"

#include <algorithm>

#include "base/rounding.h"
#include "base/value_access.h"
#include "script/compiler.h"
#include "script/error.h"
#include "script/members.h"
#include "script/script.h"

namespace script {
namespace {

using base::Kind;
using base::Value;
using Fast = base::ValueAccess;

// Shared by the frames of all nested runs, not granted to each one.
constexpr std::size_t kRegisters = 1 << 16;
// Each such run nests another Loop on the C++ stack, whereas a script that calls a script within
// Loop just pushes a frame. So these have a bound of their own.
constexpr int kDeepestEntries = 100;  // runs within runs, through functions of the program

// `value` as a script object, or null.
DY* AsScript(const Value& value) {
  if (value.kind() != Kind::Host) return nullptr;
  base::Host* host = Fast::HostOf(value);
  // The type must be exactly DY; an object of a derived class gives null.
  return typeid(*host) == typeid(DY) ? static_cast<DY*>(host) : nullptr;
}

double Modulo(double a, double b) { return std::fmod(a, b); }
double BitAnd(double a, double b) { return base::ToInt32(a) & base::ToInt32(b); }
double BitOr(double a, double b) { return base::ToInt32(a) | base::ToInt32(b); }
// Shifts as unsigned, so bits pushed over the top are dropped, and uses the low five bits of the
// count: 1 << 33 shifts by 1 and gives 2, and 1 << 31 gives -2147483648.
double ShiftLeft(double a, double b) {
  return static_cast<std::int32_t>(static_cast<std::uint32_t>(base::ToInt32(a))
                                   << (base::ToInt32(b) & 31));
}
// The left side stays signed, so the sign is kept: -8 >> 1 is -4.
double ShiftRight(double a, double b) { return base::ToInt32(a) >> (base::ToInt32(b) & 31); }

bool Both(const Value& a, const Value& b) { return a.isNumber() && b.isNumber(); }

// A place in a list, or -1.
std::ptrdiff_t ElementAt(const Value& index, std::size_t size) {
  const double number = Fast::Number(index);
  // The range is tested before the cast, since a double that does not fit has no defined
  // conversion. Comparing back rejects fractions: 2.5 becomes 2, which is not 2.5, so the answer
  // is -1. NaN also ends as -1.
  const auto place = static_cast<std::ptrdiff_t>(number >= 0 && number < 1e9 ? number : -1);
  return static_cast<double>(place) == number && place < static_cast<std::ptrdiff_t>(size) ? place
                                                                                           : -1;
}

}  // namespace

// Where a name that is assigned lives: in a local's register, or as a member of a container.
struct Machine::Target {
  // Points into the registers, so it holds just as long as the frame that owns them. When set, it
  // goes before the container.
  Value* local = nullptr;
  Value container;

  bool found() const { return local || !container.isNothing(); }
  Value Read(const Value& name) const { return local ? *local : ReadMember(container, name); }
};

Machine::Machine(Script& script, const Limits& limits)
    : script_(script), limits_(limits), registers_(new Value[kRegisters]) {
  // Enter refuses a frame once the depth is reached, so the vector does not grow past this and
  // references to frames survive a push.
  frames_.reserve(limits.depth + 1);
}

void Machine::Take(std::size_t bytes) {
  // Nothing is given back here when a value dies: the count is of what a run has asked for, not of
  // what it holds.
  memory_ += bytes;
  if (memory_ > limits_.memory) throw LimitError("the script takes too much memory");
}

// Runs from outside

Value Machine::Call(DY& self, Method& method, std::span<const Value> arguments) {
  // Errors end here as a debug message and an empty result. That covers a method that does not
  // compile and a run refused before it had a frame.
  try {
    if (!method.code) method.code = Compiler::Function(method.tree);
    return Start(self, *method.code, arguments, false);
  } catch (const std::exception& error) {
    script_.Debug("调用>" + self.className() + "类的" + method.tree.word + "出错>\r" +
                  error.what());
    return {};
  }
}

Value Machine::Run(DY& self, const std::shared_ptr<Code>& code) {
  // Holds the code through the run, even if the pointer behind the reference is replaced
  // meanwhile.
  const std::shared_ptr<Code> keep = code;
  return Start(self, *keep, {}, true);
}

void Machine::Initialise(DY& self) {
  for (const GNode& field : self.tree().fields()) {
    // A field without an assignment starts as 0. Each value is stored before the next field is
    // worked out, so an initial value can read the fields above it. If one throws, the fields
    // after it are not set.
    Value value = 0;
    if (field.gtype == GNodeType::AssignStm) {
      value = Run(self, Compiler::Loose(field[1], NameOf(field)));
    }
    self.SetProperty(NameOf(field), value, base::kScript);
  }
}

// `loose` decides what an uncaught error does: Recover throws it on to the caller when set, and
// otherwise reports it and lets the run answer nothing.
Value Machine::Start(DY& self, Code& code, std::span<const Value> arguments, bool loose) {
  const auto entries =
      std::count_if(frames_.begin(), frames_.end(), [](auto& f) { return f.entry; });
  if (entries >= kDeepestEntries) throw LimitError("too many scripts within scripts");
  // Just the outermost run gets fresh limits. A script that calls the program, which calls a
  // script again, keeps using up the same steps and memory.
  if (frames_.empty()) {
    steps_ = limits_.steps;
    memory_ = 0;
  }
  // The arguments stand where the new method has its first registers.
  Value* free = registers_.get();
  // The running frame may still use any of its registers, so the new ones begin behind the last of
  // them.
  if (!frames_.empty()) free = frames_.back().registers + frames_.back().code->registers;
  if (free + arguments.size() + 1 >= registers_.get() + kRegisters) {
    throw LimitError("the script calls too deeply");
  }
  // Holds the object, in case the script drops the last other reference to it while running.
  const base::Ref<DY> keep(&self);
  // Arguments beyond the parameters are not copied.
  const std::size_t count = std::min<std::size_t>(arguments.size(), code.parameters);
  std::copy_n(arguments.begin(), count, free);
  Value result;
  Enter(self, code, free, count, &result);
  // Marked after Enter, which pushes frames with both flags off. Return and Recover leave Loop at
  // a frame marked as entry, so without this Loop would go on into the frames of the run outside.
  frames_.back().entry = true;
  frames_.back().loose = loose;
  Loop();
  return result;
}

// The arguments must already stand in the first registers. Both limits are tested before the frame
// is pushed, so a refused call leaves the caller on top, and the error belongs to it.
void Machine::Enter(DY& self, Code& code, Value* registers, std::size_t arguments, Value* result) {
  if (static_cast<int>(frames_.size()) >= limits_.depth ||
      registers + code.registers >= registers_.get() + kRegisters) {
    throw LimitError("the script calls too deeply");
  }
  // Registers keep what an earlier call left there, so locals without an argument are emptied. The
  // same loop clears surplus arguments: with one parameter, three locals and three arguments,
  // registers 1 and 2 are freed.
  for (std::size_t i = std::min<std::size_t>(arguments, code.parameters); i < code.locals; ++i) {
    Fast::Free(registers[i]);
  }
  frames_.push_back({&code, code.instructions.data(), registers, result, &self, false, false});
}

void Machine::Leave() {
  const Frame& frame = frames_.back();
  // Frees the whole window, so values do not live on in unused registers. A caller's result
  // register can lie inside it, so results must be written afterwards.
  for (std::size_t i = 0; i < frame.code->registers; ++i) Fast::Free(frame.registers[i]);
  frames_.pop_back();
}

std::string Machine::Where(const Frame& frame) const {
  // `next` is already behind the instruction that ran, hence the step back by one. Lines are
  // stored from 0 and shown from 1.
  const std::size_t at = frame.next - frame.code->instructions.data();
  return frame.self->className() + "." + frame.code->name + ", line " +
         std::to_string(frame.code->lines[at > 0 ? at - 1 : 0] + 1);
}

// Called while an exception is handled.
bool Machine::Recover(const Instruction* at) {
  std::string text;
  bool passedLimit = false;
  // Throwing the current exception again lets the catch clauses sort it by type. LimitError must
  // stand first, because the clause for std::exception would take it too.
  try {
    throw;
  } catch (const LimitError& error) {
    text = error.what();
    passedLimit = true;
  } catch (const std::exception& error) {
    text = error.what();
  } catch (...) {
    text = "unknown error";
  }

  Frame& frame = frames_.back();
  // Loop keeps its position in a local variable, so the frame's own is out of date until now.
  frame.next = at;
  // One less, because `at` points behind the instruction that failed.
  const std::size_t index = at - frame.code->instructions.data() - 1;
  // The first handler that covers the instruction wins, so an inner one must stand before the
  // outer one. `to` is not part of the range. After a passed limit none is used, so a script
  // cannot go on by catching it.
  for (const Handler& handler : frame.code->handlers) {
    if (passedLimit || index < handler.from || index >= handler.to) continue;
    // The error becomes a record with a message, the same member that Op::Throw reads, so throwing
    // it again keeps the text.
    frame.registers[handler.error] = Value::Record({{"message", text}});
    frame.next = frame.code->instructions.data() + handler.target;
    return true;
  }

  text += " (" + Where(frame) + ")";
  // Copied because Leave destroys the frame they are read from.
  const bool entry = frame.entry, loose = frame.loose;
  if (loose) {
    Leave();
    // The type is kept, so that a script further out still cannot catch a passed limit.
    if (passedLimit) throw LimitError(text);
    throw ScriptError(text);
  }
  std::string arguments;
  // The parameters are read from the registers, so the report shows their present values, which
  // the method may have changed.
  for (std::size_t i = 0; i < frame.code->parameters; ++i) {
    arguments += (i > 0 ? "," : "") + frame.registers[i].textOr("");
  }
  script_.Debug("调用>" + frame.self->className() + "类的" + frame.code->name + arguments +
                "出错>\r" + text);
  // Read before Leave removes the frame, and written after it, since the result may be the first
  // register of the window being freed. The caller then goes on with an empty value. When the
  // steps ran out, its next jump or call throws again, so the callers end one by one.
  Value* result = frame.result;
  Leave();
  *result = Value();
  return !entry;
}

// The slow ways

Value Machine::Seen(std::uint16_t place) {
  const Frame& frame = frames_.back();
  const Value& value = frame.registers[place];
  // Temporaries, which start at `locals`, may rightly hold nothing. For locals the first sites
  // carry their names in register order: an unset local x with a field x of 5 reads as 5.
  if (!value.isNothing() || place >= frame.code->locals) return value;
  return Named(frame.code->sites[place]);
}

// A name that is no local, or a local that holds nothing: the first level that has it answers.
Value Machine::Named(const Site& site) {
  DY& self = *frames_.back().self;
  const std::string_view name = site.name.text();
  // The order is field, own method, binding of the class, the object itself for "this", and then
  // the global object. A field that holds nothing does not hide the later ones.
  if (Value field = self.GetProperty(name, base::kScript); !field.isNothing()) return field;
  if (Value method = self.getAFunc(name); !method.isNone()) return method;
  if (const Value& bound = self.tree().API[name]; !bound.isNothing()) return bound;
  if (name == "this") return base::Ref<DY>(&self);
  return script_.vm_ ? script_.vm_->GetProperty(name, base::kScript) : Value();
}

Value Machine::BaseOf(const Site& site) {
  DY& self = *frames_.back().self;
  const std::string_view name = site.name.text();
  // Here a field that exists is the answer even if it holds nothing, while CallBaseOf goes on
  // searching in that case.
  if (self.HasProperty(name, base::kScript)) return self.GetProperty(name, base::kScript);
  if (self.tree().method(name)) return {};  // a method has no members
  return CallBaseOf(site);
}

Value Machine::CallBaseOf(const Site& site) {
  DY& self = *frames_.back().self;
  const std::string_view name = site.name.text();
  if (Value field = self.GetProperty(name, base::kScript); !field.isNothing()) return field;
  if (const Value& bound = self.tree().API[name]; !bound.isNothing()) return bound;
  // Definitions are asked by name here, which Named does not do, so a class can be the base of a
  // call without being bound first.
  if (const Value known = script_.getDef(std::string(name)); !known.isNothing()) return known;
  return script_.vm_ ? script_.vm_->GetProperty(name, base::kScript) : Value();
}

Value Machine::MemberOf(const Value& object, const Value& name, bool last) {
  Value member = ReadMember(object, name);
  // A method is offered as a value just at the last step of a path. In the middle it would be a
  // function where an object is wanted, so the answer there is nothing.
  if (!member.isNothing() || !last) return member;
  DY* script = AsScript(object);
  return script ? script->getAFunc(name.toText()) : Value();
}

Machine::Target Machine::Find(const Site& site, std::uint16_t local) {
  const Frame& frame = frames_.back();
  DY& self = *frame.self;
  const std::string_view name = site.name.text();
  // `local` is the register plus one, so that 0 can mean no local: 3 stands for register 2.
  Value* place = local ? &frame.registers[local - 1] : nullptr;
  // An unset local yields to a field, method, binding or global of the same name and is used if
  // none is found. Reading an unset local looks elsewhere too, so reads and writes mostly agree on
  // the place.
  if (place && !place->isNothing()) return {place, {}};
  if (self.HasProperty(name, base::kScript) || self.tree().method(name)) {
    return {nullptr, base::Ref<DY>(&self)};
  }
  if (!self.tree().API[name].isNothing()) return {nullptr, self.tree().API};
  const base::Ref<DY>& global = script_.vm_;
  if (global && !global->GetProperty(name, base::kScript).isNothing()) return {nullptr, global};
  return {place, {}};
}

// The slow form of the arithmetic, for operands that are not both numbers. The forms ending in K
// share a case, because their constant has already been fetched as `right`.
Value Machine::Calculate(Op op, const Value& left, const Value& right) {
  switch (op) {
    case Op::Add:
    case Op::AddK: {
      Value sum = base::Add(left, right);
      if (!sum.isText()) return sum;
      // The length of one text and the memory of the run are separate limits, and a text made by
      // adding must pass both.
      if (sum.text().size() > limits_.text) throw LimitError("the script's text is too long");
      Take(sum.text().size());
      return sum;
    }
    case Op::Subtract:
    case Op::SubtractK:
      return left.toNumber() - right.toNumber();
    case Op::Multiply:
    case Op::MultiplyK:
      return left.toNumber() * right.toNumber();
    case Op::Divide:
    case Op::DivideK:
      return left.toNumber() / right.toNumber();
    case Op::Modulo:
    case Op::ModuloK:
      return std::fmod(left.toNumber(), right.toNumber());
    case Op::And:
    case Op::AndK:
      return base::BitAnd(left, right);
    case Op::Or:
    case Op::OrK:
      return base::BitOr(left, right);
    case Op::ShiftLeft:
    case Op::ShiftLeftK:
      return base::ShiftLeft(left, right);
    // Just the two right shifts are left for this case; an operator added to the callers needs a
    // case of its own.
    default:
      return base::ShiftRight(left, right);
  }
}

// `op` is one of the four forms of a comparison.
bool Machine::Compare(Op op, const Value& left, const Value& right) {
  // Relies on the order of the enumerators: the forms of Less, LessEqual, Greater, GreaterEqual
  // and Equal must follow each other as groups. Greater swaps the operands, so 3 > 2 is asked as 2
  // < 3.
  if (op < Op::LessEqual) return base::Less(left, right);
  if (op < Op::Greater) return base::LessEqual(left, right);
  if (op < Op::GreaterEqual) return base::Less(right, left);
  if (op < Op::Equal) return base::LessEqual(right, left);
  return base::LooseEqual(left, right);
}

bool Machine::isA(const Value& value, const Value& type) {
  // A type that is no host class, or has no rule, includes nothing, so "is" gives false and "as"
  // gives null.
  const auto known = type.hostAs<HostClass>();
  return known && known->includes && known->includes(value);
}

Value Machine::New(const Site& site, std::span<const Value> arguments) {
  const std::string name(site.name.text());
  // For "a.b.C" this is "C". Without a dot rfind gives npos, which plus one wraps to 0, and the
  // whole name stays.
  const std::string last = name.substr(name.rfind('.') + 1);
  Value type = frames_.back().self->tree().API[last];
  // The binding is sought by the short name, the definition by the full one.
  if (type.isNothing()) type = script_.getDef(name);
  if (const auto known = type.hostAs<HostClass>()) {
    // A class that cannot be constructed, or more than eight arguments, is reported in the debug
    // text and gives nothing instead of throwing.
    if (known->construct && arguments.size() <= 8) return known->construct(arguments);
    script_.Debug("解析出错=未知的语句" + known->name);
    return {};
  }
  return script_.hasScript(name) ? Value(script_.New(name, arguments)) : Value();
}

// The object's own method for a call of a bare name, unless a field or binding goes before it.
Method* Machine::OwnMethod(Site& site) {
  DY& self = *frames_.back().self;
  const std::string_view name = site.name.text();
  // These cases are left to CallNamed, which prints, asks the object to call, or tries fields and
  // bindings in turn.
  if (name == "trace" || name == "output" || !self.base_.isNone()) return nullptr;
  if (self.fields_[name].kind() == Kind::Function) return nullptr;
  if (self.tree().API[name].kind() == Kind::Function) return nullptr;
  Method* method = self.tree().method(name);
  if (!method) return nullptr;
  if (!method->code) method->code = Compiler::Function(method->tree);
  // The method is remembered just while no field or binding has the name at all. One that exists
  // without being a function could be given a function later with the same keys, and the stamps
  // compared in Op::CallName are taken from the keys.
  if (!self.fields_.has(name) && !self.tree().API.has(name)) {
    site.method = method;
    site.fieldsWithout = Fast::KeysStamp(self.fields_);
    site.bindingsWithout = Fast::KeysStamp(self.tree().API);
  }
  return method;
}

Value Machine::CallNamed(const Site& site, std::span<const Value> arguments) {
  DY& self = *frames_.back().self;
  const std::string_view name = site.name.text();
  if (name == "trace" || name == "output") {
    // Without an output the arguments are not even turned into text.
    if (!script_.output) return {};
    std::string text;
    for (std::size_t i = 0; i < arguments.size(); ++i) {
      text += (i > 0 ? "," : "") + arguments[i].textOr("");
    }
    script_.output(text);
    return {};
  }
  // A field goes before a binding, a binding that is a function before the object's own method,
  // and that before a method of the global object.
  if (auto result = self.CallField(name, arguments)) return *std::move(result);
  const Value bound = self.tree().API[name];
  if (bound.kind() == Kind::Function) return bound(arguments);
  if (self.tree().method(name)) return self.call(name, arguments);
  if (script_.vm_ && script_.vm_->tree().method(name)) return script_.vm_->call(name, arguments);
  // The name is bound, but not to a function, so this is an error and not a call that finds
  // nothing.
  if (!bound.isNothing()) throw ScriptError(bound.toText() + "不存在" + std::string(name) + "方法");
  // As a last resort each bound host is asked for a member function of this name, and the first
  // that answers wins. If none does, the call quietly gives nothing.
  for (const auto& [_, value] : self.tree().API.entries()) {
    if (value.kind() != Kind::Host) continue;
    if (auto result = CallMember(value, site.name, arguments)) return *std::move(result);
  }
  return {};
}

Value Machine::CallOn(const Value& object, const Value& name, std::span<const Value> arguments) {
  if (DY* script = AsScript(object)) return script->call(name.toText(), arguments);
  if (object.isNothing()) throw ScriptError("call of " + name.toText() + " on nothing");
  // `object` refers to a register or another value's storage; the copy holds the object through
  // the call and for the error text.
  const Value keep = object;
  if (auto result = CallMember(keep, name, arguments)) return *std::move(result);
  throw ScriptError(keep.toText() + "不存在" + name.toText() + "方法");
}

// The instructions. Numbers and members that stand where they stood last time go the short way.

void Machine::Loop() {
  // Declared outside the try, so that Recover can learn which instruction failed.
  const Instruction* next = nullptr;
  while (true) {
    // The variables inside mirror the top frame. After a recovered error the outer loop comes back
    // here and resume reads them afresh, since Recover may have ended a frame or moved it to a
    // handler.
    try {
      Code* code = nullptr;
      Value* r = nullptr;
      const Value* k = nullptr;
      Site* sites = nullptr;
      DY* self = nullptr;
      // Must follow each push or pop of a frame; otherwise instructions would use the registers
      // and constants of another method.
      const auto resume = [&] {
        const Frame& frame = frames_.back();
        code = frame.code;
        next = frame.next;
        r = frame.registers;
        k = code->constants.data();
        sites = code->sites.data();
        self = frame.self;
      };
      // Charged at jumps and calls only. Code without them runs forward to its end, so no loop
      // escapes the count.
      const auto step = [&] {
        if (--steps_ < 0) throw LimitError("the script runs too long");
      };
      const auto jump = [&](Instruction i) {
        // The distance is read as signed and counts from the instruction after the jump: 65533
        // means three back.
        next += static_cast<std::int16_t>(i.c);
        step();
      };
      // Numbers, the common case, are written directly; other kinds go through a full assignment.
      const auto place = [&](Value& target, const Value& value) {
        if (value.isNumber()) {
          Fast::SetNumber(target, Fast::Number(value));
        } else {
          target = value;
        }
      };
      // `rule` works on two numbers.
      const auto calculate = [&](Instruction i, const Value& right, bool constant, auto rule) {
        const Value& left = r[i.b];
        if (Both(left, right)) [[likely]] {
          Fast::SetNumber(r[i.a], rule(Fast::Number(left), Fast::Number(right)));
        } else {
          // A number is needed on both sides for the short way, so an unset local arrives here and
          // Seen looks up its name. For a constant i.c indexes the constants, not the registers,
          // and must not be given to Seen.
          r[i.a] = Calculate(i.op, Seen(i.b), constant ? right : Seen(i.c));
        }
      };
      const auto compare = [&](Instruction i, const Value& right, bool constant, bool when,
                               auto rule) {
        const Value& left = r[i.a];
        // `when` says which outcome jumps: Less jumps when the comparison fails, IfLess when it
        // holds. Both forms are needed because of NaN, where a < b and a >= b are both false and
        // one cannot stand for the other's opposite.
        const bool holds = Both(left, right)
                               ? rule(Fast::Number(left), Fast::Number(right))
                               : Compare(i.op, Seen(i.a), constant ? right : Seen(i.b));
        if (holds == when) jump(i);
      };
      const auto truth = [&](std::uint16_t place) {
        const Value& value = r[place];
        if (value.kind() == Kind::Bool) return Fast::Truth(value);
        return value.isNothing() ? Seen(place).toBool() : value.toBool();
      };
      const auto member = [&](Instruction i, const Value& object, Site& site, bool last) {
        if (object.isRecord()) {
          // The site carries a place from one run of the instruction to the next, so that a record
          // of the same layout can be read without a full search.
          const Value* found = Fast::Member(object, site.name, site.place);
          if (found) {
            place(r[i.a], *found);
          } else {
            r[i.a] = Value();
          }
        } else {
          r[i.a] = MemberOf(object, site.name, last);
        }
      };
      const auto index = [&](Instruction i, bool last) {
        const Value& object = r[i.b];
        const Value& key = r[i.c];
        if (object.isList() && key.isNumber()) {
          const std::vector<Value>& items = Fast::Items(object);
          // A fraction, a number below 0 or a place behind the end gives -1 and takes the general
          // way below.
          if (const std::ptrdiff_t at = ElementAt(key, items.size()); at >= 0) {
            return place(r[i.a], items[at]);
          }
        }
        r[i.a] = MemberOf(Value(object), Seen(i.c), last);
      };
      const auto call = [&](Method& method, DY& object, Value* arguments, std::size_t count,
                            Value* result) {
        step();
        // Saved before resume overwrites `next`; the caller goes on from here when the callee
        // returns. step comes first, so a call without steps left pushes no frame.
        frames_.back().next = next;
        Enter(object, *method.code, arguments, count, result);
        resume();
      };
      // `behind` skips what stands before the arguments: nothing for a bare name, the object for a
      // member call, the object and the key for an indexed one.
      const auto arguments = [&](Instruction i, int behind) {
        return std::span<const Value>(r + i.a + behind, i.c);
      };

      resume();
      while (true) {
        const Instruction i = *next++;
        switch (i.op) {
          case Op::Load:
            place(r[i.a], k[i.b]);
            break;
          case Op::Copy:
            // An unset local is looked up by name, so copying it can yield a field.
            if (r[i.b].isNothing()) {
              r[i.a] = Seen(i.b);
            } else {
              place(r[i.a], r[i.b]);
            }
            break;
          case Op::This:
            r[i.a] = base::Ref<DY>(self);
            break;
          case Op::Super:
            r[i.a] = self->super();
            break;
          case Op::Name: {
            Site& site = sites[i.b];
            const Value* field =
                self->base_.isNone() ? Fast::Member(self->fields_, site.name, site.place) : nullptr;
            // An object with a base_ has no short way. A field that holds nothing is passed to
            // Named, which may find a method or binding.
            if (field && !field->isNothing()) {
              place(r[i.a], *field);
            } else {
              r[i.a] = Named(site);
            }
            break;
          }
          case Op::Base: {
            Site& site = sites[i.b];
            if (i.c && !r[i.c - 1].isNothing()) {
              place(r[i.a], r[i.c - 1]);
              break;
            }
            const Value* field =
                self->base_.isNone() ? Fast::Member(self->fields_, site.name, site.place) : nullptr;
            // Unlike in Op::Name, a field that holds nothing is accepted, as BaseOf would do.
            if (field) {
              place(r[i.a], *field);
            } else {
              r[i.a] = BaseOf(site);
            }
            break;
          }
          case Op::CallBase:
            if (i.c && !r[i.c - 1].isNothing()) {
              place(r[i.a], r[i.c - 1]);
            } else {
              r[i.a] = CallBaseOf(sites[i.b]);
            }
            break;
          case Op::Field: {
            Site& site = sites[i.b];
            const Value* field =
                self->base_.isNone() ? Fast::Member(self->fields_, site.name, site.place) : nullptr;
            if (field && !field->isNothing()) {
              place(r[i.a], *field);
            } else {
              r[i.a] = MemberOf(base::Ref<DY>(self), site.name, true);
            }
            break;
          }
          case Op::Member:
            member(i, r[i.b], sites[i.c], true);
            break;
          case Op::Step:
            member(i, r[i.b], sites[i.c], false);
            break;
          case Op::Index:
            index(i, true);
            break;
          case Op::StepIndex:
            index(i, false);
            break;

          case Op::Current:
            if (i.c && !r[i.c - 1].isNothing()) {
              place(r[i.a], r[i.c - 1]);
            } else {
              r[i.a] = Find(sites[i.b], i.c).Read(sites[i.b].name);
            }
            break;
          case Op::Set: {
            Site& site = sites[i.b];
            // A local that holds something is the target at once, ahead of a field of the same
            // name.
            if (i.c && !r[i.c - 1].isNothing()) {
              place(r[i.c - 1], r[i.a]);
              break;
            }
            Value* field =
                self->base_.isNone() ? Fast::Member(self->fields_, site.name, site.place) : nullptr;
            if (field) {
              place(*field, r[i.a]);
              break;
            }
            // Reached by unset locals without such a field, by bindings and by globals. A name
            // found nowhere is an error; assigning does not create a field.
            const Target target = Find(site, i.c);
            if (!target.found()) {
              throw ScriptError("左值取值失败=" + std::string(site.name.text()));
            }
            if (target.local) {
              *target.local = r[i.a];
            } else {
              WriteMember(target.container, site.name, r[i.a]);
            }
            break;
          }
          case Op::SetField: {
            Site& site = sites[i.b];
            Value* field =
                self->base_.isNone() ? Fast::Member(self->fields_, site.name, site.place) : nullptr;
            if (field) {
              place(*field, r[i.a].isNothing() ? Seen(i.a) : r[i.a]);
            } else {
              self->SetProperty(site.name.text(), Seen(i.a), base::kScript);
            }
            break;
          }
          case Op::SetMember: {
            Site& site = sites[i.b];
            // Both branches give a copy, so the value does not depend on the register while the
            // member is written.
            const Value& value = r[i.c].isNothing() ? Seen(i.c) : r[i.c];
            Value* found =
                r[i.a].isRecord() ? Fast::Member(r[i.a], site.name, site.place) : nullptr;
            if (found) {
              place(*found, value);
              break;
            }
            if (r[i.a].isNothing()) {
              throw ScriptError("左值取值失败=" + std::string(site.name.text()));
            }
            // Charged ahead of the write, which may add a member. The short way above overwrites
            // one that exists and costs nothing.
            Take(64);
            WriteMember(r[i.a], site.name, value);
            break;
          }
          case Op::SetIndex: {
            if (r[i.a].isList() && r[i.b].isNumber() && !r[i.c].isNothing()) {
              std::vector<Value>& items = Fast::Items(r[i.a]);
              if (const std::ptrdiff_t at = ElementAt(r[i.b], items.size()); at >= 0) {
                place(items[at], r[i.c]);
                break;
              }
            }
            const Value key = Seen(i.b);
            if (r[i.a].isNothing()) throw ScriptError("左值取值失败=" + key.toText());
            const std::size_t size = r[i.a].items().size();
            WriteMember(r[i.a], key, Seen(i.c));
            // The growth is known just after the write. From 3 items to 10 costs 16 * 7 = 112; min
            // keeps the unsigned difference at 0 if the list did not grow.
            Take(16 * (r[i.a].items().size() - std::min(size, r[i.a].items().size())));
            break;
          }
          case Op::Declare:
            self->SetProperty(sites[i.b].name.text(), r[i.a], base::kScript);
            break;

          case Op::Add:
            calculate(i, r[i.c], false, std::plus<double>());
            break;
          case Op::AddK:
            calculate(i, k[i.c], true, std::plus<double>());
            break;
          case Op::Subtract:
            calculate(i, r[i.c], false, std::minus<double>());
            break;
          case Op::SubtractK:
            calculate(i, k[i.c], true, std::minus<double>());
            break;
          case Op::Multiply:
            calculate(i, r[i.c], false, std::multiplies<double>());
            break;
          case Op::MultiplyK:
            calculate(i, k[i.c], true, std::multiplies<double>());
            break;
          case Op::Divide:
            calculate(i, r[i.c], false, std::divides<double>());
            break;
          case Op::DivideK:
            calculate(i, k[i.c], true, std::divides<double>());
            break;
          case Op::Modulo:
            calculate(i, r[i.c], false, Modulo);
            break;
          case Op::ModuloK:
            calculate(i, k[i.c], true, Modulo);
            break;
          case Op::And:
            calculate(i, r[i.c], false, BitAnd);
            break;
          case Op::AndK:
            calculate(i, k[i.c], true, BitAnd);
            break;
          case Op::Or:
            calculate(i, r[i.c], false, BitOr);
            break;
          case Op::OrK:
            calculate(i, k[i.c], true, BitOr);
            break;
          case Op::ShiftLeft:
            calculate(i, r[i.c], false, ShiftLeft);
            break;
          case Op::ShiftLeftK:
            calculate(i, k[i.c], true, ShiftLeft);
            break;
          case Op::ShiftRight:
            calculate(i, r[i.c], false, ShiftRight);
            break;
          case Op::ShiftRightK:
            calculate(i, k[i.c], true, ShiftRight);
            break;
          case Op::Minus:
            Fast::SetNumber(r[i.a], -Seen(i.b).toNumber());
            break;
          case Op::ToNumber:
            Fast::SetNumber(r[i.a], Seen(i.b).toNumber());
            break;
          case Op::Not:
            Fast::SetBool(r[i.a], !truth(i.b));
            break;
          case Op::IsA:
            r[i.a] = isA(Seen(i.b), Seen(i.c));
            break;
          case Op::AsA:
            // A value that does not fit becomes null, which is not the same as an empty Value().
            r[i.a] = isA(Seen(i.b), Seen(i.c)) ? Seen(i.b) : Value(nullptr);
            break;
          case Op::In:
            r[i.a] = HasMember(Seen(i.c), Seen(i.b));
            break;

          case Op::Jump:
            jump(i);
            break;
          case Op::JumpIf:
            if (truth(i.a)) jump(i);
            break;
          case Op::JumpIfNot:
            if (!truth(i.a)) jump(i);
            break;
          case Op::JumpIfNothing:
            // Tests the register itself; an unset local is not looked up by name here.
            if (r[i.a].isNothing()) jump(i);
            break;
          case Op::JumpUnlessTarget:
            // The site is named by i.a here, and 0 says that no local is considered.
            if (!Find(sites[i.a], 0).found()) jump(i);
            break;

          case Op::Less:
            // In this group a form with K compares with a constant, and a form with If jumps when
            // the comparison holds instead of when it fails.
            compare(i, r[i.b], false, false, std::less<double>());
            break;
          case Op::LessK:
            compare(i, k[i.b], true, false, std::less<double>());
            break;
          case Op::IfLess:
            compare(i, r[i.b], false, true, std::less<double>());
            break;
          case Op::IfLessK:
            compare(i, k[i.b], true, true, std::less<double>());
            break;
          case Op::LessEqual:
            compare(i, r[i.b], false, false, std::less_equal<double>());
            break;
          case Op::LessEqualK:
            compare(i, k[i.b], true, false, std::less_equal<double>());
            break;
          case Op::IfLessEqual:
            compare(i, r[i.b], false, true, std::less_equal<double>());
            break;
          case Op::IfLessEqualK:
            compare(i, k[i.b], true, true, std::less_equal<double>());
            break;
          case Op::Greater:
            compare(i, r[i.b], false, false, std::greater<double>());
            break;
          case Op::GreaterK:
            compare(i, k[i.b], true, false, std::greater<double>());
            break;
          case Op::IfGreater:
            compare(i, r[i.b], false, true, std::greater<double>());
            break;
          case Op::IfGreaterK:
            compare(i, k[i.b], true, true, std::greater<double>());
            break;
          case Op::GreaterEqual:
            compare(i, r[i.b], false, false, std::greater_equal<double>());
            break;
          case Op::GreaterEqualK:
            compare(i, k[i.b], true, false, std::greater_equal<double>());
            break;
          case Op::IfGreaterEqual:
            compare(i, r[i.b], false, true, std::greater_equal<double>());
            break;
          case Op::IfGreaterEqualK:
            compare(i, k[i.b], true, true, std::greater_equal<double>());
            break;
          case Op::Equal:
            compare(i, r[i.b], false, false, std::equal_to<double>());
            break;
          case Op::EqualK:
            compare(i, k[i.b], true, false, std::equal_to<double>());
            break;
          case Op::IfEqual:
            compare(i, r[i.b], false, true, std::equal_to<double>());
            break;
          case Op::IfEqualK:
            compare(i, k[i.b], true, true, std::equal_to<double>());
            break;

          case Op::NewList:
            Take(64);
            r[i.a] = Value::List();
            break;
          case Op::Push:
            Take(16);
            r[i.a].Push(Seen(i.b));
            break;
          case Op::NewRecord:
            // Paid before the copy is made: three entries cost 64 + 48 = 112.
            Take(64 + 16 * Fast::Items(k[i.b]).size());
            // Each run of the instruction needs a record of its own; writing into a shared one
            // would change the constant.
            r[i.a] = k[i.b].Clone();
            break;
          case Op::New:
            r[i.a] = New(sites[i.b], arguments(i, 0));
            break;

          case Op::CallName: {
            Site& site = sites[i.b];
            // The remembered method stands while neither the fields nor the bindings have changed
            // their keys since it was stored; otherwise a new field of that name would be passed
            // over.
            const bool known = site.method && self->base_.isNone() &&
                               site.fieldsWithout == Fast::KeysStamp(self->fields_) &&
                               site.bindingsWithout == Fast::KeysStamp(self->tree_->API);
            Method* method = known ? site.method : OwnMethod(site);
            if (method) {
              // The arguments already stand where the callee's first registers will be, so nothing
              // is copied. The callee may overwrite everything from i.a on, so the caller must
              // keep no live value there; the result lands in i.a.
              call(*method, *self, r + i.a, i.c, r + i.a);
            } else {
              r[i.a] = CallNamed(site, arguments(i, 0));
            }
            break;
          }
          case Op::CallThis: {
            Site& site = sites[i.b];
            // A call through "this" does not look at fields or bindings when the class has such a
            // method, so the site needs no stamps.
            if (!site.method) site.method = self->tree_->method(site.name.text());
            if (site.method) {
              if (!site.method->code) site.method->code = Compiler::Function(site.method->tree);
              call(*site.method, *self, r + i.a, i.c, r + i.a);
            } else {
              r[i.a] = self->call(site.name.text(), arguments(i, 0));
            }
            break;
          }
          case Op::CallMember: {
            Site& site = sites[i.b];
            DY* object = AsScript(r[i.a]);
            // The site remembers the class it last served. Objects of that class skip the search,
            // even when it found no method; an object of another class replaces the entry.
            if (object && site.tree != object->tree_->id) {
              site.method = object->tree_->method(site.name.text());
              site.tree = object->tree_->id;
              if (site.method && !site.method->code) {
                site.method->code = Compiler::Function(site.method->tree);
              }
            }
            if (object && site.method) {
              // The window starts behind the object, which therefore stays in r[i.a] during the
              // call, until the result replaces it.
              call(*site.method, *object, r + i.a + 1, i.c, r + i.a);
            } else {
              r[i.a] = CallOn(r[i.a], site.name, arguments(i, 1));
            }
            break;
          }
          case Op::CallIndex:
            r[i.a] = CallOn(r[i.a], r[i.a + 1], arguments(i, 2));
            break;

          case Op::Each:
            // Three registers hold the loop: the object, its names and the position. The names are
            // gathered once, while NextValue reads each member when its turn comes.
            r[i.a + 1] = MemberNames(r[i.a]);
            r[i.a + 2] = 0;
            break;
          case Op::NextKey:
          case Op::NextValue: {
            const double at = Fast::Number(r[i.a + 2]);
            const std::vector<Value>& names = Fast::Items(r[i.a + 1]);
            if (at >= static_cast<double>(names.size())) {
              // The position has passed the last name, so the loop is left. An object without
              // names leaves at once.
              jump(i);
              break;
            }
            const Value& name = names[static_cast<std::size_t>(at)];
            r[i.b] = i.op == Op::NextKey ? name : ReadMember(r[i.a], name);
            Fast::SetNumber(r[i.a + 2], at + 1);
            break;
          }
          case Op::Import: {
            const std::string_view name = sites[i.b].name.text();
            // Importing "a.b.C" binds "C". The binding belongs to the class, so its other objects
            // see it too.
            self->tree_->API.Set(name.substr(name.rfind('.') + 1),
                                 script_.getDef(std::string(name)));
            break;
          }
          case Op::Throw:
            throw ScriptError(r[i.a]["message"].textOr(""));

          case Op::Return:
          case Op::ReturnNone: {
            Value value;
            // Taken out of the register before Leave frees it. An unset local is looked up by name
            // first.
            if (i.op == Op::Return) value = r[i.a].isNothing() ? Seen(i.a) : std::move(r[i.a]);
            // Where the result goes and whether Loop ends are read while the frame exists. The
            // result is stored after Leave, because it can be the callee's own first register,
            // which Leave empties.
            Value* result = frames_.back().result;
            const bool entry = frames_.back().entry;
            Leave();
            *result = std::move(value);
            // The frame was pushed by Start, so control goes back to the program. Otherwise the
            // calling script is on top and goes on.
            if (entry) return;
            resume();
            break;
          }
        }
      }
    } catch (...) {
      // False means that the entry frame has ended with an empty result. For a loose run Recover
      // throws instead, and the error passes through Start to its caller.
      if (!Recover(next)) return;
    }
  }
}

}  // namespace script
