/*
 * Holds the two shader texts and builds four programs from them: for the pages or a single
 * texture, with or without effects. ProgramFor picks one, and its Use has to be called before its
 * numbers are set.
 */
#include "platform/draw2d/paint/card_programs.h"

namespace platform::draw2d {
namespace {

// gl_Position keeps depth as w, and place.xy is already multiplied by it, so the card's division
// gives back the pixel. The array holds 32 effects of 7 rows, which has to fit kMostEffects and
// kEffectNumbers.
constexpr char kVertex[] = R"(
layout(location = 0) in vec3 place;   // pixels of the target times depth, depth
layout(location = 1) in vec2 texel;
layout(location = 2) in vec4 colour;
layout(location = 3) in uvec2 numbers;  // layer, effect
uniform vec4 target;                    // scale, shift
out vec3 at;
out vec4 tint;
#ifdef EFFECTS
uniform vec4 effects[7 * 32];
flat out vec4 rows[5];
out vec3 maskAt;
#endif

void main() {
  gl_Position = vec4(place.xy * target.xy + place.z * target.zw, 0.0, place.z);
  at = vec3(texel, float(numbers.x));
  tint = colour;
#ifdef EFFECTS
  int first = int(numbers.y) * 7;
  for (int i = 0; i < 5; ++i) rows[i] = effects[first + i];
  vec3 pixel = vec3(place.xy / place.z, 1.0);
  vec4 across = effects[first + 5], down = effects[first + 6];
  maskAt = vec3(dot(across.xyz, pixel), dot(down.xyz, pixel), across.w);
#endif
}
)";

// The matrix works on plain colours, so alpha is divided out before it and multiplied in again
// after it; 0.001 avoids a division by zero.
constexpr char kFragment[] = R"(
in vec3 at;
in vec4 tint;
#ifdef PAGES
uniform sampler2DArray picture;
#define AT at
#else
uniform sampler2D picture;
#define AT at.xy
#endif
#ifdef EFFECTS
uniform sampler2DArray pages;
flat in vec4 rows[5];
in vec3 maskAt;
#endif
out vec4 result;

void main() {
  vec4 colour = texture(picture, AT) * tint;
#ifdef EFFECTS
  vec4 plain = vec4(colour.rgb / max(colour.a, 0.001), colour.a);
  plain = vec4(dot(rows[0], plain), dot(rows[1], plain), dot(rows[2], plain), dot(rows[3], plain));
  plain = clamp(plain + rows[4], 0.0, 1.0);
  colour = vec4(plain.rgb * plain.a, plain.a) * texture(pages, maskAt).a;
#endif
  result = colour;
}
)";

}  // namespace

CardProgram::CardProgram(std::initializer_list<std::string> defines)
    : program("2D", kVertex, kFragment, defines),
      target(program.Uniform("target")),
      effects(program.Uniform("effects")),
      picture(program.Uniform("picture")),
      pages(program.Uniform("pages")) {}

void CardProgram::Use() {
  // Uniforms are set in the program in use, so this comes first.
  program.Use();
  program.SetUnit(picture, kPictureUnit);
  program.SetUnit(pages, kPagesUnit);
}

// The first call builds all four and needs a GL context; they are never deleted.
CardProgram& ProgramFor(bool pages, bool effects) {
  static auto* plain = new CardProgram({});
  static auto* plainPages = new CardProgram({"PAGES"});
  static auto* rich = new CardProgram({"EFFECTS"});
  static auto* richPages = new CardProgram({"PAGES", "EFFECTS"});
  if (effects) return pages ? *richPages : *rich;
  return pages ? *plainPages : *plain;
}

}  // namespace platform::draw2d
