/*
 * Holds the classes of one interpreter as parsed trees, makes objects of them and runs snippets on
 * the global object `vm_`. Trees come from LoadFromString, whether called directly, by Find for a
 * file or by Bring for a text. Objects come from Make, which binds the built-in names, sets up the
 * fields and then calls the constructor. A change to `classes_` or `allowed_` goes with raising
 * `definitions_`. The constructor runs init, so there is a global object before the first snippet.
 */
#include "script/script.h"

#include <fmt/core.h>

#include <algorithm>

#include "base/events/guarded.h"
#include "script/compile/compiler.h"
#include "script/error.h"
#include "script/library/builtins.h"
#include "script/read/parser.h"
#include "script/run/machine.h"

namespace script {
namespace {

using base::Kind;
using base::Value;
using Arguments = std::span<const Value>;

constexpr std::size_t kMostSnippets = 1000;

// Writes into one growing text, going down into lists and members. The depth limit ends the
// recursion for a value that contains itself.
void Encode(const Value& value, std::string& text, int depth) {
  if (depth > 200) throw ScriptError("the value is nested too deeply");
  switch (value.kind()) {
    case Kind::None:
    case Kind::Null:
      text += "null";
      return;
    case Kind::Bool:
    case Kind::Number:
      text += value.toText();
      return;
    case Kind::Text:
      text += '"';
      for (const char c : value.text()) {
        constexpr std::string_view kSpecial = "\"\\\b\f\n\r\t", kLetters = "\"\\bfnrt";
        // Both strings run in parallel: a line feed is at 4 in `kSpecial`, and `kLetters[4]` is n,
        // so it is written as a backslash and n.
        const std::size_t special = kSpecial.find(c);
        if (special != kSpecial.npos) text += '\\';
        text += special == kSpecial.npos ? c : kLetters[special];
      }
      text += '"';
      return;
    case Kind::List: {
      text += '[';
      const std::size_t start = text.size();
      bool content = false;
      for (std::size_t i = 0; i < value.size(); ++i) {
        if (i > 0) text += ',';
        // Empty places keep only their comma: 1, none, 3 becomes [1,,3].
        if (value[i].isNothing()) continue;
        Encode(value[i], text, depth + 1);
        content = true;
      }
      // A list of nothing but empty places is written as [], its commas cut off again.
      if (!content) text.resize(start);
      text += ']';
      return;
    }
    default:
      text += '{';
      for (const auto& [name, member] : value.entries()) {
        // An open brace at the end means no member has been written yet. Text values end with
        // their quote, so a brace inside one can't be mistaken for it.
        if (text.back() != '{') text += ',';
        text += std::string(name) + ":";
        Encode(member, text, depth + 1);
      }
      text += '}';
  }
}

// Dots and slashes fail, so neither "a.b" nor "../a" gets through. Bytes from 0x80 pass, which
// admits letters of other alphabets in UTF-8. The parameter is unsigned because `std::isalnum`
// must not be given a negative char.
bool isPlainName(std::string_view name) {
  const auto plain = [](unsigned char c) { return std::isalnum(c) || c == '_' || c >= 0x80; };
  return !name.empty() && name.size() <= 200 && std::all_of(name.begin(), name.end(), plain);
}

}  // namespace

Script::Script(Limits limits)
    : builtins_(Builtins()), machine_(std::make_unique<Machine>(*this, limits)) {
  init(Value());
}

// Defined here, where Machine is a complete type, as `std::unique_ptr` needs that to delete it.
Script::~Script() = default;

void Script::init(const Value& root, std::string_view classText) {
  root_ = root;
  // Makes Bind run again for each class at its next use, so that the classes loaded earlier see
  // the new `_root`.
  for (const auto& [_, tree] : classes_) tree->bound = false;
  const std::string empty = fmt::format("class {}{{}}", kGlobalClass);
  ++definitions_;
  // The class is also stored under the global name, whatever name its text gives, because New
  // below looks for that one.
  classes_[kGlobalClass] = LoadFromString(classText.empty() ? std::string_view(empty) : classText);
  vm_ = New(kGlobalClass);
  snippets_.clear();  // they know the former object
}

base::Ref<GenTree> Script::LoadFromString(std::string_view text) {
  base::Ref<GenTree> tree = Parser(text).Class();
  // A class without a name is returned but not registered; Bring treats it as an error.
  if (tree->name.empty()) return tree;
  for (const std::string& import : tree->imports) {
    // An import is known in the class by its last part: "a.b.C" is set as C. Without a dot `rfind`
    // gives npos, and adding 1 wraps to 0, which keeps the whole name.
    tree->API.Set(import.substr(import.rfind('.') + 1), getDef(import));
  }
  ++definitions_;
  classes_[tree->name] = tree;
  if (!hasShared(tree->name)) shared_.erase(tree->name);  // he was given up: another chance
  return tree;
}

GenTree* Script::Find(const std::string& className) {
  auto found = classes_.find(className);
  // The name becomes part of a path: nothing but a plain name may.
  if (found == classes_.end() && readFile && isPlainName(className)) {
    if (const std::optional<std::string> text = readFile(className)) LoadFromString(*text);
    // Searched again instead of taking what was loaded, since the text may declare a class of
    // another name. The pointer is owned by `classes_`.
    found = classes_.find(className);
  }
  return found == classes_.end() ? nullptr : found->second.get();
}

base::Ref<DY> Script::New(const std::string& className, Arguments arguments) {
  GenTree* tree = Find(className);
  if (!tree) throw ScriptError("there is no class " + className);
  return Make(*tree, arguments);
}

base::Ref<DY> Script::Shared(const std::string& className) {
  if (const auto found = shared_.find(className); found != shared_.end()) return found->second;
  const base::Ref<DY> made = New(className);
  // Stored only after New has returned, so a constructor that throws leaves no shared object
  // behind.
  shared_[className] = made;
  return made;
}

bool Script::hasShared(const std::string& className) const {
  const auto found = shared_.find(className);
  return found != shared_.end() && !found->second->tree().givenUp;
}

base::Ref<DY> Script::Bring(const std::string& text) {
  base::Ref<DY> object;
  base::Guarded("script", [&] {
    const auto known = brought_.find(text);
    const base::Ref<GenTree> tree = known != brought_.end() ? known->second : LoadFromString(text);
    brought_[text] = nullptr;  // and so it stays when no object comes of it
    if (!tree) return;
    if (tree->name.empty()) throw ScriptError("a text is no class");
    // Registers the tree again even for a known text. If texts A and B both name a class P,
    // bringing A, B and A once more makes P the class of A again.
    ++definitions_;
    classes_[tree->name] = tree;
    object = Make(*tree, {});
    brought_[text] = tree;
  });
  return object;
}

base::Ref<DY> Script::Make(GenTree& tree, Arguments arguments) {
  Bind(tree);
  auto object = base::MakeRef<DY>(*this, base::Ref(&tree));
  // Only objects made while no script is running are noted for Roots. The references are weak, so
  // they keep nothing alive, and those of dead objects are swept out here.
  if (machine_->isIdle()) {
    std::erase_if(made_, [](const base::Weak<DY>& one) { return !one; });
    made_.push_back(base::Weak<DY>(object));
  }
  machine_->Initialise(*object);
  // The constructor is the method named like its class. `givenUp` is read after Initialise, which
  // has run by then and may have changed it.
  Method* constructor = tree.givenUp ? nullptr : tree.method(tree.name);
  if (constructor) machine_->Call(*object, *constructor, arguments);
  return object;
}

void Script::Forgive() {
  // With the texts forgotten, the next Bring reads them into new trees.
  brought_.clear();
  machine_->Renew();
}

void Script::Rest() { machine_->Rest(); }

std::vector<const Value*> Script::Roots() const {
  std::vector<const Value*> roots;
  for (const base::Weak<DY>& object : made_) {
    if (object) roots.push_back(&object->fields());
  }
  return roots;
}

void Script::Bind(GenTree& tree) {
  // Tests and marks in one step, so the names are set once until init clears the mark. They
  // overwrite imports of the same name, and `_root` is set last.
  if (std::exchange(tree.bound, true)) return;
  for (const auto& [name, value] : builtins_) tree.API.Set(name, value);
  tree.API.Set("_root", root_);
}

Value Script::eval(const std::string& expression, Arguments arguments) {
  return Snippet("return " + expression + ";", arguments);
}

Value Script::execute(const std::string& statements, Arguments arguments) {
  return Snippet(statements, arguments);
}

Value Script::Snippet(const std::string& text, Arguments arguments) {
  // The letter keeps two forms of one text apart: without arguments it is compiled as loose
  // statements, with them as a function, and neither can stand in for the other.
  const std::string key = (arguments.empty() ? "l" : "a") + text;
  // A share of its own keeps the snippet alive while it runs, even if the cache is cleared by
  // another snippet or by init meanwhile.
  std::shared_ptr<Method> snippet;
  if (const auto known = snippets_.find(key); known != snippets_.end()) {
    snippet = known->second;
  } else {
    snippet = std::make_shared<Method>();
    if (arguments.empty()) {
      snippet->code = Compiler::Loose(Parser(text).Snippet(vm_->tree()), "snippet");
    } else {
      snippet->tree = Parser("function __niming(args){" + text + "}").Function(vm_->tree());
    }
    // A full cache is emptied as a whole. A text that can't be parsed has thrown before this and
    // is never stored.
    if (snippets_.size() == kMostSnippets) snippets_.clear();
    snippets_[key] = snippet;
  }
  if (arguments.empty()) return machine_->Run(*vm_, snippet->code);
  // The function has the single parameter `args`, so all arguments travel as one list.
  const Value list = Value::ListOf({arguments.begin(), arguments.end()});
  return machine_->Call(*vm_, *snippet, std::span(&list, 1));
}

Value Script::declare(std::string_view text, const std::string& className) {
  GenTree* tree = Find(className);
  if (!tree) return {};
  // Functions and variables go to the tree of `className`, but the remaining statements run on the
  // global object, whichever class was named.
  const GNode statements = Parser(text).Snippet(*tree);
  return machine_->Run(*vm_, Compiler::Loose(statements, "declare"));
}

std::string Script::encode(const Value& value) {
  std::string text;
  Encode(value, text, 0);
  return text;
}

Value Script::decode(std::string_view text) {
  // Parsed against an empty tree, so that the text adds nothing to a registered class.
  GenTree none;
  const GNode statements = Parser("return " + std::string(text) + ";", true).Snippet(none);
  return machine_->Run(*vm_, Compiler::Loose(statements, "decode"));
}

// LoadFromString looks up imports while it loads a class, so a name should be allowed before the
// classes that import it are loaded.
void Script::Allow(const std::string& name, const Value& classOrFunction) {
  ++definitions_;
  allowed_[name] = classOrFunction;
}

Value Script::getDef(const std::string& name) const {
  auto found = allowed_.find(name);
  // The full name comes first, then its last part: "a.b.C" finds an entry "a.b.C" before an entry
  // "C".
  if (found == allowed_.end()) found = allowed_.find(name.substr(name.rfind('.') + 1));
  return found == allowed_.end() ? Value() : found->second;
}

}  // namespace script
