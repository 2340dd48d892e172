/*
 * Holds GLSL sources as strings, which Programs joins and varies by switches. kPiece places the
 * corners for surfaces, outlines, x-rays and shadows; particles and the overlay have a pair of
 * their own. Both stages of a piece's program get the same switches, and what the second takes
 * under a switch the first must hand over under it too. Colours of pieces and particles leave
 * multiplied by alpha, so blending must not multiply them again.
 */
#include "platform/draw3d/render/programs/shaders.h"

namespace platform::draw3d::shaders {

// The same as the structs of blocks.h.
const char* const kBlocks = R"(
layout(std140) uniform Picture {
  mat4 toPicture;
  mat4 toShadow;
  vec4 eye;
  vec4 pixel;
  vec4 shadow;
  vec4 bias;
};
struct Light {
  vec4 place;
  vec4 diffuse;
  vec4 specular;
  vec4 reach;
};
layout(std140) uniform Piece {
  vec4 model[3];
  vec4 color;
  vec4 ambient;
  vec4 cut;
  vec4 steps;
  vec4 fresnel;
  vec4 outline;
  vec4 xRay;
  vec4 jointsUsed;
  vec4 counts;
  Light lights[4];
};
)";

const char* const kPiece = R"(
layout(location = 0) in vec3 place;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 uv;
layout(location = 3) in vec3 outward;
layout(location = 4) in vec4 tint;  // a vertex without it has alpha 1

out vec2 atUv;
out float alpha;
#ifdef BY_VERTEX
out vec3 light;
out vec3 inShadow;
#else
out vec3 atPlace;
out vec3 facing;
#endif

struct Rows {
  vec4 x, y, z;
};
vec3 Times(Rows m, vec4 v) { return vec3(dot(m.x, v), dot(m.y, v), dot(m.z, v)); }

// For normals, also where a mesh is stretched or mirrored.
vec3 TimesNormal(Rows m, vec3 v) {
  vec3 x = cross(m.y.xyz, m.z.xyz), y = cross(m.z.xyz, m.x.xyz), z = cross(m.x.xyz, m.y.xyz);
  return vec3(dot(x, v), dot(y, v), dot(z, v)) * sign(dot(m.x.xyz, x));
}

#ifdef SKINNED
layout(location = 5) in uvec4 joints;
layout(location = 6) in vec4 weights;
layout(std140) uniform Skin {
  vec4 rows[384];
};

Rows Pose() {
  vec4 share = weights * jointsUsed;
  share /= dot(share, vec4(1));
  Rows pose = Rows(vec4(0), vec4(0), vec4(0));
  for (int i = 0; i < 4; ++i) {
    int row = int(joints[i]) * 3;
    pose.x += share[i] * rows[row];
    pose.y += share[i] * rows[row + 1];
    pose.z += share[i] * rows[row + 2];
  }
  return pose;
}
#endif

void main() {
  vec3 at = place, front = normal, push = outward * outline.w;
#ifdef SKINNED
  Rows pose = Pose();
  at = Times(pose, vec4(at, 1));
  front = Times(pose, vec4(front, 0));
  push = Times(pose, vec4(push, 0));
#endif
  Rows stand = Rows(model[0], model[1], model[2]);
  at = Times(stand, vec4(at, 1));
  atUv = uv;
  alpha = tint.a;

#ifdef SHADOW
  gl_Position = toShadow * vec4(at, 1);
  gl_Position.xyz = gl_Position.xyz * 2.0 - 1.0;
#else
  front = TimesNormal(stand, front);
  gl_Position = toPicture * vec4(at, 1);
#ifdef OUTLINE
  // Far away the line stays as wide as a pixel.
  push = Times(stand, vec4(push, 0));
  float least = pixel.y * pixel.x * gl_Position.w;
  push *= max(1.0, least / max(length(push), 1e-6));
  gl_Position = toPicture * vec4(at + push, 1);
#endif
#ifdef BEHIND
  // Only what lies a good deal before it hides it: neither the ground under its feet nor somebody
  // with whom it is at grips, or it would be torn into patches.
  const float kDeal = 80.0;
  vec4 nearer = toPicture * vec4(at + kDeal * normalize(eye.xyz - at), 1);
  gl_Position.z = nearer.z / nearer.w * gl_Position.w;
#endif
#ifdef BY_VERTEX
  front = normalize(front);
  light = lights[0].diffuse.rgb * max(dot(front, lights[0].place.xyz), 0.0);
  inShadow = (toShadow * vec4(at + front * bias.x, 1)).xyz - vec3(0, 0, cut.w * bias.y);
#else
  atPlace = at;
  facing = front;
#endif
#endif
}
)";

