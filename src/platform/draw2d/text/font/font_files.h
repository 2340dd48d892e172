// font_files.h
// Asks the system for its font files.
#pragma once

#include <string>
#include <vector>

namespace platform::draw2d {

struct FontFile {
  std::string path;
  int index = 0;  // of the face in the file
  bool bold = false;
};

// The one for all texts; without ours the system names the next best for Chinese.
FontFile FindTextFont(bool bold);

// Others with outlines, for what the text font lacks: the best one first, and each has characters
// that none before it has.
std::vector<FontFile> FindSpareFonts(bool bold);

}  // namespace platform::draw2d
