// gnode.h
// The syntax tree of a script.
#pragma once

#include <string>
#include <vector>

#include "base/value/value.h"

namespace script {

// Each kind with its children.
enum class GNodeType : std::uint8_t {
  Stms,          // statements
  VarDecl,       // none; word = the name
  AssignStm,     // target (IDENT or VarDecl), value; word = the operator
  FunDecl,       // Params, Stms; word = the name
  Params,        // VarID…
  IfElseStm,     // ELSEIF…, then perhaps Stms
  ELSEIF,        // condition, Stms
  ForStm,        // statement, condition, statement, Stms
  ForInStm,      // VarDecl, object, Stms
  ForEACHStm,    // VarDecl, object, Stms
  WhileStm,      // condition, Stms
  SWITCH,        // subject, CASE…, then perhaps DEFAULT
  CASE,          // expression, statements…
  DEFAULT,       // statements…
  TRY,           // Stms, CATCH, then perhaps Stms
  CATCH,         // VarID, Stms
  ReturnStm,     // perhaps a value
  CONTINUE,      // none
  BREAK,         // none
  importStm,     // none; word = the dotted name
  LOP,           // left, right; word = the operator, here and below
  COP,           // left, right
  MOP,           // left, right
  LOPNot,        // operand
  Nagtive,       // operand
  INCREMENT,     // IDENT; behind the name
  PREINCREMENT,  // operand; before the name
  ConstID,       // none; value = the constant
  IDENT,         // VarID, then Index or VarID for each step
  VarID,         // none; word = the name
  Index,         // expression
  FunCall,       // IDENT, then perhaps EXPS
  newClass,      // VarID with the dotted name, then perhaps EXPS
  newArray,      // perhaps EXPS
  newObject,     // VarID, value, VarID, value…
  EXPS,          // expressions
};

struct GNode {
  GNodeType gtype = GNodeType::Stms;
  int line = 0;  // counted from 0
  std::string word;
  base::Value value;
  std::string vartype;  // declared type of a variable, parameter list or function
  std::string vis;      // of a class member: "public", "private" or "protected"
  std::vector<GNode> childs;

  bool isName() const { return gtype == GNodeType::IDENT && childs.size() == 1; }  // a bare one
  bool isConstant() const { return gtype == GNodeType::ConstID; }
  const GNode& operator[](std::size_t index) const { return childs[index]; }
  // One line a node, indented by depth: for messages.
  std::string toString(int depth = 0) const;
};

}  // namespace script
