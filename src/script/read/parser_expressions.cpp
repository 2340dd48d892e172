// Expressions, from the loosest to the tightest binding.
#include "script/error.h"
#include "script/read/parser.h"

namespace script {
namespace {

using enum TokenType;
using Is = GNodeType;

// Sum and Product join their operands in a loop that Deeper does not count, yet each link makes
// the tree one level deeper. This bounds that depth: 1000 operators pass, the next one fails.
constexpr int kLongestChain = 1000;  // operands joined by operators of one level

}  // namespace

GNode Parser::Expression() {
  const Deeper deeper(*this);
  // A literal is a whole expression, so no operator may follow it. To be an operand of + or == it
  // needs parentheses, as in ([1]) + x.
  if (is(LBRACKET)) return ListLiteral();
  if (is(LBRACE)) return RecordLiteral();
  GNode left = Term();
  if (!is(LOP)) return left;
  GNode node = Node(Is::LOP);  // && and || share one level and group to the right
  Next();
  node.childs.push_back(std::move(left));
  // The right side starts again at the loosest level, so a && b || c becomes a && (b || c).
  node.childs.push_back(Expression());
  return node;
}

// Comparisons group to the right as well: a == b == c is a == (b == c). The recursion does not
// pass through Expression, so it counts its own level.
GNode Parser::Term() {
  const Deeper deeper(*this);
  GNode left = Sum();
  if (!is(COP)) return left;
  GNode node = Node(Is::COP);
  Next();
  node.childs.push_back(std::move(left));
  node.childs.push_back(Term());
  return node;
}

// What has been read so far becomes the first child of each new node, which groups to the left: 9
// - 4 - 2 is (9 - 4) - 2 = 3, not 7.
GNode Parser::Sum() {
  GNode left = Product();
  for (int links = 0; is(MOP, "+") || is(MOP, "-"); ++links) {
    if (links == kLongestChain) Fail();
    GNode node = Node(Is::MOP);
    Next();
    node.childs.push_back(std::move(left));
    node.childs.push_back(Product());
    left = std::move(node);
  }
  return left;
}

// Takes any MOP but + and -, so & | << >> bind as tightly as *: 1 + 6 & 3 is 1 + (6 & 3) = 3.
GNode Parser::Product() {
  GNode left = Operand();
  for (int links = 0; is(MOP) && !is(MOP, "+") && !is(MOP, "-"); ++links) {
    if (links == kLongestChain) Fail();
    GNode node = Node(Is::MOP);
    Next();
    node.childs.push_back(std::move(left));
    node.childs.push_back(Operand());
    left = std::move(node);
  }
  return left;
}

GNode Parser::Operand() {
  const Deeper deeper(*this);
  GNode node = Node(Is::ConstID);
  if (is(constant)) {
    node.value = now_->value;
    Next();
    return node;
  }
  if (Take(LParent)) {
    node = Expression();
    Match(RParent);
    return node;
  }
  if (is(keynew)) return New();
  if (is(ident)) {
    node = Path();
    if (is(LParent)) {
      GNode call{.gtype = Is::FunCall, .line = node.line};
      call.childs.push_back(std::move(node));
      Arguments(call);
      // A call ends the operand, so no dot, index or ++ can follow its closing parenthesis.
      return call;
    }
    if (!is(INCREMENT)) return node;
    GNode increment = Node(Is::INCREMENT);
    Next();
    increment.childs.push_back(std::move(node));
    return increment;
  }
  if (is(LOPNot)) {
    node.gtype = Is::LOPNot;
  } else if (is(MOP, "-")) {
    node.gtype = Is::Nagtive;
  } else if (is(INCREMENT)) {
    node.gtype = Is::PREINCREMENT;
  } else {
    Fail();
  }
  Next();
  // A prefix applies to the next operand alone: -a * b is (-a) * b.
  node.childs.push_back(Operand());
  return node;
}

// Even a single name becomes an IDENT with one child. For a.b[i], with the dot as a word of its
// own, the childs are a, b and an Index that holds i.
GNode Parser::Path() {
  GNode path{.gtype = Is::IDENT, .line = now_->line};
  path.childs.push_back(Node(Is::VarID));
  Match(ident);
  while (true) {
    if (Take(DOT)) {
      path.childs.push_back(Node(Is::VarID));
      Match(ident);
    } else if (is(LBRACKET)) {
      GNode index = Node(Is::Index);
      Next();
      index.childs.push_back(Expression());
      Match(RBRACKET);
      path.childs.push_back(std::move(index));
    } else {
      return path;
    }
  }
}

GNode Parser::New() {
  GNode node = Node(Is::newClass);
  Match(keynew);
  GNode name = Node(Is::VarID);
  name.word = DottedName();
  node.childs.push_back(std::move(name));
  Arguments(node);
  return node;
}

// An empty pair of parentheses adds no child at all, rather than an empty EXPS.
void Parser::Arguments(GNode& call) {
  Match(LParent);
  if (!is(RParent)) call.childs.push_back(Expressions(RParent));
  Match(RParent);
}

// Needs at least one expression, so callers look for `end` first. A trailing comma fails.
GNode Parser::Expressions(TokenType end) {
  GNode list = Node(Is::EXPS);
  list.childs.push_back(Expression());
  while (!is(end)) {
    Match(COMMA);
    list.childs.push_back(Expression());
  }
  return list;
}

GNode Parser::ListLiteral() {
  GNode node = Node(Is::newArray);
  Match(LBRACKET);
  if (!is(RBRACKET)) node.childs.push_back(Expressions(RBRACKET));
  Match(RBRACKET);
  return node;
}

// Names and values alternate among the childs: {a: 1, b:} gives a, 1, b and the empty text.
GNode Parser::RecordLiteral() {
  GNode node = Node(Is::newObject);
  Match(LBRACE);
  while (!is(RBRACE)) {
    if (!node.childs.empty()) Match(COMMA);
    node.childs.push_back(Node(Is::VarID));
    Match(ident);
    Match(Colon);
    if (is(COMMA) || is(RBRACE)) {
      GNode nothing = Node(Is::ConstID);  // a value left out is the empty text
      nothing.value = "";
      node.childs.push_back(std::move(nothing));
    } else {
      node.childs.push_back(Expression());
    }
  }
  Match(RBRACE);
  return node;
}

}  // namespace script
