// parser.h
// Reads a class, or a piece of script that belongs to one. Throws ScriptError.
#pragma once

#include <string>
#include <string_view>

#include "script/read/gen_tree.h"
#include "script/read/lex.h"

namespace script {

class Parser {
 public:
  explicit Parser(std::string_view text, bool dottedNames = false) : lex_(text, dottedNames) {}

  // One class, perhaps in a package. What follows it is not read.
  base::Ref<GenTree> Class();
  // A snippet: its functions and variables enter `tree`, its statements come back (the variables
  // among them, so that running them sets the fields).
  GNode Snippet(GenTree& tree);
  // One function that could be a method of `tree`.
  GNode Function(GenTree& tree);

 private:
  void Begin(GenTree& tree);
  // Reads on. Words of visibility may stand anywhere; only members keep them.
  void Next();
  bool is(TokenType type) const { return now_->type == type; }
  bool is(TokenType type, std::string_view word) const { return is(type) && now_->word == word; }
  const Token& peek(std::size_t ahead) const;
  Token Match(TokenType type, std::string_view word = "");
  bool Take(TokenType type);
  [[noreturn]] void Fail() const;
  GNode Node(GNodeType type) const {
    return {.gtype = type, .line = now_->line, .word = now_->word};
  }

  std::string DottedName();
  void Members(GenTree& tree);
  GNode Import(GenTree& tree);
  GNode Variable();
  GNode FunctionHere();
  std::string TypeWord(std::string_view none);

  GNode Block();
  GNode Statement();
  GNode If();
  GNode For();
  GNode ForEach(GNode node);
  GNode While();
  GNode Try();
  GNode Switch();
  GNode Return();
  GNode NameStatement();

  GNode Expression();
  GNode Term();
  GNode Sum();
  GNode Product();
  GNode Operand();
  GNode Path();
  GNode ListLiteral();
  GNode RecordLiteral();
  GNode New();
  void Arguments(GNode& call);
  GNode Expressions(TokenType end);

  // Bounds the nesting of blocks and expressions.
  class Deeper {
   public:
    explicit Deeper(Parser& parser);
    ~Deeper() { --parser_.depth_; }

   private:
    Parser& parser_;
  };

  Lex lex_;
  const Token* now_ = nullptr;
  std::string vis_;
  std::string className_ = "null";
  GenTree* tree_ = nullptr;
  int depth_ = 0;
};

}  // namespace script
