// How names are looked up, and what the instructions do with values that are no numbers.
#include "script/run/machine.h"

#include "base/events/guarded.h"
#include "base/value/value_access.h"
#include "script/error.h"
#include "script/library/functions.h"
#include "script/run/machine_shared.h"
#include "script/run/members.h"
#include "script/script.h"

namespace script {

using base::Kind;
using base::Value;
using Fast = base::ValueAccess;

namespace {

// What the program does for a script counts as so many steps of its own, which take about as long.
// So whoever keeps it busy without end is found, too, before the memory is full.
constexpr int kTouched = 20, kCalled = 2000;
// Bytes that an object of the program counts for, with all its parts: two thousand in one call must
// be enough, since they may stay on the screen.
constexpr std::size_t kMade = 256 << 10;

// An object of the program, no script's and no class.
bool isOfProgram(const Value& value) {
  if (value.kind() != Kind::Host) return false;
  const base::Host& host = *Fast::HostOf(value);
  return typeid(host) != typeid(DY) && typeid(host) != typeid(HostClass);
}

// A type that is no HostClass, or has no rule for what it includes, gives false and no error; AsA
// then yields null.
bool isA(const Value& value, const Value& type) {
  const auto known = type.hostAs<HostClass>();
  return known && known->includes && known->includes(value);
}

}  // namespace

// The constant bit sends an operand to the constants, otherwise it is a register. The first
// registers are the locals, and the sites of the same numbers hold their names: with 3 locals, an
// empty register 2 is looked up through sites[2], while an empty register 3 is a temporary and
// comes back as it is.
Value Machine::Seen(std::uint16_t operand) {
  const Frame& frame = frames_.back();
  if (operand & kConstant) return frame.code->constants[operand & ~kConstant];
  const Value& value = frame.registers[operand];
  if (!value.isNothing() || operand >= frame.code->locals) return value;
  return Named(frame.code->sites[operand]);
}

// A name that is no local, or a local that holds nothing: the first level that has it answers.
Value Machine::Named(const Site& site) {
  // A field or binding that exists but holds nothing doesn't end the search.
  DY& self = *frames_.back().self;
  const std::string_view name = site.name.text();
  if (Value field = self.GetProperty(name, base::kScript); !field.isNothing()) return field;
  if (Value method = MethodOf(self, name); !method.isNone()) return method;
  if (const Value& bound = self.tree().API[name]; !bound.isNothing()) return bound;
  if (name == "this") return base::Ref<DY>(&self);
  return script_.vm_ ? script_.vm_->GetProperty(name, base::kScript) : Value();
}

// Here a field counts as soon as it exists, even when it holds nothing, whereas CallBaseOf passes
// over an empty one. CallBaseOf knows nothing of methods, so they are sorted out before it.
Value Machine::BaseOf(const Site& site) {
  DY& self = *frames_.back().self;
  const std::string_view name = site.name.text();
  if (self.HasProperty(name, base::kScript)) return self.GetProperty(name, base::kScript);
  if (self.tree().method(name)) return {};  // a method has no members
  return CallBaseOf(site);
}

Value Machine::CallBaseOf(const Site& site) {
  DY& self = *frames_.back().self;
  const std::string_view name = site.name.text();
  if (Value field = self.GetProperty(name, base::kScript); !field.isNothing()) return field;
  if (const Value& bound = self.tree().API[name]; !bound.isNothing()) return bound;
  if (const Value known = script_.getDef(std::string(name)); !known.isNothing()) return known;
  return script_.vm_ ? script_.vm_->GetProperty(name, base::kScript) : Value();
}

// `last` is false for Op::Step and Op::StepIndex, which get nothing for a name that is only a
// method; the other callers get the method as a function.
Value Machine::MemberOf(const Value& object, const Value& name, bool last) {
  if (isOfProgram(object)) budget_.Step(kTouched);
  Value member = ReadMember(object, name);
  if (!member.isNothing() || !last) return member;
  DY* script = AsScript(object);
  return script ? MethodOf(*script, name.toText()) : Value();
}

Value Machine::MethodOf(DY& object, std::string_view name) {
  Value method = object.getAFunc(name);
  if (!method.isNone()) budget_.Take(DY::kMethod);
  return method;
}

// `local` is a register number plus one, so that 0 can mean none: 3 stands for register 2. A local
// that holds something wins; an empty one comes last, when neither the object, the bindings nor
// the global object claim the name.
Machine::Target Machine::Find(const Site& site, std::uint16_t local) {
  const Frame& frame = frames_.back();
  DY& self = *frame.self;
  const std::string_view name = site.name.text();
  Value* place = local ? &frame.registers[local - 1] : nullptr;
  if (place && !place->isNothing()) return {place, {}};
  if (self.HasProperty(name, base::kScript) || self.tree().method(name)) {
    return {nullptr, base::Ref<DY>(&self)};
  }
  if (!self.tree().API[name].isNothing()) {
    // The caller may write into the bindings through this target, so the mark is cleared here, as
    // Import does after its change.
    self.tree().bound = false;
    return {nullptr, self.tree().API};
  }
  const base::Ref<DY>& global = script_.vm_;
  if (global && !global->GetProperty(name, base::kScript).isNothing()) return {nullptr, global};
  return {place, {}};
}

// A text that only the machine holds, or that the sum replaces, grows in place.
void Machine::Add(Instruction i) {
  const Frame& frame = frames_.back();
  // A copy, since the left text may be moved out below, and in `s + s` both operands can be the
  // same register.
  const Value right = Seen(i.c);
  Value& left = frame.registers[i.b];
  // The left text may be used up when the sum replaces it, or when its register lies above the
  // locals and so is a temporary. Any other local must keep its text.
  const bool free = i.a == i.b || i.b >= frame.code->locals;
  Value sum;
  const char* before = nullptr;
  if (free && left.isText() && !right.isContainer()) {
    sum = std::move(left);
    before = sum.text().data();
    sum.Append(right.isText() ? right.text() : std::string_view(right.toText()));
  } else {
    sum = base::Add(Seen(i.b), right);
  }
  // Text that grew within its buffer still starts at the same address, so its weight counts as 0.
  // A moved buffer or a sum made anew counts in full.
  budget_.TakeText(sum.text().size(), sum.text().data() == before ? 0 : Fast::Weight(sum));
  frame.registers[i.a] = std::move(sum);
}

// A text of 4000 bytes costs 1000 steps, a list of 10 items costs 10, and a text under 4 bytes
// nothing.
void Machine::Weigh(const Value& value) {
  budget_.Step(static_cast<std::int64_t>(value.text().size() / 4 + value.items().size()));
}

Value Machine::Calculate(Op op, const Value& left, const Value& right) {
  Weigh(left);
  Weigh(right);
  switch (op) {
    case Op::Subtract:
      return left.toNumber() - right.toNumber();
    case Op::Multiply:
      return left.toNumber() * right.toNumber();
    case Op::Divide:
      return left.toNumber() / right.toNumber();
    case Op::Modulo:
      return std::fmod(left.toNumber(), right.toNumber());
    case Op::And:
      return base::BitAnd(left, right);
    case Op::Or:
      return base::BitOr(left, right);
    case Op::ShiftLeft:
      return base::ShiftLeft(left, right);
    default:
      return base::ShiftRight(left, right);
  }
}

// `op` may be either of its pair.
bool Machine::Compare(Op op, const Value& left, const Value& right) {
  // The tests lean on the order of the pairs in Op, each taking what those before it left. The
  // answer tells whether the plain relation holds, also for NotLess and its like; Running::Compare
  // decides which answer jumps.
  Weigh(left);
  Weigh(right);
  if (op <= Op::Less) return base::Less(left, right);
  if (op <= Op::LessEqual) return base::LessEqual(left, right);
  if (op <= Op::Greater) return base::Less(right, left);
  if (op <= Op::GreaterEqual) return base::LessEqual(right, left);
  return base::LooseEqual(left, right);
}

void Machine::Write(const Value& object, const Value& name, const Value& value) {
  if (object.isNothing()) throw ScriptError("左值取值失败=" + name.toText());
  Weigh(name);
  if (isOfProgram(object)) budget_.Step(kTouched);
  // A script object is measured by its fields. `members` is a reference, so it shows the size
  // after WriteMember too; only growth is charged, and writing over a member takes nothing more
  // here.
  const DY* script = AsScript(object);
  const Value& members = script ? script->fields() : object;
  const std::size_t size = members.items().size();
  const auto* const keys = members.isRecord() ? Fast::Keys(members) : nullptr;
  WriteMember(object, name, value);
  if (members.items().size() <= size) return;
  budget_.TakeItems(members.items().size() - size);
  if (!members.isRecord()) return;
  // A name that the others of its kind don't have gives it keys of its own.
  const bool isFirst = Fast::Keys(members) != keys;
  budget_.Take(isFirst ? Fast::Keys(members)->weight() : 2 * sizeof(Value) + name.text().size());
}

// A class is looked for once for each place, until others are brought or bound.
Value Machine::New(Site& site, std::span<const Value> arguments) {
  // The stamp follows the keys of the bindings. A remembered class holds only while it and
  // `definitions_` are unchanged, since a change in either could give the name another meaning.
  const std::uint64_t bindings = Fast::KeysStamp(frames_.back().self->tree().API);
  if (site.made && site.definitions == script_.definitions_ && site.bindingsWithout == bindings) {
    return script_.Make(*site.made, arguments);
  }
  // For `a.b.C` the bindings are asked for `C`, the definitions for the full name. Without a dot,
  // npos + 1 wraps to 0 and the whole name is kept.
  const std::string name(site.name.text());
  const std::string last = name.substr(name.rfind('.') + 1);
  Value type = frames_.back().self->tree().API[last];
  if (type.isNothing()) type = script_.getDef(name);
  if (const auto known = type.hostAs<HostClass>()) {
    budget_.Step(kCalled);
    budget_.Take(kMade);
    // A class that can't be constructed, or more than 8 arguments, is reported and gives nothing;
    // no error is thrown.
    if (known->construct && arguments.size() <= 8) return known->construct(arguments);
    const Frame& frame = frames_.back();
    base::ReportError(
        "script " + frame.self->className() + "." + frame.code->name,
        "no " + known->name + " can be made of " + std::to_string(arguments.size()) + " arguments");
    return {};
  }
  GenTree* tree = script_.Find(name);
  if (!tree) return {};
  site.made = tree;
  site.definitions = script_.definitions_;
  site.bindingsWithout = bindings;
  return script_.Make(*tree, arguments);
}

// The object's own method for a call of a bare name, unless a field or binding goes before it.
Method* Machine::OwnMethod(Site& site) {
  DY& self = *frames_.back().self;
  const std::string_view name = site.name.text();
  if (name == "trace" || name == "output" || !self.base_.isNone()) return nullptr;
  // Only a function hides the method; a field `hit` that holds a number doesn't.
  if (self.fields_[name].kind() == Kind::Function) return nullptr;
  if (self.tree().API[name].kind() == Kind::Function) return nullptr;
  Method* method = self.tree().method(name);
  if (!method) return nullptr;
  std::uint32_t place = 0;
  // The method is remembered only when neither the fields nor the bindings have the key at all. A
  // field `hit` holding 0 could later receive a function without a change of keys, and the stamps
  // that CallName compares wouldn't show it.
  if (!Fast::Member(self.fields_, site.name, place) &&
      !Fast::Member(self.tree().API, site.name, place)) {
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
    if (script_.output) script_.output(Joined(arguments));
    return {};
  }
  for (const Value& argument : arguments) Weigh(argument);
  if (isOfProgram(self.base_)) budget_.Step(kCalled);
  if (auto result = self.CallField(name, arguments)) return *std::move(result);
  const Value bound = self.tree().API[name];
  if (bound.kind() == Kind::Function) return bound(arguments);
  if (self.tree().method(name)) return self.call(name, arguments);
  if (script_.vm_ && script_.vm_->tree().method(name)) return script_.vm_->call(name, arguments);
  if (!bound.isNothing()) throw ScriptError(bound.toText() + "不存在" + std::string(name) + "方法");
  // As a last resort each object of the program among the bindings is offered the call, and the
  // first to take it answers. If none does, the call gives nothing and no error.
  for (const auto& [_, value] : self.tree().API.entries()) {
    if (value.kind() != Kind::Host) continue;
    if (auto result = CallMember(value, site.name, arguments)) return *std::move(result);
  }
  return {};
}

// What texts have by this name is found once for each place in the script.
Value Machine::CallSite(Site& site, const Value& object, std::span<const Value> arguments) {
  if (object.isText() && !site.letters) site.letters = FindTextFunction(site.name.text());
  if (!object.isText() || !site.letters) return CallOn(object, site.name, arguments);
  for (const Value& argument : arguments) Weigh(argument);
  // `object` may be a register of the caller; the copy keeps the text alive while the function
  // runs.
  const Value keep = object;
  return natives_.CallText(keep, site.letters, arguments);
}

Value Machine::CallOn(const Value& object, const Value& name, std::span<const Value> arguments) {
  if (DY* script = AsScript(object)) return script->call(name.toText(), arguments);
  if (object.isNothing()) throw ScriptError("call of " + name.toText() + " on nothing");
  for (const Value& argument : arguments) Weigh(argument);
  if (isOfProgram(object)) budget_.Step(kCalled);
  const Value keep = object;
  // The object's own member goes before the library's function of the same name, and a text it
  // returns is charged in full.
  if (auto result = CallMember(keep, name, arguments)) {
    budget_.TakeText(result->text().size(), result->isText() ? Fast::Weight(*result) : 0);
    return *std::move(result);
  }
  if (auto result = natives_.Call(keep, name.text(), arguments)) return *std::move(result);
  throw ScriptError(keep.toText() + "不存在" + name.toText() + "方法");
}

void Machine::Other(Instruction i) {
  const Frame& frame = frames_.back();
  Value* const r = frame.registers;
  DY& self = *frame.self;
  const auto site = [&]() -> Site& { return frame.code->sites[i.b]; };
  const auto arguments = [&](int behind) { return std::span<const Value>(r + i.a + behind, i.c); };
  switch (i.op) {
    case Op::Super:
      r[i.a] = self.super();
      break;
    case Op::Minus:
      r[i.a] = -Seen(i.b).toNumber();
      break;
    case Op::ToNumber:
      r[i.a] = Seen(i.b).toNumber();
      break;
    case Op::IsA:
      r[i.a] = isA(Seen(i.b), Seen(i.c));
      break;
    case Op::AsA:
      r[i.a] = isA(Seen(i.b), Seen(i.c)) ? Seen(i.b) : Value(nullptr);
      break;
    case Op::In:
      r[i.a] = HasMember(Seen(i.c), Seen(i.b));
      break;
    case Op::New:
      r[i.a] = New(site(), arguments(0));
      break;
    case Op::CallIndex:
      // The object, the name and the arguments stand in a row: with i.a 5 and i.c 2, the object is
      // in register 5, the name in 6, the arguments in 7 and 8.
      r[i.a] = CallOn(r[i.a], r[i.a + 1], arguments(2));
      break;
    case Op::Each:
      // Sets up the three registers that Running::Next works with: the container, then the length
      // of a list or the names of other members, then the position. A length has no items, so a
      // list is charged nothing here.
      r[i.a + 1] = r[i.a].isList() ? Value(r[i.a].size()) : MemberNames(r[i.a]);
      r[i.a + 2] = 0;
      budget_.TakeItems(r[i.a + 1].items().size());
      break;
    // The binding goes under the last part of the name, `C` for `a.b.C`, into the tree and not
    // into the single object.
    case Op::Import: {
      const std::string name(site().name.text());
      self.tree().API.Set(name.substr(name.rfind('.') + 1), script_.getDef(name));
      self.tree().bound = false;
      break;
    }
    case Op::Throw:
      throw ScriptError(r[i.a]["message"].textOr(""));
    default:
      throw std::logic_error("an instruction without a rule");
  }
}

}  // namespace script
