// The instructions. Numbers, and members that stand where they stood last time, go the short way.
#include "base/numbers/rounding.h"
#include "base/value/value_access.h"
#include "script/compile/compiler.h"
#include "script/run/machine_shared.h"
#include "script/script.h"

namespace script {
namespace {

using base::Kind;
using base::Value;
using Fast = base::ValueAccess;

double Modulo(double a, double b) {
  constexpr double kEnd = 1LL << 31;
  // Whole numbers below 2^31 take the faster integer remainder: 7 and 3 give 1. The negated test
  // also sends NaN to fmod, and b >= 1 keeps zero away from the integer division. 7.5 and 3 pass
  // this test but not the next, and fmod gives 1.5.
  if (!(a >= 0 && a < kEnd && b >= 1 && b < kEnd)) return std::fmod(a, b);
  const auto whole = static_cast<std::int32_t>(a), by = static_cast<std::int32_t>(b);
  return whole == a && by == b ? whole % by : std::fmod(a, b);
}
double BitAnd(double a, double b) { return base::ToInt32(a) & base::ToInt32(b); }
double BitOr(double a, double b) { return base::ToInt32(a) | base::ToInt32(b); }
// Shifting as unsigned lets bits run into the sign: 1 shifted by 31 gives -2147483648. The mask
// keeps the count within 0 to 31, so 33 shifts by 1.
double ShiftLeft(double a, double b) {
  return static_cast<std::int32_t>(static_cast<std::uint32_t>(base::ToInt32(a))
                                   << (base::ToInt32(b) & 31));
}
double ShiftRight(double a, double b) { return base::ToInt32(a) >> (base::ToInt32(b) & 31); }

bool Both(const Value& a, const Value& b) { return a.isNumber() && b.isNumber(); }

// A place in a list, or -1.
std::ptrdiff_t ElementAt(const Value& index, std::size_t size) {
  // The caller must have checked that the index is a number. For a size of 3, index 2 gives 2,
  // while 3, -1, 1.5 and NaN give -1; the negated test catches NaN before the cast.
  const double number = Fast::Number(index);
  if (!(number >= 0 && number < static_cast<double>(size))) return -1;
  const auto place = static_cast<std::ptrdiff_t>(number);
  return static_cast<double>(place) == number ? place : -1;
}

void Place(Value& target, const Value& value) {
  if (value.isNumber()) {
    Fast::SetNumber(target, Fast::Number(value));
  } else {
    target = value;
  }
}

}  // namespace

// The method that runs, unpacked into what its instructions need.
struct Machine::Running {
  explicit Running(Machine& machine) : machine(machine) {}

  // Goes on with the method on top.
  void Resume() {
    // These are copies of what the top frame holds, so this must run whenever another frame comes
    // to the top. Otherwise instructions would work on the registers and constants of the wrong
    // method.
    const Frame& frame = machine.frames_.back();
    next = frame.next;
    r = frame.registers;
    k = frame.code->constants.data();
    sites = frame.code->sites.data();
    self = frame.self;
  }
  void Jump(Instruction i) {
    // The distance is a signed number in the unsigned `c`, counted from the instruction after the
    // jump, as `next` has already moved on. 65531 means -5: it goes back five instructions and
    // costs 5 steps, while a jump forward costs 1.
    const int way = static_cast<std::int16_t>(i.c);
    next += way;
    machine.budget_.Step(std::max(1, -way));  // a loop costs what it runs through
  }