// The picture's colour comes multiplied by alpha: it is divided out for the lighting and
// multiplied in again at the end. So the threshold in ambient.w must be above 0, or an alpha of 0
// reaches the division. Shade takes four samples; with one, two or three of them lit it gives
// about 0.02, 0.5 and 0.98. InSteps with 3 levels and a soft edge from 0.8 turns 0.5 into 1/3.
// CHANGED applies two changes whatever counts.y says, so an unused one must keep its defaults,
// which do no more than clamp. With cut.y at 1 the result has alpha 0 and just adds light.
const char* const kSurface = R"(
in vec2 atUv;
in float alpha;
#ifdef BY_VERTEX
in vec3 light;
in vec3 inShadow;
#else
in vec3 atPlace;
in vec3 facing;
#endif
uniform sampler2D picture;
out vec4 result;

#ifdef SHADOWED
uniform highp sampler2DShadow shadows;

// 0 in the shadow, 1 in the light, with a crisp edge. Most places lie outside of the map, or get so
// little light anyhow that nobody would see the difference: they are not looked up.
float Shade(vec3 at, vec3 given) {
  vec2 aside = abs(at.xy - 0.5);
  float left = (shadow.x - 1.0 / gl_FragCoord.w) * shadow.y;
  bool isSeen = max(given.r, max(given.g, given.b)) > 1.0 / 512.0;
  int samples = isSeen && left > 0.0 && max(aside.x, aside.y) < 0.5 ? 4 : 0;
  float spread = max(shadow.z * 0.5, pixel.x / gl_FragCoord.w * bias.z * 0.35);
  float light = 0.0;
  for (int i = 0; i < samples; ++i) {
    vec2 way = vec2((i & 1) * 2 - 1, (i & 2) - 1) * spread;
    light += textureLod(shadows, at + vec3(way, 0), 0.0);
  }
  light = samples == 0 ? 1.0 : smoothstep(0.2, 0.8, light * 0.25);
  return mix(1.0, light, clamp(left, 0.0, 1.0));
}
#endif

#ifdef CHANGED
struct Change {
  mat4 factors;
  vec4 offsets;
  vec4 target;
  vec4 share;
};
layout(std140) uniform Changes {
  Change changes[8];
  vec4 mirrors[2];
};
#endif

#ifdef FULL
uniform sampler2D bumps;
uniform sampler2D surroundings0;
uniform sampler2D surroundings1;
uniform sampler2D mask0;
uniform sampler2D mask1;

vec3 Bump(vec3 front) {
  vec3 right = dFdx(atPlace), up = dFdy(atPlace);
  vec2 uvRight = dFdx(atUv), uvUp = dFdy(atUv);
  vec3 a = cross(up, front), b = cross(front, right);
  float side = sign(dot(front, cross(right, up)));
  vec3 alongU = (a * uvRight.x + b * uvUp.x) * side, alongV = (a * uvRight.y + b * uvUp.y) * side;
  float size = max(dot(alongU, alongU), dot(alongV, alongV));
  vec3 bump = texture(bumps, atUv).xyz * 2.0 - 1.0;
  return normalize((alongU * bump.x - alongV * bump.y) * inversesqrt(max(size, 1e-12)) +
                   front * bump.z);
}

