/*
 * Turns the bytes of a model file into a Model and throws DataError at the first thing that does
 * not fit. ReadAd3 tests the mark, ReadBody unpacks the body and compares its length and checksum,
 * and ReadFile walks over the chunks and hands them to ReadMesh, ReadSkeleton or ReadClip. The
 * order of chunks carries meaning: a skeleton or a clip goes to the mesh read last before it.
 * Counts of vertices, indices and frames are compared with the bytes left before memory is taken
 * for them.
 */
#include <algorithm>

#include "base/codec/codec.h"
#include "platform/draw3d/model/ad3.h"
#include "platform/draw3d/model/ad3_format.h"
#include "platform/draw3d/model/checks.h"

namespace platform::draw3d {
namespace {

using base::Bytes;
using base::DataError;

std::string ReadName(Bytes& chunk) { return chunk.ReadText(chunk.ReadU8()); }

// A box or a rectangle, and places in it as shares of its size.
template <class Vector>
struct Range {
  explicit Range(Bytes& chunk) : min(ReadFloats<Vector>(chunk)) {
    // The file holds the lower corner and then the upper one. In a box from -2 to 2 a step is 4 /
    // 65535, so a stored 32768 gives about 0.00003 and 65535 gives 2. A flat axis has step 0 and
    // gives its lower bound for whatever is stored.
    step = (ReadFloats<Vector>(chunk) - min) / ad3::kWholeShare;
  }
  Vector Read(Bytes& chunk) const {
    Vector place = min;
    for (int i = 0; i < Vector::length(); ++i) place[i] += chunk.ReadLeU16() * step[i];
    return place;
  }
  Vector min, step;
};

float ReadUnit(Bytes& chunk) {
  // The cast to a signed number comes first: 49152 becomes -16384 and then about -0.5. Without it
  // negative parts would come out above 1.
  return static_cast<std::int16_t>(chunk.ReadLeU16()) / ad3::kWholeUnit;
}

Quat ReadTurn(Bytes& chunk) {
  Quat turn;
  for (const int i : {0, 1, 2, 3}) turn[i] = ReadUnit(chunk);  // x y z w
  const float length = glm::length(turn);
  Check(length > 0, "a turn of length 0");
  // Rounding to 16 bits leaves the length slightly off 1, so it is set right here; the check
  // before keeps this from dividing by 0.
  return turn / length;
}

// The joints of all vertices come first, then all weights, hence two loops and two bytes for each
// joint of a vertex.
void ReadJointsOfVertices(Bytes& chunk, Shape& shape) {
  CheckLeft(chunk, shape.vertices.size(), 2 * shape.jointsPerVertex);
  for (Vertex& vertex : shape.vertices) {
    for (int i = 0; i < shape.jointsPerVertex; ++i) vertex.joints[i] = chunk.ReadU8();
  }
  for (Vertex& vertex : shape.vertices) {
    int sum = 0;
    for (int i = 0; i < shape.jointsPerVertex; ++i) sum += vertex.weights[i] = chunk.ReadU8();
    // Weights are bytes with 255 as the whole, such as 200 + 55. The sum must be exact, or the
    // vertex would be scaled when its joints are mixed.
    Check(sum == 255, "weights that add up to {}", sum);
  }
}

void ReadSubMeshes(Bytes& chunk, Shape& shape, std::size_t count, std::size_t indices) {
  for (std::size_t i = 0; i < count; ++i) {
    // Initialisers in braces run from left to right, so the fields are read in the order of the
    // file.
    SubMesh part{.name = ReadName(chunk), .first = chunk.ReadLeU32(), .count = chunk.ReadLeU32()};
    // Subtracting instead of adding keeps two large 32-bit numbers from wrapping round. Of 300
    // indices, 240 + 60 passes and 240 + 63 does not, as only 60 are left.
    Check(part.first <= indices && part.count <= indices - part.first && part.count % 3 == 0,
          "sub-mesh '{}' has indices {} + {} of {}", part.name, part.first, part.count, indices);
    shape.subMeshes.push_back(std::move(part));
  }
}

void ReadMesh(Bytes& chunk, std::string name, Model& model) {
  Shape shape;
  const std::size_t vertices = chunk.ReadLeU16(), indices = chunk.ReadLeU32();
  shape.jointsPerVertex = chunk.ReadU8();
  const std::size_t subMeshes = chunk.ReadU8();
  Check(vertices > 0, "no vertices");
  Check(indices % 3 == 0, "{} indices are no triangles", indices);
  Check(shape.jointsPerVertex <= 4, "{} joints a vertex", shape.jointsPerVertex);
  Check(subMeshes >= 1 && subMeshes <= Shape::kMostSubMeshes, "{} sub-meshes", subMeshes);

  const Range<Vec3> box(chunk);
  const Range<Vec2> picture(chunk);
  // Eight numbers of 16 bits: three, three and two. They lie in three separate rows, not vertex by
  // vertex.
  constexpr std::size_t kVertexBytes = 16;  // position, normal, texture coordinates
  CheckLeft(chunk, vertices, kVertexBytes);
  shape.vertices.resize(vertices);
  for (Vertex& vertex : shape.vertices) vertex.position = box.Read(chunk);
  for (Vertex& vertex : shape.vertices) {
    for (int i = 0; i < 3; ++i) vertex.normal[i] = ReadUnit(chunk);
  }
  for (Vertex& vertex : shape.vertices) vertex.uv = picture.Read(chunk);
  if (shape.jointsPerVertex > 0) ReadJointsOfVertices(chunk, shape);
  ReadSubMeshes(chunk, shape, subMeshes, indices);

  // The count has 32 bits, so a damaged one could ask for gigabytes; this stops it before the
  // resize.
  CheckLeft(chunk, indices, sizeof(std::uint16_t));
  shape.indices.resize(indices);
  for (std::uint16_t& index : shape.indices) {
    index = chunk.ReadLeU16();
    Check(index < vertices, "index {} of {} vertices", index, vertices);
  }
  model.parts.push_back({.name = std::move(name),
                         .geometry = base::MakeRef<Geometry>(std::move(shape)),
                         .skeleton = {},
                         .clips = {}});
}

// Runs once the skeleton is there, because the mesh chunk comes earlier and cannot know how many
// joints will follow. A mesh with 0 joints a vertex passes unseen.
void CheckJoints(const ModelPart& part) {
  const Shape& shape = part.geometry->shape();
  const std::size_t joints = part.skeleton ? part.skeleton->joints().size() : 0;
  for (const Vertex& vertex : shape.vertices) {
    for (int i = 0; i < shape.jointsPerVertex; ++i) {
      Check(vertex.joints[i] < joints, "a vertex on joint {} of {}", vertex.joints[i], joints);
    }
  }
}

void ReadSkeleton(Bytes& chunk, std::string name, Model& model) {
  if (model.parts.empty()) return;  // of use only for the author of loose clips
  std::vector<Joint> joints(chunk.ReadU8());
  Check(!joints.empty() && joints.size() <= Skeleton::kMostJoints, "{} joints", joints.size());
  for (std::size_t i = 0; i < joints.size(); ++i) {
    Joint& joint = joints[i];
    joint.name = ReadName(chunk);
    const int parent = chunk.ReadU8();
    joint.parent = parent == ad3::kNoParent ? -1 : parent;
    // A parent must stand before its children: joint 3 may name 0, 1 or 2, or have none. This
    // rules out rings, and Animator::Skin relies on it to finish all joints in a single pass.
    Check(joint.parent < static_cast<int>(i), "joint '{}' is number {} and its parent {}",
          joint.name, i, parent);
    joint.bind.position = ReadFloats<Vec3>(chunk);
    const Vec4 turn = ReadFloats<Vec4>(chunk);
    Check(glm::length(turn) > 0, "joint '{}' has a turn of length 0", joint.name);
    // The file has x y z w, while the constructor of Quat takes w first.
    joint.bind.rotation = glm::normalize(Quat(turn.w, turn.x, turn.y, turn.z));
  }
  ModelPart& part = model.parts.back();
  part.skeleton = base::MakeRef<Skeleton>(std::move(name), std::move(joints));
  CheckJoints(part);
}

void ReadClip(Bytes& chunk, std::string name, Model& model) {
  const int rate = chunk.ReadU8(), frames = chunk.ReadLeU16();
  const bool loops = chunk.ReadU8() & ad3::kLoops;
  Check(rate == ad3::kFramesPerSecond, "{} frames a second", rate);
  Check(frames > 0, "no frames");
  std::vector<Clip::Track> tracks(chunk.ReadU8());
  const Range<Vec3> box(chunk);
  for (Clip::Track& track : tracks) {
    const int kind = chunk.ReadU8();
    // A part that does not move is stored once for the whole clip. With 20 frames where only the
    // rotation moves, a track takes 20 * 8 + 1 * 6 = 166 bytes. The vectors so have 1 or `frames`
    // entries, as the constructor of Clip demands.
    const std::size_t rotations = kind & ad3::kRotationMoves ? frames : 1;
    const std::size_t positions = kind & ad3::kPositionMoves ? frames : 1;
    CheckLeft(chunk, 1, rotations * 8 + positions * 6);
    track.rotations.resize(rotations);
    for (Quat& rotation : track.rotations) rotation = ReadTurn(chunk);
    track.positions.resize(positions);
    for (Vec3& position : track.positions) position = box.Read(chunk);
  }
  // Clips before the first mesh belong to the model itself, later ones to the latest mesh.
  auto& clips = model.parts.empty() ? model.clips : model.parts.back().clips;
  clips.push_back(base::MakeRef<Clip>(std::move(name), frames, loops, std::move(tracks)));
}

void ReadChunk(std::string_view kind, Bytes& chunk, Model& model) {
  const auto read = kind == ad3::kMesh       ? ReadMesh
                    : kind == ad3::kSkeleton ? ReadSkeleton
                    : kind == ad3::kClip     ? ReadClip
                                             : nullptr;
  // Leaves before the name is read, since an unknown chunk need not begin with one.
  if (!read) return;
  const std::string name = ReadAt(kind, [&] { return ReadName(chunk); });
  // The name is read under the kind alone; from here on errors carry both, and ReadAd3 puts "ad3"
  // before them.
  ReadAt(fmt::format("{} '{}'", kind, name), [&] { read(chunk, name, model); });
}

// The body behind the header, unpacked.
Ref<Bytes> ReadBody(Bytes& file, bool packed) {
  const std::size_t length = file.ReadLeU32();
  const std::uint32_t sum = file.ReadLeU32();
  // Comes before Inflate, so that a false length cannot make it unpack more than the limit.
  Check(length <= ad3::kLongestBody, "a body of {} bytes", length);
  auto body = base::MakeRef<Bytes>(file.ReadSpan(file.left()));
  Check(!packed || base::Inflate(*body, "zlib", length), "damaged or cut off");
  Check(body->size() == length, "{} of {} bytes", body->size(), length);
  Check(base::Crc32(body->span()) == sum, "damaged: wrong checksum");
  return body;
}

Model ReadFile(Bytes& file) {
  file.SetPosition(ad3::kMark.size());
  const int flags = file.ReadLeU16(), chunks = file.ReadLeU16();
  const Ref<Bytes> body = ReadBody(file, flags & ad3::kPackedFlag);
  Model model;
  for (int i = 0; i < chunks; ++i) {
    const std::string kind = body->ReadText(4);
    // Each chunk is read through its own Bytes, so a reader cannot run into the next chunk, and
    // what it leaves unread does not shift the next one.
    Bytes chunk(body->ReadSpan(body->ReadLeU32()));
    ReadChunk(kind, chunk, model);
  }
  // Can only be asked at the end, as a skeleton may follow its mesh at some distance.
  for (const ModelPart& part : model.parts) {
    Check(part.skeleton || !part.geometry->skinned(), "MESH '{}': joints without a skeleton",
          part.name);
  }
  return model;
}

}  // namespace

bool IsAd3(std::span<const std::uint8_t> bytes) {
  return bytes.size() >= ad3::kMark.size() &&
         std::equal(ad3::kMark.begin(), ad3::kMark.end(), bytes.begin());
}

Model ReadAd3(std::span<const std::uint8_t> bytes) {
  if (!IsAd3(bytes)) throw DataError("ad3: no model file of version 1");
  return ReadAt("ad3", [&] {
    Bytes file(bytes);
    return ReadFile(file);
  });
}

}  // namespace platform::draw3d
