/*
 * Reads a small HTML-like markup into units and runs, where a run holds its end, format, link and
 * picture. TagReader takes one tag at a time and gives nothing when a `<` is plain text. Reader
 * keeps a stack of open elements, whose top gives the format of what is written, and ends the
 * current run before the stack changes. CloseMarkup uses the same TagReader, so both agree on what
 * a tag is.
 */
#include "platform/draw2d/text/layout/markup.h"

#include <optional>

#include "base/text/text.h"
#include "base/value/value.h"

namespace platform::draw2d {
namespace {

// The stack's root counts too: with 32 elements open it holds 33 entries, and a further element is
// only counted, not opened.
constexpr std::size_t kDeepest = 32;

struct Tag {
  std::string name;  // in small letters
  bool closes = false;
  std::vector<std::pair<std::string, std::string>> attributes;
  std::size_t end = 0;  // behind its ">"

  // None when it is missing.
  base::Value operator[](std::string_view attribute) const {
    // When an attribute comes twice, the first one counts.
    for (const auto& [name, value] : attributes) {
      if (name == attribute) return value;
    }
    return {};
  }
};

bool IsLetter(char c) { return (c | 0x20) >= 'a' && (c | 0x20) <= 'z'; }
bool IsSpace(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }

// The character that an entity at `at` stands for; moves behind it. Nothing when it is none.
std::optional<char32_t> ReadEntity(std::string_view text, std::size_t& at) {
  // Looks at 12 characters only, so a lone `&` does not search the whole text. In `&lt;` the
  // semicolon is at 3, the name has 2 letters, and `at` moves on by 4.
  const std::size_t end = text.substr(at, 12).find(';');
  if (end == text.npos) return {};
  const std::string_view name = text.substr(at + 1, end - 1);
  static constexpr std::pair<std::string_view, char32_t> kNamed[] = {
      {"lt", U'<'}, {"gt", U'>'}, {"amp", U'&'}, {"quot", U'"'}, {"apos", U'\''}, {"nbsp", 0xA0}};
  std::optional<char32_t> character;
  for (const auto& [known, meaning] : kNamed) {
    if (name == known) character = meaning;
  }
  if (name.size() > 1 && name[0] == '#') {
    const bool hex = (name[1] | 0x20) == 'x';
    const std::string_view digits = name.substr(hex ? 2 : 1);
    const bool whole =
        !digits.empty() &&
        digits.find_first_not_of(hex ? "0123456789abcdefABCDEF" : "0123456789") == digits.npos;
    const double code = whole ? base::ParseInt(digits, hex ? 16 : 10) : 0;
    // Zero, halves of surrogate pairs and numbers above 0x10FFFF are no characters; such an entity
    // stays in the text as written.
    const bool valid = code >= 1 && code <= 0x10FFFF && !(code >= 0xD800 && code <= 0xDFFF);
    if (valid) character = static_cast<char32_t>(code);
  }
  if (character) at += end + 1;
  return character;
}

std::string ReadEntities(std::string_view text) {
  std::string plain;
  // What an entity gives is not read again, so `&amp;lt;` becomes `&lt;` and stays that.
  for (std::size_t at = 0; at < text.size();) {
    const auto character = text[at] == '&' ? ReadEntity(text, at) : std::nullopt;
    if (character) {
      base::AppendUtf8(plain, *character);
    } else {
      plain += text[at++];
    }
  }
  return plain;
}

// Reads one tag, letter by letter.
class TagReader {
 public:
  TagReader(std::string_view text, std::size_t at) : text_(text), at_(at) {}

