// camera_heng.h
// For side-scrolling stages: slides along a rail beside the hero, at the distance that the level
// wants, leans a little towards him, and looks ahead where the rail runs straight for long.
#pragma once

#include "camera/camera.h"

namespace camera {

class CameraHeng : public Camera {
 public:
  using Camera::Camera;
  void Init(const base::Value& config) override;
  void Update(const Vector& followed, bool moving = false, bool force = false) override;

  // What its next step is measured from, after a cut.
  void SetLastLookAt(double lastLookX, double lastLookZ);

  static const base::PropertyTable& Properties();
  const base::PropertyTable& properties() const override { return Properties(); }

 private:
  struct Cursor {
    Vector at;  // on the rail, or beyond its ends
    std::size_t segment = 0;
  };
  struct Search {
    Vector aim;
    double wanted, step;  // how far from the aim; how finely to look
    Cursor best;
    double error;  // of the best one's distance
  };

  void ReadRail(const base::Value& points);
  Vector Aside(const Vector& followed) const;  // of the segment's line
  double StepFor(double error) const;
  void FindPlace(const Vector& aim, double wanted);
  std::size_t Walk(Search& search, double step) const;
  void Slide(Cursor& cursor, double step) const;
  void Consider(Search& search, const Cursor& cursor) const;

  std::vector<Vector> points_, ways_;  // of the rail, and from each to the next, with length 1
  std::vector<double> lengths_;
  Cursor cursor_;
  std::size_t facing_ = 0;  // the segment along which it looks ahead
  double statePointMove_ = 0.35, distancePianScale_ = 0, lookPianScale_ = 0;
  double lastLookatX_ = kNone, lastLookatZ_ = kNone;
  double lastMoveFrameX_ = kNone, lastMoveFrameZ_ = kNone;
};

}  // namespace camera