// Where a look meets the surroundings. One picture serves for all six sides, or it holds them beside
// each other: right, left, above, below, ahead and behind.
vec2 SideOf(vec3 way, ivec2 size) {
  vec3 far = abs(way), to = sign(way);
  vec3 side = far.x >= max(far.y, far.z) ? vec3(vec2(-to.x * way.z, -way.y) / far.x, 0.5 - to.x * 0.5)
              : far.y >= far.z           ? vec3(vec2(way.x, to.y * way.z) / far.y, 2.5 - to.y * 0.5)
                                         : vec3(vec2(to.z * way.x, -way.y) / far.z, 4.5 - to.z * 0.5);
  vec2 place = side.xy * 0.5 + 0.5;
  if (size.x != 6 * size.y) return place;
  float edge = 0.5 / float(size.y);  // beyond it the next side would shine through
  return vec2((side.z + clamp(place.x, edge, 1.0 - edge)) / 6.0, place.y);
}

float Share(vec4 numbers, float mask, float rim) {
  return numbers.x * mask * (numbers.z + (1.0 - numbers.z) * pow(rim, numbers.y));
}
#endif

#ifdef SHINY
float InSteps(float light) {
  float level = light * steps.x;
  float stepped = (floor(level) + smoothstep(steps.y, 1.0, fract(level))) / steps.x;
  return mix(light, stepped, steps.z);
}

// What a light gives to the place, where nothing shades it: to its colour, and as a highlight.
void Give(Light from, vec3 front, vec3 toEye, float rim, out vec3 light, out vec3 shine) {
  vec3 way = from.place.xyz - atPlace * from.place.w;
  float far = length(way);
  way /= far;
  float strength = clamp(from.reach.x + from.reach.y * far, 0.0, 1.0);
  light = from.diffuse.rgb * (strength * InSteps(max(dot(front, way), 0.0)));
  vec3 between = normalize(way + toEye);
  float edge = mix(rim, 1.0 - clamp(dot(between, toEye), 0.0, 1.0), fresnel.z);
  float glance = pow(max(dot(front, between), 0.0), cut.z) *
                 (fresnel.y + (1.0 - fresnel.y) * pow(edge, fresnel.x));
  shine = from.specular.rgb * (strength * glance);
}
#endif

#ifdef CHANGED
vec4 Changed(vec4 c, Change change, float distance, vec4 mirrored0, vec4 mirrored1) {
  c = clamp(c * change.factors + change.offsets, 0.0, 1.0);
  float share = clamp(change.share.x + change.share.y * distance, 0.0, 1.0);
  vec3 target = change.target.rgb;
#ifdef FULL
  share += mirrored0.a * change.share.z + mirrored1.a * change.share.w;
  target += mirrored0.rgb * change.share.z + mirrored1.rgb * change.share.w;
#endif
  return vec4(mix(c.rgb, target, share), c.a);
}
#endif

void main() {
  vec4 c = texture(picture, atUv, -1.0);
  if (c.a < ambient.w) discard;
  c.rgb *= color.rgb / c.a;

#ifdef BY_VERTEX
  float shade = 1.0;
#ifdef SHADOWED
  shade = Shade(inShadow, light);
#endif
  c.rgb *= ambient.rgb + light * shade;
#endif

#ifdef SHINY
  vec3 front = normalize(gl_FrontFacing ? facing : -facing);
#ifdef FULL
  front = Bump(front);
#endif
  vec3 toEye = eye.xyz - atPlace;
  float distance = length(toEye);
  toEye /= distance;
  float rim = 1.0 - clamp(dot(front, toEye), 0.0, 1.0);
  vec3 light, shine;
  Give(lights[0], front, toEye, rim, light, shine);
  vec3 inShadow = (toShadow * vec4(atPlace + front * bias.x, 1)).xyz - vec3(0, 0, cut.w * bias.y);
#ifdef FULL
  float shade = Shade(inShadow, vec3(1));
#else
  float shade = Shade(inShadow, (light + shine) * lights[0].diffuse.w);
#endif
  float left = mix(1.0, shade, lights[0].diffuse.w);
  light = light * left + ambient.rgb;
  shine *= left;
#ifdef FULL
  for (int i = 1; i < int(counts.x); ++i) {
    vec3 more, glow;
    Give(lights[i], front, toEye, rim, more, glow);
    left = mix(1.0, shade, lights[i].diffuse.w);
    light += more * left;
    shine += glow * left;
  }
#endif
  c.rgb = c.rgb * light + shine;
#endif

#ifdef CHANGED
  vec4 mirrored0 = vec4(0), mirrored1 = vec4(0);
#ifdef FULL
  vec3 seen = reflect(-toEye, front);
  mirrored0 = vec4(texture(surroundings0, SideOf(seen, textureSize(surroundings0, 0))).rgb,
                   Share(mirrors[0], texture(mask0, atUv).r, rim));
  mirrored1 = vec4(texture(surroundings1, SideOf(seen, textureSize(surroundings1, 0))).rgb,
                   Share(mirrors[1], texture(mask1, atUv).r, rim));
#endif
  c = Changed(c, changes[0], distance, mirrored0, mirrored1);
  c = Changed(c, changes[1], distance, mirrored0, mirrored1);
#ifdef FULL
  for (int i = 2; i < int(counts.y); ++i) {
    c = Changed(c, changes[i], distance, mirrored0, mirrored1);
  }
#endif
#endif

  c.a = max(c.a, cut.x) * color.a * alpha;
  result = vec4(c.rgb, 1.0 - cut.y) * c.a;
}
)";

