// The project's own content, with slips of the pen drawn by chance over all that can be written.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <map>
#include <regex>
#include <set>

#include "base/codec/json.h"
#include "base/fields/field_check.h"
#include "base/numbers/random.h"
#include "content/tool/build.h"
#include "content/tool/check/check.h"
#include "content/tool/sources/places.h"
#include "content/tool/target.h"
#include "tests/support/temporary.h"
#include "writing/character.h"
#include "writing/film.h"
#include "writing/level/level.h"
#include "writing/role/role.h"
#include "writing/rules.h"

namespace {

using base::Field;
using base::FieldTable;
using base::Form;
using base::TableOf;
using base::Value;
using platform::storage::Folder;

// A field that somebody has written, and where.
struct Written {
  std::string file;
  int line = 0;
  // Stays null for slips made letter by letter, so such an entry must not be given to Spoil, which
  // reads the field.
  const Field* field = nullptr;
  std::string name = {};
};

// What must have that name.
const std::set<std::string_view> kNames = {
    writing::kWho.what,       writing::kPlacement.what, writing::kClass.what,
    writing::kWave.what,      writing::kLine.what,      writing::kArea.what,
    writing::kStill.what,     writing::kCondition.what, writing::kFilm.what,
    writing::kScene.what,     writing::kRole.what,      writing::kRoleAction.what,
    writing::kOwnAction.what, writing::kCharacter.what, writing::kParticle.what,
    writing::kModel.what,     writing::kSound.what,     writing::kMusic.what,
    writing::kFilter.what,    writing::kOverlay.what,   writing::kBuffer.what,
    writing::kSkill.what,     writing::kFigure.what,    writing::kSource.what};

// Works on a copy of the content in a temporary folder, so slips do not touch the real files. The
// path copied from is relative, which means that the test has to run in the root of the project.
// Gathering notes which fields can be spoiled and where; ExpectTold then writes slips in groups,
// has them built and checked, and puts the right text back.
class Slips : public testing::Test {
 protected:
  Slips() {
    std::filesystem::create_directories(sources.place());
    std::filesystem::copy("content/src", sources.place(), std::filesystem::copy_options::recursive);
    for (const char* program : {"src", "localserver"}) {
      // The target of the link has to be absolute, as a relative one would be looked up from the
      // temporary folder.
      std::filesystem::create_directory_symlink(std::filesystem::absolute(program),
                                                folder.path(program));
    }
    // Gathering reads finished files, so one build must have succeeded before any test starts.
    content::Build(sources.place(), target.place());
  }

  // All fields of a finished file that stand in its own source, by their tables.
  void Gather(const std::string& file, const FieldTable& table, const Value& record,
              const base::Spot& top = {}) {
    const std::string source = "world/" + file + ".json";
    base::FieldCheck visit;
    // The check serves only to walk through the record here; what it would complain of is dropped.
    visit.tell = [](const base::Spot&, const std::string&) {};
    visit.look = [&](const FieldTable& family, const FieldTable* kind, const Value& found,
                     const base::Spot& spot) {
      for (const FieldTable* each : {&family, kind}) {
        for (const Field& field : each ? each->fields : std::vector<Field>()) {
          // A field that the record leaves out has no text that could be spoiled.
          if (found[field.name].isNothing()) continue;
          const std::string place = places.Find(source, base::Spot{&spot, field.name}.path());
          // A finished file can also hold values whose place is in another source or unknown. Only
          // places of the form "world/role/x.json:12" within its own source are kept, and the part
          // after the colon is the line.
          if (!place.starts_with(source + ":")) continue;
          const int line = int(base::ParseInt(place.substr(source.size() + 1)));
          // The loop may run over a temporary copy of the fields, so the pointer is looked up in
          // the table itself; the address of the loop's own field would not outlast the loop.
          written[kind ? kind : &family].push_back(
              {source, line, each->Find(field.name), std::string(field.name)});
        }
      }
    };
    visit.Record(table, record, top);
  }
  void GatherAll() {
    const auto read = [&](const std::string& file) {
      const auto bytes = target.Read("res/world/" + file);
      // A file that is not there is read as empty text, so a listed name without one adds no
      // fields.
      return base::ParseJson(bytes ? bytes->view() : "");
    };
    for (const std::string& level : target.List("res/world/gamelevel")) {
      // Paths are joined without a slash of their own and rely on listed folder names ending with
      // one.
      const std::string folder = "gamelevel/" + level;
      Gather(folder + "data", TableOf<writing::Level>(), read(folder + "data"));
      for (const std::string& film : target.List("res/world/" + folder)) {
        const std::string file = folder + film + "taskList.cft";
        const Value steps = read(file)["list"];
        // Spots are linked by pointers to their parents, so both must live until Gather returns.
        // Together with the index they give the path of one step within the list.
        const base::Spot top, list{&top, "list"};
        for (std::size_t i = 0; i < steps.size(); ++i) {
          Gather(file, writing::StepTable(), steps[i], {&list, "", i});
        }
      }
    }
    for (const std::string& role : target.List("res/world/role")) {
      const std::string file = "role/" + role + "data";
      Gather(file, TableOf<writing::Role>(), read(file));
    }
    // These files hold many records under names of their own, and each is gathered as a record at
    // that name.
    const std::pair<const char*, const FieldTable&> kShared[] = {
        {"config/monsterChar", TableOf<writing::CharacterGroup>()},
        {"config/skill", TableOf<writing::Skill>()}};
    for (const auto& [file, table] : kShared) {
      const Value entries = read(file);
      const base::Spot top;
      for (const auto& [name, entry] : entries.entries()) Gather(file, table, entry, {&top, name});
    }
  }

