// script.h
// The script interpreter: loads classes that arrive as text, makes their objects, runs snippets.
// A script reaches only what is registered here and what property tables mark for scripts.
//
//   script.LoadFromString("class Sign { function Encrypt(text, param) { return text; } }");
//   script.New("Sign")->call("Encrypt", {"abc", ""});
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "script/dy.h"
#include "script/host_class.h"
#include "script/run/budget.h"

namespace script {

class Machine;

class Script : public base::Counted {
 public:
  explicit Script(Limits limits = {});
  ~Script() override;

  // Sets the object that scripts know as `_root`, and begins a new global object, of the given
  // class if there is one. Classes that were loaded stay.
  void init(const base::Value& root, std::string_view classText = "");

  // Reads one class and registers it under its name; a later one of that name replaces it for new
  // objects. Throws ScriptError.
  base::Ref<GenTree> LoadFromString(std::string_view text);
  // Throws ScriptError when there is no such class, neither loaded nor as a file.
  base::Ref<DY> New(const std::string& className, std::span<const base::Value> arguments = {});
  base::Ref<DY> New(const std::string& className, std::initializer_list<base::Value> arguments) {
    return New(className, std::span<const base::Value>(arguments.begin(), arguments.size()));
  }
  // Is the class there? Looks for its file when it is not loaded.
  bool hasScript(const std::string& className) { return Find(className) != nullptr; }

  // Snippets, on the global object. With arguments they stand in the list `args`, variables are
  // local and errors give none; without, variables are the object's fields and errors are thrown.
  // A text that cannot be read always throws.
  base::Value eval(const std::string& expression, std::span<const base::Value> arguments = {});
  base::Value execute(const std::string& statements, std::span<const base::Value> arguments = {});
  // Adds functions and variables to a class, and runs the other statements.
  base::Value declare(std::string_view text, const std::string& className = kGlobalClass);
  // A function of the global object.
  base::Value getFunc(std::string_view name) { return vm_->getAFunc(name); }

  // Plain data as text and back; names may hold dots.
  static std::string encode(const base::Value& value);
  base::Value decode(std::string_view text);

  // What scripts may name: classes and functions under their dotted names.
  void Allow(const std::string& name, const base::Value& classOrFunction);
  void Allow(const base::Ref<HostClass>& type) { Allow(type->name, type); }
  // None for whatever was not allowed.
  base::Value getDef(const std::string& name) const;

  // Slots. Without them scripts come from memory only, and messages are dropped.
  std::function<std::optional<std::string>(const std::string& className)> readFile;
  std::function<void(const std::string&)> debug;
  std::function<void(const std::string&)> output;  // of "trace" and "output"

  static constexpr const char* kGlobalClass = "____globalclass";

 private:
  friend class DY;
  friend class Machine;
  GenTree* Find(const std::string& className);
  base::Ref<DY> Make(GenTree& tree, std::span<const base::Value> arguments);
  void Bind(GenTree& tree);
  base::Value Snippet(const std::string& text, std::span<const base::Value> arguments);
  void Debug(const std::string& message) const {
    if (debug) debug(message);
  }

  std::map<std::string, base::Ref<GenTree>> classes_;
  std::map<std::string, base::Value> allowed_;
  std::vector<std::pair<std::string, base::Value>> builtins_;  // what every class binds
  base::Value root_;
  base::Ref<DY> vm_;  // the global object
  std::unique_ptr<Machine> machine_;
  std::map<std::string, std::shared_ptr<Method>> snippets_;
};

}  // namespace script
