// patch_reader.h
// Reads colours and painted patches, the statements that figures and scenery share.
//
//   color NAME hex
//   patch NAME width height pixels-wide pixels-high COLOR
//     [both] [inked n] SHAPE                "both" also mirrors it, "inked" outlines it
//     poly|blob COLOR x y ...               straight or smooth outline
//     rect COLOR x y width height           x = its middle, y = its lower edge
//     dot COLOR x y half-width half-height
//     line COLOR start middle end  x y ...  a brush stroke and its widths
//     band COLOR from to
#pragma once
#include <map>

#include "content/tool/figures/paint/patch.h"
#include "content/tool/figures/read/text.h"

namespace content::figures {

class PatchReader {
 public:
  // False when `word` begins no statement of this kind.
  bool Read(const std::string& word, Line& line);

  Color ReadColor(Line& line) const;
  bool hasColor(const std::string& name) const { return colors_.contains(name); }
  Color color(const std::string& name) const { return colors_.at(name); }

  // The patch that the line names.
  const Patch& Find(const std::string& name, const Line& line) const;

  std::vector<Patch> patches;

 private:
  void ReadPatch(Line& line);
  void ReadPaint(std::string kind, Line& line);

  std::map<std::string, Color> colors_;
};

}  // namespace content::figures
