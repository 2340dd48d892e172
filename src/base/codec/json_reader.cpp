// Reads JSON text straight into values: no tree between them, no copy of texts without escapes.

#include <charconv>

#include "base/codec/json.h"
#include "base/codec/json_plain.h"
#include "base/codec/node_limit.h"
#include "base/text/text.h"
#include "base/value/record_keys.h"

namespace base {
namespace {

constexpr std::size_t kLongest = 64 << 20;
constexpr int kDeepest = 512;

struct SyntaxError {
  const char* text;
  std::size_t at;
};

class JsonReader {
 public:
  explicit JsonReader(std::string_view text) : text_(text) {}

  Value Read() {
    if (text_.size() > kLongest) Fail("the text is longer than 64 MiB");
    if (text_.starts_with("\xEF\xBB\xBF")) at_ = 3;
    SkipBlanks();
    Value value = ReadValue();
    SkipBlanks();
    if (at_ < text_.size()) Fail("something follows the end");
    return value;
  }

 private:
  [[noreturn]] void Fail(const char* why) const { throw SyntaxError{why, at_}; }

  // 0 stands for the end; it is no character of JSON outside texts.
  char peek() const { return at_ < text_.size() ? text_[at_] : '\0'; }
  bool Take(char c) {
    if (peek() != c) return false;
    ++at_;
    return true;
  }
  void SkipBlanks() {
    while (peek() == ' ' || peek() == '\n' || peek() == '\r' || peek() == '\t') ++at_;
  }

  Value ReadValue() {
    if (++nodes_ > kMostNodes) Fail("more than five million values");
    switch (peek()) {
      case '{':
        return ReadRecord();
      case '[':
        return ReadList();
      case '"':
        return ReadText();
      case 't':
        return ReadWord("true", true);
      case 'f':
        return ReadWord("false", false);
      case 'n':
        return ReadWord("null", nullptr);
      default:
        return ReadNumber();
    }
  }

  Value ReadWord(std::string_view word, Value value) {
    if (text_.substr(at_, word.size()) != word) Fail("a value is expected here");
    at_ += word.size();
    return value;
  }

  void Enter() {
    if (++depth_ > kDeepest) Fail("more than 512 levels");
    ++at_;
    SkipBlanks();
  }

  // True when another member follows.
  bool Next(char end) {
    SkipBlanks();
    if (Take(end)) return false;
    if (!Take(','))
      Fail(end == '}' ? "\",\" or \"}\" is expected here" : "\",\" or \"]\" is expected here");
    SkipBlanks();
    return true;
  }

  Value ReadList() {
    Enter();
    const std::size_t first = values_.size();
    if (!Take(']')) {
      do values_.push_back(ReadValue());
      while (Next(']'));
    }
    --depth_;
    Value list = KeyPool::List(std::span(values_).subspan(first));
    values_.resize(first);
    return list;
  }

  Value ReadRecord() {
    Enter();
    const std::size_t first = values_.size();
    KeyPool::Row row(keys_);
    if (!Take('}')) {
      do ReadMember(row, first);
      while (Next('}'));
    }
    --depth_;
    Value record = row.Finish(std::span(values_).subspan(first));
    values_.resize(first);
    return record;
  }

  void ReadMember(KeyPool::Row& row, std::size_t first) {
    if (peek() != '"') Fail("a key in quotes is expected here");
    const std::size_t place = first + row.Place(ReadText());
    SkipBlanks();
    if (!Take(':')) Fail("\":\" is expected here");
    SkipBlanks();
    if (place == values_.size()) values_.emplace_back();  // the members' places come first
    Value value = ReadValue();
    values_[place] = std::move(value);
  }

  // Good until the next text is read.
  std::string_view ReadText() {
    const std::size_t start = ++at_;
    bool ascii = true;
    while (true) {
      while (at_ + 8 <= text_.size() && EightPlain(text_.data() + at_)) at_ += 8;
      const auto c = static_cast<unsigned char>(peek());
      if (c == '"') break;
      if (c == '\\') return ReadEscapedText(start);
      if (c < 0x20) FailInText();
      ascii = ascii && c < 0x80;
      ++at_;
    }
    const std::string_view text = text_.substr(start, at_++ - start);
    return ascii ? text : Checked(text);
  }

