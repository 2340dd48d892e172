#include "content/tool/figures/read/patch_reader.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/constants.hpp>
#include <set>

#include "content/tool/figures/paint/outline.h"

namespace content::figures {

namespace {

const std::set<std::string> kPaints{"both", "inked", "poly", "blob", "rect", "dot", "line", "band"};

std::vector<glm::vec2> ReadPoints(Line& line) {
  std::vector<glm::vec2> points;
  while (line.more()) {
    const float x = line.Number();
    points.push_back({x, line.Number()});
  }
  return points;
}

// The outline that a paint statement describes, in the units of its patch.
std::vector<glm::vec2> ReadOutline(const std::string& kind, Line& line, float patchWidth) {
  if (kind == "poly") return ReadPoints(line);
  if (kind == "blob") return Smooth(ReadPoints(line), true);
  if (kind == "band") {
    const float from = line.Number(), to = line.Number();
    return Rectangle({0, from}, {2 * patchWidth, to - from});
  }
  if (kind == "line") {
    const float start = line.Number(), middle = line.Number(), end = line.Number();
    return Stroke(Smooth(ReadPoints(line), false), start, middle, end);
  }
  const float x = line.Number(), y = line.Number(), width = line.Number(), height = line.Number();
  if (kind == "rect") return Rectangle({x, y}, {width, height});
  constexpr int kCorners = 40;
  return Oval({x, y}, {width, height}, kCorners);
}

}  // namespace

bool PatchReader::Read(const std::string& word, Line& line) {
  if (word == "color") {
    const auto name = line.Word(), hex = line.Word();
    const bool isColor = hex.find_first_not_of("0123456789ABCDEFabcdef") == hex.npos;
    if (!isColor) line.Fail("'" + hex + "' is no color");
    colors_[name] = ParseColor(hex);
  } else if (word == "patch")
    ReadPatch(line);
  else if (kPaints.contains(word))
    ReadPaint(word, line);
  else
    return false;
  return true;
}

Color PatchReader::ReadColor(Line& line) const {
  const auto name = line.Word();
  const auto found = colors_.find(name);
  if (found == colors_.end()) line.Fail("unknown color '" + name + "'");
  return found->second;
}

const Patch& PatchReader::Find(const std::string& name, const Line& line) const {
  const auto found = std::ranges::find(patches, name, &Patch::name);
  if (found == patches.end()) line.Fail("unknown patch '" + name + "'");
  return *found;
}

void PatchReader::ReadPatch(Line& line) {
  Patch patch{.name = line.Word()};
  patch.width = line.Number();
  patch.height = line.Number();
  patch.area.width = static_cast<int>(line.Number());
  patch.area.height = static_cast<int>(line.Number());
  // Far over the edges, so that borders are filled too.
  patch.paints.push_back(
      {ReadColor(line), Rectangle({0, -patch.height}, {2 * patch.width, 3 * patch.height})});
  std::erase_if(patches, [&](const Patch& other) {
    return other.name == patch.name;
  });  // the later one counts
  patches.push_back(patch);
}

void PatchReader::ReadPaint(std::string kind, Line& line) {
  if (patches.empty()) line.Fail("paint without a patch");
  auto& patch = patches.back();
  const bool both = kind == "both";
  if (both) kind = line.Word();
  const float ink = kind == "inked" ? line.Number() : 0;
  if (ink > 0) kind = line.Word();
  if (!kPaints.contains(kind)) line.Fail("unknown paint '" + kind + "'");
  const auto color = ReadColor(line);
  const auto outline = ReadOutline(kind, line, patch.width);
  for (int side = 0; side < (both ? 2 : 1); ++side) {
    auto points = outline;
    if (side)
      for (auto& point : points) point.x = -point.x;
    if (ink > 0) patch.paints.push_back({kInk, Grown(points, ink)});
    patch.paints.push_back({color, points});
  }
}

}  // namespace content::figures
