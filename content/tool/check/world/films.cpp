/*
 * Walks the folders of films below each level and below res/guide/, and checks every one whose
 * description has a list. Film::Check first goes through the listed files and keeps their names,
 * then reads the steps. Gather has to run over all steps before Step judges the first, because a
 * step may name a beginning or a figure that stands later in the list. Findings belong to the file
 * last given to In, so that call comes before the checks of each file.
 */
#include "content/tool/check/world/films.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <set>

#include "base/fields/field_check.h"
#include "base/text/text.h"
#include "writing/film.h"

namespace content {
namespace {

using base::Spot;
using base::Value;
using platform::storage::Folder;

constexpr std::string_view kSteps = "taskList.cft";
constexpr std::size_t kLongestLine = 30;  // more letters would not fit on the screen

// Whom a cut-scene finds on its stage; none where a script places them.
using Cast = std::optional<std::set<std::string>>;

// One cut-scene.
class Film {
 public:
  // The cast is a copy, since Gather adds to it: whoever enters in one film is still unknown in
  // the next one of the same level.
  Film(const Folder& folder, const Names& names, Findings& findings, Cast known)
      : folder_(folder), names_(names), findings_(findings), known_(std::move(known)) {}

  // `files`: what its description lists.
  void Check(const std::string& path, const Value& files) {
    for (std::size_t i = 0; i < files.size(); ++i) {
      const std::string url = files[i]["url"].toText();
      // Kept before the file is looked for, so a missing file is told once here and not again by
      // each step that uses its name.
      sources_.insert(files[i]["name"].toText());
      // A url without a slash lies in the film's own folder, any other counts from the root of the
      // target.
      if (folder_.Exists(url.find('/') == url.npos ? path + url : url)) continue;
      findings_.At({"list", std::to_string(i), "url"}, "there is no " + url);
    }
    const Value list = ReadTarget(folder_, path + std::string(kSteps))["list"];
    if (!list.isList()) return;
    findings_.In(path + std::string(kSteps));
    Gather(list);
    bool ends = false;
    for (std::size_t i = 0; i < list.size(); ++i) {
      Step(list[i], i);
      // The closing step may stand anywhere in the list; the order of the list is not the order of
      // play.
      ends = ends || list[i]["action"].text() == writing::CompleteFun::kTitle.name;
    }
    findings_.Want(ends, {"it never ends: there is no step \"completeFun\"", ""});
  }

 private:
  void Gather(const Value& list) {
    // Starts from a real id, as a start at 0 would stay the lowest among positive ids.
    first_ = list[0]["id"].toInt();
    for (const Value& step : list.items()) {
      first_ = std::min(first_, step["id"].toInt());
      beginnings_.insert({step["id"].toInt(), step["actionId"].toInt()});
      const std::string inserts = step["actionInsert"].textOr("");  // "FRAME,BRANCH;…"
      // "12,3;20,4" gives the branches 3 and 4. Without a comma, npos + 1 is 0 and the whole piece
      // is taken as the branch.
      for (const auto insert : base::Split(inserts, ";")) {
        beginnings_.insert(Value(insert.substr(insert.find(',') + 1)).toInt());
      }
      const bool comes = known_ && step["action"].text().starts_with("add");
      if (comes) known_->insert(step["roleID"].textOr(""));
    }
  }

  void Step(const Value& step, std::size_t number) {
    const std::vector<std::string> here = {"list", std::to_string(number)};
    const auto tell = [&](const char* key, const std::string& slip) {
      findings_.At({here[0], here[1], key}, slip);
    };
    const int before = step["idPrevType"].toInt();
    // Every step with the lowest id may begin by itself; all others must follow an id, an actionId
    // or an inserted branch.
    if (step["id"].toInt() != first_ && !beginnings_.contains(before)) {
      tell("idPrevType", fmt::format("it begins after {}, which is no step", before));
    }
    // Counts UTF-16 units: 30 pass, 31 are told.
    if (base::Utf16Length(step["msg"].text()) > kLongestLine) {
      tell("msg", fmt::format("a line has at most {} letters", kLongestLine));
    }
    base::FieldCheck check;
    check.tell = [&](const Spot& spot, const std::string& slip) {
      findings_.At(spot.path(), slip);
    };
    check.knows = [&](const base::Meaning& meaning, const std::string& name) {
      // Figures and sources belong to this film, so they are answered here; without a cast every
      // figure passes. The rest goes to the shared names, with no folder to complete a bare one.
      if (meaning.what == writing::kFigure.what) return !known_ || known_->contains(name);
      if (meaning.what == writing::kSource.what) return sources_.contains(name);
      return names_.Knows(meaning, name, "");
    };
    // A Spot points to the one above it, so both must live until Record returns. They make its
    // paths begin with "list" and the number, as those of `tell` do.
    const Spot top, list{&top, "list"};
    check.Record(writing::StepTable(), step, {&list, "", number});
  }

  const Folder& folder_;
  const Names& names_;
  Findings& findings_;
  Cast known_;
  std::set<std::string> sources_;  // the names of its files
  std::set<int> beginnings_;       // steps, and the branches that some of them begin
  int first_ = 0;
};

void FilmsBelow(const Folder& folder, const std::string& path, const char* description,
                const Cast& known, const Names& names, Findings& findings) {
  for (const std::string& name : folder.List(path)) {
    if (!name.ends_with('/')) continue;
    findings.In(path + name + description);
    const Value files = ReadTarget(folder, path + name + description)["list"];
    if (files.isList()) Film(folder, names, findings, known).Check(path + name, files);
  }
}

}  // namespace

void CheckFilms(const Folder& target, const Names& names, Findings& findings) {
  const std::string levels = "res/world/gamelevel/";
  for (const std::string& level : target.List(levels)) {
    const Value data = ReadLevel(target, levels + level);
    std::set<std::string> placed;
    for (const Value& monster : data["gameLevel"]["monster"].items()) {
      placed.insert(monster["id"].toText());
    }
    // A level that cannot be read leaves the cast open and every figure passes; one without
    // monsters has an empty cast, which knows only those whom the film adds.
    const Cast known = data.isRecord() ? Cast(placed) : Cast();
    FilmsBelow(target, levels + level, "data", known, names, findings);
  }
  // The cast is there but empty, unlike Cast(), which would let every figure pass.
  FilmsBelow(target, "res/guide/", "source.cft", Cast(std::in_place), names, findings);
}

}  // namespace content
