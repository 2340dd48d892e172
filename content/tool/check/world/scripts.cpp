#include "content/tool/check/world/scripts.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <regex>
#include <set>

#include "base/codec/json.h"
#include "base/fields/field_check.h"
#include "content/tool/check/world/names.h"
#include "content/tool/target.h"
#include "script/library/builtins.h"
#include "script/script.h"
#include "writing/level/actions.h"

namespace content {
namespace {

using base::Value;
using platform::storage::Folder;
using script::GNode;
using script::GNodeType;

// What the program lets scripts name; see docs/scripts.md.
constexpr const char* kKnown[] = {
    "this",       "super",        "_root",     "args",         "trace", "output",   "Math",
    "WorldEvent", "SceneManager", "SLUIMaker", "SLControlPub", "MD5",   "Base64v3", "Array",
    "Object",     "TopLeftLeave", "undefined", "Boolean",      "void"};

// What is only known when the script runs: no check looks at it.
const Value& Unknown() {
  static const Value unknown = Value::FunctionOf([](auto) { return Value(); });
  return unknown;
}

Value ValueOf(const GNode& node) {
  if (node.isConstant()) return node.value;
  if (node.gtype == GNodeType::newArray) {
    Value list = Value::List();
    if (node.childs.empty()) return list;
    for (const GNode& item : node[0].childs) list.Push(ValueOf(item));
    return list;
  }
  if (node.gtype == GNodeType::newObject) {
    Value record = Value::Record();
    for (std::size_t i = 0; i + 1 < node.childs.size(); i += 2) {
      record.Set(node[i].word, ValueOf(node[i + 1]));
    }
    return record;
  }
  return Unknown();
}

class Checker {
 public:
  using Tell = std::function<void(int line, const std::string& slip)>;
  // Whether a name is known outside of the text.
  using Knows = std::function<bool(const std::string& name)>;
  Checker(std::string_view text, const Knows& knows, Tell tell)
      : text_(text), knows_(knows), tell_(std::move(tell)) {}

  void Run() {
    script::Script scripts;
    try {
      const auto tree = scripts.LoadFromString(text_);
      for (const char* name : kKnown) known_.insert(name);
      for (const auto& [name, value] : script::Builtins()) known_.insert(name);
      for (const std::string& field : tree->fieldNames().keys()) known_.insert(field);
      for (const std::string& import : tree->imports)
        known_.insert(import.substr(import.rfind('.') + 1));
      std::vector<const GNode*> parts = {&tree->fields().tree};
      for (const std::string_view word : WordsOf(text_)) ++said_[std::string(word)];
      for (const std::string& name : Functions()) {
        known_.insert(name);
        if (const script::Method* method = tree->method(name)) {
          parts.push_back(&method->tree);
          if (!IsMeant(name)) tell_(method->tree.line, "nobody calls " + name);
        }
      }
      for (const GNode* part : parts) {
        locals_.clear();
        Locals(*part);
        Names(*part);
      }
    } catch (const std::exception& error) {
      Broken(error.what());
    }
  }

 private:
  std::vector<std::string> Functions() const {
    static const std::regex kFunction(R"(function\s+(\w+))");
    const std::string text(text_);
    std::vector<std::string> names;
    for (std::sregex_iterator at(text.begin(), text.end(), kFunction), end; at != end; ++at) {
      names.push_back((*at)[1]);
    }
    return names;
  }

  // The reader's message ends with the line, or with the place in the text.
  void Broken(const std::string& error) const {
    const auto after = [&](std::string_view mark) {
      const std::size_t at = error.find(mark);
      return at == error.npos ? -1 : int(base::ParseInt(error.substr(at + mark.size())));
    };
    int line = after("行号:");
    if (const int place = after("当前位置="); place > 0) {
      const auto end = text_.begin() + std::min<std::ptrdiff_t>(place, std::ssize(text_));
      line = static_cast<int>(std::count(text_.begin(), end, '\n'));
    }
    tell_(std::max(line, 0), "the script cannot be read here: " + error);
  }

  void Locals(const GNode& node) {
    const bool declares = node.gtype == GNodeType::VarDecl || node.gtype == GNodeType::FunDecl;
    if (declares) locals_.insert(node.word);
    if (node.gtype == GNodeType::Params || node.gtype == GNodeType::CATCH) {
      for (const GNode& name : node.childs) {
        if (name.gtype == GNodeType::VarID) locals_.insert(name.word);
      }
    }
    for (const GNode& child : node.childs) Locals(child);
  }

