// figure_reader.h
// Turns the statements of a figure file into a Figure. Places are x (to the figure's left), up and
// forward, counted from the joint last named by "origin"; sizes are half widths.
//
//   size factor   part NAME (sub-mesh)   use PATCH   origin JOINT   and those of patch_reader.h
//   joint NAME place                                  from the ground; left ones are mirrored
//   swing NAME PARENT place place stiffness degrees   a loose joint and its far end
//   tube NAME sides JOINT... [blend n] [mirror] [upright] [open]
//     ring place width depth [options]           lies flat
//     bone JOINT share width depth [options]     lies across the bone
//     options: round n (2 = oval, more = boxier), side n, front n, lean degrees
//   lock sides rings JOINT... [mirror]  place width thickness  place width thickness ...
//   mask PATCH from to sides                      the face for pain, on rings of the tube "head"
//   cap sides rings thickness top  degrees height ...     hair or a hat on the tube "head"
#pragma once
#include "content/tool/figures/read/patch_reader.h"
#include "content/tool/figures/shape/figure.h"

namespace content::figures {

class FigureReader {
 public:
  Figure Read(const std::string& path);

 private:
  // A ring as it is written.
  struct Oval {
    glm::vec3 centre, side, front;  // side: to the figure's left or outwards
    float width, depth;             // half sizes
    float round;                    // 2 = oval, more = boxier
  };
  // The shape being described.
  struct Draft {
    Shape shape;
    int sides = 12;
    bool mirrored = false;
    bool isHead = false;
    bool upright = false;  // paint by height instead of by ring number
    std::vector<int> joints;
    float blend = 5;  // half the length over which one joint hands over to the next
    std::vector<Oval> ovals;
  };

  void Statement(Line& line);
  void ReadJoint(Line& line);
  void ReadSwing(Line& line);
  void ReadTube(Line& line);
  void ReadRing(Line& line);
  void ReadBone(Line& line);
  void ReadRingOptions(Oval& oval, Line& line);
  void ReadLock(Line& line);
  void ReadCap(Line& line);
  void ReadMask(Line& line);

  void FinishTube();
  void AddMirrored(const Shape& shape);
  std::vector<Pull> PullsAt(const Draft& draft, glm::vec3 point) const;
  glm::vec3 ReadPoint(Line& line) const;
  int ReadJointName(Line& line) const;
  glm::vec3 OnHead(float angle, float y, float swell) const;

  Figure figure_;
  PatchReader patches_;
  std::vector<std::pair<std::string, Line>>
      used_;        // patches, by what names them: they may come later
  float size_ = 1;  // scales the whole figure at the end
  std::string part_ = "body", patch_;
  glm::vec3 origin_{0};
  Draft draft_;
  std::vector<Oval> head_;  // the rings of the tube called "head", for hair to sit on
  std::vector<Ring> face_;  // and their points
};

}  // namespace content::figures
