/*
 * Runs a list of filters over a picture in two stages. Prepare gathers colour filters into one
 * matrix and renders soft pictures at reduced size, and UseLast sets up the program, numbers and
 * textures for the draw that joins them. Between the two, `mix_`, `flat_`, `picture_` and
 * `softIndex_` carry the result, so Prepare has to come first and the picture has to live until
 * the last draw. Each pair of buffers takes turns: one is read while the other is drawn into.
 */
#include "platform/draw3d/render/filters/filter_painter.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cmath>

#include "platform/draw2d/gpu/sampling.h"
#include "platform/draw2d/gpu/smooth_buffer.h"
#include "platform/draw2d/gpu/state.h"
#include "platform/draw3d/render/filters/filter_shaders.h"
#include "platform/draw3d/render/programs/shaders.h"

namespace platform::draw3d {
namespace {

using draw2d::ColourMatrix;
using draw2d::gpu::FrameBuffer;
using draw2d::gpu::Program;
using draw2d::gpu::Sampling;
using draw2d::gpu::State;

enum Unit { kSharp, kSoft = 7 };  // beyond those of the scene

constexpr int kQuarter = 4;
// Below this many pixels the sharp picture shows through: the soft one has none as fine.
constexpr float kFinest = 6;
constexpr int kMostSteps = 60;

constexpr std::initializer_list<const char*> kComposed = {"grade0", "grade1", "grade2", "focus",
                                                          "tone"};

void DrawCorners() { glDrawArrays(GL_TRIANGLES, 0, 3); }

// std::clamp lets NaN through, and turning NaN into an int is undefined; here it becomes the least
// value.
float Within(float value, float least, float most) {
  return std::isnan(value) ? least : std::clamp(value, least, most);
}

// From the top, as everybody counts it, to the bottom, as textures do.
Vec2 PlaceOf(float x, float y) { return {x, 1 - y}; }

// Nothing for filters that also blur.
bool Grade(const Filter& filter, ColourMatrix& grade) {
  if (filter.kind == Filter::Kind::HueSaturation) {
    const auto& own = static_cast<const HueSaturationFilter&>(filter);
    grade = ColourMatrix::Transform({own.r, own.g, own.b, 1}) * grade.Saturation(own.saturation - 1);
    return true;
  }
  if (filter.kind != Filter::Kind::ColorMatrix) return false;
  const auto& own = static_cast<const ColorMatrixFilter&>(filter);
  grade = grade.Hue(own.hue / 180).Saturation(own.saturation - 1).Contrast(own.contrast - 1)
              .Brightness(own.brightness);
  return true;
}

}  // namespace

FilterPainter::Step::Step(const char* name, const char* source,
                          std::initializer_list<const char*> numbers,
                          const std::vector<std::string>& switches)
    : program(name, shaders::kOverlayCorners, source, switches) {
  for (const char* number : numbers) handles.push_back(program.Uniform(number));
}

// Values meet handles by position, so they follow the order of names given to the constructor and
// may not outnumber them.
void FilterPainter::Step::Use(std::initializer_list<Vec4> numbers) {
  program.Use();
  auto handle = handles.begin();
  for (const Vec4& v : numbers) program.Set(*handle++, {v.x, v.y, v.z, v.w});
}

FilterPainter::FilterPainter()
    : shrink_("shrink", shaders::kShrink, {"texel"}),
      smear_("smear", shaders::kSmear, {"focus", "way", "weights"}),
      composers_{{{"filter", shaders::kCompose, {"grade0", "grade1", "grade2"}},
                  {"filter", shaders::kCompose, kComposed, {"SOFT"}},
                  {"filter", shaders::kCompose, kComposed, {"SOFT", "GAMMA"}}}} {}

void FilterPainter::Build() {
  // A program keeps its texture units, so setting them once is enough. GL ignores the location -1
  // of a sampler that a source lacks, as with `soft` in shrink and smear.
  for (Step* step : {&shrink_, &smear_, &composers_[0], &composers_[1], &composers_[2]}) {
    step->program.Use();
    step->program.SetUnit(step->program.Uniform("picture"), kSharp);
    step->program.SetUnit(step->program.Uniform("soft"), kSoft);
  }
}

// ---- A picture

void FilterPainter::Prepare(const Filters& filters, const draw2d::gpu::SmoothBuffer& picture) {
  picture_ = &picture;
  flat_ = nullptr;
  size_ = {picture.width(), picture.height()};
  mix_ = {};
  State{}.Apply();
  for (const base::Ref<Filter>& filter : filters) {
    if (!filter || Grade(*filter, mix_.grade)) continue;
    // The shader applies the matrix after the softness. A grade that came before this filter must
    // therefore be drawn first, and so must an earlier soft picture, as `mix_` describes only one.
    // A grade that follows simply joins the matrix.
    if (mix_.isSoft || mix_.grade != ColourMatrix()) Flatten();
    Soften(*filter);
    mix_.isSoft = true;
  }
}

void FilterPainter::UseLast(bool enlarges) {
  // Offsets count to 255. Added to the factor of alpha, they are multiplied by alpha in the
  // shader, as premultiplied colours need: an offset of 51 is 0.2, and adds 0.1 where alpha is
  // 0.5.
  const auto grade = [&](int row) {
    const float* own = &mix_.grade.numbers[row * 5];
    return Vec4(own[0], own[1], own[2], own[3] + own[4] / 255);
  };
  if (mix_.isSoft) {
    composers_[mix_.gamma == 1 ? 1 : 2].Use(
        {grade(0), grade(1), grade(2),
         mix_.focus,
         {mix_.add, mix_.gamma, mix_.intensity, mix_.sharp}});
    soft_[softIndex_].BindColour(kSoft);
    Sampling{}.Bind(kSoft);
  } else {
    composers_[0].Use({grade(0), grade(1), grade(2)});
  }
  BindSharp(enlarges);
}

// What has gathered becomes one sharp picture, for the filter that follows.
void FilterPainter::Flatten() {
  // The current whole picture may be the source of this draw, so the other one is the target.
  // `flat_` and `mix_` change only after the draw, since UseLast reads them.
  const int next = 1 - wholeIndex_;
  whole_[next].Bind(int(size_.x), int(size_.y));
  UseLast(false);
  DrawCorners();
  wholeIndex_ = next;
  flat_ = &whole_[next];
  mix_ = {};
}

void FilterPainter::BindSharp(bool smooth) {
  if (flat_) {
    flat_->BindColour(kSharp);
  } else {
    picture_->BindColour(kSharp);
  }
  Sampling{.smooth = smooth}.Bind(kSharp);
}

void FilterPainter::Rehearse(const draw2d::gpu::SmoothBuffer& picture) {
  const auto blur = base::MakeRef<RadialBlurFilter>();
  blur->glowGamma = 2;
  // Each filter flattens what stood before it: bloom the grade alone, the radial blur a soft
  // picture with gamma 1, the tilt shift one with gamma 2. So all three composers draw, and bloom
  // has used shrink and smear.
  Prepare({base::MakeRef<HueSaturationFilter>(0.5f), base::MakeRef<BloomFilter>(), blur,
           base::MakeRef<TiltShiftFilter>()},
          picture);
  Flatten();
}

// ---- Softness

void FilterPainter::Soften(const Filter& filter) {
  switch (filter.kind) {
    case Filter::Kind::Bloom:
      return Bloom(static_cast<const BloomFilter&>(filter));
    case Filter::Kind::RadialBlur:
      return RadialBlur(static_cast<const RadialBlurFilter&>(filter));
    case Filter::Kind::GodRays:
      return GodRays(static_cast<const GodRaysFilter&>(filter));
    case Filter::Kind::TiltShift:
      return TiltShift(static_cast<const TiltShiftFilter&>(filter));
    case Filter::Kind::HueSaturation:
    case Filter::Kind::ColorMatrix:
      return;
  }
}

void FilterPainter::Bloom(const BloomFilter& filter) {
  constexpr float kLines = 720;
  // The limit of 0.99 keeps Shrink from dividing by zero.
  Shrink(kQuarter, Within(filter.threshold, 0, 0.99f));
  // Blur widths are pixels of a picture 720 lines high, turned into shares of each side: 8 in a
  // picture of 2560 by 1440 is 16 pixels, or 0.00625 of the width.
  const Vec2 width = Vec2(std::max(filter.blurX, 0.0f), std::max(filter.blurY, 0.0f)) *
                     (size_.y / kLines) / size_;
  const int passes = static_cast<int>(Within(filter.quality, 1, 4));
  for (int i = 0; i < passes; ++i) {
    Draw({.count = 3, .way = {width.x / 3, 0}, .weight = 1.0f / 3});
    Draw({.count = 3, .way = {0, width.y / 3}, .weight = 1.0f / 3});
  }
  mix_.add = std::max(filter.exposure, 0.0f);
}

void FilterPainter::RadialBlur(const RadialBlurFilter& filter) {
  constexpr int kSamples = 16;
  Shrink(kQuarter);
  const Vec2 centre = PlaceOf(filter.cx, filter.cy);
  // Sixteen samples have fifteen gaps, so the last lies exactly `blurWidth` beyond the first.
  Draw({.count = kSamples,
        .focus = centre,
        .start = filter.blurStart,
        .step = filter.blurWidth / (kSamples - 1),
        .weight = 1.0f / kSamples});
  // Whoever stands near the centre stays sharp: up to here the smear is a small share of the height.
  constexpr float kSlight = 0.02f, kSharp = 1.5f;
  // With a softness of 0.2 the factor is 10 per picture height: the soft picture begins to show at
  // a distance of 0.15 and is alone from 0.25.
  const float softness = std::max(std::abs(filter.blurWidth), std::abs(filter.blurStart - 1));
  mix_.focus = {centre, size_ / size_.y * softness / kSlight};
  mix_.sharp = kSharp;
  mix_.gamma = Within(filter.glowGamma, 0.1f, 10);
  mix_.intensity = std::max(filter.intensity, 0.0f);
}

void FilterPainter::GodRays(const GodRaysFilter& filter) {
  const int steps = static_cast<int>(Within(filter.numSteps, 1, kMostSteps));
  constexpr int kFew = 24;  // more of them look at a smaller picture
  Shrink(steps > kFew ? 2 * kQuarter : kQuarter);
  // The negative step leads towards the source: density 1 in 4 steps samples at 1, 0.75, 0.5 and
  // 0.25 of the distance. Dividing the weight by the steps keeps brightness from growing with
  // their number.
  Draw({.count = steps,
        .focus = PlaceOf(filter.x, filter.y),
        .step = -filter.density / float(steps),
        .weight = std::max(filter.weight, 0.0f) / float(steps),
        .decay = Within(filter.decay, 0, 1)});
  mix_.add = std::max(filter.exposure, 0.0f);
}

void FilterPainter::TiltShift(const TiltShiftFilter& filter) {
  constexpr float kMost = 0.02f;  // radius, of the view's height at a distance of 1
  const float radius = std::max(filter.amount, 0.0f) * kMost;
  const Vec2 line = PlaceOf(0, filter.center);
  Shrink(kQuarter);
  // Five samples half a radius apart reach one radius to either side. The first way is scaled by
  // the aspect so that both blurs are equally wide in pixels.
  for (const Vec2 way : {Vec2(size_.y / size_.x, 0), Vec2(0, 1)}) {
    Draw({.count = 5, .focus = line, .way = way * (radius / 2), .tilt = 1, .weight = 0.2f});
  }
  // The zero ignores sideways distance. The soft picture is alone where the blur is `kFinest`
  // pixels across: amount 1 at 1080 lines gives 7.2, reached 0.14 of the height from the line.
  mix_.focus = {line, 0, 2 * radius * size_.y / kFinest};
}

void FilterPainter::Shrink(int times, float threshold) {
  const int width = std::max(int(size_.x) / times, 1), height = std::max(int(size_.y) / times, 1);
  softIndex_ = 1 - softIndex_;
  soft_[softIndex_].Bind(width, height);
  // For a quarter the four samples lie one pixel aside, and smooth sampling makes each the mean of
  // two by two pixels; for an eighth they lie two pixels aside.
  const float aside = float(times) / kQuarter;
  shrink_.Use({{aside / size_.x, aside / size_.y, threshold, 1 / (1 - threshold)}});
  BindSharp(true);
  DrawCorners();
}

void FilterPainter::Draw(const Smear& smear) {
  // Taken before the index turns, so that it still names the picture drawn last.
  const FrameBuffer& from = soft_[softIndex_];
  softIndex_ = 1 - softIndex_;
  soft_[softIndex_].Bind(from.width(), from.height());
  smear_.Use({{smear.focus, smear.start, smear.step},
              {smear.way, float(smear.count), smear.tilt},
              {smear.weight, smear.decay, 0, 0}});
  from.BindColour(kSharp);
  Sampling{}.Bind(kSharp);
  DrawCorners();
}

}  // namespace platform::draw3d
