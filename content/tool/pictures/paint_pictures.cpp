#include "content/tool/pictures/paint_pictures.h"

#include <fmt/format.h>
#include <fontconfig/fontconfig.h>
#include <librsvg/rsvg.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <memory>
#include <regex>
#include <sstream>
#include <stdexcept>
#include <string>
#include <vector>

namespace content::pictures {
namespace {

namespace fs = std::filesystem;

const std::string previewSheet = "preview";

struct Picture {
  std::string name;
  int width = 0;  // pixels
  int height = 0;
};

// The texts that every picture of a sheet is painted from.
struct Sheet {
  std::string style;
  std::string pieces;
  std::string drawing;
};

std::string ReadText(const fs::path& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) throw std::runtime_error("cannot read " + path.string());
  return {std::istreambuf_iterator<char>(file), {}};
}

std::vector<Picture> PicturesOf(const std::string& drawing) {
  static const std::regex symbol(R"re(<symbol id="([^"]+)" viewBox="0 0 (\d+) (\d+)")re");
  std::vector<Picture> pictures;
  for (std::sregex_iterator match(drawing.begin(), drawing.end(), symbol), end; match != end;
       ++match) {
    pictures.push_back({(*match)[1], std::stoi((*match)[2]), std::stoi((*match)[3])});
  }
  return pictures;
}

// A nine-grid picture keeps its corners when it is stretched: it is shown as nine cells of 16 x 16,
// of which only those in the middle change their size.
std::string NineGrid(const std::string& file, int x, int y, int width, int height) {
  constexpr int cell = 16;
  const int across[] = {0, cell, width - cell, width};
  const int down[] = {0, cell, height - cell, height};
  std::ostringstream cells;
  for (int row = 0; row < 3; ++row) {
    for (int column = 0; column < 3; ++column) {
      cells << "<svg x=\"" << x + across[column] << "\" y=\"" << y + down[row] << "\" width=\""
            << across[column + 1] - across[column] << "\" height=\"" << down[row + 1] - down[row]
            << "\" viewBox=\"" << column * cell << " " << row * cell << " " << cell << " " << cell
            << "\" preserveAspectRatio=\"none\"><image href=\"" << file
            << "\" width=\"48\" height=\"48\"/></svg>";
    }
  }
  return cells.str();
}

// The drawing with every image of a nine-grid picture (its name ends in _all) taken apart.
std::string StretchNineGrids(const std::string& drawing) {
  static const std::regex image(
      R"re(<image href="([^"]+_all\.png)" x="(-?\d+)" y="(-?\d+)" width="(\d+)" height="(\d+)"/>)re");
  std::string result;
  auto rest = drawing.begin();
  for (std::sregex_iterator match(drawing.begin(), drawing.end(), image), end; match != end;
       ++match) {
    const auto& found = *match;
    result.append(rest, found[0].first);
    result += NineGrid(found[1], std::stoi(found[2]), std::stoi(found[3]), std::stoi(found[4]),
                       std::stoi(found[5]));
    rest = found[0].second;
  }
  return result.append(rest, drawing.end());
}

// One document that shows just this picture, at its own size.
std::string DocumentOf(const Picture& picture, const Sheet& sheet) {
  const auto size = " width=\"" + std::to_string(picture.width) + "\" height=\"" +
                    std::to_string(picture.height) + "\"";
  return "<svg xmlns=\"http://www.w3.org/2000/svg\"" + size + "><defs>" + sheet.pieces +
         sheet.drawing + "</defs><use href=\"#" + picture.name + "\"" + size + "/></svg>";
}

void Check(bool ok, GError* error, const std::string& what) {
  if (ok) return;
  const std::string reason = error ? error->message : "unknown error";
  g_clear_error(&error);
  throw std::runtime_error(what + ": " + reason);
}

void Paint(const Picture& picture, const Sheet& sheet, const fs::path& root,
           const fs::path& target) {
  const auto document = DocumentOf(picture, sheet);
  GError* error = nullptr;

  // Pictures inside a drawing are found relative to the workshop's root.
  const std::unique_ptr<GFile, decltype(&g_object_unref)> base(
      g_file_new_for_path((root / "sheet.svg").c_str()), g_object_unref);
  const std::unique_ptr<GInputStream, decltype(&g_object_unref)> stream(
      g_memory_input_stream_new_from_data(document.data(), static_cast<gssize>(document.size()),
                                          nullptr),
      g_object_unref);
  const std::unique_ptr<RsvgHandle, decltype(&g_object_unref)> handle(
      rsvg_handle_new_from_stream_sync(stream.get(), base.get(), RSVG_HANDLE_FLAG_UNLIMITED,
                                       nullptr, &error),
      g_object_unref);
  Check(handle != nullptr, error, picture.name);
  const auto* css = reinterpret_cast<const guint8*>(sheet.style.data());
  Check(rsvg_handle_set_stylesheet(handle.get(), css, sheet.style.size(), &error), error,
        "style.css");

  const std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)> surface(
      cairo_image_surface_create(CAIRO_FORMAT_ARGB32, picture.width, picture.height),
      cairo_surface_destroy);
  const std::unique_ptr<cairo_t, decltype(&cairo_destroy)> canvas(cairo_create(surface.get()),
                                                                  cairo_destroy);
  const RsvgRectangle all{0, 0, double(picture.width), double(picture.height)};
  Check(rsvg_handle_render_document(handle.get(), canvas.get(), &all, &error), error, picture.name);

  fs::create_directories(target);
  const auto file = target / (picture.name + ".png");
  if (cairo_surface_write_to_png(surface.get(), file.c_str()) != CAIRO_STATUS_SUCCESS) {
    throw std::runtime_error("cannot write " + file.string());
  }
}

void PaintSheet(const fs::path& root, const std::string& name) {
  const auto drawings = root / "drawings";
  const Sheet sheet{ReadText(drawings / "style.css"), ReadText(drawings / "pieces.svg"),
                    StretchNineGrids(ReadText(drawings / (name + ".svg")))};
  const auto target = name == previewSheet ? root / previewSheet : root / "built" / name;
  const auto pictures = PicturesOf(sheet.drawing);
  for (const auto& picture : pictures) Paint(picture, sheet, root, target);
  fmt::print("{}: {} pictures\n", name, pictures.size());
}

// A font that is not here would be replaced without a word, and all lettering with it.
void CheckFonts(const std::string& style) {
  static const std::regex family(R"re(font-family: "([^"]+)")re");
  for (std::sregex_iterator match(style.begin(), style.end(), family), end; match != end; ++match) {
    const std::string name = (*match)[1];
    const std::unique_ptr<FcPattern, decltype(&FcPatternDestroy)> wanted(
        FcPatternBuild(nullptr, FC_FAMILY, FcTypeString, name.c_str(), nullptr), FcPatternDestroy);
    const std::unique_ptr<FcFontSet, decltype(&FcFontSetDestroy)> found(
        FcFontList(nullptr, wanted.get(), nullptr), FcFontSetDestroy);
    if (!found || found->nfont == 0) throw std::runtime_error("the font " + name + " is missing");
  }
}

std::vector<std::string> AllSheets(const fs::path& root) {
  std::vector<std::string> names;
  for (const auto& entry : fs::directory_iterator(root / "drawings")) {
    const auto name = entry.path().stem().string();
    if (entry.path().extension() == ".svg" && name != "pieces" && name != previewSheet)
      names.push_back(name);
  }
  std::sort(names.begin(), names.end());
  names.push_back(previewSheet);
  return names;
}

}  // namespace

void PaintPictures(const fs::path& folder, std::vector<std::string> sheets) {
  const fs::path root = fs::absolute(folder);
  CheckFonts(ReadText(root / "drawings" / "style.css"));
  for (const std::string& sheet : sheets.empty() ? AllSheets(root) : sheets)
    PaintSheet(root, sheet);
}

}  // namespace content::pictures
