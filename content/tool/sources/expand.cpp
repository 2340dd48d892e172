#include "content/tool/sources/expand.h"

#include <fmt/format.h>

#include <charconv>

#include "content/tool/sources/slip.h"

namespace content {
namespace {

using base::Value;

constexpr int kMostFrames = 10'000, kDeepest = 50;

// Records merge key by key; everything else takes the place of what was there, and null removes it.
void LayOver(Value target, const Value& source) {
  for (const auto& [key, value] : source.entries()) {
    if (value.isRecord() && target[key].isRecord()) {
      LayOver(target[key], value);
    } else if (value.isNull()) {
      target.Remove(key);
    } else {
      target.Set(key, value.Clone());
    }
  }
}

// "3", "7-9", "12-", "all", "last": is the frame one of these?
class Span {
 public:
  Span(std::string_view text, int frames) : from_(0), to_(frames - 1) {
    if (text == "all") return;
    if (text == "last") {
      from_ = to_;
      return;
    }
    const std::size_t dash = text.find('-');
    from_ = Number(text, text.substr(0, dash));
    if (dash == text.npos) to_ = from_;
    if (dash + 1 < text.size() && dash != text.npos) to_ = Number(text, text.substr(dash + 1));
    if (to_ >= frames || from_ > to_) {
      throw Slip(fmt::format("frames {} of a clip with {} frames", text, frames),
                 std::string(text));
    }
  }
  bool Holds(int frame) const { return frame >= from_ && frame <= to_; }

 private:
  static int Number(std::string_view text, std::string_view digits) {
    int number = 0;
    const char* end = digits.data() + digits.size();
    if (digits.empty() || std::from_chars(digits.data(), end, number).ptr != end) {
      throw Slip(fmt::format("\"{}\" names no frames", text), std::string(text));
    }
    return number;
  }

  int from_, to_;
};

class Expander {
 public:
  Expander(const Value& pieces, const FramesOf& framesOf) : pieces_(pieces), framesOf_(framesOf) {}

  Value File(const Value& source) {
    if (!source.isRecord()) return Any(source, "");
    const Value whole = Whole(source).Clone();
    own_ = whole["pieces"];
    Value(whole).Remove("pieces");
    return Any(whole, "");
  }

 private:
  // `name`: the key under which the value stands.
  Value Any(const Value& source, std::string_view name) {
    if (source.isList()) return List(source, name);
    if (!source.isRecord()) return source;
    const Value whole = Whole(source);
    if (whole.isList()) {
      throw Slip("a list stands where one record is meant", source["like"].toText(), "like");
    }
    Value record = Value::Record();
    for (const auto& [key, value] : whole.entries()) {
      if (key == kPlaces) {
        record.Set(key, value);
      } else if (key == "show" && value.isRecord()) {
        record.Set(key, Frames(value, std::string(name)));
      } else if (key.ends_with('#')) {
        Number(record, key.substr(0, key.size() - 1), Any(value, key));
      } else {
        record.Set(key, Any(value, key));
      }
    }
    return record;
  }

  // The record with its piece below it.
  Value Whole(const Value& source, int depth = 0) const {
    if (!source.has("like")) return source;
    const std::string name = source["like"].toText();
    const Value& found = own_.has(name) ? own_[name] : pieces_[name];
    if (found.isNone()) throw Slip("there is no piece " + name, name, "like");
    if (depth > kDeepest) throw Slip("the piece " + name + " is like itself", name, "like");
    if (found.isList()) return found;
    const Value whole = Whole(found, depth + 1).Clone();
    const bool addsNothing = source.size() == 1 + std::size_t(source.has(kPlaces));
    if (!addsNothing) LayOver(whole, source);  // else it stands where the piece does
    Value(whole).Remove("like");
    return whole;
  }

  Value List(const Value& source, std::string_view name) {
    Value list = Value::List();
    for (const Value& item : source.items()) {
      const Value whole = Whole(item);
      if (whole.isList() && item.isRecord()) {
        const Value elements = List(whole, name);
        for (const Value& element : elements.items()) list.Push(element);
        continue;
      }
      const int frames = whole["frames"].intOr(1);
      if (frames < 1 || frames > kMostFrames) throw Slip("frames must be 1 to 10000", "frames");
      Value element = Any(whole, "");
      element.Remove("frames");
      element.Remove("places");
      for (int frame = 0; frame < frames && !whole.has("places"); ++frame) list.Push(element);
      for (const Value& place : whole["places"].items()) list.Push(At(element, place, list.size()));
    }
    return list;
  }

  static Value At(const Value& element, const Value& place, std::size_t number) {
    Value placed = element.Clone();
    placed.Set("id", fmt::format("{}_{}", element["id"].toText(), number));
    placed.Set("x", element["x"].numberOr(0) + place[0].toNumber());
    placed.Set("y", element["y"].numberOr(0) + place[1].toNumber());
    return placed;
  }

  static void Number(Value& record, std::string_view name, const Value& list) {
    record.Set(fmt::format("{}Num", name), list.size());
    for (std::size_t i = 0; i < list.size(); ++i) record.Set(fmt::format("{}{}", name, i), list[i]);
  }

  Value Frames(const Value& show, const std::string& action) {
    const int count = framesOf_ ? framesOf_(action) : 0;
    if (count < 1) throw Slip("there is no clip " + action, action, Slip::kIsKey);
    std::vector<std::pair<Span, Value>> parts;
    for (const auto& [frames, value] : show.entries()) {
      if (frames == kPlaces) continue;
      parts.emplace_back(Span(frames, count), Any(value, ""));
    }
    Value list = Value::List();
    for (int i = 0; i < count; ++i) {
      Value fight = Value::Record(), frame = Value::Record({{"fight", fight}});
      for (const auto& [span, value] : parts) {
        if (span.Holds(i)) LayOver(fight, value);
      }
      if (fight.has("extras")) frame.Set("extras", fight["extras"]);
      fight.Remove("extras");
      list.Push(frame);
    }
    return list;
  }

  const Value& pieces_;
  Value own_;
  const FramesOf& framesOf_;
};

}  // namespace

Value Expand(const Value& source, const Value& pieces, const FramesOf& framesOf) {
  return Expander(pieces, framesOf).File(source);
}

}  // namespace content
