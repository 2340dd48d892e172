// gen_tree.h
// A parsed script class: its methods and fields, and what its imports bind.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "base/life/ref.h"
#include "base/value/value.h"
#include "script/read/gnode.h"

namespace script {

struct Code;

struct Method {
  GNode tree;                  // FunDecl; of the fields: Stms
  std::shared_ptr<Code> code;  // made by the first call
};

class GenTree : public base::Counted {
 public:
  GenTree();

  const std::uint64_t id;  // of this class alone, for the whole run
  std::string name;
  std::string Package;  // kept, but no part of the name under which the class is found
  std::vector<std::string> imports;
  // Names that the class binds: its imports, the built-in classes and functions, `_root`.
  base::Value API = base::Value::Record();
  bool bound = false;    // the built-in ones stand in it, as they should
  bool givenUp = false;  // has passed a bound: nothing of it is called any more

  // A later member of the same name replaces the earlier one.
  void AddMethod(GNode function);
  void AddField(GNode declaration);
  Method* method(std::string_view name);
  // The declarations of the fields, in their order. Running them sets up a new object.
  Method& fields() { return fields_; }
  const base::Value& fieldNames() const { return fieldNames_; }  // a record

  std::string toString() const;  // the whole tree, for whoever looks for a mistake

 private:
  std::map<std::string, Method, std::less<>> motheds_;
  std::vector<std::shared_ptr<Code>> replaced_;  // may still be running
  Method fields_;
  base::Value fieldNames_ = base::Value::Record();
};

}  // namespace script