  const Value& Operand(std::uint16_t place) const {
    return place & kConstant ? k[place & ~kConstant] : r[place];
  }
  void Copy(Value& target, std::uint16_t from) {
    // An empty register may be a local whose name means something further out, so Seen gets to
    // look it up.
    if (r[from].isNothing()) {
      target = machine.Seen(from);
    } else {
      Place(target, r[from]);
    }
  }
  bool Truth(std::uint16_t place) {
    const Value& value = r[place];
    if (value.kind() == Kind::Bool) return Fast::Truth(value);
    return value.isNothing() ? machine.Seen(place).toBool() : value.toBool();
  }
  // `rule` works on two numbers, here and below.
  template <class Rule>
  void Calculate(Instruction i, Rule rule) {
    // The left operand must be a register; only the right one may be a constant. An empty local is
    // no number, so it falls through to the slow ways, where Seen looks up its name.
    const Value& left = r[i.b];
    const Value& right = Operand(i.c);
    if (Both(left, right)) [[likely]] {
      Fast::SetNumber(r[i.a], rule(Fast::Number(left), Fast::Number(right)));
    } else if (i.op == Op::Add) {
      machine.Add(i);
    } else {
      r[i.a] = machine.Calculate(i.op, machine.Seen(i.b), machine.Seen(i.c));
    }
  }
  template <class Rule>
  void Compare(Instruction i, Rule rule) {
    const Value& left = r[i.a];
    const Value& right = Operand(i.b);
    const bool holds = Both(left, right)
                           ? rule(Fast::Number(left), Fast::Number(right))
                           : machine.Compare(i.op, machine.Seen(i.a), machine.Seen(i.b));
    // With 2 and 3 the relation `less` holds, so Less jumps and NotLess doesn't. NotLess can't be
    // replaced by GreaterEqual: with NaN no relation holds, so NotLess jumps and GreaterEqual
    // stays.
    const bool wanted = static_cast<int>(i.op) & 1;  // of each pair, the second
    if (holds == wanted) Jump(i);
  }

  // Null when there is none, or when another object holds the fields.
  Value* Field(Site& site) const {
    // The site keeps the place where the name was last found, so that the next lookup can try it
    // first.
    return self->base_.isNone() ? Fast::Member(self->fields_, site.name, site.place) : nullptr;
  }
  const Value* FieldWithValue(Site& site) const {
    const Value* field = Field(site);
    return field && !field->isNothing() ? field : nullptr;
  }
  // The local that an instruction names in `c`, if it holds something.
  Value* Local(Instruction i) const {
    // `c` is the register plus one, and 0 means that the name is no local.
    return i.c && !r[i.c - 1].isNothing() ? &r[i.c - 1] : nullptr;
  }
  void Member(Instruction i, bool last) {
    const Value& object = r[i.b];
    Site& site = sites[i.c];
    // A record without the name simply gives nothing; methods are looked for only on the other
    // way, through MemberOf.
    if (!object.isRecord()) {
      r[i.a] = machine.MemberOf(object, site.name, last);
    } else if (const Value* found = Fast::Member(object, site.name, site.place)) {
      Place(r[i.a], *found);
    } else {
      r[i.a] = Value();
    }
  }
  void Index(Instruction i, bool last) {
    const Value& object = r[i.b];
    if (object.isList() && r[i.c].isNumber()) {
      const std::vector<Value>& items = Fast::Items(object);
      const std::ptrdiff_t at = ElementAt(r[i.c], items.size());
      if (at >= 0) return Place(r[i.a], items[at]);
    }
    // Lists come here too when the index is out of range, not whole or no number, and it is then
    // read as a name.
    const Value name = machine.Seen(i.c);
    machine.Weigh(name);
    r[i.a] = machine.MemberOf(Value(object), name, last);
  }

