#include <cmath>

#include "base/codec/json.h"
#include "base/codec/json_plain.h"

namespace base {
namespace {

constexpr std::size_t kLongest = 64 << 20;
constexpr std::size_t kDeepest = 512;  // a tree that contains itself comes past it

class JsonWriter {
 public:
  explicit JsonWriter(bool pretty) : pretty_(pretty) {}

  std::optional<std::string> Write(const Value& value) {
    if (!WriteValue(value)) return {};
    if (pretty_) out_ += '\n';
    return std::move(out_);
  }

 private:
  bool WriteValue(const Value& value) {
    switch (value.kind()) {
      case Kind::Bool:
        out_ += value.toBool() ? "true" : "false";
        return true;
      case Kind::Number:
        WriteNumber(value.toNumber());
        return true;
      case Kind::Text:
        WriteText(value.text());
        return true;
      case Kind::List:
        return WriteList(value);
      case Kind::Record:
        return WriteRecord(value);
      default:
        out_ += "null";
        return true;
    }
  }

  void WriteNumber(double number) {
    if (std::isfinite(number)) return AppendNumber(out_, number);
    out_ += "null";
  }

  bool WriteList(const Value& list) {
    if (!Enter('[')) return false;
    bool first = true;
    for (const Value& item : list.items()) {
      NextLine(std::exchange(first, false));
      if (!WriteValue(item)) return false;
    }
    Leave(']', first);
    return true;
  }

  bool WriteRecord(const Value& record) {
    if (!Enter('{')) return false;
    bool first = true;
    for (const auto& [key, value] : record.entries()) {
      if (value.isNone() || value.kind() >= Kind::Function) continue;
      NextLine(std::exchange(first, false));
      WriteText(key);
      out_ += pretty_ ? ": " : ":";
      if (!WriteValue(value)) return false;
    }
    Leave('}', first);
    return true;
  }

  bool Enter(char mark) {
    out_ += mark;
    return ++depth_ <= kDeepest && out_.size() <= kLongest;
  }

  void NextLine(bool first) {
    if (!first) out_ += ',';
    if (pretty_) out_.append("\n").append(depth_ * 2, ' ');
  }

  void Leave(char mark, bool empty) {
    --depth_;
    if (pretty_ && !empty) out_.append("\n").append(depth_ * 2, ' ');
    out_ += mark;
  }

  void WriteText(std::string_view text) {
    out_ += '"';
    std::size_t written = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
      while (i + 8 < text.size() && EightPlain(text.data() + i)) i += 8;
      const auto c = static_cast<unsigned char>(text[i]);
      if (c >= 0x20 && c != '"' && c != '\\') continue;
      out_ += text.substr(written, i - written);
      WriteEscape(c);
      written = i + 1;
    }
    out_ += text.substr(written);
    out_ += '"';
  }

  void WriteEscape(unsigned char c) {
    constexpr std::string_view characters = "\"\\\b\f\n\r\t";
    constexpr std::string_view names = "\"\\bfnrt";
    constexpr std::string_view digits = "0123456789abcdef";
    out_ += '\\';
    const std::size_t known = characters.find(static_cast<char>(c));
    if (known != std::string_view::npos) {
      out_ += names[known];
    } else {
      out_.append("u00") += {digits[c >> 4], digits[c & 15]};
    }
  }

  const bool pretty_;
  std::size_t depth_ = 0;
  std::string out_;
};

}  // namespace

std::optional<std::string> WriteJson(const Value& value) { return JsonWriter(false).Write(value); }
std::optional<std::string> WriteJsonPretty(const Value& value) {
  return JsonWriter(true).Write(value);
}

}  // namespace base
