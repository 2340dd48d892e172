#include "content/tool/print_fields.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "base/fields/field_check.h"
#include "writing/character.h"
#include "writing/film.h"
#include "writing/level/level.h"
#include "writing/role/role.h"
#include "writing/rules.h"

namespace content {
namespace {

using base::Field;
using base::FieldTable;
using base::Form;
using base::TableOf;

class Printer {
 public:
  explicit Printer(const std::vector<std::string>& names) : names_(names) {}

  // A thing, and then what its fields are made of.
  void Thing(const FieldTable& table, const FieldTable* family = nullptr) {
    if (!known_.insert(&table).second) return;
    if (IsWanted(table)) Lines(table, family);
    for (const Field& field : table.fields) Follow(*field.form);
    for (const FieldTable* kind : table.kinds) Thing(*kind, &table);
  }
  std::string text() const {
    return (namesSomebody_ ? std::string(writing::kSomebody) + "\n\n" : "") + text_;
  }

 private:
  bool IsWanted(const FieldTable& table) const {
    const auto isIt = [&](const std::string& name) {
      return table.title.name == name || table.title.name.ends_with(" " + name);
    };
    return names_.empty() || std::ranges::any_of(names_, isIt);
  }
  void Follow(const Form& form) {
    if (form.record) Thing(form.record());
    if (form.each) Follow(*form.each);
  }

  void Lines(const FieldTable& table, const FieldTable* family) {
    const std::string of = family ? fmt::format(" ({} \"{}\")", family->key, table.title.name) : "";
    text_ += fmt::format("{}{}: {}\n", table.title.name, of, table.title.about);
    for (const Field& field : table.fields) Line(field);
    if (!table.key.empty()) {
      std::vector<std::string_view> kinds;
      for (const FieldTable* kind : table.kinds) kinds.push_back(kind->title.name);
      text_ += fmt::format("  {} is one of: {}\n", table.key, fmt::join(kinds, ", "));
    }
    if (table.isOpen) text_ += "  … and others of its kind\n";
    text_ += "\n";
  }
  void Line(const Field& field) {
    std::string about = std::string(field.meaning.what);
    namesSomebody_ |= about == writing::kWho.what || about == writing::kPlacement.what;
    if (!field.meaning.words.empty()) {
      about += fmt::format(": {}", fmt::join(field.meaning.words, " "));
    }
    const std::string usual = field.usual.toText();
    const bool hasUsual =
        !field.usual.isNothing() && usual != "NaN" && usual != "0" && usual != "false";
    if (field.meaning.isNeeded) about += about.empty() ? "needed" : "; needed";
    if (hasUsual) about += fmt::format("{}usually {}", about.empty() ? "" : "; ", usual);
    const std::string name = field.form->kind == Form::Numbered
                                 ? fmt::format("{0}Num, {0}0, {0}1…", field.name)
                                 : std::string(field.name);
    text_ += fmt::format("  {:<20} {:<22} {}", name, FormOf(*field.form), about);
    text_.resize(text_.find_last_not_of(' ') + 1);
    text_ += "\n";
  }
  // "a list of placement", "a number".
  static std::string FormOf(const Form& form) {
    if (form.kind == Form::Record) return std::string(form.record().title.name);
    if (!form.each) return std::string(base::NameOf(form.kind));
    const std::string each = FormOf(*form.each);
    return form.kind == Form::Numbered ? each
           : form.kind == Form::Named  ? "by name: " + each
                                       : "a list: " + each;
  }

  const std::vector<std::string>& names_;
  std::set<const FieldTable*> known_;
  std::string text_;
  bool namesSomebody_ = false;
};

}  // namespace

std::string PrintFields(const std::vector<std::string>& names) {
  Printer printer(names);
  for (const FieldTable* table :
       {&TableOf<writing::Level>(), &TableOf<writing::Role>(), &TableOf<writing::CharacterGroup>(),
        &TableOf<writing::Skill>(), &TableOf<writing::BufferRecord>(), &writing::StepTable()}) {
    printer.Thing(*table);
  }
  return printer.text();
}

}  // namespace content
