// slip.h
// A slip of the pen in a source, told with the line where it stands.
#pragma once

#include <stdexcept>
#include <string>

#include "platform/storage/folder.h"

namespace content {

// What is wrong, and the word in quotes that leads there. `key`: only where the word is its value,
// or with kIsKey, where it is a key itself. `before`: so many such places come first.
class Slip : public std::runtime_error {
 public:
  static constexpr const char* kIsKey = ":";
  Slip(const std::string& text, std::string word, std::string key = "", std::size_t before = 0)
      : std::runtime_error(text), word(std::move(word)), key(std::move(key)), before(before) {}
  std::string word, key;
  std::size_t before;
};

// "FILE:LINE: TEXT", so that editors jump there. A word that came with a shared piece is found with
// the piece: "FILE: TEXT (FILE:LINE)".
std::string Tell(const platform::storage::Folder& sources, const std::string& file,
                 const Slip& slip);

}  // namespace content
