#include "content/tool/check/words.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <functional>
#include <map>

#include "base/codec/json.h"
#include "base/fields/field_check.h"
#include "content/tool/target.h"

namespace content {
namespace {

using base::Value;
using Way = std::vector<std::string>;

bool IsLetter(char c) { return std::isalpha(static_cast<unsigned char>(c)) != 0; }

// One word of plain letters.
bool IsName(std::string_view text) {
  const auto isPlain = [](char c) { return c > ' ' && c <= '~'; };
  return std::ranges::all_of(text, isPlain) && std::ranges::any_of(text, IsLetter);
}

// Under some keys any word may stand: players read it, or it names what stands there.
using IsFree = std::function<bool(std::string_view key)>;

bool IsRead(std::string_view key) {
  constexpr std::string_view kRead[] = {"text", "label", "name", "info",
                                        "msg",  "title", "desc", "intro"};
  return std::ranges::find(kRead, key) != std::end(kRead);
}
bool IsOwn(std::string_view key) {
  return key == "id" || key.ends_with("ID") || key.ends_with("Id") || IsRead(key);
}

// Files of one kind.
class Checker {
 public:
  // `hasFields`: a table of fields says what may stand there. What is left are names for records of
  // the writer's own; whoever means one misses it.
  Checker(const Vocabulary& vocabulary, const Folder& target, Findings& findings,
          bool hasFields = false)
      : vocabulary_(vocabulary), target_(target), findings_(findings), hasFields_(hasFields) {}

  void Add(const std::string& file, const std::function<IsFree(const Value&)>& freeIn) {
    findings_.In(file);
    const Value data = base::ParseJson(target_.Read(file)->view());
    if (!findings_.isWritten() || !data.isRecord()) return;
    files_.push_back({file, data, freeIn(data)});
    Learn(data);
  }
  void Run() {
    for (const File& file : files_) {
      findings_.In(file.name);
      isFree_ = &file.isFree;
      Each(file.data, {});
    }
  }

 private:
  struct File {
    std::string name;
    Value data;
    IsFree isFree;
  };
  // What stands under a key.
  struct Habit {
    int names = 0, others = 0;
  };

  void Learn(const Value& node) {
    for (const auto& [key, value] : node.entries()) {
      ++said_[std::string(key)];
      if (value.isNothing() || value.same("")) continue;
      Habit& habit = habits_[std::string(key)];
      ++(value.isText() && IsName(value.text()) ? habit.names : habit.others);
    }
    for (const Value& item : node.items()) {
      if (item.isText()) ++said_[item.toText()];
      if (item.isContainer()) Learn(item);
    }
  }

  void Each(const Value& node, const Way& way) {
    const auto further = [&](std::string_view key) {
      Way longer = way;
      longer.emplace_back(key);
      return longer;
    };
    for (const auto& [key, value] : node.entries()) {
      Key(key, value, further(key));
      if (value.isContainer()) Each(value, further(key));
    }
    for (std::size_t i = 0; node.isList() && i < node.size(); ++i) {
      const Way here = further(std::to_string(i));
      node[i].isText() ? Text(node[i].text(), here) : Each(node[i], here);
    }
  }

  void Key(std::string_view key, const Value& value, const Way& way) {
    constexpr int kMany = 3;
    const Habit& habit = habits_[std::string(key)];
    const bool isOdd = !hasFields_ && habit.others == 1 && habit.names >= kMany;
    const bool isOwn = hasFields_ && value.isRecord();
    if (!isOwn && IsName(key) && !IsSomebody(key)) {
      Tell(way, fmt::format("nobody asks for \"{}\"", key));
    } else if (value.isText()) {
      if (!(*isFree_)(key)) Text(value.text(), way);
    } else if (isOdd && !value.isNothing()) {
      Tell(way, fmt::format("\"{}\" is a name everywhere else", key));
    }
  }

  void Text(std::string_view text, const Way& way) {
    if (!IsName(text)) return;
    if (text.starts_with("0x") || text.starts_with('#')) {
      if (!base::IsColour(text)) Tell(way, fmt::format("{} is no colour", text));
    } else if (text.starts_with("res/")) {
      if (!target_.Exists(text)) Tell(way, fmt::format("missing file: {}", text));
    } else if (!IsSomebody(text) && !target_.Exists(text)) {
      Tell(way, fmt::format("nobody is called {}", text));
    }
  }

  bool IsSomebody(std::string_view name) const {
    const auto said = said_.find(name);
    if (said != said_.end() && said->second > 1) return true;
    const bool isButton = hasFields_ && name.size() == 1;  // as steps of combos name them
    return isButton || vocabulary_.Knows(name) || vocabulary_.IsOfAScript(name);
  }
  void Tell(const Way& way, const std::string& slip) {
    if (!findings_.IsTold(way)) findings_.At(way, slip);
  }

  const Vocabulary& vocabulary_;
  const Folder& target_;
  Findings& findings_;
  const bool hasFields_;
  std::vector<File> files_;
  const IsFree* isFree_ = nullptr;
  std::map<std::string, Habit, std::less<>> habits_;
  std::map<std::string, int, std::less<>> said_;  // how often all these files say a word
};

// A screen asks for the items of its panel by their keys. On all others these are called by the
// panel's own actions, by scripts and by servers.
IsFree FreeOnPanel(const Value& panel) {
  constexpr const char* kDeeds[] = {"doAction", "selectAction", "refreshConfig", "aScriptConfig"};
  const bool isOwn = std::ranges::any_of(kDeeds, [&](const char* key) { return panel.has(key); });
  return [isOwn](std::string_view key) { return (isOwn && key == "key") || IsOwn(key); };
}

}  // namespace

void CheckWords(const Folder& target, const Vocabulary& vocabulary, Findings& findings) {
  Checker tables(vocabulary, target, findings), panels(vocabulary, target, findings),
      world(vocabulary, target, findings, true);
  for (const std::string& table : target.List("tables")) {
    if (table == "keywordNew.json") continue;  // what nobody may say
    const bool isRead = table == "language.json";
    tables.Add("tables/" + table, [&](const Value&) {
      return isRead ? IsFree([](std::string_view) { return true; }) : IsFree(IsRead);
    });
  }
  for (const std::string& file : FilesBelow(target, "res/")) {
    if (file.ends_with(".cfg")) panels.Add(file, FreeOnPanel);
    const bool isData = file.find('.') == file.npos || file.ends_with(".cft");
    if (isData && file.starts_with("res/world/"))
      world.Add(file, [](const Value&) { return IsOwn; });
  }
  for (Checker* kind : {&tables, &panels, &world}) kind->Run();
}

}  // namespace content