  // Spoils the field in its line; false when this cannot be done there.
  static bool Spoil(std::string& text, const Written& at, base::Random& random) {
    std::size_t begin = 0;
    for (int line = 1; line < at.line; ++line) begin = text.find('\n', begin) + 1;
    const std::size_t end = text.find('\n', begin);
    const std::string line = text.substr(begin, end - begin), key(at.field->name);
    // Matches the key, the colon with its blanks, a plain value and a comma if there is one.
    // Lists, records and values that begin on the next line do not match, so such fields are given
    // up and another draw is made.
    const std::regex pattern("\"" + key + R"("(\s*:\s*)("[^"]*"|-?[0-9.]+|true|false)(,\s*)?)");
    std::smatch found;
    if (!std::regex_search(line, found, pattern)) return false;
    const Form::Kind kind = at.field->form->kind;
    std::string wrong;
    // Each case builds what replaces the match: "hp": 5, may become "hpx": 5, or "hp": "much", and
    // so on. Blanks and comma are kept, so the text remains well-formed JSON and the slip lies in
    // its meaning.
    switch (random.below(4)) {
      case 0:  // misspelt
        wrong = "\"" + key + "x\"" + found[1].str() + found[2].str() + found[3].str();
        break;
      case 1:  // a kind that cannot be read
        // Where anything may stand, no kind of value would be wrong.
        if (kind == Form::Anything) return false;
        wrong = "\"" + key + "\"" + found[1].str() + (kind == Form::Text ? "[]" : "\"much\"") +
                found[3].str();
        break;
      // An unknown name is a slip only where the words are fixed or the name must be found
      // elsewhere; free text may say "nobody".
      case 2:  // a name that nobody has
        if (at.field->meaning.words.empty() && !kNames.contains(at.field->meaning.what))
          return false;
        wrong = "\"" + key + "\"" + found[1].str() + "\"nobody\"" + found[3].str();
        break;
      default:  // left out where it is needed
        // The replacement stays empty here. A comma must follow, because removing the last field
        // would leave the comma before it dangling and spoil the whole file instead.
        if (!at.field->meaning.isNeeded || found[3].str().empty()) return false;
    }
    // Only this line is exchanged and no line break is added or removed, so the noted line number
    // stays right.
    text.replace(begin, end - begin, found.prefix().str() + wrong + found.suffix().str());
    return true;
  }

  // All that building and checking tell. A build ends with the first slip that it meets: then the
  // others are looked for without it.
  std::string Told(const std::map<std::string, std::pair<Written, std::string>>& slips) {
    std::string all;
    // Each failed build should name a file with a slip, which is then put right, so there is one
    // try for every slip and one more for the build that succeeds.
    for (std::size_t tries = 0; tries <= slips.size(); ++tries) try {
        content::Build(sources.place(), target.place());
        break;
      } catch (const std::exception& slip) {
        all += std::string(slip.what()) + "\n";
        for (const auto& [file, one] : slips) {
          // Everything told so far is searched, not just the newest message; writing the right
          // text a second time changes nothing.
          if (all.find(file) != all.npos) sources.Write(file, one.second);
        }
      }
    // The check sees the slips that did not stop a build; those already put right are in the text
    // from before.
    for (const std::string& line : content::Check(sources.place(), target.place()))
      all += line + "\n";
    return all;
  }

  // A file with one slip, and where that stands; none when it cannot be done there.
  using Drawn = std::optional<std::pair<Written, std::string>>;
  // `least` leaves room for chance: who adds a stage or a panel draws other slips than we.
  void ExpectTold(int least, int atOnce, const std::function<Drawn()>& draw) {
    constexpr int kSlips = 100;
    int told = 0;
    std::string missed;
    // Slips are made in groups because every round needs at least one build and a check: with 20
    // at once, 100 slips take five rounds.
    for (int made = 0; made < kSlips; made += atOnce) {
      std::map<std::string, std::pair<Written, std::string>> slips;  // by file, with the right text
      // A file takes one slip per round, so a reported line can be matched to it without doubt.
      // The loop goes on until enough different files are hit, so draw must be able to reach at
      // least that many.
      while (int(slips.size()) < atOnce) {
        const Drawn slip = draw();
        if (!slip || slips.contains(slip->first.file)) continue;
        const auto& [at, wrong] = *slip;
        // The right text has to be read before the slip is written, as it is the only copy from
        // which the file is restored.
        slips[at.file] = {at, std::string(sources.Read(at.file)->view())};
        sources.Write(at.file, wrong);
      }
      const std::string lines = Told(slips);
      for (const auto& [file, slip] : slips) {
        const std::string place = fmt::format("{}:{}:", file, slip.first.line);
        const bool isTold = lines.find(place) != lines.npos;
        told += isTold;
        if (!isTold) missed += fmt::format("{} {}\n", place, slip.first.name);
        // Restored in any case, since a slip that did not stop the build is still in the file; the
        // next round must start from right sources.
        sources.Write(file, slip.second);
      }
    }
    EXPECT_GE(told, least) << missed;
  }

