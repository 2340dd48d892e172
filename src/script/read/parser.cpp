/*
 * Builds the tree of a class, of one function or of a loose snippet by recursive descent over
 * words that the lexer has already cut. The entry points go through Begin, which reads the first
 * word into now_; after that is() and peek() look ahead, while Match and Take consume through
 * Next. Node copies line and word from the current word, so whether it is called before or after a
 * Match decides what the node is called. Members and imports go into a GenTree, statements come
 * back as nested nodes, and a word that does not fit ends the reading with ScriptError.
 */
#include "script/read/parser.h"

#include "script/error.h"

namespace script {
namespace {

using enum TokenType;
using Is = GNodeType;

constexpr std::size_t kMostInCase = 201;  // statements

}  // namespace

// Held as a local, so the level is given back on any way out of the method, exceptions included.
// Level 400 still passes, level 401 throws before the native stack runs out. A pair of parentheses
// costs three levels, as Expression, Term and Operand each hold one.
Parser::Deeper::Deeper(Parser& parser) : parser_(parser) {
  constexpr int kDeepest = 400;
  if (++parser.depth_ > kDeepest) throw LimitError(parser.className_ + ": nested too deeply");
}

// The first call goes to the first word, later ones go one further. Visibility words are skipped
// here, so now_ never rests on one, and the last of them stays in vis_ until the next call. Must
// not be called on End, since nothing here stops at the last token.
void Parser::Next() {
  vis_.clear();
  now_ = now_ ? now_ + 1 : lex_.words().data();
  for (; is(keypublic) || is(keyprivate) || is(keyprotected); ++now_) vis_ = now_->word;
}

// Counts raw words, visibility words included. A distance beyond the end gives the last token,
// End.
const Token& Parser::peek(std::size_t ahead) const {
  const std::size_t here = now_ - lex_.words().data();
  return lex_.words()[std::min(here + ahead, lex_.words().size() - 1)];
}

// Returns a copy, because now_ has moved on by then. An empty `word` accepts any text of that
// type.
Token Parser::Match(TokenType type, std::string_view word) {
  if (!is(type) || (!word.empty() && now_->word != word)) Fail();
  const Token token = *now_;
  if (!is(End)) Next();
  return token;
}

bool Parser::Take(TokenType type) {
  if (!is(type)) return false;
  Next();
  return true;
}

void Parser::Fail() const {
  throw ScriptError(className_ + "语法错误>行号:" + std::to_string(now_->line) + "," +
                    lex_.lineText(now_->line) + "，单词：" + now_->word);
}

// The class and its members

base::Ref<GenTree> Parser::Class() {
  auto tree = base::MakeRef<GenTree>();
  Begin(*tree);
  // A text without words gives back the empty tree instead of an error.
  if (is(End)) return tree;
  const bool inPackage = Take(keypackage);
  if (inPackage) {
    if (is(ident)) tree->Package = DottedName();
    Match(LBRACE);
  }
  while (is(keyimport)) Import(*tree);
  Match(keyclass);
  tree->name = className_ = Match(ident).word;
  if (Take(keyextends)) Match(ident);  // a script takes its base object at run time
  Match(LBRACE);
  Members(*tree);
  // The brace is checked but not consumed, as Next would move on to what follows the class. In a
  // package one step is needed to see the second brace, which is left standing too.
  if (!is(RBRACE)) Fail();
  if (inPackage) {
    Next();
    if (!is(RBRACE)) Fail();
  }
  return tree;
}

// Has to run before anything else is read: now_ is null until Next sets it, and Statement needs
// tree_ for an import inside a body.
void Parser::Begin(GenTree& tree) {
  tree_ = &tree;
  if (!tree.name.empty()) className_ = tree.name;
  Next();
}

GNode Parser::Snippet(GenTree& tree) {
  Begin(tree);
  GNode statements = Node(Is::Stms);
  while (!is(End)) {
    if (is(keyfunction)) {
      tree.AddMethod(FunctionHere());
    } else if (is(keyvar)) {
      statements.childs.push_back(Variable());
      // Handed over without a move, because the node must also stay among the statements.
      tree.AddField(statements.childs.back());
    } else {
      statements.childs.push_back(Statement());
    }
  }
  return statements;
}

GNode Parser::Function(GenTree& tree) {
  Begin(tree);
  return FunctionHere();
}

void Parser::Members(GenTree& tree) {
  while (true) {
    // Copied before the member is read, since the next word clears vis_. In "public var x" it is
    // gone as soon as Variable has matched `var`.
    std::string vis = vis_.empty() ? "protected" : vis_;
    if (is(keyimport)) {
      Import(tree);
    } else if (is(keyvar)) {
      GNode field = Variable();
      field.vis = std::move(vis);
      tree.AddField(std::move(field));
    } else if (is(keyfunction)) {
      GNode function = FunctionHere();
      function.vis = std::move(vis);
      tree.AddMethod(std::move(function));
    } else {
      return;
    }
  }
}

// Gives the same name whether the lexer delivers a.b as one word or as two names with a DOT
// between them.
std::string Parser::DottedName() {
  std::string name = Match(ident).word;
  while (Take(DOT)) name += "." + Match(ident).word;
  return name;
}

// The name goes into the tree's imports in any case. Class and Members drop the returned node,
// while Statement places it among the statements.
GNode Parser::Import(GenTree& tree) {
  GNode node = Node(Is::importStm);
  Match(keyimport);
  node.word = DottedName();
  Take(Semicolon);
  tree.imports.push_back(node.word);
  return node;
}

std::string Parser::TypeWord(std::string_view none) {
  if (!Take(Colon)) return std::string(none);
  std::string word = now_->word;  // any single word, "*" too
  // End is refused here because Next would step beyond the last token.
  if (is(End)) Fail();
  Next();
  return word;
}

// "var a" gives a bare VarDecl, "var a = 1" an AssignStm whose childs are the VarDecl and the
// value.
GNode Parser::Variable() {
  Match(keyvar);
  GNode name = Node(Is::VarDecl);
  Match(ident);
  name.vartype = TypeWord("dynamic");
  if (!is(Assign)) {
    Take(Semicolon);
    return name;
  }
  GNode assign = Node(Is::AssignStm);
  Next();
  assign.childs.push_back(std::move(name));
  assign.childs.push_back(Expression());
  Take(Semicolon);
  return assign;
}

GNode Parser::FunctionHere() {
  Match(keyfunction);
  GNode function = Node(Is::FunDecl);
  Match(ident);
  Match(LParent);
  GNode parameters = Node(Is::Params);
  // A comma is demanded before each parameter but the first, so f(a b) and f(a,) both fail.
  while (!is(RParent)) {
    if (!parameters.childs.empty()) Match(COMMA);
    parameters.childs.push_back(Node(Is::VarID));
    Match(ident);
    parameters.vartype = TypeWord("dynamic");
  }
  Match(RParent);
  function.vartype = TypeWord("void");
  function.childs.push_back(std::move(parameters));
  function.childs.push_back(Block());
  return function;
}

// Statements

GNode Parser::Block() {
  // Braces are required, so a body of one bare statement is an error. A block that is never closed
  // ends in Statement, which has no case for End and fails.
  const Deeper deeper(*this);
  GNode block = Node(Is::Stms);
  Match(LBRACE);
  while (!is(RBRACE)) block.childs.push_back(Statement());
  Match(RBRACE);
  return block;
}

GNode Parser::Statement() {
  switch (now_->type) {
    case keyif:
      return If();
    case keyfor:
      return For();
    case keywhile:
      return While();
    case keytry:
      return Try();
    case keyswitch:
      return Switch();
    case keyvar:
      return Variable();
    case keyreturn:
      return Return();
    case keyimport:
      return Import(*tree_);
    case ident:
      return NameStatement();
    case keybreak:
    case keycontinue: {
      const GNode jump = Node(is(keybreak) ? Is::BREAK : Is::CONTINUE);
      Next();
      Take(Semicolon);
      return jump;
    }
    case constant:
    case LParent:
    case keynew:
    case LOPNot:
    case INCREMENT:
    case MOP: {
      // Of these operators only minus can open an expression.
      if (is(MOP) && now_->word != "-") Fail();
      GNode expression = Expression();
      Take(Semicolon);
      return expression;
    }
    default:
      Fail();
  }
}

// Whether a name starts an assignment shows only behind its path, so the path is read on trial. In
// "a[0].b = 1" an Assign follows and the path is the target; in "a.b(1)" now_ goes back to the
// start and Expression reads the same words again.
GNode Parser::NameStatement() {
  const Token* start = now_;
  GNode target = Path();
  if (is(Assign)) {
    GNode assign = Node(Is::AssignStm);
    Next();
    assign.childs.push_back(std::move(target));
    assign.childs.push_back(Expression());
    Take(Semicolon);
    return assign;
  }
  now_ = start;
  GNode expression = Expression();
  Take(Semicolon);
  return expression;
}

// A chain stays flat: one ELSEIF with condition and block per `if`, then a bare Stms for a final
// else. "if, else if, else" gives three childs and costs no extra nesting.
GNode Parser::If() {
  GNode node = Node(Is::IfElseStm);
  do {
    GNode part = Node(Is::ELSEIF);
    Match(keyif);
    Match(LParent);
    part.childs.push_back(Expression());
    Match(RParent);
    part.childs.push_back(Block());
    node.childs.push_back(std::move(part));
    if (!Take(keyelse)) return node;
  } while (is(keyif));
  node.childs.push_back(Block());
  return node;
}

GNode Parser::For() {
  GNode node = Node(Is::ForStm);
  Match(keyfor);
  if (Take(keyeach)) return ForEach(std::move(node));
  Match(LParent);
  // `in` is a COP. It stands one word behind now_ in "(k in r)" and two behind it in "(var k in
  // r)".
  if (peek(1).type == COP || peek(2).type == COP) {
    node.gtype = Is::ForInStm;
    Take(keyvar);
    if (!is(ident)) throw ScriptError("for in 匹配失败");
    node.childs.push_back(Node(Is::VarDecl));
    Next();
    Match(COP, "in");
    node.childs.push_back(Expression());
  } else {
    // The first statement takes its own semicolon, if there is one, while the one behind the
    // condition is required. No part may be empty: "for (;;)" fails in Statement.
    node.childs.push_back(Statement());
    node.childs.push_back(Expression());
    Match(Semicolon);
    node.childs.push_back(Statement());
  }
  Match(RParent);
  node.childs.push_back(Block());
  return node;
}

// `node` comes from For, which has consumed `for each`, and keeps the line of `for`. Unlike in a
// plain for in, the name may carry a type.
GNode Parser::ForEach(GNode node) {
  node.gtype = Is::ForEACHStm;
  Match(LParent);
  Take(keyvar);
  if (!is(ident)) throw ScriptError("for each 匹配失败");
  GNode name = Node(Is::VarDecl);
  Next();
  name.vartype = TypeWord("dynamic");
  node.childs.push_back(std::move(name));
  Match(COP, "in");
  node.childs.push_back(Expression());
  Match(RParent);
  node.childs.push_back(Block());
  return node;
}

GNode Parser::While() {
  GNode node = Node(Is::WhileStm);
  Match(keywhile);
  Match(LParent);
  node.childs.push_back(Expression());
  Match(RParent);
  node.childs.push_back(Block());
  return node;
}

// The catch is required even where a finally follows; the third child exists only with finally.
GNode Parser::Try() {
  GNode node = Node(Is::TRY);
  Match(keytry);
  node.childs.push_back(Block());
  GNode handler = Node(Is::CATCH);
  Match(keycatch);
  Match(LParent);
  handler.childs.push_back(Node(Is::VarID));
  Match(ident);
  handler.childs[0].vartype = TypeWord("dynamic");
  Match(RParent);
  handler.childs.push_back(Block());
  node.childs.push_back(std::move(handler));
  if (Take(keyfinally)) node.childs.push_back(Block());
  return node;
}

GNode Parser::Switch() {
  // Statements of a case do not pass through Block, so nested switches would otherwise go
  // uncounted.
  const Deeper deeper(*this);
  GNode node = Node(Is::SWITCH);
  Match(keyswitch);
  Match(LParent);
  node.childs.push_back(Expression());
  Match(RParent);
  Match(LBRACE);
  while (is(keycase) || is(keydefault)) {
    const bool last = is(keydefault);
    GNode part = Node(last ? Is::DEFAULT : Is::CASE);
    Next();
    if (!last) part.childs.push_back(Expression());
    Match(Colon);
    while (!is(keycase) && !is(keydefault) && !is(RBRACE)) {
      part.childs.push_back(Statement());
      // The expression of the case is a child too, hence the + 1: 201 statements make 202 childs
      // and pass, one more fails.
      if (!last && part.childs.size() > kMostInCase + 1) Fail();
    }
    node.childs.push_back(std::move(part));
    // Nothing may follow default, so a case behind it fails at the closing brace.
    if (last) break;
  }
  Match(RBRACE);
  return node;
}

GNode Parser::Return() {
  GNode node = Node(Is::ReturnStm);
  Match(keyreturn);
  if (!is(Semicolon)) node.childs.push_back(Expression());
  // Required here, unlike after other statements. "return }" fails earlier, as the brace is read
  // as the start of an expression.
  Match(Semicolon);
  return node;
}

}  // namespace script
