#include "content/tool/check/check.h"

#include <fmt/format.h>

#include <set>

#include "base/codec/json.h"
#include "base/codec/xml.h"
#include "base/text/text.h"
#include "base/value/value_path.h"
#include "content/tool/check/panels.h"
#include "content/tool/check/tables.h"
#include "content/tool/check/words.h"
#include "content/tool/check/world/films.h"
#include "content/tool/check/world/levels.h"
#include "content/tool/check/world/roles.h"
#include "content/tool/check/world/scripts.h"
#include "content/tool/sources/read_json.h"
#include "content/tool/target.h"
#include "platform/draw3d/model/model.h"
#include "platform/storage/folder.h"

namespace content {
namespace {

using base::Value;
using platform::storage::Folder;

class Checker {
 public:
  Checker(const Folder& folder, Findings& findings) : folder_(folder), findings_(findings) {
    if (const auto bytes = folder.Read("res/library/symbols.json")) {
      symbols_ = base::ParseJson(bytes->view());
    }
  }

  void Row(const Value& row) {
    for (const Value& file : row["files"].items()) {
      Want(folder_.Size(file.text()) > 0, "file", file.toText());
    }
    for (const Value& name : row["library"].items()) Symbol(name.toText(), false);
    for (const Value& name : row["sounds"].items()) Symbol(name.toText(), true);
    if (row.has("sheet")) Sheet(row["sheet"].toText(), row["pictures"]);
    if (row.has("table")) Table(row["table"].toText(), row["keys"]);
    if (row.has("model")) Model(row["model"].toText(), row["clips"]);
    for (const Value& role : row["roles"].items()) Role(role.toText(), row["actions"]);
  }

 private:
  void Want(bool there, std::string_view what, const std::string& name) {
    if (there) return;
    const std::string word = name.substr(name.rfind(' ') + 1);
    findings_.Want(false, {fmt::format("missing {}: {}", what, name), word});
  }

  void Symbol(const std::string& name, bool sound) {
    const Value& entry = symbols_[name];
    const bool isSound = entry["kind"].text() == "sound";
    Want(entry.isRecord() && isSound == sound && folder_.Exists(entry["file"].text()),
         sound ? "library sound" : "library picture", name);
  }

  void Sheet(const std::string& name, const Value& pictures) {
    const auto bytes = folder_.Read(name + ".xml");
    const auto xml = base::ParseXml(bytes ? bytes->view() : "");
    std::set<std::string> names;
    for (const base::XmlNode& picture : xml ? xml->children : std::vector<base::XmlNode>()) {
      if (!picture.attribute("plate").toBool()) names.insert(picture.attribute("name").toText());
    }
    for (const Value& picture : pictures.items()) {
      Want(names.contains(picture.toText()), "picture", name + " " + picture.toText());
    }
  }

  void Table(const std::string& name, const Value& keys) {
    const auto bytes = folder_.Read("tables/" + name + ".json");
    const Value table = base::ParseJson(bytes ? bytes->view() : "");
    Want(table.isRecord(), "table", name);
    for (const Value& key : keys.items()) {
      Want(!base::path::Get(table, key.text()).isNothing(), "entry", name + " " + key.toText());
    }
  }

  void Model(const std::string& name, const Value& clips) {
    std::set<std::string> known;
    const auto bytes = folder_.Read(name);
    Want(bytes != nullptr, "model", name);
    if (!bytes) return;
    for (const auto& part : platform::draw3d::DecodeModel(bytes->span()).parts) {
      for (const auto& clip : part.clips) known.insert(clip->name);
    }
    for (const Value& clip : clips.items()) {
      Want(known.contains(clip.toText()), "clip", name + " " + clip.toText());
    }
  }

  // Whether each action has its clip is seen when the roles are read through.
  void Role(const std::string& name, const Value& actions) {
    const auto bytes = folder_.Read("res/world/role/" + name + "/data");
    const Value role = base::ParseJson(bytes ? bytes->view() : "");
    Want(role.isRecord(), "role", name);
    for (const Value& action : actions.items()) {
      Want(role["baseAct"].has(action.text()), "action", name + " " + action.toText());
    }
  }

  const Folder& folder_;
  Findings& findings_;
  Value symbols_;
};

// Of two rows with the same key only the later one would count. The text is JSON.
void CheckKeys(const std::string& file, std::string_view text, Findings& findings) {
  std::vector<std::set<std::string_view>> open = {{}};
  int line = 1;
  for (std::size_t at = 0; at < text.size(); ++at) {
    const char c = text[at];
    if (c == '\n') ++line;
    if (c == '{') open.emplace_back();
    if (c == '}' && open.size() > 1) open.pop_back();
    if (c != '"') continue;
    const std::size_t begin = ++at;
    while (at < text.size() && text[at] != '"') at += text[at] == '\\' ? 2 : 1;
    const std::string_view word = text.substr(begin, at - begin);
    const std::size_t next = text.find_first_not_of(" \t\r\n", at + 1);
    const bool isKey = next != text.npos && text[next] == ':';
    if (isKey && !open.back().insert(word).second) {
      findings.Line(file, line, fmt::format("key {} stands twice", word));
    }
  }
}

// No reader of the game would make sense of another encoding.
void CheckTexts(const Folder& sources, Findings& findings) {
  for (const std::string& file : FilesBelow(sources, "")) {
    const std::string ending = file.substr(file.rfind('.') + 1);
    if (ending != "json" && ending != "cfg" && ending != "as" && ending != "txt") continue;
    const auto bytes = sources.Read(file);
    if (ending == "json" || ending == "cfg") CheckKeys(file, bytes->view(), findings);
    if (base::IsUtf8(bytes->view())) continue;
    int line = 0;
    for (const std::string_view text : base::Split(bytes->view(), "\n")) {
      ++line;
      if (!base::IsUtf8(text)) findings.Line(file, line, "this is no UTF-8");
    }
  }
}

}  // namespace

std::vector<std::string> Check(const std::string& sources, const std::string& target) {
  const Folder source(sources), folder(target);
  const Value needs = ReadJson(source, "needs.json");
  std::set<std::string> on;
  for (const Value& milestone : needs["on"].items()) on.insert(milestone.toText());
  Findings findings(source, folder);
  Checker checker(folder, findings);
  findings.In("needs.json");
  for (const Value& row : needs["needs"].items()) {
    if (on.contains(row["milestone"].toText())) checker.Row(row);
  }
  CheckTexts(source, findings);
  const Vocabulary vocabulary(source, folder);
  CheckTables(folder, findings);
  const Names names(folder);
  CheckScripts(source, folder, vocabulary, findings);
  CheckRoles(folder, names, findings);
  CheckRules(names, findings);
  CheckLevels(folder, names, findings);
  CheckFilms(folder, names, findings);
  CheckPanels(folder, vocabulary, findings);
  CheckWords(folder, vocabulary, findings);
  return findings.lines();
}

}  // namespace content