// The alpha of the piece fades colour and cover together. The width is settled in kPiece, which
// pushes the corners under the same switch.
const char* const kOutline = R"(
in float alpha;
out vec4 result;
void main() {
  result = vec4(outline.rgb, 1) * (color.a * alpha);
}
)";

// The body is mixed with 36 hundredths of white: a channel of 0.5 becomes 0.68, and about 0.6 once
// it is multiplied by the alpha of 0.88. The edge turns the same 0.5 into 0.9 and is opaque. The
// alpha of the piece is not read, so a figure that fades shows as strongly as others.
const char* const kXRay = R"(
out vec4 result;
void main() {
#ifdef OUTLINE
  result = vec4(mix(xRay.rgb, vec3(1), 0.8), 1);
#else
  result = vec4(mix(xRay.rgb, vec3(1), 0.36), 1) * 0.88;
#endif
}
)";

// Gives no colour, as depth is what the shadow map keeps. The alpha of the piece is not looked at,
// just that of its picture, so fading does not thin the shadow here.
const char* const kShadow = R"(
in vec2 atUv;
uniform sampler2D picture;
void main() {
  if (texture(picture, atUv).a < ambient.w) discard;
}
)";

// The corners come in scene space, so no model matrix is applied and many particles can share one
// call. For the same reason tint, offset and part of the picture are given with each corner. The
// part is handed on flat, as it must not be blended across a triangle.
const char* const kParticles = R"(
layout(location = 0) in vec3 place;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 tint;  // multiplied by alpha
layout(location = 3) in vec3 more;  // likewise
layout(location = 4) in vec4 part;
out vec2 atUv;
out vec4 factor;
out vec3 offset;
flat out vec4 within;
void main() {
  atUv = uv;
  factor = tint;
  offset = more;
  within = part;
  gl_Position = toPicture * vec4(place, 1);
}
)";

const char* const kParticle = R"(
in vec2 atUv;
in vec4 factor;
in vec3 offset;
flat in vec4 within;
uniform sampler2D picture;
out vec4 result;
void main() {
#ifdef SCROLLS
  vec4 c = textureLod(picture, within.xy + fract(atUv) * within.zw, 0.0);
#else
  vec4 c = texture(picture, atUv);
#endif
  if (c.a < ambient.w) discard;
  result = c * factor + vec4(offset * c.a, 0);
}
)";

// Needs no vertex buffer: corners 0, 1 and 2 fall on (-1, -1), (3, -1) and (-1, 3), one triangle
// that reaches beyond the screen. Clipping leaves exactly the screen, with atUv from 0 to 1 across
// it.
const char* const kOverlayCorners = R"(
out vec2 atUv;
void main() {
  atUv = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
  gl_Position = vec4(atUv * 2.0 - 1.0, 0, 1);
}
)";

// Hands the picture on as it is, alpha included, so how it mixes is up to the blend state.
const char* const kOverlay = R"(
in vec2 atUv;
uniform sampler2D picture;
out vec4 result;
void main() {
  result = texture(picture, atUv);
}
)";

}  // namespace platform::draw3d::shaders
