// script.h
// The script interpreter: loads classes that arrive as text, makes their objects, runs snippets.
// A script reaches only what is registered here and what property tables mark for scripts.
//
//   scripts.Allow(type);  // a class that scripts may name; see host_class.h
//   if (const base::Ref<script::DY> pilot = scripts.Bring(text)) {
//     pilot->callIfThere("init");
//     if (pilot->call("steer", {x, y}).toBool()) return;
//   }
//
// Whatever a script does wrong, the program goes on: the call gives none, and the error is told
// once, with class, method and line (base/events/guarded.h). What all scripts of one interpreter
// use and hold is bounded together. Who goes beyond, in one call or in every frame, is given up:
// nothing of his class is called again, his listeners included.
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
  // The object of a class that came along with data. Null, and the error is told, when the text
  // can't be read. Brought once more, a text is the same class, and stays given up if it was.
  base::Ref<DY> Bring(const std::string& text);
  // Another stage begins: who was given up gets another chance.
  void Forgive();
  // A frame has gone by: they may work again.
  void Rest();
  // The one object of a class that all share, made when it is first wanted; throws as `New`.
  // Whoever holds it keeps it when it is dropped. One that was given up counts as none.
  base::Ref<DY> Shared(const std::string& className);
  bool hasShared(const std::string& className) const;
  void DropShared(const std::string& className) { shared_.erase(className); }
  void DropShared() { shared_.clear(); }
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

  // What scripts may name: classes and functions. A script may write a package before the name.
  void Allow(const std::string& name, const base::Value& classOrFunction);
  void Allow(const base::Ref<HostClass>& type) { Allow(type->name, type); }
  // None for whatever was not allowed.
  base::Value getDef(const std::string& name) const;

  // Slots. Without them scripts come from memory only, and nobody reads what they trace.
  std::function<std::optional<std::string>(const std::string& className)> readFile;
  std::function<void(const std::string&)> output;  // of "trace" and "output"

  static constexpr const char* kGlobalClass = "____globalclass";

 private:
  friend class DY;
  friend class Machine;
  GenTree* Find(const std::string& className);
  base::Ref<DY> Make(GenTree& tree, std::span<const base::Value> arguments);
  void Bind(GenTree& tree);
  std::vector<const base::Value*> Roots() const;  // what the program's objects of scripts hold
  base::Value Snippet(const std::string& text, std::span<const base::Value> arguments);

  std::map<std::string, base::Ref<GenTree>> classes_;
  int definitions_ = 0;  // raised whenever a name may mean another class
  std::map<std::string, base::Ref<GenTree>> brought_;  // by their texts
  std::map<std::string, base::Ref<DY>> shared_;
  std::map<std::string, base::Value> allowed_;
  std::vector<std::pair<std::string, base::Value>> builtins_;  // what every class binds
  base::Value root_;
  base::Ref<DY> vm_;  // the global object
  std::vector<base::Weak<DY>> made_;  // for the program
  std::unique_ptr<Machine> machine_;
  std::map<std::string, std::shared_ptr<Method>> snippets_;
};

}  // namespace script
