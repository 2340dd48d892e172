/*
 * Walks through data beside its tables and tells every mismatch it meets instead of stopping at
 * the first. Record settles which table applies, Fields hands each known value to Any, and Any
 * checks its shape and goes down into records and lists until Name checks a single name. Each step
 * down makes a Spot on the stack that points to the one above, so a slip can say where it stands.
 * `tell` must be set before a check, while `knows` and `look` may stay empty.
 */
#include "base/fields/field_check.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <cmath>

namespace base {
namespace {

// Whether the game can make something of it.
bool Fits(Form::Kind kind, const Value& value) {
  const bool isPlain = value.isNumber() || value.kind() == Kind::Bool;
  switch (kind) {
    case Form::Anything:
      return true;
    case Form::Number:
      // The text "12" passes as a number; an empty text or one that does not convert is refused.
      return isPlain || (value.isText() && !value.text().empty() && !std::isnan(value.toNumber()));
    case Form::Truth:
      return isPlain;  // the text "false" would be a yes
    case Form::Text:
      return isPlain || value.isText();
    case Form::Colour:
      return value.isNumber() || IsColour(value.text());
    case Form::Record:
    case Form::Named:
      return value.isRecord();
    case Form::List:
      return value.isList();
    case Form::Numbered:
      return !value.isList();  // one of them, or how many there are
  }
  return true;
}

}  // namespace

bool IsColour(std::string_view text) {
  const auto isDigit = [](char c) { return std::isxdigit(static_cast<unsigned char>(c)) != 0; };
  // Without a prefix `begin` is the whole length, so the test below fails, as it does for a bare
  // "#": at least one digit must follow.
  const std::size_t begin = text.starts_with('#') ? 1 : text.starts_with("0x") ? 2 : text.size();
  return begin < text.size() && std::ranges::all_of(text.substr(begin), isDigit);
}

std::string_view NameOf(Form::Kind kind) {
  // Indexed by the kind, so the texts must keep the order of Form::Kind.
  constexpr std::string_view kNames[] = {"anything", "a number", "yes or no", "a text",  "a colour",
                                         "a record", "a list",   "a record",  "a record"};
  return kNames[kind];
}

std::vector<std::string> Spot::path() const {
  std::vector<std::string> way;
  // Stops at the spot that stands in nothing, so the top adds no step. Key "monster", then element
  // 3, then key "x" are gathered from the inside out and turned round to monster, 3, x.
  for (const Spot* at = this; at->in; at = at->in) {
    way.push_back(at->key.empty() ? std::to_string(at->index) : std::string(at->key));
  }
  std::ranges::reverse(way);
  return way;
}

std::string Spot::text() const { return fmt::format("{}", fmt::join(path(), ".")); }

std::vector<std::string> SlipsOf(const FieldTable& table, const Value& record) {
  std::vector<std::string> slips;
  // `knows` stays unset, so only names with a fixed list of words can be found wrong here.
  FieldCheck check;
  check.tell = [&](const Spot& spot, const std::string& slip) {
    slips.push_back(spot.text() + ": " + slip);
  };
  check.Record(table, record);
  return slips;
}

void FieldCheck::Record(const FieldTable& table, const Value& record, const Spot& spot) const {
  const FieldTable* kind = nullptr;
  if (!table.key.empty()) {
    const std::string_view name = record[table.key].text();
    kind = table.KindOf(name);
    // Without a kind nobody can say which fields belong here. Only keys that neither the family's
    // table nor one of its kinds has are told, and the values are left unchecked.
    if (!kind) {
      tell({&spot, table.key}, name.empty()
                                   ? fmt::format("{} needs \"{}\"", table.title.name, table.key)
                                   : fmt::format("there is no {} {}", table.title.name, name));
      const auto isOfSome = [&](std::string_view key) {
        return std::ranges::any_of(table.kinds, [&](const auto* one) { return one->Find(key); });
      };
      for (const auto& [key, value] : record.entries()) {
        if (table.Find(key) || isOfSome(key)) continue;
        tell({&spot, key}, fmt::format("{} has no \"{}\"", table.title.name, key));
      }
      return;
    }
  }
  Fields(table, kind, record, spot);
  Needed(table, record, spot);
  // In a family both tables may need fields, so both are asked.
  if (kind) Needed(*kind, record, spot);
  if (look) look(table, kind, record, spot);
}

void FieldCheck::Fields(const FieldTable& table, const FieldTable* kind, const Value& record,
                        const Spot& spot) const {
  for (const auto& [key, value] : record.entries()) {
    // The kind's own field comes before the family's field of the same name.
    const Field* field = kind ? kind->Find(key) : nullptr;
    if (!field) field = table.Find(key);
    const Spot at{&spot, key};
    // In a family the kind alone decides whether unknown keys are allowed.
    if (!field && !(kind ? *kind : table).isOpen) {
      tell(at, fmt::format("{} has no \"{}\"", (kind ? *kind : table).title.name, key));
    } else if (field && !value.isNothing()) {
      Any(*field->form, value, field->meaning, at);
    }
  }
}

void FieldCheck::Needed(const FieldTable& table, const Value& record, const Spot& spot) const {
  for (const Field& field : table.fields) {
    // A numbered field is there when its count is: "skill" is looked for as "skillNum".
    const std::string counted = std::string(field.name) + "Num";
    const bool isNumbered = field.form->kind == Form::Numbered;
    if (!field.meaning.isNeeded || !record[isNumbered ? counted : field.name].isNothing()) continue;
    tell(spot, fmt::format("{} needs \"{}\"", table.title.name, field.name));
  }
}

void FieldCheck::Any(const Form& form, const Value& value, const Meaning& meaning,
                     const Spot& spot) const {
  if (value.kind() == Kind::Function) return;  // what a script works out
  if (!Fits(form.kind, value)) {
    // An element of a list has no key, so the message names the list: a wrong element of "items"
    // reads "items" must be so and so, while the spot still holds its index.
    const std::string_view key = spot.key.empty() && spot.in ? spot.in->key : spot.key;
    // Returning here lets the branches below rely on the shape of the value.
    return tell(spot, fmt::format("\"{}\" must be {}", key, NameOf(form.kind)));
  }
  if (form.kind == Form::Record) return Record(form.record(), value, spot);
  if (form.kind == Form::Numbered) {
    // A key such as "skillNum" holds the count and not one of the items, so it is not compared
    // with the item's form.
    if (!spot.key.ends_with("Num")) Any(*form.each, value, meaning, spot);
  } else if (form.kind == Form::Named) {
    for (const auto& [key, item] : value.entries()) Any(*form.each, item, meaning, {&spot, key});
  } else if (form.kind == Form::List) {
    for (std::size_t i = 0; i < value.size(); ++i) {
      // The meaning goes down unchanged, so for a list of names each element is checked as a name.
      Any(*form.each, value[i], meaning, {&spot, "", i});
    }
  } else if (value.isText() || value.isNumber()) {
    Name(meaning, value, spot);
  } else if (value.isRecord()) {  // one of several names, by their weights
    // The keys are the names; the weights themselves are not looked at.
    for (const auto& [key, weight] : value.entries()) Name(meaning, key, {&spot, key});
  }
}

void FieldCheck::Name(const Meaning& meaning, const Value& value, const Spot& spot) const {
  if (meaning.what.empty()) return;
  const std::string name = value.toText();
  // With fixed words the name must be one of them, and an empty name passes only if it is listed.
  // Otherwise an empty name passes, and so does every name while `knows` is unset.
  const bool isKnown = meaning.words.empty()
                           ? name.empty() || !knows || knows(meaning, name)
                           : std::ranges::find(meaning.words, name) != meaning.words.end();
  if (!isKnown) tell(spot, fmt::format("there is no {} {}", meaning.what, name));
}

}  // namespace base