  // The tag that opens here, or nothing when the "<" is text.
  std::optional<Tag> Read() {
    Tag tag;
    ++at_;
    tag.closes = Skip('/');
    // Without a letter here, as in `a < b`, the sign is text.
    if (!left() || !IsLetter(text_[at_])) return {};
    tag.name = Word();
    while (true) {
      while (left() && (IsSpace(text_[at_]) || text_[at_] == '/' || text_[at_] == '=')) ++at_;
      if (!left() || text_[at_] == '<') return {};
      if (Skip('>')) break;
      // Not empty here: spaces, `/`, `=`, `<` and `>` were dealt with above, so each round moves
      // on.
      std::string name = Word();
      SkipSpace();
      tag.attributes.emplace_back(std::move(name), Skip('=') ? Value() : std::string());
    }
    tag.end = at_;
    return tag;
  }

 private:
  bool left() const { return at_ < text_.size(); }
  bool Skip(char c) {
    const bool here = left() && text_[at_] == c;
    at_ += here;
    return here;
  }
  void SkipSpace() {
    while (left() && IsSpace(text_[at_])) ++at_;
  }
  std::string_view Until(std::string_view ends) {
    const std::size_t begin = at_;
    at_ = std::min(text_.find_first_of(ends, at_), text_.size());
    return text_.substr(begin, at_ - begin);
  }

  std::string Word() { return base::ToLower(Until(" \t\n\v\f\r=/<>")); }
  std::string Value() {
    SkipSpace();
    for (const char* quote : {"\"", "'"}) {
      if (!Skip(*quote)) continue;
      const std::string_view raw = Until(quote);
      Skip(*quote);
      return ReadEntities(raw);
    }
    // Unlike in a name, `/` and `=` do not end a value, so `href=a/b` stays whole.
    return ReadEntities(Until(" \t\n\v\f\r<>"));
  }

  std::string_view text_;
  std::size_t at_;
};

class Reader {
 public:
  // The root has an empty name, which no tag has, so it is never closed and the stack is never
  // empty.
  explicit Reader(const TextFormat& format) { open_.push_back({"", format, {}}); }

  StyledText Read(std::string_view markup) {
    for (std::size_t at = 0; at < markup.size();) {
      if (markup[at] == '<') {
        if (const auto tag = TagReader(markup, at).Read()) {
          tag->closes ? Close(tag->name) : Open(*tag);
          at = tag->end;
          continue;
        }
      }
      // Searches behind `at`, because a `<` that opens no tag is written as text here; from `at`
      // itself the loop would stand still.
      const std::size_t end = std::min(markup.find('<', at + 1), markup.size());
      Write(ReadEntities(markup.substr(at, end - at)));
      at = end;
    }
    EndRun();
    // An empty text still gets one run, which keeps the format.
    if (text_.runs.empty()) text_.runs.push_back({0, open_[0].format});
    return std::move(text_);
  }

 private:
  struct Element {
    std::string name;
    TextFormat format;
    std::string link;
  };

  void Open(const Tag& tag) {
    if (tag.name == "br") return Write("\n");
    if (tag.name == "img") return Place(tag);
    if (tag.name == "p") EndParagraph();
    if (open_.size() > kDeepest) {
      ++tooDeep_;
      return;
    }
    // The text so far belongs to the element that is still on top, so its run ends before the new
    // one is pushed.
    EndRun();
    Element element{tag.name, open_.back().format, open_.back().link};
    Format(tag, element);
    open_.push_back(std::move(element));
  }

  static void Format(const Tag& tag, Element& element) {
    TextFormat& format = element.format;
    if (tag.name == "b") format.bold = true;
    if (tag.name == "i") format.italic = true;
    if (tag.name == "u") format.underline = true;
    if (tag.name == "p") format.Apply({.align = HAlignOf(base::ToLower(tag["align"].textOr("")))});
    if (tag.name == "a") element.link = tag["href"].textOr("");
    if (tag.name != "font") return;
    const base::Value colour = tag["color"], face = tag["face"];
    if (!colour.isNone()) format.colour = base::ColourOf(colour) & 0xFFFFFF;
    if (!face.isNone()) format.Apply({.font = face.toText()});
    const double size = tag["size"].toNumber();
    if (size > 0) format.size = size;
  }

