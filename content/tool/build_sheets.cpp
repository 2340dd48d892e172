// Pictures packed into sheets, and the header that tells the program where they lie.
#include <fmt/format.h>

#include <stdexcept>

#include "base/codec/json.h"
#include "content/tool/builder.h"
#include "content/tool/sheet.h"
#include "platform/draw2d/texture/picture.h"

namespace content {

using base::Value;
using platform::draw2d::PictureSize;

constexpr std::string_view kPictures = "pictures/built/";

void Builder::Sheets() {
  for (const Value& sheet : plan_["sheets"].items()) Sheet(sheet);
}

// {to, from: [folder or picture…], without: [name…], rename: {name: name}, start: loaded at once,
//  scale: {folder: pixels per unit}}
void Builder::Sheet(const Value& sheet) {
  const std::string picture = sheet["to"].toText();
  const std::string stem = FolderOf(picture) + NameOf(picture);
  const std::vector<std::string> sources = PicturesOf(sheet);
  const auto nameOf = [&](const std::string& source) {
    return sheet["rename"][NameOf(source)].textOr(NameOf(source));
  };
  std::set<std::string> names;
  for (const std::string& source : sources) names.insert(nameOf(source));
  const std::vector<Plate> plates = PlatesOf(stem, names);

  std::string how = base::WriteJson(sheet).value();
  for (const auto& [name, size] : plates) {
    names.insert(name);
    how += fmt::format("{} {} {} ", name, size.width, size.height);
  }
  // The program finds a picture by its name alone, in whichever of these sheets it lies.
  for (const std::string& name : sheet["start"].toBool() ? names : std::set<std::string>()) {
    if (!startNames_.insert(name).second) throw std::runtime_error(name + " is in two sheets");
  }

  target_.Make({picture, stem + ".xml"}, sources, how, [&] {
    std::vector<Drawn> pictures;
    for (const Plate& plate : plates) pictures.push_back({plate.name, DrawPlate(plate), true});
    for (const std::string& source : sources) {
      const auto decoded = platform::draw2d::DecodePicture(sources_.Read(source)->span());
      if (!decoded.bitmap) throw std::runtime_error(source + ": " + decoded.error);
      const std::string folder = FolderOf(source.substr(kPictures.size()));
      pictures.push_back(
          {nameOf(source), decoded.bitmap, false, sheet["scale"][folder].numberOr(1)});
    }
    const Packed packed = Pack(std::move(pictures));
    target_.Write(picture, platform::draw2d::EncodePng(*packed.bitmap)->view());
    target_.Write(stem + ".xml", packed.xml);
  });
}

std::vector<std::string> Builder::PicturesOf(const Value& sheet) const {
  std::set<std::string> without;
  for (const Value& name : sheet["without"].items()) without.insert(name.toText());
  std::vector<std::string> sources;
  for (const Value& from : sheet["from"].items()) {
    const std::string place = std::string(kPictures) + from.toText();
    const auto found = place.ends_with('/') ? FilesBelow(sources_, place)
                                            : std::vector<std::string>{place + ".png"};
    for (const std::string& picture : found) {
      if (!without.contains(NameOf(picture))) sources.push_back(picture);
    }
  }
  return sources;
}

std::vector<Plate> Builder::PlatesOf(const std::string& sheet,
                                     const std::set<std::string>& drawn) const {
  std::vector<Plate> plates;
  for (const Value& row : needs_["needs"].items()) {
    if (row["sheet"].text() != sheet) continue;
    const Value& size = row["size"];
    for (const Value& picture : row["pictures"].items()) {
      const std::string name = picture.toText();
      if (drawn.contains(name)) continue;
      const PictureSize given{size[0].toInt(), size[1].toInt()};
      plates.push_back({name, size.isList() ? given : SizeByName(name)});
    }
  }
  return plates;
}

// What the program must know before it reads any file.
void Builder::Constants() {
  std::string sheets, start, grids, fonts;
  for (const Value& sheet : plan_["sheets"].items()) {
    const std::string constant = sheet["constant"].textOr("");
    if (constant.empty()) continue;
    const std::string picture = sheet["to"].toText();
    const auto xml = folder_.Read(FolderOf(picture) + NameOf(picture) + ".xml");
    sheets += fmt::format("inline constexpr char {}[] = R\"xml({})xml\";\n", constant, xml->view());
    if (sheet["start"].toBool()) {
      start += fmt::format("    {{\"{}\", \"{}\", {}}},\n", picture, constant, constant);
    }
  }
  const auto addGrid = [&](const std::string& name, int x, int y, int width, int height) {
    if (!startNames_.contains(name)) throw std::runtime_error(name + " has a grid and no picture");
    grids += fmt::format("    {{\"{}\", {}, {}, {}, {}}},\n", name, x, y, width, height);
  };
  for (const std::string& name : startNames_) {
    if (name.ends_with("_all")) addGrid(name, 16, 16, 16, 16);
  }
  for (const auto& [name, grid] : plan_["grids"].entries()) {
    addGrid(std::string(name), grid[0].toInt(), grid[1].toInt(), grid[2].toInt(), grid[3].toInt());
  }
  for (const auto& [face, names] : plan_["fonts"].entries()) {
    for (const Value& name : names.items()) {
      fonts += fmt::format("    {{\"{}\", \"res/font/{}\"}},\n", name.text(), face);
    }
  }
  target_.MakeText("sheets.h", fmt::format(R"(// sheets.h
// Made from the content's sources: where the pictures of each sheet lie, and which of them are
// stretched in nine parts.
#pragma once

namespace content {{

{}
struct SheetFile {{
  const char *url, *name, *xml;
}};
// Loaded together at the start.
inline constexpr SheetFile TextureRes[] = {{
{}}};

struct ScaleGrid {{
  const char* name;
  int x, y, width, height;  // of the middle part
}};
inline constexpr ScaleGrid ScaleGridCfg[] = {{
{}}};

// Bitmap fonts: `file` + ".fnt" and ".png". Several names may mean one face.
struct FontFile {{
  const char *name, *file;
}};
inline constexpr FontFile FontRes[] = {{
{}}};

}}  // namespace content
)",
                                           sheets, start, grids, fonts));
}

}  // namespace content
