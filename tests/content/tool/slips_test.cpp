// The project's own content, with slips of the pen drawn by chance over all that can be written.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <regex>

#include "base/codec/json.h"
#include "base/fields/field_check.h"
#include "base/numbers/random.h"
#include "content/tool/build.h"
#include "content/tool/check/check.h"
#include "content/tool/sources/places.h"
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
  const Field* field = nullptr;
};

class Slips : public testing::Test {
 protected:
  Slips() {
    std::filesystem::copy("content/src", sources.place(), std::filesystem::copy_options::recursive);
    content::Build(sources.place(), target.place());
  }

  // All fields of a finished file that stand in its own source, by their tables.
  void Gather(const std::string& file, const std::string& source, const FieldTable& table,
              const Value& record) {
    base::FieldCheck visit;
    visit.tell = [](const base::Spot&, const std::string&) {};
    visit.look = [&](const FieldTable& family, const FieldTable* kind, const Value& found,
                     const base::Spot& spot) {
      for (const FieldTable* each : {&family, kind}) {
        if (!each) continue;
        for (const Field& field : each->fields) {
          if (found[field.name].isNothing()) continue;
          const std::string place = places.Find(source, base::Spot{&spot, field.name}.path());
          const std::size_t colon = place.rfind(':');
          if (!place.starts_with(source + ":")) continue;
          written[kind ? kind : &family].push_back(
              {source, int(base::ParseInt(place.substr(colon + 1))), &field});
        }
      }
    };
    visit.Record(table, record);
    (void)file;
  }
  void GatherAll() {
    const auto read = [&](const std::string& file) {
      const auto bytes = target.Read("res/world/" + file);
      return base::ParseJson(bytes ? bytes->view() : "");
    };
    const auto each = [&](const std::string& folder, const std::string& name, const FieldTable& table) {
      for (const std::string& inner : target.List("res/world/" + folder)) {
        const std::string file = folder + inner + name;
        const Value data = read(file);
        if (data.isRecord()) Gather(file, "world/" + file + ".json", table, data);
      }
    };
    each("gamelevel/", "data", TableOf<writing::Level>());
    each("role/", "data", TableOf<writing::Role>());
  }

  // Spoils the field in its line; false when this cannot be done there.
  static bool Spoil(std::string& text, const Written& at, base::Random& random) {
    std::size_t begin = 0;
    for (int line = 1; line < at.line; ++line) begin = text.find('\n', begin) + 1;
    const std::size_t end = text.find('\n', begin);
    const std::string line = text.substr(begin, end - begin), key(at.field->name);
    const std::regex pattern("\"" + key + R"("(\s*:\s*)("[^"]*"|-?[0-9.]+|true|false)(,\s*)?)");
    std::smatch found;
    if (!std::regex_search(line, found, pattern)) return false;
    const Form::Kind kind = at.field->form->kind;
    std::string wrong;
    switch (random.below(4)) {
      case 0:  // misspelt
        wrong = "\"" + key + "x\"" + found[1].str() + found[2].str() + found[3].str();
        break;
      case 1:  // a kind that cannot be read
        if (kind == Form::Anything) return false;
        wrong = "\"" + key + "\"" + found[1].str() + (kind == Form::Text ? "[]" : "\"much\"") + found[3].str();
        break;
      case 2:  // a name that nobody has
        if (at.field->meaning.words.empty()) return false;
        wrong = "\"" + key + "\"" + found[1].str() + "\"nobody\"" + found[3].str();
        break;
      default:  // left out where it is needed
        if (!at.field->meaning.isNeeded || found[3].str().empty()) return false;
    }
    text.replace(begin, end - begin, found.prefix().str() + wrong + found.suffix().str());
    return true;
  }

  Temporary folder;
  Folder sources{folder.path("sources")}, target{folder.path("target")};
  content::Places places{sources, target};
  std::map<const FieldTable*, std::vector<Written>> written;
};

TEST_F(Slips, AreToldWithFileAndLine) {
  EXPECT_EQ(content::Check(sources.place(), target.place()), std::vector<std::string>());

  constexpr int kSlips = 100, kLeast = 95;
  GatherAll();
  std::vector<const std::vector<Written>*> tables;
  for (const auto& [table, fields] : written) tables.push_back(&fields);
  base::Random random(7);
  int told = 0;
  std::string missed;
  for (int made = 0; made < kSlips;) {
    const auto& fields = *tables[random.below(int(tables.size()))];
    const Written& at = fields[random.below(int(fields.size()))];
    const std::string right(sources.Read(at.file)->view());
    std::string wrong = right;
    if (!Spoil(wrong, at, random)) continue;
    ++made;
    sources.Write(at.file, wrong);
    std::vector<std::string> lines;
    try {
      content::Build(sources.place(), target.place());
      lines = content::Check(sources.place(), target.place());
    } catch (const std::exception& slip) {
      lines = {slip.what()};
    }
    const std::string place = fmt::format("{}:{}:", at.file, at.line);
    const bool isTold = std::ranges::any_of(
        lines, [&](const std::string& line) { return line.find(place) != line.npos; });
    told += isTold;
    if (!isTold) missed += fmt::format("{} {}\n", place, at.field->name);
    sources.Write(at.file, right);
  }
  EXPECT_GE(told, kLeast) << missed;
}

}  // namespace
