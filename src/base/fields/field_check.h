// field_check.h
// Compares what was written with its table, and tells each slip with the place where it stands.
//
//   FieldCheck check;
//   check.knows = [](const Meaning& meaning, const std::string& name) { … };
//   check.tell = [](const Spot& spot, const std::string& slip) { … };
//   check.Record(TableOf<Leap>(), record);
#pragma once

#include <functional>

#include "base/fields/table.h"

namespace base {

// A place in data: a key or an element, and what it stands in. It is good while the check is there.
struct Spot {
  const Spot* in = nullptr;
  std::string_view key = {};  // "": an element of a list
  std::size_t index = 0;

  std::vector<std::string> path() const;  // from the top
  std::string text() const;               // "gameLevel.monster.3.x"
};

class FieldCheck {
 public:
  // Whether somebody has that name; without an answer everybody is known.
  std::function<bool(const Meaning& meaning, const std::string& name)> knows;
  std::function<void(const Spot& spot, const std::string& slip)> tell;
  // Sees each record with its table, for what a table cannot say. In a family, `kind` is its own.
  std::function<void(const FieldTable& table, const FieldTable* kind, const Value& record,
                     const Spot& spot)>
      look;

  void Record(const FieldTable& table, const Value& record, const Spot& spot = {}) const;
  void Any(const Form& form, const Value& value, const Meaning& meaning, const Spot& spot) const;

 private:
  void Fields(const FieldTable& table, const FieldTable* kind, const Value& record,
              const Spot& spot) const;
  void Needed(const FieldTable& table, const Value& record, const Spot& spot) const;
  void Name(const Meaning& meaning, const Value& value, const Spot& spot) const;
};

// "bravry: a character has no \"bravry\"" and so on, for a log.
std::vector<std::string> SlipsOf(const FieldTable& table, const Value& record);

// "0xRRGGBB" or "#RRGGBB".
bool IsColour(std::string_view text);

// "a list", for texts and the writer's page.
std::string_view NameOf(Form::Kind kind);

}  // namespace base
