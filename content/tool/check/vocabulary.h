// vocabulary.h
// Is anybody called so? The program knows a name when it stands in quotes in its sources; these lie
// beside the content; without them everybody is known. All else that can be named is there: a
// picture, a file, a row of a table.
#pragma once

#include <string>
#include <string_view>
#include <unordered_set>

#include "base/value/value.h"
#include "platform/storage/folder.h"

namespace content {

using platform::storage::Folder;

class Vocabulary {
 public:
  Vocabulary(const Folder& sources, const Folder& target);

  // As a whole, or in all its parts: "story.g0_i2.bastJudge", "button_0", "soonRole".
  bool Knows(std::string_view name) const;
  // A part of it is nearly a long word of the program, or counts further than there are rows.
  bool IsMisspelt(std::string_view name) const;
  bool IsOfTheProgram(std::string_view name) const { return words_.contains(std::string(name)); }
  bool IsOfAScript(std::string_view name) const { return scripts_.contains(std::string(name)); }
  bool HasPicture(std::string_view name) const { return pictures_.contains(std::string(name)); }

 private:
  using Names = std::unordered_set<std::string>;

  void ReadProgram(std::string_view source);
  void ReadTable(const base::Value& node);
  void AddFiles(const Folder& target);
  bool KnowsPart(std::string_view part) const;
  bool IsCounted(std::string_view part) const;

  Names words_;     // of the program
  Names names_;     // of the content
  Names scripts_;   // all words of them
  Names pictures_;  // of all sheets, and those that are made by name
  Names counted_;   // "prop": there are prop1, prop2 and so on, and no others
};

// One letter is another one, too many or missing, or two have changed places.
bool IsNearly(std::string_view word, std::string_view known);

// All words of a script.
std::vector<std::string_view> WordsOf(std::string_view script);

}  // namespace content
