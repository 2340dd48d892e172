// token.h
// The words of the script language, as the lexer gives them to the parser.
#pragma once

#include <string>

#include "base/value/value.h"

namespace script {

enum class TokenType : std::uint8_t {
  End,  // behind the last word
  ident,
  constant,  // numbers, colours, texts, true, false, null
  LParent,
  RParent,
  LBRACE,
  RBRACE,
  LBRACKET,
  RBRACKET,
  DOT,
  COMMA,
  Semicolon,
  Colon,
  Assign,     // = += -= *= /= %=
  INCREMENT,  // ++ --
  MOP,        // + - * / % & | << >>
  LOP,        // && ||
  LOPNot,     // !
  COP,        // == != < <= > >= as is in instanceof
  keyextends,
  keypackage,
  keyfor,
  keyvar,
  keynew,
  keyclass,
  keyfunction,
  keyif,
  keyelse,
  keywhile,
  keyreturn,
  keyimport,
  keypublic,
  keyprivate,
  keyprotected,
  keyswitch,
  keycase,
  keybreak,
  keycontinue,
  keydefault,
  keytry,
  keycatch,
  keyfinally,
  keyeach,
};

struct Token {
  TokenType type = TokenType::End;
  std::string word;   // the text itself; of a text constant its content, of 0x1F and #1F "1F"
  base::Value value;  // of a constant
  int line = 0;       // counted from 0
};

}  // namespace script
