// lex.h
// Turns a script's text into words, all at once.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "script/read/token.h"

namespace script {

class Lex {
 public:
  // In dotted names "a.b" is one word: for data written as text. Throws ScriptError.
  explicit Lex(std::string_view text, bool dottedNames = false);

  // In the order of the text, behind them one token of type End.
  const std::vector<Token>& words() const { return words_; }
  // The whole text of a line, for messages.
  std::string lineText(int line) const;

 private:
  void SkipBlanksAndComments();
  void SkipBlockComment();
  Token Read();
  Token ReadOperator();
  Token ReadText(char16_t quote);
  Token ReadNumber();
  Token ReadHex();
  Token ReadName();
  [[noreturn]] void Fail(const std::string& detail) const;

  char16_t peek(std::size_t ahead = 0) const {
    return at_ + ahead < text_.size() ? text_[at_ + ahead] : u'\0';
  }
  bool Take(char16_t wanted);

  std::u16string text_;
  bool dottedNames_;
  std::size_t at_ = 0;
  int line_ = 0;
  std::vector<Token> words_;
};

}  // namespace script