  void Names(const GNode& node) {
    const bool isPath = node.gtype == GNodeType::IDENT && !node.childs.empty();
    if (isPath && node[0].gtype == GNodeType::VarID) Name(node[0]);
    for (std::size_t i = 1; isPath && i < node.childs.size(); ++i) {
      const bool isName = node[i].gtype == GNodeType::VarID;
      if (isName && !IsMeant(node[i].word)) NobodyIs(node[i]);
    }
    const bool isClass = node.gtype == GNodeType::newClass && !node.childs.empty();
    if (isClass && !IsMeant(node[0].word)) NobodyIs(node[0]);
    if (node.gtype == GNodeType::FunCall && !node.childs.empty()) Actions(node);
    for (const GNode& child : node.childs) Names(child);
  }
  void Name(const GNode& name) const {
    if (known_.contains(name.word) || locals_.contains(name.word)) return;
    NobodyIs(name);
  }
  void NobodyIs(const GNode& name) const {
    tell_(name.line, fmt::format("nobody is called {}", name.word));
  }
  // A method or a member that is named just once belongs to somebody else, or is a slip.
  bool IsMeant(const std::string& name) const {
    const auto said = said_.find(name);
    return (said != said_.end() && said->second > 1) || knows_(name);
  }

  // stage.DoActionArr([{type: "win"}], data)
  void Actions(const GNode& call) const {
    const GNode& path = call[0];
    if (path.childs.empty() || path.childs.back().word != "DoActionArr") return;
    if (call.childs.size() < 2 || call[1].childs.empty()) return;
    const GNode& list = call[1][0];
    if (list.gtype != GNodeType::newArray || list.childs.empty()) return;
    for (const GNode& action : list[0].childs) {
      if (action.gtype != GNodeType::newObject) continue;
      for (const std::string& slip : base::SlipsOf(writing::ActionTable(), ValueOf(action))) {
        tell_(action.line, slip.substr(slip.find(": ") + 2));
      }
    }
  }

  const std::string_view text_;
  const Knows& knows_;
  const Tell tell_;
  std::map<std::string, int, std::less<>> said_;  // how often it says a word
  std::set<std::string, std::less<>> known_, locals_;
};

// The texts that stand in a file, under the keys where scripts are meant.
void Embedded(const Value& node, const std::function<void(const std::string&)>& found) {
  for (const char* key : {"custScriptStr", "script", "codeStr"}) {
    if (node[key].text().find("class") != std::string_view::npos) found(node[key].toText());
  }
  for (const Value& item : node.items()) {
    if (item.isContainer()) Embedded(item, found);
  }
}

}  // namespace

void CheckScripts(const Folder& sources, const Folder& target, const Vocabulary& vocabulary,
                  Findings& findings) {
  std::map<std::string, std::string> files;  // by their texts
  for (const std::string& file : FilesBelow(sources, "")) {
    const bool isLevel = file.starts_with("files/res/world/gamelevel/") && file.ends_with("/data");
    if (!isLevel && !file.ends_with(".as")) continue;
    const std::string text(sources.Read(file)->view());
    if (!isLevel || !base::ParseJson(text).isRecord()) files[text] = file;
  }
  // By the program, or by the data that brings the script.
  const Checker::Knows knows = [&](const std::string& name) {
    return vocabulary.Knows(name) ||
           std::ranges::any_of(FilesBelow(sources, ""), [&](const auto& file) {
             const bool isData = file.ends_with(".json") || file.ends_with(".cfg");
             return isData &&
                    sources.Read(file)->view().find('"' + name + '"') != std::string::npos;
           });
  };
  const auto check = [&](const std::string& text) {
    const auto own = files.find(text);
    Checker(text, knows, [&](int line, const std::string& slip) {
      own == files.end() ? findings.Want(false, {slip, ""})
                         : findings.Line(own->second, line + 1, slip);
    }).Run();
  };
  for (const auto& [text, file] : files) check(text);
  for (const std::string& file : FilesBelow(target, "res/")) {
    const bool isLevel = file.starts_with("res/world/gamelevel/") && file.ends_with("/data");
    const bool isData = isLevel || file.starts_with("res/world/") || file.ends_with(".cfg");
    if (!isData || file.ends_with(".zip") || file.ends_with(".atf") || file.ends_with(".ad3"))
      continue;
    const auto bytes = target.Read(file);
    const Value data = base::ParseJson(bytes->view());
    findings.In(file);
    const auto checkOther = [&](const std::string& text) {
      if (!files.contains(text)) check(text);
    };
    if (isLevel && !data.isRecord()) checkOther(std::string(bytes->view()));
    Embedded(data, checkOther);
  }
}

Value LevelOfScript(std::string_view text) {
  script::Script scripts({.steps = 1'000'000});
  scripts.Allow(script::MathClass());
  try {
    const std::string name = scripts.LoadFromString(text)->name;
    return scripts.New(name)->call("GetGameInfo");
  } catch (const std::exception&) {  // told by the check of scripts
    return {};
  }
}

}  // namespace content
