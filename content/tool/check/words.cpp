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

enum class Kind {
  Tables,  // somebody else's server may read them, too, and more in them than the program
  Panels,
  World,  // tables of fields say what may stand there. What is left are names for records of the
          // writer's own; whoever means one misses it
};

// What a panel's action sends to a server, and how it calls another panel.
bool IsOthers(const Value& action, std::string_view key) {
  const std::string_view type = action["type"].text();
  return ((type == "cb" || type == "getPHP") && (key == "param" || key == "url")) ||
         (type == "createUI" && key == "moduleName");
}

// Files of one kind.
class Checker {
 public:
  Checker(Kind kind, const Vocabulary& vocabulary, const Folder& target, Findings& findings)
      : kind_(kind), vocabulary_(vocabulary), target_(target), findings_(findings) {}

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
      Each(file.data, {}, kind_ == Kind::Tables);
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
      const bool isScript = value.text().find("class ") != std::string_view::npos;
      for (const auto word : isScript ? WordsOf(value.text()) : std::vector<std::string_view>()) {
        ++said_[std::string(word)];
      }
    }
    for (const Value& item : node.items()) {
      if (item.isText()) ++said_[item.toText()];
      if (item.isContainer()) Learn(item);
    }
  }

  // `isOthers`: a word that nobody knows is theirs, unless it is nearly a known one.
  void Each(const Value& node, const Way& way, bool isOthers) {
    const auto further = [&](std::string_view key) {
      Way longer = way;
      longer.emplace_back(key);
      return longer;
    };
    for (const auto& [key, value] : node.entries()) {
      const bool isTheirs = isOthers || IsOthers(node, key);
      Key(key, value, further(key), isTheirs);
      if (value.isContainer()) Each(value, further(key), isTheirs);
    }
    for (std::size_t i = 0; node.isList() && i < node.size(); ++i) {
      const Way here = further(std::to_string(i));
      node[i].isText() ? Text(node[i].text(), here, isOthers) : Each(node[i], here, isOthers);
    }
  }

  void Key(std::string_view key, const Value& value, const Way& way, bool isOthers) {
    constexpr int kMany = 3;
    const Habit& habit = habits_[std::string(key)];
    const bool isOdd = kind_ == Kind::Panels && habit.others == 1 && habit.names >= kMany;
    const bool isOwn = kind_ == Kind::World && value.isRecord();
    if (!isOwn && IsName(key) && !IsSomebody(key, isOthers)) {
      Tell(way, fmt::format("nobody asks for \"{}\"", key));
    } else if (value.isText()) {
      const bool isFree = (*isFree_)(key) || (isOthers && !vocabulary_.Knows(key));
      if (!isFree) Text(value.text(), way, isOthers);
    } else if (isOdd && !value.isNothing()) {
      Tell(way, fmt::format("\"{}\" is a name everywhere else", key));
    }
  }

  void Text(std::string_view text, const Way& way, bool isOthers) {
    const bool isAddress = text.find("://") != text.npos;
    if (!IsName(text) || isAddress) return;
    if (text.starts_with("0x") || text.starts_with('#')) {
      if (!base::IsColour(text)) Tell(way, fmt::format("{} is no colour", text));
    } else if (text.starts_with("res/")) {
      if (!target_.Exists(text)) Tell(way, fmt::format("missing file: {}", text));
    } else if (!IsSomebody(text, isOthers && !std::isdigit(text.front())) &&
               !target_.Exists(text)) {
      Tell(way, fmt::format("nobody is called {}", text));
    }
  }

  bool IsSomebody(std::string_view name, bool isOthers) const {
    const auto said = said_.find(name);
    if (said != said_.end() && said->second > 1) return true;
    const bool isButton = kind_ == Kind::World && name.size() == 1;  // as steps of combos name them
    return isButton || vocabulary_.Knows(name) || vocabulary_.IsOfAScript(name) ||
           (isOthers && !IsMisspelt(name));
  }
  bool IsMisspelt(std::string_view name) const {
    const auto isMeant = [&](const auto& word) {
      return word.second > 1 && IsNearly(name, word.first);
    };
    return std::ranges::any_of(said_, isMeant) || vocabulary_.IsMisspelt(name);
  }
  void Tell(const Way& way, const std::string& slip) {
    if (!findings_.IsTold(way)) findings_.At(way, slip);
  }

  const Kind kind_;
  const Vocabulary& vocabulary_;
  const Folder& target_;
  Findings& findings_;
  std::vector<File> files_;
  const IsFree* isFree_ = nullptr;
  std::map<std::string, Habit, std::less<>> habits_;
  std::map<std::string, int, std::less<>> said_;  // how often all these files say a word
};

// A screen of the program asks for the items of its panel by their keys. On all others these are
// called by the panel's own actions, by scripts and by servers.
IsFree FreeOnPanel(const Value& panel, bool isScreen) {
  constexpr const char* kDeeds[] = {"doAction", "selectAction", "refreshConfig", "aScriptConfig"};
  const auto isThere = [&](const char* key) { return panel.has(key); };
  const bool isOwn = !isScreen || std::ranges::any_of(kDeeds, isThere);
  return [isOwn](std::string_view key) { return (isOwn && key == "key") || IsOwn(key); };
}

}  // namespace

void CheckWords(const Folder& target, const Vocabulary& vocabulary, Findings& findings) {
  Checker tables(Kind::Tables, vocabulary, target, findings),
      panels(Kind::Panels, vocabulary, target, findings),
      world(Kind::World, vocabulary, target, findings);
  for (const std::string& table : target.List("tables")) {
    if (table == "keywordNew.json") continue;  // what nobody may say
    const bool isRead = table == "language.json";
    tables.Add("tables/" + table, [&](const Value&) {
      return isRead ? IsFree([](std::string_view) { return true; }) : IsFree(IsRead);
    });
  }
  for (const std::string& file : FilesBelow(target, "res/")) {
    if (file.ends_with(".cfg")) {
      const std::size_t name = file.rfind('/') + 1;
      const bool isScreen =
          vocabulary.IsOfTheProgram(file.substr(name, file.find('.', name) - name));
      panels.Add(file, [&](const Value& panel) { return FreeOnPanel(panel, isScreen); });
    }
    const bool isData = file.find('.') == file.npos || file.ends_with(".cft");
    if (isData && file.starts_with("res/world/"))
      world.Add(file, [](const Value&) { return IsOwn; });
  }
  for (Checker* kind : {&tables, &panels, &world}) kind->Run();
}

}  // namespace content