  // Members are made in this order and destroyed in reverse: the folder has to exist before the
  // paths inside it, and both of those before the places that are built from them.
  Temporary folder;
  Folder sources{folder.path("content/src")}, target{folder.path("target")};
  base::Random random{7};
  content::Places places{sources, target};
  // Fields are kept under the table of their kind, or of the family where there is no kind, so
  // that a draw can choose the table first.
  std::map<const FieldTable*, std::vector<Written>> written;
};

TEST_F(Slips, AreToldWithFileAndLine) {
  // Untouched content must give no message, or a complaint that is there anyway could pass for a
  // slip being told.
  EXPECT_EQ(content::Check(sources.place(), target.place()), std::vector<std::string>());

  GatherAll();
  std::vector<const std::vector<Written>*> tables;
  for (const auto& [table, fields] : written) tables.push_back(&fields);
  ExpectTold(93, 20, [&]() -> Drawn {
    // The table is drawn first and then a field in it, so tables with few entries are tried as
    // often as those that fill many files.
    const auto& fields = *tables[random.below(int(tables.size()))];
    const Written& at = fields[random.below(int(fields.size()))];
    std::string text(sources.Read(at.file)->view());
    if (!Spoil(text, at, random)) return {};
    return {{at, text}};
  });
}

// Panels and tables have no such fields: there one letter of a key or of a name is another one.
// What only a server of others knows is no slip.
TEST_F(Slips, AreToldLetterByLetter) {
  const std::map<std::string, const char*> own = {
      {"tables/lottery.json",
       R"({"row0": {"prize": "prop1", "weight": 20, "rarity": "epic"}, "row1": {"prize": "prop2"}})"},
      {"files/res/cfg/poster.cfg", R"({"childConfig": [{"type": "draw", "key": "headline"}]})"},
      {"files/res/cfg/fair.cfg", R"({"childConfig": [{"type": "draw", "key": "wish", "event": 1},
          {"type": "aScript", "config": [
            {"type": "regist", "className": "Carousel", "codeStr": "class Carousel { var turns = 0; }"}]}],
        "doAction": {"wish": [
          {"type": "cb", "cbType": 5422, "param": {"atype": "lanternFestival", "stall": 3}},
          {"type": "getPHP", "url": "wishes.php", "param": {"pilgrim": 1}},
          {"type": "runWeb", "url": "https://example.org/fair"},
          {"type": "createUI", "moduleName": "fairground", "url": "res/cfg/help.cfg"}]}})"}};
  for (const auto& [file, text] : own) sources.Write(file, text);
  // These additions are right as they stand, including a callback and a page that only a foreign
  // server would know, so neither build nor check may say anything.
  EXPECT_EQ(Told({}), "");
  // Removed before the files are listed, so that slips are drawn over the project's own content
  // alone.
  for (const auto& [file, text] : own) sources.Remove(file);

  std::vector<std::string> files;
  for (const std::string& file : content::FilesBelow(sources, "")) {
    const bool isPanel = file.starts_with("files/") && file.ends_with(".cfg");
    if (isPanel || file.starts_with("tables/")) files.push_back(file);
  }
  std::erase(files, "tables/keywordNew.json");  // any word may be forbidden
  // Takes quoted words of letters, digits and underscores; a text with blanks, dots or slashes
  // does not match and is left alone.
  static const std::regex kName(R"re("(\w+)")re");
  ExpectTold(85, 20, [&]() -> Drawn {
    const std::string& file = files[random.below(int(files.size()))];
    std::string text(sources.Read(file)->view());
    // The matches point into the text, so it must not be exchanged while they are in use; the
    // single letter is changed only at the very end.
    const std::vector<std::smatch> names(std::sregex_iterator(text.begin(), text.end(), kName), {});
    if (names.empty()) return {};
    const std::smatch& name = names[random.below(int(names.size()))];
    const std::ptrdiff_t at = name.position(1) + random.below(int(name.length(1)));
    const int line = 1 + int(std::count(text.begin(), text.begin() + at, '\n'));
    // The name is copied before the letter changes, so a missed slip is listed by its right name.
    const Written written{.file = file, .line = line, .name = name[1]};
    const char letter = char('a' + random.below(26));
    // The letter drawn is the one already there, so nothing would be wrong; another draw is made.
    if (text[at] == letter) return {};
    text[at] = letter;
    return {{written, text}};
  });
}

}  // namespace
