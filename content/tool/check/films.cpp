#include "content/tool/check/films.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <set>

#include "base/codec/json.h"
#include "base/text/text.h"
#include "protocol/fight_names.h"

namespace content {
namespace {

using base::Value;
using platform::storage::Folder;

constexpr std::string_view kSteps = "taskList.cft";
constexpr std::size_t kLongestLine = 30;  // more letters would not fit on the screen

// Whom a cut-scene finds on its stage; none where a script places them.
using Cast = std::optional<std::set<std::string>>;

// One cut-scene.
class Film {
 public:
  Film(const Folder& folder, Findings& findings, Cast known)
      : folder_(folder), findings_(findings), known_(std::move(known)) {}

  // `files`: what its description lists.
  void Check(const std::string& path, const Value& files) {
    for (const Value& file : files.items()) {
      const std::string url = file["url"].toText();
      findings_.Want(folder_.Exists(url.find('/') == url.npos ? path + url : url),
                     {"there is no " + url, url, "url"});
    }
    const auto steps = folder_.Read(path + std::string(kSteps));
    if (!steps) return;
    findings_.In(path + std::string(kSteps));
    list_ = base::ParseJson(steps->view())["list"];
    int first = list_[0]["id"].toInt();
    std::set<int> beginnings;  // steps, and the branches that some of them begin
    for (const Value& step : list_.items()) {
      first = std::min(first, step["id"].toInt());
      beginnings.insert({step["id"].toInt(), step["actionId"].toInt()});
      const std::string inserts = step["actionInsert"].textOr("");  // "FRAME,BRANCH;…"
      for (const auto insert : base::Split(inserts, ";")) {
        beginnings.insert(Value(insert.substr(insert.find(',') + 1)).toInt());
      }
      const bool comes = known_ && step["action"].text().starts_with("add");
      if (comes) known_->insert(step["roleID"].textOr(""));
    }
    bool ends = false;
    for (at_ = 0; at_ < list_.size(); ++at_) {
      const Value& step = list_[at_];
      const int id = step["id"].toInt(), before = step["idPrevType"].toInt();
      ends = ends || step["action"].text() == "completeFun";
      Want(id == first || beginnings.contains(before),
           fmt::format("begins after {}, which is no step", before));
      Step(step);
    }
    findings_.Want(ends, {"it never ends: there is no step \"completeFun\"", ""});
  }

 private:
  void Want(bool isRight, const std::string& wrong) {
    if (isRight) return;
    const std::string text = fmt::format("step {} {}", list_[at_]["id"].toInt(), wrong);
    findings_.Want(false, {text, "action", "", at_});
  }

  void Step(const Value& step) {
    const std::string action = step["action"].textOr("");
    const auto& actions = protocol::kFilmActions;
    Want(std::find(std::begin(actions), std::end(actions), action) != std::end(actions),
         fmt::format("does \"{}\", which nobody knows", action));
    if (const Value& role = step["roleID"]; !role.isNothing()) {
      Want(!known_ || known_->contains(role.toText()),
           fmt::format("is about {}, who is not there", role.toText()));
    }
    if (const Value& source = step["sourceName"]; !source.isNothing()) {
      const char* kind = action == "addGedouAddScene" ? "scene" : "role";
      const std::string file = fmt::format("res/world/{}/{}/data", kind, source.toText());
      Want(folder_.Exists(file),
           fmt::format("wants the {} {}, which is not there", kind, source.toText()));
    }
    if (const Value& effect = step["className"]; !effect.isNothing()) {
      Want(folder_.Exists("res/world/Particle/" + effect.toText() + "/particle.zip"),
           fmt::format("wants the particles {}, which are not there", effect.toText()));
    }
    Want(base::Utf16Length(step["msg"].text()) <= kLongestLine,
         fmt::format("has a line of more than {} letters", kLongestLine));
  }

  const Folder& folder_;
  Findings& findings_;
  Cast known_;
  Value list_;
  std::size_t at_ = 0;
};

void FilmsBelow(const Folder& folder, const std::string& path, const char* description,
                const Cast& known, Findings& findings) {
  for (const std::string& name : folder.List(path)) {
    if (!name.ends_with('/')) continue;
    findings.In(path + name + description);
    const auto data = folder.Read(path + name + description);
    const Value files = base::ParseJson(data ? data->view() : "")["list"];
    if (files.isList()) Film(folder, findings, known).Check(path + name, files);
  }
}

}  // namespace

void CheckFilms(const Folder& target, Findings& findings) {
  const std::string levels = "res/world/gamelevel/";
  for (const std::string& level : target.List(levels)) {
    const auto bytes = target.Read(levels + level + "data");
    const Value data = base::ParseJson(bytes ? bytes->view() : "");
    std::set<std::string> placed;
    for (const Value& monster : data["gameLevel"]["monster"].items()) {
      placed.insert(monster["id"].toText());
    }
    FilmsBelow(target, levels + level, "data", data.isRecord() ? Cast(placed) : Cast(), findings);
  }
  FilmsBelow(target, "res/guide/", "source.cft", Cast(std::in_place), findings);
}

}  // namespace content
