// The instructions. Numbers, and members that stand where they stood last time, go the short way.
#include "script/run/machine.h"

#include "base/numbers/rounding.h"
#include "base/value/value_access.h"
#include "script/compile/compiler.h"
#include "script/error.h"
#include "script/run/machine_shared.h"
#include "script/run/members.h"
#include "script/script.h"

namespace script {
namespace {

using base::Kind;
using base::Value;
using Fast = base::ValueAccess;

double Modulo(double a, double b) {
  constexpr double kEnd = 1LL << 31;
  if (!(a >= 0 && a < kEnd && b >= 1 && b < kEnd)) return std::fmod(a, b);
  const auto whole = static_cast<std::int32_t>(a), by = static_cast<std::int32_t>(b);
  return whole == a && by == b ? whole % by : std::fmod(a, b);
}
double BitAnd(double a, double b) { return base::ToInt32(a) & base::ToInt32(b); }
double BitOr(double a, double b) { return base::ToInt32(a) | base::ToInt32(b); }
double ShiftLeft(double a, double b) {
  return static_cast<std::int32_t>(static_cast<std::uint32_t>(base::ToInt32(a))
                                   << (base::ToInt32(b) & 31));
}
double ShiftRight(double a, double b) { return base::ToInt32(a) >> (base::ToInt32(b) & 31); }

bool Both(const Value& a, const Value& b) { return a.isNumber() && b.isNumber(); }

// A place in a list, or -1.
std::ptrdiff_t ElementAt(const Value& index, std::size_t size) {
  const double number = Fast::Number(index);
  const auto place = static_cast<std::ptrdiff_t>(number >= 0 && number < 1e9 ? number : -1);
  return static_cast<double>(place) == number && place < static_cast<std::ptrdiff_t>(size) ? place
                                                                                           : -1;
}

}  // namespace

void Machine::Loop() {
  const Instruction* next = nullptr;
  while (true) {
    try {
      Code* code = nullptr;
      Value* r = nullptr;
      const Value* k = nullptr;
      Site* sites = nullptr;
      DY* self = nullptr;
      const auto resume = [&]() __attribute__((always_inline)) {
        const Frame& frame = frames_.back();
        code = frame.code;
        next = frame.next;
        r = frame.registers;
        k = code->constants.data();
        sites = code->sites.data();
        self = frame.self;
      };
      const auto jump = [&](Instruction i) __attribute__((always_inline)) {
        const int way = static_cast<std::int16_t>(i.c);
        next += way;
        budget_.Step(std::max(1, -way));  // a loop costs what it runs through
      };
      const auto place = [&](Value & target, const Value& value) __attribute__((always_inline)) {
        if (value.isNumber()) {
          Fast::SetNumber(target, Fast::Number(value));
        } else {
          target = value;
        }
      };
      const auto copy = [&](Value & target, std::uint16_t from) __attribute__((always_inline)) {
        if (r[from].isNothing()) {
          target = Seen(from);
        } else {
          place(target, r[from]);
        }
      };
      // Null when there is none, or when another object holds the fields.
      const auto ownField = [&](Site & site) __attribute__((always_inline)) {
        return self->base_.isNone() ? Fast::Member(self->fields_, site.name, site.place) : nullptr;
      };
      const auto operand = [&](std::uint16_t place) __attribute__((always_inline))->const Value& {
        return place & kConstant ? k[place & ~kConstant] : r[place];
      };
      // `rule` works on two numbers, here and below.
      const auto calculate = [&](Instruction i, auto rule) __attribute__((always_inline)) {
        const Value& left = r[i.b];
        const Value& right = operand(i.c);
        if (Both(left, right)) [[likely]] {
          Fast::SetNumber(r[i.a], rule(Fast::Number(left), Fast::Number(right)));
        } else if (i.op == Op::Add) {
          Add(i);
        } else {
          r[i.a] = Calculate(i.op, Seen(i.b), Seen(i.c));
        }
      };
      const auto compare = [&](Instruction i, auto rule) __attribute__((always_inline)) {
        const Value& left = r[i.a];
        const Value& right = operand(i.b);
        const bool holds = Both(left, right) ? rule(Fast::Number(left), Fast::Number(right))
                                             : Compare(i.op, Seen(i.a), Seen(i.b));
        const bool wanted = static_cast<int>(i.op) & 1;  // of each pair, the second
        if (holds == wanted) jump(i);
      };
      const auto truth = [&](std::uint16_t place) __attribute__((always_inline)) {
        const Value& value = r[place];
        if (value.kind() == Kind::Bool) return Fast::Truth(value);
        return value.isNothing() ? Seen(place).toBool() : value.toBool();
      };
      const auto member = [&](Instruction i, const Value& object, Site& site, bool last)
          __attribute__((always_inline)) {
        if (object.isRecord()) {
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
      const auto index = [&](Instruction i, bool last) __attribute__((always_inline)) {
        const Value& object = r[i.b];
        const Value& key = r[i.c];
        if (object.isList() && key.isNumber()) {
          const std::vector<Value>& items = Fast::Items(object);
          if (const std::ptrdiff_t at = ElementAt(key, items.size()); at >= 0) {
            return place(r[i.a], items[at]);
          }
        }
        const Value name = Seen(i.c);
        Weigh(name);
        r[i.a] = MemberOf(Value(object), name, last);
      };
      const auto call = [&](Method & method, DY & object, Value * arguments, std::size_t count,
                            Value * result) __attribute__((always_inline)) {
        if (!method.code) method.code = Compiler::Function(method.tree);
        budget_.Step(static_cast<std::int64_t>(method.code->instructions.size()));
        frames_.back().next = next;
        Enter(object, *method.code, arguments, count, result);
        resume();
      };
      const auto arguments = [&](Instruction i, int behind) __attribute__((always_inline)) {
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
            copy(r[i.a], i.b);
            break;
          case Op::This:
            r[i.a] = base::Ref<DY>(self);
            break;
          case Op::Name: {
            Site& site = sites[i.b];
            const Value* field = ownField(site);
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
            const Value* field = ownField(site);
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
            } else if (const Value* field = ownField(sites[i.b]); field && !field->isNothing()) {
              place(r[i.a], *field);
            } else {
              r[i.a] = CallBaseOf(sites[i.b]);
            }
            break;
          case Op::Field: {
            Site& site = sites[i.b];
            const Value* field = ownField(site);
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
            if (i.c && !r[i.c - 1].isNothing()) {
              place(r[i.c - 1], r[i.a]);
              break;
            }
            Value* field = ownField(site);
            if (field) {
              place(*field, r[i.a]);
              break;
            }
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
            Value* field = ownField(site);
            if (field) {
              copy(*field, i.a);
            } else {
              self->SetProperty(site.name.text(), Seen(i.a), base::kScript);
            }
            break;
          }
          case Op::Declare:
            if (Value* field = ownField(sites[i.b])) {
              place(*field, r[i.a]);
            } else {
              self->SetProperty(sites[i.b].name.text(), r[i.a], base::kScript);
            }
            break;
          case Op::SetMember: {
            Site& site = sites[i.b];
            Value* found =
                r[i.a].isRecord() ? Fast::Member(r[i.a], site.name, site.place) : nullptr;
            if (found) {
              copy(*found, i.c);
              break;
            }
            Write(r[i.a], site.name, Seen(i.c));
            break;
          }
          case Op::SetIndex: {
            if (r[i.a].isList() && r[i.b].isNumber() && !r[i.c].isNothing()) {
              std::vector<Value>& items = Fast::Items(r[i.a]);
              if (const std::ptrdiff_t at = ElementAt(r[i.b], items.size()); at >= 0) {
                place(items[at], r[i.c]);
                break;
              }
              if (Fast::Number(r[i.b]) == static_cast<double>(items.size()) &&
                  items.size() < Budget::kLongestList) {
                budget_.TakeItems(1);
                items.push_back(r[i.c]);
                break;
              }
            }
            Write(r[i.a], Seen(i.b), Seen(i.c));
            break;
          }

          case Op::Add:
            calculate(i, std::plus<double>());
            break;
          case Op::Subtract:
            calculate(i, std::minus<double>());
            break;
          case Op::Multiply:
            calculate(i, std::multiplies<double>());
            break;
          case Op::Divide:
            calculate(i, std::divides<double>());
            break;
          case Op::Modulo:
            calculate(i, Modulo);
            break;
          case Op::And:
            calculate(i, BitAnd);
            break;
          case Op::Or:
            calculate(i, BitOr);
            break;
          case Op::ShiftLeft:
            calculate(i, ShiftLeft);
            break;
          case Op::ShiftRight:
            calculate(i, ShiftRight);
            break;
          case Op::Not:
            Fast::SetBool(r[i.a], !truth(i.b));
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
            if (r[i.a].isNothing()) jump(i);
            break;
          case Op::JumpUnlessTarget:
            if (!Find(sites[i.a], 0).found()) jump(i);
            break;

          case Op::NotLess:
          case Op::Less:
            compare(i, std::less<double>());
            break;
          case Op::NotLessEqual:
          case Op::LessEqual:
            compare(i, std::less_equal<double>());
            break;
          case Op::NotGreater:
          case Op::Greater:
            compare(i, std::greater<double>());
            break;
          case Op::NotGreaterEqual:
          case Op::GreaterEqual:
            compare(i, std::greater_equal<double>());
            break;
          case Op::NotEqual:
          case Op::Equal:
            compare(i, std::equal_to<double>());
            break;

          case Op::NewList:
            budget_.Take(64);
            r[i.a] = Value::List();
            break;
          case Op::Push:
            budget_.TakeItems(1);
            r[i.a].Push(Seen(i.b));
            break;
          case Op::NewRecord:
            budget_.Take(64);
            budget_.TakeItems(Fast::Items(k[i.b]).size());
            r[i.a] = Fast::RecordLike(k[i.b]);
            break;
          case Op::CallName: {
            Site& site = sites[i.b];
            const bool known = site.method && self->base_.isNone() &&
                               site.fieldsWithout == Fast::KeysStamp(self->fields_) &&
                               site.bindingsWithout == Fast::KeysStamp(self->tree_->API);
            Method* method = known ? site.method : OwnMethod(site);
            if (method) {
              call(*method, *self, r + i.a, i.c, r + i.a);
            } else {
              r[i.a] = CallNamed(site, arguments(i, 0));
            }
            break;
          }
          case Op::CallThis: {
            Site& site = sites[i.b];
            if (!site.method) site.method = self->tree_->method(site.name.text());
            if (site.method) {
              call(*site.method, *self, r + i.a, i.c, r + i.a);
            } else {
              r[i.a] = self->call(site.name.text(), arguments(i, 0));
            }
            break;
          }
          case Op::CallMember: {
            Site& site = sites[i.b];
            DY* object = AsScript(r[i.a]);
            if (object && site.tree != object->tree_->id) {
              site.method = object->tree_->method(site.name.text());
              site.tree = object->tree_->id;
            }
            if (object && site.method) {
              call(*site.method, *object, r + i.a + 1, i.c, r + i.a);
            } else {
              r[i.a] = CallOn(r[i.a], site.name, arguments(i, 1));
            }
            break;
          }
          case Op::NextKey:
          case Op::NextValue: {
            // Names, or how many elements a list had.
            const Value& members = r[i.a + 1];
            const bool list = members.isNumber();
            const double at = Fast::Number(r[i.a + 2]);
            if (at >=
                (list ? Fast::Number(members) : static_cast<double>(Fast::Items(members).size()))) {
              jump(i);
              break;
            }
            const Value name =
                list ? Value(at) : Fast::Items(members)[static_cast<std::size_t>(at)];
            if (i.op == Op::NextKey) {
              r[i.b] = list ? Value(name.toText()) : name;
            } else {
              r[i.b] = ReadMember(r[i.a], name);
            }
            Fast::SetNumber(r[i.a + 2], at + 1);
            break;
          }

          case Op::Return:
          case Op::ReturnNone: {
            Value* result = frames_.back().result;
            const bool entry = frames_.back().entry;
            if (i.op == Op::ReturnNone) {
              Leave();
              Fast::Free(*result);
            } else if (r[i.a].isNumber()) {
              const double number = Fast::Number(r[i.a]);
              Leave();
              Fast::SetNumber(*result, number);
            } else {
              Value value = Seen(i.a);
              Leave();
              *result = std::move(value);
            }
            if (entry) return;
            resume();
            break;
          }

          default:
            Other(i);
            break;
        }
      }
    } catch (...) {
      if (!Recover(next)) return;
    }
  }
}

}  // namespace script