  void Set(Instruction i) {
    if (Value* local = Local(i)) return Place(*local, r[i.a]);
    Site& site = sites[i.b];
    // A field takes the value even if it is empty at present, and goes before an empty local of
    // the same name. Find settles the rest: bindings, the global object, then that local.
    if (Value* field = Field(site)) return Place(*field, r[i.a]);
    const Target target = machine.Find(site, i.c);
    if (target.local) {
      *target.local = r[i.a];
    } else {
      machine.Write(target.container, site.name, r[i.a]);
    }
  }
  void SetField(Instruction i) {
    Site& site = sites[i.b];
    if (Value* field = Field(site)) return Copy(*field, i.a);
    self->SetProperty(site.name.text(), machine.Seen(i.a), base::kScript);
  }
  void SetMember(Instruction i) {
    Site& site = sites[i.b];
    // Only a key that exists is written directly. A new one goes through Write, which charges the
    // budget for the growth.
    Value* found = r[i.a].isRecord() ? Fast::Member(r[i.a], site.name, site.place) : nullptr;
    if (found) return Copy(*found, i.c);
    machine.Write(r[i.a], site.name, machine.Seen(i.c));
  }
  void SetIndex(Instruction i) {
    if (r[i.a].isList() && r[i.b].isNumber() && !r[i.c].isNothing()) {
      std::vector<Value>& items = Fast::Items(r[i.a]);
      const std::ptrdiff_t at = ElementAt(r[i.b], items.size());
      if (at >= 0) return Place(items[at], r[i.c]);
      // An index equal to the length appends: in a list of 3, index 3 adds one element, while
      // index 7 is left to Write. The budget is asked before the list grows.
      if (Fast::Number(r[i.b]) == static_cast<double>(items.size()) &&
          items.size() < Budget::kLongestList) {
        machine.budget_.TakeItems(1);
        items.push_back(r[i.c]);
        return;
      }
    }
    machine.Write(r[i.a], machine.Seen(i.b), machine.Seen(i.c));
  }

  // The arguments stand from r[i.a], behind the object where there is one.
  std::span<const Value> Arguments(Instruction i, int behind) const {
    return {r + i.a + behind, i.c};
  }
  void Call(Instruction i, Method& method, DY& object, int behind) {
    // A method is compiled when it is first called, and its code is kept for later calls.
    if (!method.code) method.code = Compiler::Function(method.tree);
    // The whole length of the method is paid on entry, since the loop doesn't count single
    // instructions; Jump pays for what is run again.
    machine.budget_.Step(static_cast<std::int64_t>(method.code->instructions.size()));
    // Must be saved before Enter puts a new frame on top, as Resume takes it from here when the
    // method returns.
    machine.frames_.back().next = next;
    // The arguments aren't copied: the new method's registers begin where they already stand. The
    // result goes to r[i.a], which for a call on an object replaces that object.
    machine.Enter(object, *method.code, r + i.a + behind, i.c, r + i.a);
    Resume();
  }
  void CallName(Instruction i) {
    Site& site = sites[i.b];
    // What OwnMethod remembered holds only while neither the fields nor the bindings have changed
    // their keys, and while no other object holds the fields. Otherwise the lookup is done again.
    const bool known = site.method && self->base_.isNone() &&
                       site.fieldsWithout == Fast::KeysStamp(self->fields_) &&
                       site.bindingsWithout == Fast::KeysStamp(self->tree_->API);
    if (Method* method = known ? site.method : machine.OwnMethod(site)) {
      Call(i, *method, *self, 0);
    } else {
      r[i.a] = machine.CallNamed(site, Arguments(i, 0));
    }
  }
  void CallThis(Instruction i) {
    Site& site = sites[i.b];
    // A method goes first here, without a look at the fields; `call` is for names that the class
    // has no method for.
    if (!site.method) site.method = self->tree_->method(site.name.text());
    if (site.method) {
      Call(i, *site.method, *self, 0);
    } else {
      r[i.a] = self->call(site.name.text(), Arguments(i, 0));
    }
  }
  void CallMember(Instruction i) {
    Site& site = sites[i.b];
    DY* object = AsScript(r[i.a]);
    // One class is remembered for each place, and also that it has no such method. Objects of two
    // classes taking turns at one place cause a new lookup each time.
    if (object && site.theirClass != object->tree_->id) {
      site.theirMethod = object->tree_->method(site.name.text());
      site.theirClass = object->tree_->id;
    }
    if (object && site.theirMethod) {
      Call(i, *site.theirMethod, *object, 1);
    } else {
      r[i.a] = machine.CallSite(site, r[i.a], Arguments(i, 1));
    }
  }
  // False when the run has ended.
  bool Return(Instruction i) {
    // Both are read before Leave, which takes the frame away.
    Value* result = machine.frames_.back().result;
    const bool entry = machine.frames_.back().entry;
    if (i.op == Op::ReturnNone) {
      machine.Leave();
      Fast::Free(*result);
    } else if (r[i.a].isNumber()) {
      const double number = Fast::Number(r[i.a]);
      machine.Leave();
      Fast::SetNumber(*result, number);
    } else {
      // Seen works on the top frame, so the value must be fetched while this method is still
      // there.
      Value value = machine.Seen(i.a);
      machine.Leave();
      *result = std::move(value);
    }
    if (!entry) Resume();
    return !entry;
  }

