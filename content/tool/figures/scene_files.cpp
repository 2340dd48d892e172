#include "content/tool/figures/scene_files.h"

#include <sstream>

#include "content/tool/write_file.h"

namespace content::figures {

namespace {

// The light that figures and scenery were tuned with: from the top left, with a rosy shade.
constexpr const char* kLight =
    R"({"type":"direct","direct":{"x":0.55,"y":-0.75,"z":0.75},"ambientColor":16771824,"ambient":0.8,"diffuse":0.36,"castsShadows":true})";

// Straight ahead, and as near as figures of this size want: 400 units to each side are in
// sight, and the scenery fills the picture from every place of the stage.
constexpr const char* kCamera =
    R"({"class":"CameraFight","offsetX":0,"offsetY":-240,"offsetZ":520})";

// Where the reach of blows is drawn: over the puddles, below the shadows of fighters.
constexpr int kMarksHeight = 2;

// Nothing is lit or shadowed unless its own record says so.
constexpr const char* kLit = R"(,"lightPicker":true,"lightShadows":true)";

std::string ObjectList(const Scenery& scenery) {
  std::string list;
  for (const auto& object : scenery.objects)
    list += (list.empty() ? "" : ",\n  ") +
            (R"({"id":")" + object.name + R"(","url":")" + object.name) + R"(","x":0,"y":0,"z":0)" +
            kLit + "}";
  return list;
}

}  // namespace

void WriteScene(const Scenery& scenery, const std::filesystem::path& folder) {
  constexpr int kSegments = 12, kRows = 4;
  const auto& stage = scenery.stage;
  const float width = stage.width, depth = stage.depth;
  Canvas(kSegments + 1, kRows + 1).Save(folder / "height.png");  // flat

  std::ostringstream data;
  data << R"({"terrian":{"heightmap":"height.png","stopmap":"stop.json","width":)" << width
       << R"(,"height":10,"depth":)" << depth << R"(,"segmentsW":)" << kSegments
       << R"(,"segmentsH":)" << kRows << ",\n  "
       << R"("x":)" << width / 2 << R"(,"y":0,"z":)" << depth / 2
       << R"(,"visible":false,"repeatU":1,"repeatV":1},"mapDiMianHeight":)" << kMarksHeight << ","
       << "\n "
       << R"("object":[)" << ObjectList(scenery) << "],\n "
       << R"("light":[)" << kLight << "],\n "
       << R"("camera":)" << kCamera << R"(,"master":{"x":)" << stage.start.x << R"(,"y":0,"z":)"
       << stage.start.y << R"(,"useShadow":3)" << kLit << R"(},"music":")" << stage.music
       << "\"}\n";
  WriteFile(folder / "data", data.str());

  std::ostringstream stop;
  const auto corner = [&](int number, float x, float y) {
    stop << (number ? "," : "") << "\"vertex" << number << R"(":{"x":)" << x << R"(,"y":)" << y
         << "}";
  };
  stop << R"({"triangle0":{)";
  // A point on the edge between two triangles lies in neither, so the first reaches over it a
  // little.
  constexpr float kOver = 1;
  corner(0, 0, 0);
  corner(1, width * (1 + kOver / depth), 0);
  corner(2, 0, depth + kOver);
  stop << R"(,"nextTo":["triangle1"]},)"
       << "\n "
       << R"("triangle1":{)";
  corner(0, width, 0);
  corner(1, width, depth);
  corner(2, 0, depth);
  stop << R"(,"nextTo":["triangle0"]}})"
       << "\n";
  WriteFile(folder / "stop.json", stop.str());
}

void WriteObjectData(const std::filesystem::path& folder) {
  WriteFile(folder / "data",
            R"({"ver":"2.00","mesh":"body.ad3","texture":{"skin":{"url":"skin.atf"}},)"
            R"("mesh_texture":{"body":["skin"]}})"
            "\n");
}

}  // namespace content::figures
