// filter_painter.h
// Takes the finished picture of a view through its filters.
//
// What is soft is worked out on a picture of a quarter of each side and laid over the sharp one;
// what only changes colours is a matrix. Both are done in the last step, which lays the picture over
// the stages below, so most filters cost no pass over the whole picture of their own.
#pragma once

#include <array>
#include <vector>

#include "platform/draw2d/colour.h"
#include "platform/draw2d/gpu/frame_buffer.h"
#include "platform/draw2d/gpu/program.h"
#include "platform/draw3d/scene/space.h"
#include "platform/draw3d/view/filter.h"

namespace platform::draw2d::gpu {
class SmoothBuffer;
}

namespace platform::draw3d {

class FilterPainter {
 public:
  using Filters = std::vector<base::Ref<Filter>>;

  FilterPainter();

  // Builds all programs; once for each graphics context.
  void Build();
  static int count() { return 5; }

  // Everything up to the last step, into buffers of its own.
  void Prepare(const Filters& filters, const draw2d::gpu::SmoothBuffer& picture);
  // The last step: chooses its program. The caller has bound the target and draws three corners.
  void UseLast(bool enlarges);
  // Lets every program draw once.
  void Rehearse(const draw2d::gpu::SmoothBuffer& picture);

 private:
  // How the soft picture joins the sharp one, and what happens to the colours of both.
  struct Mix {
    bool isSoft = false;
    // A place, and how much the soft picture grows with the distance from it: it begins to show at
    // `sharp` and is alone one further on.
    Vec4 focus{0};
    float sharp = 0;
    float add = 0;       // share of the soft picture that is added
    float gamma = 1, intensity = 1;
    draw2d::ColourMatrix grade;
  };
  // Samples along a way from each pixel.
  struct Smear {
    int count = 1;
    Vec2 focus{0};
    float start = 1, step = 0;  // distance from the focus: of the first sample, and more for each
    Vec2 way{0};                // besides, from sample to sample; they are centred
    float tilt = 0;             // 1: the way grows with the height above the focus
    float weight = 1, decay = 1;
  };

  void Soften(const Filter& filter);
  void Bloom(const BloomFilter& filter);
  void RadialBlur(const RadialBlurFilter& filter);
  void GodRays(const GodRaysFilter& filter);
  void TiltShift(const TiltShiftFilter& filter);
  void Shrink(int times, float threshold = 0);
  void Draw(const Smear& smear);
  void Flatten();
  void BindSharp(bool smooth);

  // A program and the handles of its numbers.
  struct Step {
    Step(const char* name, const char* source, std::initializer_list<const char*> numbers,
         const std::vector<std::string>& switches = {});
    void Use(std::initializer_list<Vec4> numbers);
    draw2d::gpu::Program program;
    std::vector<int> handles;
  };
  Step shrink_, smear_;
  std::array<Step, 3> composers_;  // colours; with the soft picture; with a gamma
  std::array<draw2d::gpu::FrameBuffer, 2> soft_, whole_;
  int softIndex_ = 0, wholeIndex_ = 0;

  // Of the picture under way.
  const draw2d::gpu::SmoothBuffer* picture_ = nullptr;
  const draw2d::gpu::FrameBuffer* flat_ = nullptr;  // takes the place of the picture
  Vec2 size_{1};
  Mix mix_;
};

}  // namespace platform::draw3d