  // One step of a pass over the members of r[i.a].
  void Next(Instruction i) {
    const Value& members = r[i.a + 1];  // their names, or how many elements a list had
    const bool list = members.isNumber();
    // Each has fixed the length or the names beforehand, so elements added during the pass aren't
    // visited.
    const double count =
        list ? Fast::Number(members) : static_cast<double>(Fast::Items(members).size());
    const double at = Fast::Number(r[i.a + 2]);
    if (at >= count) return Jump(i);
    const Value name = list ? Value(at) : Fast::Items(members)[static_cast<std::size_t>(at)];
    if (i.op == Op::NextValue) {
      r[i.b] = ReadMember(r[i.a], name);
    } else {
      // Keys are texts for lists too: the first element has the key "0".
      r[i.b] = name.toText();
    }
    Fast::SetNumber(r[i.a + 2], at + 1);
  }

  Machine& machine;
  const Instruction* next = nullptr;
  Value* r = nullptr;        // registers
  const Value* k = nullptr;  // constants
  Site* sites = nullptr;
  DY* self = nullptr;
};

// Everything above becomes part of the loop.
[[gnu::flatten]] void Machine::Loop() {
  // Stands outside the try, so that `next` is still known when an error is caught.
  Running now(*this);
  while (true) {
    try {
      // Runs again after each caught error, since Recover may have gone on in a handler or a
      // caller.
      now.Resume();
      while (true) {
        const Instruction i = *now.next++;
        // Fetched anew for each instruction, because a call or a return moves the registers.
        Value* const r = now.r;
        switch (i.op) {
          case Op::Load:
            Place(r[i.a], now.k[i.b]);
            break;
          case Op::Copy:
            now.Copy(r[i.a], i.b);
            break;
          case Op::This:
            r[i.a] = base::Ref<DY>(now.self);
            break;
          case Op::Name:
            if (const Value* field = now.FieldWithValue(now.sites[i.b])) {
              Place(r[i.a], *field);
            } else {
              r[i.a] = Named(now.sites[i.b]);
            }
            break;
          case Op::Base:
            if (const Value* local = now.Local(i)) {
              Place(r[i.a], *local);
            } else if (const Value* field = now.Field(now.sites[i.b])) {
              // An empty field is taken as well, in keeping with BaseOf; CallBase below goes on
              // past it, as CallBaseOf does.
              Place(r[i.a], *field);
            } else {
              r[i.a] = BaseOf(now.sites[i.b]);
            }
            break;
          case Op::CallBase:
            if (const Value* local = now.Local(i)) {
              Place(r[i.a], *local);
            } else if (const Value* field = now.FieldWithValue(now.sites[i.b])) {
              Place(r[i.a], *field);
            } else {
              r[i.a] = CallBaseOf(now.sites[i.b]);
            }
            break;
          case Op::Field:
            if (const Value* field = now.FieldWithValue(now.sites[i.b])) {
              Place(r[i.a], *field);
            } else {
              r[i.a] = MemberOf(base::Ref<DY>(now.self), now.sites[i.b].name, true);
            }
            break;
          case Op::Member:
            now.Member(i, true);
            break;
          case Op::Step:
            now.Member(i, false);
            break;
          case Op::Index:
            now.Index(i, true);
            break;
          case Op::StepIndex:
            now.Index(i, false);
            break;

          case Op::Current:
            if (const Value* local = now.Local(i)) {
              Place(r[i.a], *local);
            } else {
              // Uses the same search as Set, so the value read comes from the place that an
              // assignment would write to.
              r[i.a] = Find(now.sites[i.b], i.c).Read(now.sites[i.b].name);
            }
            break;
          case Op::Set:
            now.Set(i);
            break;
          case Op::SetField:
            now.SetField(i);
            break;
          case Op::SetMember:
            now.SetMember(i);
            break;
          case Op::SetIndex:
            now.SetIndex(i);
            break;

          case Op::Add:
            now.Calculate(i, std::plus<double>());
            break;
          case Op::Subtract:
            now.Calculate(i, std::minus<double>());
            break;
          case Op::Multiply:
            now.Calculate(i, std::multiplies<double>());
            break;
          case Op::Divide:
            now.Calculate(i, std::divides<double>());
            break;
          case Op::Modulo:
            now.Calculate(i, Modulo);
            break;
          case Op::And:
            now.Calculate(i, BitAnd);
            break;
          case Op::Or:
            now.Calculate(i, BitOr);
            break;
          case Op::ShiftLeft:
            now.Calculate(i, ShiftLeft);
            break;
          case Op::ShiftRight:
            now.Calculate(i, ShiftRight);
            break;
          case Op::Not:
            Fast::SetBool(r[i.a], !now.Truth(i.b));
            break;

          case Op::Jump:
            now.Jump(i);
            break;
          case Op::JumpIf:
            if (now.Truth(i.a)) now.Jump(i);
            break;
          case Op::JumpIfNot:
            if (!now.Truth(i.a)) now.Jump(i);
            break;
          case Op::JumpIfNothing:
            // Looks at the register alone: an empty local counts as nothing, even if its name
            // means something further out.
            if (r[i.a].isNothing()) now.Jump(i);
            break;
          case Op::JumpUnlessTarget:
            if (!Find(now.sites[i.a], 0).found()) now.Jump(i);
            break;
          case Op::NotLess:
          case Op::Less:
            now.Compare(i, std::less<double>());
            break;
          case Op::NotLessEqual:
          case Op::LessEqual:
            now.Compare(i, std::less_equal<double>());
            break;
          case Op::NotGreater:
          case Op::Greater:
            now.Compare(i, std::greater<double>());
            break;
          case Op::NotGreaterEqual:
          case Op::GreaterEqual:
            now.Compare(i, std::greater_equal<double>());
            break;
          case Op::NotEqual:
          case Op::Equal:
            now.Compare(i, std::equal_to<double>());
            break;

          case Op::NewList:
            budget_.Take(Budget::kContainer);
            r[i.a] = Value::List();
            break;
          case Op::Push:
            budget_.TakeItems(1);
            r[i.a].Push(Seen(i.b));
            break;
          case Op::NewRecord:
            budget_.Take(Budget::kContainer);
            // The constant serves as the pattern for the record, so its size is charged before the
            // record is made.
            budget_.TakeItems(Fast::Items(now.k[i.b]).size());
            r[i.a] = Fast::RecordLike(now.k[i.b]);
            break;
          case Op::CallName:
            now.CallName(i);
            break;
          case Op::CallThis:
            now.CallThis(i);
            break;
          case Op::CallMember:
            now.CallMember(i);
            break;
          case Op::NextKey:
          case Op::NextValue:
            now.Next(i);
            break;
          case Op::Return:
          case Op::ReturnNone:
            if (!now.Return(i)) return;
            break;
          default:
            Other(i);
            break;
        }
      }
    } catch (...) {
      // `next` already points behind the instruction that failed, and Recover has to reckon with
      // that.
      if (!Recover(now.next)) return;
    }
  }
}

}  // namespace script