  // Ends the innermost element of that name and all inside it.
  void Close(const std::string& name) {
    // Elements that were too deep are not on the stack, so closing tags first use up their count,
    // whatever their names.
    if (tooDeep_ > 0) {
      --tooDeep_;
      return;
    }
    std::size_t at = open_.size() - 1;
    while (at > 0 && open_[at].name != name) --at;
    // A name that is not open is ignored. In `<b><i>x</b>y` the closing b ends i as well, and y is
    // plain.
    if (at == 0) return;
    EndRun();
    if (name == "p") EndParagraph();
    open_.resize(at);
  }

  void Place(const Tag& tag) {
    const auto extent = [&](std::string_view name) {
      return std::clamp(tag[name].numberOr(0), 0.0, 8192.0);
    };
    EndRun();
    Write("\uFFFC");
    EndRun();
    // The two EndRun calls give the picture's character a run of its own, so the last run is the
    // picture's and not that of the text before it.
    text_.runs.back().picture = {tag["src"].textOr(""), extent("width"), extent("height")};
  }

  void Write(std::string_view text) {
    if (text.empty()) return;
    // `<p>a</p><p>b</p>` gives a, one break and b: the end of the first and the start of the
    // second ask for the same break, and none comes before the first text. The break joins the run
    // before it.
    if (lineDue_ && !text_.units.empty() && text_.units.back() != u'\n') {
      EndRun();
      text_.units += u'\n';
      text_.runs.back().end = text_.units.size();
    }
    lineDue_ = false;
    text_.Append(text);
  }

  // A paragraph has lines of its own; the break comes only when something follows.
  void EndParagraph() { lineDue_ = true; }

  void EndRun() {
    const std::size_t begin = text_.runs.empty() ? 0 : text_.runs.back().end;
    const std::size_t end = text_.units.size();
    // Without new units no run is added, so calling this twice in a row changes nothing.
    if (end > begin) text_.runs.push_back({end, open_.back().format, open_.back().link});
  }

  StyledText text_;
  std::vector<Element> open_;
  std::size_t tooDeep_ = 0;
  bool lineDue_ = false;
};

}  // namespace

StyledText ReadMarkup(std::string_view markup, const TextFormat& format) {
  return Reader(format).Read(markup);
}

std::string EscapeMarkup(std::string_view text) {
  std::string markup;
  // `>` may stay, as it is text outside a tag. Dropping `\r` leaves one break for a `\r\n`.
  for (const char sign : text) {
    if (sign == '&') {
      markup += "&amp;";
    } else if (sign == '<') {
      markup += "&lt;";
    } else if (sign == '"') {
      markup += "&quot;";
    } else if (sign == '\'') {
      markup += "&apos;";
    } else if (sign == '\n') {
      markup += "<br>";
    } else if (sign != '\r') {
      markup += sign;
    }
  }
  return markup;
}

std::string CloseMarkup(std::string_view markup) {
  std::string whole;
  std::vector<std::string> open;
  for (std::size_t at = 0; at < markup.size();) {
    if (markup[at] != '<') {
      whole += markup[at++];
      continue;
    }
    const auto tag = TagReader(markup, at).Read();
    if (!tag) {  // with more behind it, it might become one
      whole += "&lt;";
      ++at;
      continue;
    }
    whole += markup.substr(at, tag->end - at);
    at = tag->end;
    const auto last = std::find(open.rbegin(), open.rend(), tag->name);
    if (!tag->closes) {
      open.push_back(tag->name);
    } else if (last != open.rend()) {
      // `base()` stands one behind the element found. With b, i and u open, closing i erases i and
      // u.
      open.erase(last.base() - 1, open.end());
    }
  }
  // The innermost closes first: `<b><i>x` gets `</i></b>`.
  for (auto name = open.rbegin(); name != open.rend(); ++name) whole += "</" + *name + ">";
  return whole;
}

}  // namespace platform::draw2d
