// Makes the game's content.
//
//   make_content build SOURCES TARGET        what the program reads, from the sources
//   make_content check SOURCES TARGET        is everything there that the program names?
//   make_content fields [NAME…]              what levels, roles, characters and films are written with
//   make_content figures SOURCES             models and stages anew from their descriptions
//   make_content sounds SOURCES              music and effects anew from their scores
//   make_content pictures SOURCES [SHEET…]   pictures anew from their drawings
//   make_content scramble MODEL…             so that only the game opens these files
#include <fmt/format.h>

#include <filesystem>

#include "content/tool/build.h"
#include "content/tool/check/check.h"
#include "content/tool/figures/make_figures.h"
#include "content/tool/pictures/paint_pictures.h"
#include "content/tool/print_fields.h"
#include "content/tool/scramble.h"
#include "content/tool/sounds/make_sounds.h"

namespace {

constexpr const char* kUsage =
    "usage: make_content build|check SOURCES TARGET\n"
    "       make_content fields [NAME…]\n"
    "       make_content figures|sounds SOURCES\n"
    "       make_content pictures SOURCES [SHEET…]\n"
    "       make_content scramble MODEL…\n";

int Run(std::vector<std::string> words) {
  const std::string what = words.empty() ? "" : words[0];
  const bool hasTarget = what == "build" || what == "check";
  for (std::size_t i = 1; i < words.size() && what != "fields" && (i == 1 || hasTarget); ++i) {
    words[i] = std::filesystem::absolute(words[i]).string();
  }
  if (words.size() == 3 && what == "build") {
    const int made = content::Build(words[1], words[2]);
    if (made > 0) fmt::print("{} files made\n", made);
    return 0;
  }
  if (words.size() == 3 && what == "check") {
    content::Build(words[1], words[2]);  // what was built before knows nothing of the last slip
    const std::vector<std::string> missing = content::Check(words[1], words[2]);
    for (const std::string& line : missing) fmt::print("{}\n", line);
    return missing.empty() ? 0 : 1;
  }
  if (what == "fields") {
    const std::string text = content::PrintFields({words.begin() + 1, words.end()});
    fmt::print("{}", text);
    return text.empty() ? 1 : 0;
  }
  if (words.size() == 2 && what == "figures") {
    content::figures::MakeFigures(words[1] + "/figures");
    return 0;
  }
  if (words.size() == 2 && what == "sounds") {
    const std::string folder = words[1] + "/sounds";
    return content::sounds::MakeSounds(folder + "/scores", folder + "/built") ? 0 : 1;
  }
  if (words.size() >= 2 && what == "scramble") {
    for (std::size_t i = 1; i < words.size(); ++i) {
      content::ScrambleFile(std::filesystem::absolute(words[i]));
    }
    return 0;
  }
#ifdef CAN_PAINT_PICTURES
  if (words.size() >= 2 && what == "pictures") {
    content::pictures::PaintPictures(words[1] + "/pictures", {words.begin() + 2, words.end()});
    return 0;
  }
#endif
  fmt::print(stderr, "{}", kUsage);
  return 2;
}

}  // namespace

int main(int count, char** words) {
  try {
    return Run({words + 1, words + count});
  } catch (const std::exception& error) {
    fmt::print(stderr, "make_content: {}\n", error.what());
    return 1;
  }
}
