/*
 * Decides what a call, read or write on a script object means, among the methods of its class, its
 * own fields and an optional base. A call goes to the machine if the class has the method, else to
 * the base and then to a function in fields_. Reads and writes also prefer the base where it knows
 * the name, and writing `_super` moves the fields to a new base. The script is held weakly, so
 * calls give none once it is gone.
 */
#include "script/dy.h"

#include "base/events/guarded.h"
#include "base/value/value_access.h"
#include "script/error.h"
#include "script/run/machine_shared.h"
#include "script/run/members.h"
#include "script/script.h"

namespace script {

using base::Value;

// Holds its object strongly, while functions_ holds it only weakly, so the two do not keep each
// other alive.
class DY::ProxyFunc : public base::Function {
 public:
  ProxyFunc(DY* object, std::string method) : object_(object), method_(std::move(method)) {}

  const DY* object() const { return object_.get(); }
  Value Call(std::span<const Value> arguments) override {
    const Method* method = object_->tree().method(method_);
    // A method with exactly one parameter gets at most the first argument; others get all of them.
    const bool one = method && method->tree[0].childs.size() == 1;
    return object_->call(
        method_, one ? arguments.first(std::min<std::size_t>(arguments.size(), 1)) : arguments);
  }

 private:
  base::Ref<DY> object_;
  std::string method_;
};

DY::DY(Script& script, base::Ref<GenTree> tree)
    : script_(&script),
      tree_(std::move(tree)),
      fields_(base::ValueAccess::RecordLike(tree_->fieldNames())) {}

const DY* DY::In(const Value& value) {
  if (value.kind() == base::Kind::Host) return AsScript(value);
  const auto method = value.function().as<ProxyFunc>();
  return method ? method->object() : nullptr;
}

Value DY::call(std::string_view method, std::span<const Value> arguments) {
  // Keeps the object alive until the call ends, even if the method drops the last other reference.
  const base::Ref<DY> keep(this);
  const base::Ref<Script> script = script_.Lock();
  if (!script || tree_->givenUp) return {};
  if (Method* own = tree_->method(method)) return script->machine_->Call(*this, *own, arguments);
  const std::string where = "script " + className() + "." + std::string(method);
  std::optional<Value> result;
  if (!base::Guarded(where, [&] { result = CallField(method, arguments); })) return {};
  if (!result) base::ReportError(where, "there is no such method");
  return std::move(result).value_or(Value());
}

Value DY::callIfThere(std::string_view method, std::span<const Value> arguments) {
  return tree_->method(method) ? call(method, arguments) : Value();
}

Value DY::getAFunc(std::string_view method) {
  if (!tree_->method(method)) return {};
  // The entry outlives its function and is filled again on the next request.
  base::Weak<ProxyFunc>& known = functions_[std::string(method)];
  base::Ref<ProxyFunc> function = known.Lock();
  if (!function) known = function = base::MakeRef<ProxyFunc>(this, std::string(method));
  return base::Ref<base::Function>(function);
}

void DY::SetSuper(const Value& object) {
  if (object.isNothing() || object.same(super())) return;
  if (!object.isRecord() && object.kind() != base::Kind::Host) {
    throw ScriptError(className() + " cannot stand on " + object.toText());
  }
  if (const auto other = object.hostAs<DY>()) {
    constexpr int kHighest = 20;
    // Set before the test, so that an object standing on itself is caught too. With B on A, A
    // carries and can no longer be put on B, so no ring can form.
    other->carries_ = true;
    if (carries_ || other->height_ == kHighest) {
      throw ScriptError("script objects stand on each other");
    }
    height_ = other->height_ + 1;
  }
  // Both members are replaced before the loop, because SetProperty uses them to decide where a
  // field goes.
  const Value moved = std::exchange(fields_, object.isRecord() ? object : Value::Record());
  base_ = object.isRecord() ? Value() : object;
  for (const auto& [name, value] : moved.entries()) SetProperty(name, value, base::kScript);
}

std::optional<Value> DY::CallField(std::string_view name, std::span<const Value> arguments) {
  if (!base_.isNone()) {
    if (auto result = CallMember(base_, name, arguments)) return result;
  }
  const Value function = fields_[name];
  // nullopt means nothing was found, which call can tell from a function that returned none.
  if (function.kind() != base::Kind::Function) return std::nullopt;
  return function(arguments);
}

bool DY::HasProperty(std::string_view name, base::Reach) const {
  return name == "_super" || fields_.has(name) || (!base_.isNone() && HasMember(base_, name));
}

Value DY::GetProperty(std::string_view name, base::Reach) const {
  if (name == "_super") return super();
  if (!base_.isNone() && HasMember(base_, name)) return ReadMember(base_, name);
  return fields_[name];
}

bool DY::SetProperty(std::string_view name, const Value& value, base::Reach) {
  if (name == "_super") {
    SetSuper(value);
  } else if (!base_.isNone() && HasMember(base_, name)) {
    WriteMember(base_, name, value);
  } else {
    fields_.Set(name, value);
  }
  return true;
}

Value DY::CallMethod(std::string_view name, std::span<const Value> arguments, base::Reach) {
  return call(name, arguments);
}

Value DY::GetMethod(std::string_view name, base::Reach) {
  Value own = getAFunc(name);
  const auto host = base_.host();
  return own.isNone() && host ? host->GetMethod(name, base::kScript) : own;
}

}  // namespace script
