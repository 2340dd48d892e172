/*
 * Three fragment shaders that work in a chain: shrink makes a small picture, smear blurs it, and
 * compose lays it over the sharp one and grades the colours. Colours are premultiplied by alpha
 * throughout. The painter looks uniforms up by name and fills them by position, so a change here
 * needs its counterpart there.
 */
#include "platform/draw3d/render/filters/filter_shaders.h"

namespace platform::draw3d::shaders {

// The threshold is scaled by alpha to suit premultiplied colours, and the rest is stretched back
// to full range: with 0.6 an opaque 0.8 becomes 0.5, and 1 stays 1.
const char* const kShrink = R"(
in vec2 atUv;
uniform sampler2D picture;
uniform vec4 texel;  // size of a pixel, threshold, 1 / what is above it
out vec4 result;
void main() {
  vec4 sum = texture(picture, atUv + texel.xy) + texture(picture, atUv - texel.xy) +
             texture(picture, atUv + vec2(texel.x, -texel.y)) +
             texture(picture, atUv + vec2(-texel.x, texel.y));
  result = sum * 0.25;
  result.rgb = max(result.rgb - texel.z * result.a, 0.0) * texel.w;
}
)";

// Going back by half the span centres the samples: three of them lie at -1, 0 and +1 times
// `aside`.
const char* const kSmear = R"(
in vec2 atUv;
uniform sampler2D picture;
uniform vec4 focus;    // place, first distance, more for each sample
uniform vec4 way;      // more for each sample, number of samples, 1 = grows with the height
uniform vec4 weights;  // of the first sample, of each next one beside it
out vec4 result;
void main() {
  vec2 away = atUv - focus.xy;
  vec2 aside = way.xy * mix(1.0, abs(away.y), way.w);
  vec2 at = focus.xy + away * focus.z - aside * (way.z - 1.0) * 0.5;
  float weight = weights.x;
  vec4 sum = vec4(0);
  for (int i = 0; i < int(way.z); ++i) {
    sum += texture(picture, at) * weight;
    at += away * focus.w + aside;
    weight *= weights.y;
  }
  result = sum;
}
)";

const char* const kCompose = R"(
in vec2 atUv;
uniform sampler2D picture;
uniform vec4 grade0;  // factors of red, green and blue, offset
uniform vec4 grade1;
uniform vec4 grade2;
#ifdef SOFT
uniform sampler2D soft;
uniform vec4 focus;  // place, softness for each unit of distance
uniform vec4 tone;   // share that is added, gamma, intensity, softness up to which all is sharp
#endif
out vec4 result;
void main() {
  vec4 c = texture(picture, atUv);
#ifdef SOFT
  vec4 blurred = texture(soft, atUv);
  c = mix(c, blurred, clamp(length((atUv - focus.xy) * focus.zw) - tone.w, 0.0, 1.0));
  c.rgb += blurred.rgb * tone.x;
#ifdef GAMMA
  c.rgb = pow(c.rgb / max(c.a, 0.004), vec3(tone.y)) * c.a;
#endif
  c.rgb *= tone.z;
#endif
  result = vec4(max(vec3(dot(grade0, c), dot(grade1, c), dot(grade2, c)), 0.0), c.a);
}
)";

}  // namespace platform::draw3d::shaders
