#include "content/tool/sources/places.h"

#include <fmt/format.h>

#include "base/codec/json.h"
#include "content/tool/builder.h"
#include "content/tool/sources/expand.h"
#include "platform/draw3d/model/model.h"

namespace content {
namespace {

using base::Value;

// Writes a JSON text anew, with the marks of each record at its end.
class Marker {
 public:
  Marker(std::string_view json, const std::string& file) : json_(json), file_(file) {}

  std::string Run() {
    for (at_ = 0; at_ < json_.size(); ++at_) {
      const char c = json_[at_];
      if (c == '"') {
        Text();
        continue;
      }
      if (c == '\n') ++line_;
      if (c == '}') Close();
      if (c == ']' && !open_.empty()) open_.pop_back();
      out_ += c;
      if (c == '{') Open();
      if (c == '[')
        open_.push_back({.isRecord = false, .name = open_.empty() ? "" : open_.back().name});
      if (c == ',' && !open_.empty()) open_.back().isKey = true, ++open_.back().count;
    }
    return out_;
  }

 private:
  struct Node {
    bool isRecord = true, isKey = true;
    std::string name;       // of the key that was read last
    std::string marks;      // of a record
    std::size_t count = 0;  // commas
  };
  std::string Here() const { return fmt::format("\"{}:{}\"", file_, line_); }

  void Open() { open_.push_back({.marks = "\"\":" + Here()}); }
  void Close() {
    if (open_.empty()) return;
    const std::size_t last = out_.find_last_not_of(" \t\r\n");
    if (last != out_.npos && out_[last] != '{') out_ += ',';
    out_ += fmt::format("\"{}\":{{{}}}", kPlaces, open_.back().marks);
    open_.pop_back();
  }
  void Text() {
    const std::size_t begin = at_++;
    while (at_ < json_.size() && json_[at_] != '"') at_ += json_[at_] == '\\' ? 2 : 1;
    const std::string_view quoted = json_.substr(begin, at_ + 1 - begin);
    out_ += quoted;
    if (open_.empty()) return;
    Node& node = open_.back();
    if (node.isRecord && std::exchange(node.isKey, false)) {
      node.name = quoted.substr(1, quoted.size() - 2);
      node.marks += fmt::format(",{}:{}", quoted, Here());
    } else if (!node.isRecord) {
      Element(node);
    }
  }
  // A text in a list has no record of its own: the next one outside knows it as "list.2".
  void Element(const Node& list) {
    for (std::size_t i = open_.size(); i-- > 0;) {
      if (!open_[i].isRecord) continue;
      open_[i].marks += fmt::format(",\"{}.{}\":{}", list.name, list.count, Here());
      return;
    }
  }

  const std::string_view json_;
  const std::string& file_;
  std::string out_;
  std::vector<Node> open_;
  std::size_t at_ = 0;
  int line_ = 1;
};

// "ctrl3" was written in the list "ctrl#".
std::string ListOf(const std::string& key) {
  return key.substr(0, key.find_last_not_of("0123456789") + 1) + "#";
}

}  // namespace

std::string WithPlaces(std::string_view json, const std::string& file) {
  return Marker(json, file).Run();
}

std::string Places::Find(const std::string& source, const std::vector<std::string>& way) {
  Value node = Marked(source), record = node;
  std::string place = node[kPlaces][""].textOr(""), list;
  for (const std::string& key : way) {
    const Value& marks = record[kPlaces];
    const std::string name = node.isRecord() ? key : list + "." + key;
    for (const std::string& known : {ListOf(key), name}) {
      if (marks.has(known)) place = marks[known].toText();
    }
    list = key;
    node = Value(node[key]);
    if (!node.isRecord()) continue;
    record = node;
    place = node[kPlaces][""].textOr(place);
  }
  return place;
}

const Value& Places::Marked(const std::string& source) {
  const auto [known, isNew] = marked_.try_emplace(source);
  if (!isNew) return known->second;
  try {
    known->second = source.starts_with("world/") ? Expanded(source) : Read(source);
  } catch (const std::exception&) {  // the build has told it
  }
  return known->second;
}

Value Places::Read(const std::string& source) const {
  const auto bytes = sources_.Read(source);
  return bytes ? base::ParseJson(WithPlaces(bytes->view(), source)) : Value();
}

Value Places::Expanded(const std::string& source) {
  if (pieces_.isNone()) {
    pieces_ = Value::Record();
    for (const std::string& file : FilesBelow(sources_, "world/pieces/")) {
      const Value all = Read(file);
      for (const auto& [name, piece] : all.entries()) {
        if (name != kPlaces) pieces_.Set(name, piece);
      }
    }
  }
  const std::string model = FolderOf("res/world/" + PlainPath(source)) + "body.ad3";
  return Expand(Read(source), pieces_,
                [&](const std::string& action) { return FramesOf(model, action); });
}

int Places::FramesOf(const std::string& model, const std::string& action) const {
  const auto bytes = target_.Read(model);
  if (!bytes) return 0;
  for (const auto& part : platform::draw3d::DecodeModel(bytes->span()).parts) {
    for (const auto& clip : part.clips) {
      if (clip->name == action) return clip->frames;
    }
  }
  return 0;
}

}  // namespace content