  [[noreturn]] void FailInText() const {
    Fail(at_ < text_.size() ? "a control character in a text" : "the text ends early");
  }

  std::string_view ReadEscapedText(std::size_t start) {
    std::string text(text_.substr(start, at_ - start));
    while (!Take('"')) {
      const auto c = static_cast<unsigned char>(peek());
      if (c < 0x20) FailInText();
      ++at_;
      if (c == '\\') {
        ReadEscape(text);
      } else {
        text += static_cast<char>(c);
      }
    }
    scratch_ = CleanUtf8(text);
    return scratch_;
  }

  // Broken UTF-8 is mended.
  std::string_view Checked(std::string_view text) {
    if (IsUtf8(text)) return text;
    scratch_ = CleanUtf8(text);
    return scratch_;
  }

  void ReadEscape(std::string& text) {
    constexpr std::string_view names = "\"\\/bfnrt";
    constexpr std::string_view meanings = "\"\\/\b\f\n\r\t";
    const char c = peek();
    ++at_;
    if (const std::size_t known = names.find(c); known != std::string_view::npos) {
      text += meanings[known];
      return;
    }
    if (c != 'u') Fail("an unknown escape");
    char32_t character = ReadUnit();
    if (character >= 0xD800 && character < 0xDC00 && text_.substr(at_, 2) == "\\u") {
      const std::size_t back = at_;
      at_ += 2;
      const char32_t low = ReadUnit();
      if (low >= 0xDC00 && low < 0xE000) {
        character = 0x10000 + ((character & 0x3FF) << 10) + (low & 0x3FF);
      } else {
        at_ = back;  // a half alone; AppendUtf8 writes U+FFFD for it
      }
    }
    AppendUtf8(text, character);
  }

  char32_t ReadUnit() {
    std::uint16_t unit = 0;
    const std::string_view digits = text_.substr(at_, 4);
    const char* end = digits.data() + digits.size();
    if (digits.size() < 4 || std::from_chars(digits.data(), end, unit, 16).ptr != end) {
      Fail("four hexadecimal digits are expected here");
    }
    at_ += 4;
    return unit;
  }

  std::size_t Digits() {
    const std::size_t start = at_;
    while (peek() >= '0' && peek() <= '9') ++at_;
    if (at_ == start)
      Fail(start < text_.size() ? "a value is expected here" : "the text ends early");
    return at_ - start;
  }

  Value ReadNumber() {
    const std::size_t start = at_;
    const bool minus = Take('-');
    const std::size_t first = at_;
    const std::size_t whole = Digits();
    if (whole > 1 && text_[first] == '0') Fail("a number with a leading 0");
    const char next = peek();
    if (next != '.' && (next | 0x20) != 'e' && whole <= 15) {
      std::int64_t number = 0;
      for (std::size_t i = first; i < at_; ++i) number = number * 10 + (text_[i] - '0');
      const auto real = static_cast<double>(number);
      return minus ? -real : real;
    }
    if (Take('.')) Digits();
    if (Take('e') || Take('E')) {
      if (!Take('+')) Take('-');
      Digits();
    }
    return TextToNumber(text_.substr(start, at_ - start));
  }

  std::string_view text_;
  std::size_t at_ = 0;
  int depth_ = 0;
  std::size_t nodes_ = 0;
  std::vector<Value> values_;  // members of the lists and records that are still open
  KeyPool keys_;
  std::string scratch_;
};

}  // namespace

Value ParseJson(std::string_view text) {
  try {
    return JsonReader(text).Read();
  } catch (const SyntaxError&) {
    return nullptr;
  }
}

Value ParseJsonStrict(std::string_view text, JsonError& error) {
  error = {};
  try {
    return JsonReader(text).Read();
  } catch (const SyntaxError& fault) {
    const std::string_view before = text.substr(0, fault.at);
    const std::size_t line = before.rfind('\n') + 1;  // 0 when there is none
    error.text = fault.text;
    error.line = static_cast<int>(std::count(before.begin(), before.end(), '\n')) + 1;
    error.column = static_cast<int>(Utf16Length(before.substr(line))) + 1;
    return nullptr;
  }
}

}  // namespace base
