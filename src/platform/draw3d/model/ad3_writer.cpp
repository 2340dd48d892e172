/*
 * Writes a Model as the bytes that the reader takes back. Body gathers the chunks, each filled by
 * WriteMesh, WriteSkeleton or WriteClip in a buffer of its own, and WriteAd3 puts the header
 * before them and packs them if asked. The order of fields and chunks must stay the same as in the
 * reader, since nothing but the order tells them apart. What breaks a limit tested here throws
 * std::logic_error.
 */
#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "base/codec/codec.h"
#include "base/text/bytes.h"
#include "platform/draw3d/model/ad3.h"
#include "platform/draw3d/model/ad3_format.h"

namespace platform::draw3d {
namespace {

using base::Bytes;

void WriteName(Bytes& out, std::string_view name) {
  // The length goes into one byte; a longer name would be cut to a wrong length and shift all that
  // follows.
  if (name.size() > 255) throw std::logic_error("ad3: a name of more than 255 bytes");
  out.WriteU8(static_cast<std::uint8_t>(name.size()));
  out.Write(name);
}

template <class Vector>
void WriteFloats(Bytes& out, const Vector& vector) {
  for (int i = 0; i < Vector::length(); ++i) out.WriteLeF32(vector[i]);
}

// Places are written as shares of the box round all of them.
template <class Vector>
struct Range {
  // All places must be added before Write or WritePlace is called, because shares are counted from
  // the final box.
  void Add(const Vector& place) {
    min = glm::min(min, place);
    max = glm::max(max, place);
  }
  void Write(Bytes& out) const {
    WriteFloats(out, min);
    WriteFloats(out, max);
  }
  void WritePlace(Bytes& out, const Vector& place) const {
    for (int i = 0; i < Vector::length(); ++i) {
      const float size = max[i] - min[i];
      // In a box from -2 to 2 the place 0 has share 0.5, which is 32767.5 and is rounded to 32768.
      // A flat axis has size 0 and gets share 0 instead of 0 / 0; the reader then returns the
      // lower bound.
      const float share = size > 0 ? (place[i] - min[i]) / size : 0;
      out.WriteLeU16(static_cast<std::uint16_t>(std::lround(share * ad3::kWholeShare)));
    }
  }
  // Starts inside out, so the first place added becomes both corners.
  Vector min{std::numeric_limits<float>::max()}, max{std::numeric_limits<float>::lowest()};
};

void WriteUnit(Bytes& out, float part) {
  // Rounding errors can leave a part slightly above 1, and 32768 would come back as a negative
  // number. Negative parts are stored in two's complement: -0.5 becomes -16384, written as 49152.
  const float held = std::clamp(part, -1.0f, 1.0f);
  out.WriteLeU16(static_cast<std::uint16_t>(std::lround(held * ad3::kWholeUnit)));
}

void WriteMesh(Bytes& out, const ModelPart& part) {
  const Shape& shape = part.geometry->shape();
  WriteName(out, part.name);
  out.WriteLeU16(static_cast<std::uint16_t>(shape.vertices.size()));
  out.WriteLeU32(static_cast<std::uint32_t>(shape.indices.size()));
  out.WriteU8(static_cast<std::uint8_t>(shape.jointsPerVertex));
  out.WriteU8(static_cast<std::uint8_t>(shape.subMeshes.size()));

  // A first pass finds the boxes, which must stand in the file before the places that are counted
  // in them.
  Range<Vec3> box;
  Range<Vec2> picture;
  for (const Vertex& vertex : shape.vertices) {
    box.Add(vertex.position);
    picture.Add(vertex.uv);
  }
  box.Write(out);
  picture.Write(out);
  for (const Vertex& vertex : shape.vertices) box.WritePlace(out, vertex.position);
  for (const Vertex& vertex : shape.vertices) {
    for (int i = 0; i < 3; ++i) WriteUnit(out, vertex.normal[i]);
  }
  for (const Vertex& vertex : shape.vertices) picture.WritePlace(out, vertex.uv);
  // Only the first `jointsPerVertex` entries are stored, none for a mesh without joints. The row
  // is taken by reference because the span points into it; a copy would be gone on return.
  const auto used = [&](const std::array<std::uint8_t, 4>& row) {
    return std::span(row).first(shape.jointsPerVertex);
  };
  for (const Vertex& vertex : shape.vertices) out.Write(used(vertex.joints));
  for (const Vertex& vertex : shape.vertices) out.Write(used(vertex.weights));

  for (const SubMesh& subMesh : shape.subMeshes) {
    WriteName(out, subMesh.name);
    out.WriteLeU32(subMesh.first);
    out.WriteLeU32(subMesh.count);
  }
  for (const std::uint16_t index : shape.indices) out.WriteLeU16(index);
}

void WriteSkeleton(Bytes& out, const Skeleton& skeleton) {
  WriteName(out, skeleton.name);
  out.WriteU8(static_cast<std::uint8_t>(skeleton.joints().size()));
  for (const Joint& joint : skeleton.joints()) {
    WriteName(out, joint.name);
    // Having no parent is -1 in memory and 255 in the file, as the byte has no sign.
    out.WriteU8(joint.parent < 0 ? ad3::kNoParent : static_cast<std::uint8_t>(joint.parent));
    const Quat& turn = joint.bind.rotation;
    // Bind poses are written as full floats, unlike those of clips: they are few, and an error in
    // a joint passes on to all joints below it.
    WriteFloats(out, joint.bind.position);
    WriteFloats(out, Vec4(turn.x, turn.y, turn.z, turn.w));
  }
}

void WriteClip(Bytes& out, const Clip& clip) {
  // The frames must fit the 16 bits written below.
  if (clip.frames > 65535 || clip.tracks().size() > Skeleton::kMostJoints) {
    throw std::logic_error("ad3: clip '" + clip.name + "' has too many frames or joints");
  }
  WriteName(out, clip.name);
  out.WriteU8(ad3::kFramesPerSecond);
  out.WriteLeU16(static_cast<std::uint16_t>(clip.frames));
  out.WriteU8(clip.looping ? ad3::kLoops : 0);
  out.WriteU8(static_cast<std::uint8_t>(clip.tracks().size()));
  // One box serves all joints of the clip, so the joint that ranges furthest sets the step for all
  // positions.
  Range<Vec3> box;
  for (const Clip::Track& track : clip.tracks()) {
    for (const Vec3& position : track.positions) box.Add(position);
  }
  box.Write(out);
  for (const Clip::Track& track : clip.tracks()) {
    // A row of one entry means that the part stands still. A clip of a single frame therefore gets
    // no flags and still reads back the same.
    out.WriteU8((track.rotations.size() > 1 ? ad3::kRotationMoves : 0) |
                (track.positions.size() > 1 ? ad3::kPositionMoves : 0));
    for (const Quat& turn : track.rotations) {
      for (const float part : {turn.x, turn.y, turn.z, turn.w}) WriteUnit(out, part);
    }
    for (const Vec3& position : track.positions) box.WritePlace(out, position);
  }
}

// The chunks of a body, counted.
struct Body {
  template <class Write, class Part>
  void Add(std::string_view kind, Write&& write, const Part& part) {
    // The content is written apart first, because its length stands before it and is only known
    // afterwards.
    Bytes chunk;
    write(chunk, part);
    bytes.Write(kind);
    bytes.WriteLeU32(static_cast<std::uint32_t>(chunk.size()));
    bytes.Write(chunk.span());
    ++chunks;
  }
  void Add(const std::vector<Ref<Clip>>& clips) {
    for (const Ref<Clip>& clip : clips) Add(ad3::kClip, WriteClip, *clip);
  }
  Bytes bytes;
  std::uint16_t chunks = 0;
};

}  // namespace

std::vector<std::uint8_t> WriteAd3(const Model& model, Packed packed) {
  Body body;
  // Loose clips must come before the first mesh; after one, the reader would give them to that
  // mesh.
  body.Add(model.clips);
  for (const ModelPart& part : model.parts) {
    body.Add(ad3::kMesh, WriteMesh, part);
    if (part.skeleton) body.Add(ad3::kSkeleton, WriteSkeleton, *part.skeleton);
    body.Add(part.clips);
  }
  // The reader refuses a longer body, so none is written. The limit holds for the size before
  // packing.
  if (body.bytes.size() > ad3::kLongestBody) throw std::logic_error("ad3: more than 64 MiB");

  Bytes file;
  file.Write(ad3::kMark);
  file.WriteLeU16(packed == Packed::Yes ? ad3::kPackedFlag : 0);
  file.WriteLeU16(body.chunks);
  // Length and checksum describe the unpacked body and must be taken before Deflate, which changes
  // these bytes in place.
  file.WriteLeU32(static_cast<std::uint32_t>(body.bytes.size()));
  file.WriteLeU32(base::Crc32(body.bytes.span()));
  if (packed == Packed::Yes && !base::Deflate(body.bytes)) {
    throw std::logic_error("ad3: the body cannot be packed");
  }
  file.Write(body.bytes.span());
  return std::move(file.vector());
}

}  // namespace platform::draw3d
