#include "script/read/lex.h"

#include <unordered_map>

#include "base/text/text.h"
#include "script/error.h"

namespace script {
namespace {

constexpr std::size_t kLongestText = 4 << 20;  // UTF-16 units of one class

using Words = std::unordered_map<std::string_view, TokenType>;

const Words& keywords() {
  using enum TokenType;
  static const Words words = {
      {"as", COP},
      {"is", COP},
      {"in", COP},
      {"instanceof", COP},
      {"extends", keyextends},
      {"package", keypackage},
      {"for", keyfor},
      {"var", keyvar},
      {"new", keynew},
      {"class", keyclass},
      {"function", keyfunction},
      {"if", keyif},
      {"else", keyelse},
      {"while", keywhile},
      {"return", keyreturn},
      {"import", keyimport},
      {"public", keypublic},
      {"private", keyprivate},
      {"protected", keyprotected},
      {"switch", keyswitch},
      {"case", keycase},
      {"break", keybreak},
      {"continue", keycontinue},
      {"default", keydefault},
      {"try", keytry},
      {"catch", keycatch},
      {"finally", keyfinally},
      {"each", keyeach},
      {"true", constant},
      {"false", constant},
      {"null", constant},
  };
  return words;
}

// Longest first where one begins with another.
struct Operator {
  std::u16string_view text;
  TokenType type;
};
constexpr Operator kOperators[] = {
    {u"+=", TokenType::Assign},    {u"-=", TokenType::Assign},  {u"*=", TokenType::Assign},
    {u"/=", TokenType::Assign},    {u"%=", TokenType::Assign},  {u"++", TokenType::INCREMENT},
    {u"--", TokenType::INCREMENT}, {u"&&", TokenType::LOP},     {u"||", TokenType::LOP},
    {u"==", TokenType::COP},       {u"!=", TokenType::COP},     {u"<=", TokenType::COP},
    {u">=", TokenType::COP},       {u"<<", TokenType::MOP},     {u">>", TokenType::MOP},
    {u"+", TokenType::MOP},        {u"-", TokenType::MOP},      {u"*", TokenType::MOP},
    {u"/", TokenType::MOP},        {u"%", TokenType::MOP},      {u"&", TokenType::MOP},
    {u"|", TokenType::MOP},        {u"=", TokenType::Assign},   {u"!", TokenType::LOPNot},
    {u"<", TokenType::COP},        {u">", TokenType::COP},      {u"{", TokenType::LBRACE},
    {u"}", TokenType::RBRACE},     {u"(", TokenType::LParent},  {u")", TokenType::RParent},
    {u"[", TokenType::LBRACKET},   {u"]", TokenType::RBRACKET}, {u".", TokenType::DOT},
    {u";", TokenType::Semicolon},  {u",", TokenType::COMMA},    {u":", TokenType::Colon},
};

// Also the mark with which some editors begin a text.
bool isBlank(char16_t c) {
  return c == ' ' || c == '\t' || c == '\n' || c == 0xA0 || c == 0x3000 || c == 0xFEFF;
}
bool isDigit(char16_t c) { return c >= '0' && c <= '9'; }
bool isHexDigit(char16_t c) {
  return isDigit(c) || (c >= 'a' && c <= 'f') || (c >= 'A' && c <= 'F');
}
bool isLetter(char16_t c) {
  return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_' ||
         (c >= 0x4E00 && c <= 0x9FA5);
}

}  // namespace

Lex::Lex(std::string_view text, bool dottedNames) : dottedNames_(dottedNames) {
  text_ = base::Utf16(base::ReplaceAll(base::ReplaceAll(text, "\r\n", "\n"), "\r", "\n")).units();
  if (text_.size() > kLongestText) throw LimitError("the script's text is too long");
  while (true) {
    SkipBlanksAndComments();
    const int line = line_;
    if (at_ == text_.size()) {
      words_.push_back({.line = line});
      return;
    }
    words_.push_back(Read());
    words_.back().line = line;
  }
}

std::string Lex::lineText(int line) const {
  std::size_t from = 0;
  for (; line > 0; --line) {
    from = text_.find(u'\n', from);
    if (from == text_.npos) return "";
    ++from;
  }
  return base::ToUtf8(std::u16string_view(text_).substr(from, text_.find(u'\n', from) - from));
}

void Lex::SkipBlanksAndComments() {
  while (at_ < text_.size()) {
    if (isBlank(peek())) {
      if (peek() == '\n') ++line_;
      ++at_;
    } else if (peek() == '/' && peek(1) == '/') {
      at_ = std::min(text_.find(u'\n', at_), text_.size());
    } else if (peek() == '/' && peek(1) == '*') {
      SkipBlockComment();
    } else {
      return;
    }
  }
}

void Lex::SkipBlockComment() {
  const std::size_t end = text_.find(u"*/", at_ + 2);
  if (end == text_.npos) {
    at_ = text_.size();
    Fail("Multi-line comment not closed");
  }
  line_ += static_cast<int>(std::count(text_.begin() + at_, text_.begin() + end, u'\n'));
  at_ = end + 2;
}

bool Lex::Take(char16_t wanted) {
  if (at_ >= text_.size() || text_[at_] != wanted) return false;
  ++at_;
  return true;
}

Token Lex::Read() {
  const char16_t first = peek();
  if (first == '"' || first == '\'') return ReadText(first);
  if (first == '#') {
    ++at_;
    return ReadHex();
  }
  if (isDigit(first)) return ReadNumber();
  if (isLetter(first)) return ReadName();
  return ReadOperator();
}

Token Lex::ReadOperator() {
  const std::u16string_view rest = std::u16string_view(text_).substr(at_);
  for (const Operator& known : kOperators) {
    if (!rest.starts_with(known.text)) continue;
    at_ += known.text.size();
    return {.type = known.type, .word = base::ToUtf8(known.text)};
  }
  ++at_;
  Fail(std::to_string(at_) + "Unexpected " + base::ToUtf8(rest.substr(1)) + " encountered");
}

Token Lex::ReadText(char16_t quote) {
  constexpr std::u16string_view kEscapes = u"\"/\\bfnrt";
  constexpr std::u16string_view kMeanings = u"\"/\\\b\f\n\r\t";
  std::u16string content;
  for (++at_; !Take(quote); ++at_) {
    if (at_ >= text_.size()) Fail("Unterminated string literal");
    if (peek() != '\\' || at_ + 1 == text_.size()) {
      content += peek();
      continue;
    }
    ++at_;
    const std::size_t known = kEscapes.find(peek());
    if (known == kEscapes.npos) content += u'\\';
    content += known == kEscapes.npos ? peek() : kMeanings[known];
  }
  std::string word = base::ToUtf8(content);
  base::Value value(word);
  return {.type = TokenType::constant, .word = std::move(word), .value = std::move(value)};
}

Token Lex::ReadNumber() {
  if (peek() == '0' && peek(1) == 'x') {
    at_ += 2;
    return ReadHex();
  }
  const std::size_t from = at_;
  while (isDigit(peek()) || peek() == '.' || peek() == '_') ++at_;
  std::string word = base::ToUtf8(std::u16string_view(text_).substr(from, at_ - from));
  if (word.find('_') != word.npos) return {.type = TokenType::ident, .word = std::move(word)};
  const base::Value value(base::TextToNumber(word));
  return {.type = TokenType::constant, .word = std::move(word), .value = value};
}

Token Lex::ReadHex() {
  std::uint32_t number = 0;
  std::string digits;
  for (; isHexDigit(peek()); ++at_) {
    const auto digit = static_cast<char>(peek());
    number = number * 16 + (digit <= '9' ? digit - '0' : (digit | 0x20) - 'a' + 10);
    digits += digit;
  }
  return {.type = TokenType::constant, .word = std::move(digits), .value = number};
}

Token Lex::ReadName() {
  const std::size_t from = at_;
  while (isLetter(peek()) || isDigit(peek()) || (dottedNames_ && peek() == '.')) ++at_;
  std::string word = base::ToUtf8(std::u16string_view(text_).substr(from, at_ - from));
  if (word.ends_with('.')) Fail("ID不允许后后缀");
  const auto keyword = keywords().find(word);
  if (keyword == keywords().end()) return {.type = TokenType::ident, .word = std::move(word)};
  Token token{.type = keyword->second, .word = std::move(word)};
  if (token.type != TokenType::constant) return token;
  token.value = token.word == "null" ? base::Value(nullptr) : base::Value(token.word == "true");
  return token;
}

void Lex::Fail(const std::string& detail) const {
  // The position is that of the character after the one where the reader stands.
  throw ScriptError(lineText(line_) + "词法分析出错:" + detail +
                    "当前位置=" + std::to_string(std::min(at_ + 1, text_.size())));
}

}  // namespace script
