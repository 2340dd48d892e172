// dy.h
// A script object: an instance of a script class. Towards the program it behaves like any host
// object: its fields and methods are reached by name.
#pragma once

#include <optional>
#include <string>
#include <unordered_map>

#include "base/properties/properties.h"
#include "script/read/gen_tree.h"

namespace script {

class Script;

class DY final : public base::Host {
 public:
  // Made by Script::New, which also initialises the fields and calls the constructor.
  DY(Script& script, base::Ref<GenTree> tree);

  const std::string& className() const { return tree_->name; }
  GenTree& tree() const { return *tree_; }

  // Runs a method, or a function among the fields. An error ends the method with none and is told
  // once; whoever has passed a bound of what scripts may use is not called again.
  base::Value call(std::string_view method, std::span<const base::Value> arguments = {});
  base::Value call(std::string_view method, std::initializer_list<base::Value> arguments) {
    return call(method, std::span<const base::Value>(arguments.begin(), arguments.size()));
  }

  // A method that the script may leave out.
  base::Value callIfThere(std::string_view method, std::span<const base::Value> arguments = {});
  base::Value callIfThere(std::string_view method, std::initializer_list<base::Value> arguments) {
    return callIfThere(method, std::span<const base::Value>(arguments.begin(), arguments.size()));
  }

  // A method as a plain function, always the same one for as long as somebody holds it, so that it
  // can be registered as a listener and removed again. None when there is no such method.
  base::Value getAFunc(std::string_view method);

  // What holds the fields: a record, or the object that the script took as its base.
  const base::Value& super() const { return base_.isNone() ? fields_ : base_; }

  const base::Value& fields() const { return fields_; }  // of its own
  // Whom a value holds: a script object, or the one whose method it is; else null.
  static const DY* In(const base::Value& value);
  // Bytes, about, without its fields; and of a method that was asked for as a function.
  std::size_t weight() const { return sizeof *this + functions_.size() * kMethod; }
  static constexpr std::size_t kMethod = 300;

  // The fields, and `_super`: writing it gives the object a base.
  bool HasProperty(std::string_view name, base::Reach who) const override;
  base::Value GetProperty(std::string_view name, base::Reach who) const override;
  bool SetProperty(std::string_view name, const base::Value& value, base::Reach who) override;
  base::Value CallMethod(std::string_view name, std::span<const base::Value> arguments,
                         base::Reach who) override;
  // Of the class, else of its base.
  base::Value GetMethod(std::string_view name, base::Reach who) override;

 private:
  friend class Machine;
  class ProxyFunc;

  // The fields move onto the new base, a record or a host object, whose methods then answer for the
  // object too. Fields that a host object does not know stay here. Throws ScriptError for any other
  // value, and where script objects would stand on each other without end.
  void SetSuper(const base::Value& object);
  // A function among the fields, or a method of the base.
  std::optional<base::Value> CallField(std::string_view name,
                                       std::span<const base::Value> arguments);

  base::Weak<Script> script_;
  base::Ref<GenTree> tree_;
  base::Value fields_;
  base::Value base_;      // a host object, or none
  int height_ = 0;        // how many script objects it stands on, at most
  bool carries_ = false;  // stands below another script object
  std::unordered_map<std::string, base::Weak<ProxyFunc>> functions_;
};

}  // namespace script
