// scenery_reader.h
// Turns the statements of a scenery file into models. x runs to the right, y up, z away from the
// viewer; a thing is placed by the middle of its lower front edge.
//
//   include FILE
//   stage width depth  start-x start-z  MUSIC         a place to fight in
//   object NAME                                       a model with a texture of its own
//   ink n                                             border of the faces that follow; 0 = none
//   box COLOR x y z  width height depth
//   shape|curve COLOR x y z depth  x y ...            straight or smooth outline, counted from x y
//   disc COLOR x y z depth  half-width half-height
//   picture PATCH x y z  width height
//   slope PATCH|COLOR x y z  width height depth       rises from its front edge to the back
//   floor|puddle COLOR x y z  x z ...                 lies flat; straight or smooth
//   pool COLOR x y z  half-width half-depth
//   pole COLOR sides  x y z radius ...
//   piece NAME                                        up to "end": shapes to be put in places
//   put PIECE x y z [turn degrees] [size factor] [times count step] [with COLOR COLOR ...]
//     "times" repeats it to the right, "with" exchanges colours in pairs
//   joint NAME PARENT|- x y z      on NAME            a part that moves, and what belongs to it
//   clip NAME frames [loop]        key frame [EASE] JOINT.CHANNEL value ...
//     channels: side up forward pitch yaw roll; each key keeps what it does not name
#pragma once
#include "content/tool/figures/motion/parts_timeline.h"
#include "content/tool/figures/read/patch_reader.h"
#include "content/tool/figures/shape/solid.h"

namespace content::figures {

struct StageFacts {
  float width = 0, depth = 0;
  glm::vec2 start{0};  // x and z of the hero
  std::string music;
};

struct SceneryObject {
  std::string name;
  Solid solid;
  PartsTimeline timeline;
};

struct Scenery {
  StageFacts stage;
  std::vector<SceneryObject> objects;
};

class SceneryReader {
 public:
  Scenery Read(const std::string& path);

 private:
  void ReadFile(const std::string& path);
  void Statement(Line line);
  void ReadStage(Line& line);
  void ReadObject(Line& line);
  void ReadPut(Line& line);
  void ReadBox(Line& line);
  void ReadShape(Line& line);
  void ReadCurve(Line& line);
  void ReadDisc(Line& line);
  void ReadPicture(Line& line);
  void ReadSlope(Line& line);
  void ReadFloor(Line& line);
  void ReadPuddle(Line& line);
  void ReadPool(Line& line);
  void ReadPole(Line& line);

  // An outline standing at `place`, drawn out to the back; `round` leaves the ink off its sides.
  void Extrude(Color color, glm::vec3 place, float depth, const Outline& outline, bool round);
  void Lay(Color color, glm::vec3 place, const Outline& outline);
  void Face(glm::vec3 origin, glm::vec3 across, glm::vec3 up, const Outline& outline,
            Solid::Skin skin, float ink);

  glm::vec3 ReadPoint(Line& line) const;
  Outline ReadOutline(Line& line) const;
  Color ReadColor(Line& line) const;
  SceneryObject& object(Line& line);

  Scenery scenery_;
  PatchReader patches_;
  std::map<std::string, std::vector<Line>> pieces_;
  std::vector<Line>* open_ = nullptr;            // the piece being written down
  std::map<std::string, std::string> exchange_;  // colours by name
  glm::mat4 place_{1};
  float ink_ = 2;
  int depth_ = 0;  // of pieces within pieces
};

}  // namespace content::figures
