// The file's numbers are little-endian, a text is its length in two bytes and then UTF-8.
//
//   header   "AWD", u8 major, u8 minor, u16 flags, u8 packing of the rest, u32 its length
//   block    u32 id, u8 space, u8 kind, u8 flags, u32 length, content; unknown kinds are skipped
//
// Lists of further values stand all through it. They are for other programs and are skipped.
#include <algorithm>
#include <map>
#include <optional>

#include "base/codec/codec.h"
#include "platform/draw3d/model/checks.h"
#include "platform/draw3d/model/formats/formats.h"
#include "platform/draw3d/model/formats/parts.h"

namespace platform::draw3d {
namespace {

using base::Bytes;

// Unpacks the body of a file, to at most 64 MiB, and turns its blocks into a Model in two steps.
// First each known block goes to its reader, which adds shapes, skeletons and movements to the
// figure at hand and keeps poses by id for the whole file. After the last block, movements become
// clips and figures become parts. So a movement may stand before its poses or its skeleton, but a
// mesh must come after the geometry it names.
constexpr std::size_t kLongestBody = 64 << 20;
// All clips of a file together: 10 minutes, each frame with a pose of its own. A few bytes may ask
// for a long time.
constexpr double kMostFrames = 10 * 60 * 30;

std::string ReadName(Bytes& block) { return block.ReadText(block.ReadLeU16()); }
void SkipList(Bytes& block) { block.ReadSpan(block.ReadLeU32()); }

// Three axes, then the place. Joints are never scaled: only where the axes point to counts.
JointPose ReadPose(Bytes& block) {
  glm::mat3 axes;
  for (int i = 0; i < 3; ++i) {
    axes[i] = ReadFloats<Vec3>(block);
    // Must come before the division by the length, which would fill the axis with NaN. Normalizing
    // then takes out the scale: (0, 2, 0) becomes (0, 1, 0).
    Check(glm::length(axes[i]) > 0, "an axis of length 0");
    axes[i] = glm::normalize(axes[i]);
  }
  return {ReadFloats<Vec3>(block), glm::normalize(glm::quat_cast(axes))};
}

// ---- Shapes

// What a part of a geometry says of its vertices, one kind after the other.
struct Streams {
  std::vector<Vec3> places, normals;
  std::vector<Vec2> pictures;
  std::vector<std::uint16_t> indices, joints;
  std::vector<float> weights;
};

template <class Entry, class Read>
void ReadAll(Bytes& stream, std::vector<Entry>& entries, Read read) {
  // The stream's size sets the number of entries, and the bytes of an incomplete last one stay
  // unread: 7 bytes give three 16-bit indices. A second stream of the same kind replaces the
  // first.
  entries.resize(stream.size() / sizeof(Entry));
  for (Entry& entry : entries) entry = read(stream);
}

// Gets a stream of its own, which the caller has already stepped over in the block. An unknown
// kind can therefore be left unread without shifting what follows.
void ReadStream(int kind, Bytes stream, Streams& part) {
  const auto number = [](Bytes& bytes) { return bytes.ReadLeU16(); };
  switch (kind) {
    case 1:
      return ReadAll(stream, part.places, ReadFloats<Vec3>);
    case 2:
      return ReadAll(stream, part.indices, number);
    case 3:
      return ReadAll(stream, part.pictures, ReadFloats<Vec2>);
    case 4:
      return ReadAll(stream, part.normals, ReadFloats<Vec3>);
    case 6:
      return ReadAll(stream, part.joints, number);
    case 7:
      return ReadAll(stream, part.weights, ReadFloat);
    default:
      return;
  }
}

void BindAll(const Streams& part, std::span<Vertex> vertices, int& jointsPerVertex) {
  // Joints per vertex are not stored but follow from the counts: 12 joints on 4 vertices make 3
  // each. A part without vertices gives 0 instead of a division by zero.
  const std::size_t each = vertices.empty() ? 0 : part.joints.size() / vertices.size();
  if (each == 0) return;
  // The division above drops a remainder, so it is multiplied back: 13 joints on 4 vertices also
  // give 3 each, but 12 is not 13 and the part is refused.
  Check(part.joints.size() == each * vertices.size() && part.weights.size() == part.joints.size(),
        "{} joints and {} weights of {} vertices", part.joints.size(), part.weights.size(),
        vertices.size());
  std::vector<Pull> pulls(each);
  for (std::size_t i = 0; i < vertices.size(); ++i) {
    for (std::size_t k = 0; k < each; ++k) {
      // Joints and weights lie vertex after vertex. With 3 each, entry 1 of vertex 2 is at 2 * 3 +
      // 1 = 7. The whole of `pulls` is overwritten in each round, so nothing stays from the vertex
      // before.
      pulls[k] = {part.joints[i * each + k], part.weights[i * each + k]};
    }
    Bind(vertices[i], pulls);
  }
  // The shape keeps the highest number among its parts, with 4 as the limit: parts with 2 and 6
  // joints per vertex lead to 4.
  jointsPerVertex = std::max(jointsPerVertex, static_cast<int>(std::min<std::size_t>(each, 4)));
}

// Each part becomes a sub-mesh.
void Append(const Streams& part, Shape& shape) {
  // The file counts a part's indices from that part's own first vertex, while the shape has one
  // list for all parts. With 100 vertices already there, index 5 becomes 105. `first` must be
  // taken before the new vertices are added.
  const std::size_t first = shape.vertices.size(), count = part.places.size();
  CheckRoom(shape, count);
  Check(part.indices.size() % 3 == 0, "{} indices are no triangles", part.indices.size());
  shape.subMeshes.push_back({.first = static_cast<std::uint32_t>(shape.indices.size()),
                             .count = static_cast<std::uint32_t>(part.indices.size())});
  for (const std::uint16_t index : part.indices) {
    Check(index < count, "index {} of {} vertices", index, count);
    shape.indices.push_back(static_cast<std::uint16_t>(first + index));
  }
  for (std::size_t i = 0; i < count; ++i) {
    Vertex vertex{.position = part.places[i]};
    if (i < part.normals.size()) vertex.normal = part.normals[i];
    if (i < part.pictures.size()) vertex.uv = part.pictures[i];
    shape.vertices.push_back(vertex);
  }
  // A single missing normal is enough to call for new ones. `first` tells where this part's
  // vertices begin, as those before it belong to earlier parts.
  if (part.normals.size() < count) AddNormals(shape, first);
  BindAll(part, std::span(shape.vertices).subspan(first), shape.jointsPerVertex);
}

// ---- Clips

// Relative to the parent; none: the joint keeps the pose in which it was modelled.
using Pose = std::vector<std::optional<JointPose>>;

// Steps name their poses by id. These are looked up in MakeClip, when the whole file has been
// read.
struct Movement {
  struct Step {
    std::uint32_t pose = 0;
    double frames = 0;  // until the next one
  };
  std::string name;
  std::vector<Step> steps;
};

// Whole milliseconds may stand for whole frames: 33 for one, 67 for two.
double FramesIn(int ms) {
  // A time less than 1 ms away from a whole number of frames is taken as that number. 50 ms are
  // 1.5 frames, almost 17 ms from the nearest whole, and stay 1.5.
  const double frames = ms / Clip::kFrameMs, whole = std::round(frames);
  return std::abs(frames - whole) * Clip::kFrameMs < 1 ? whole : frames;
}

// Where each frame lies between the steps. After the last one comes the first again.
std::vector<Clip::Moment> Lay(const std::vector<Movement::Step>& steps) {
  // Sums of fractions may end a hair above a whole number. Without this margin such a step would
  // get a frame too many.
  constexpr double kNothing = 1e-6;
  std::vector<Clip::Moment> frames;
  double start = 0;
  for (std::size_t i = 0; i < steps.size(); ++i) {
    const double end = start + steps[i].frames;
    // Steps of 1.5 and 1.5 frames give three moments: 0 and 1 lie in the first step with shares 0
    // and 0.67, 2 lies in the second with share 0.33. A step of 0 frames never enters the loop, so
    // nothing is divided by 0.
    while (static_cast<double>(frames.size()) < end - kNothing) {
      // The margin may have let the step before end slightly after this frame, which makes the
      // share a tiny negative number. It is raised to 0 below.
      const double share = (static_cast<double>(frames.size()) - start) / steps[i].frames;
      frames.push_back({static_cast<int>(i), static_cast<int>((i + 1) % steps.size()),
                        static_cast<float>(std::max(0.0, share))});
    }
    start = end;
  }
  // Steps that all last 0 ms would leave nothing, but a clip needs at least one frame. This one
  // shows the first step's pose.
  if (frames.empty()) frames.push_back({});
  return frames;
}

// ---- The file

class AwdReader {
 public:
  Model Read(Bytes& body);

 private:
  // A geometry and what stands behind it, until the next one.
  struct Figure {
    std::string name;
    Shape shape;
    Ref<Skeleton> skeleton;
    std::vector<Movement> movements;
  };

  void ReadBlock(int kind, std::uint32_t id, Bytes& block);
  void ReadGeometry(std::uint32_t id, Bytes& block);
  void ReadMesh(std::uint32_t id, Bytes& block);
  void ReadSkeleton(std::uint32_t id, Bytes& block);
  void ReadPoses(std::uint32_t id, Bytes& block);
  void ReadMovement(std::uint32_t id, Bytes& block);
  Ref<Clip> MakeClip(const Movement& movement, const Ref<Skeleton>& skeleton) const;
  const Pose& PoseOf(std::uint32_t id) const;

  // What comes before any geometry belongs to the first.
  Figure& Last() { return figures_[std::max<std::size_t>(geometries_, 1) - 1]; }

  // There is one figure from the start, so that a skeleton or movement ahead of any geometry has a
  // place to go. `geometries_` tells whether a geometry has claimed it.
  std::vector<Figure> figures_ = std::vector<Figure>(1);
  std::size_t geometries_ = 0;
  std::map<std::uint32_t, std::size_t> figureOf_;  // by the geometry's id
  // By the pose's id, and shared by the movements of all figures.
  std::map<std::uint32_t, Pose> poses_;
  // Frames asked for by all movements so far, plus one for each movement.
  double frames_ = 0;
};

void AwdReader::ReadGeometry(std::uint32_t id, Bytes& block) {
  // The first geometry takes over the figure that is already there (1 > 1 is false), the second
  // adds one (2 > 1). From here on Last() is the figure of this geometry.
  if (++geometries_ > figures_.size()) figures_.emplace_back();
  figureOf_[id] = geometries_ - 1;
  Figure& figure = Last();
  figure.name = ReadName(block);
  const int parts = block.ReadLeU16();
  SkipList(block);
  for (int i = 0; i < parts; ++i) {
    // The length counts from right behind itself and includes the list, so `end` has to be fixed
    // before the list is skipped.
    const std::size_t length = block.ReadLeU32(), end = block.position() + length;
    SkipList(block);
    Streams part;
    while (block.position() < end) {
      const int kind = block.ReadU8();
      block.ReadU8();
      ReadStream(kind, Bytes(block.ReadSpan(block.ReadLeU32())), part);
    }
    SkipList(block);
    Append(part, figure.shape);
  }
}

// It gives its geometry the name by which textures are found. One round a shape of an unknown kind
// is not seen.
void AwdReader::ReadMesh(std::uint32_t, Bytes& block) {
  // Parent and matrix, 52 bytes, are passed over: the shape stays in the coordinates of its
  // geometry, wherever the mesh is placed.
  constexpr std::size_t kParent = 4, kMatrix = 12 * sizeof(float);
  block.ReadSpan(kParent + kMatrix);
  std::string name = ReadName(block);
  const auto figure = figureOf_.find(block.ReadLeU32());
  // When several meshes use one geometry, the last of them gives the name.
  if (figure != figureOf_.end()) figures_[figure->second].name = std::move(name);
}

void AwdReader::ReadSkeleton(std::uint32_t, Bytes& block) {
  std::string name = ReadName(block);
  std::vector<Joint> joints(block.ReadLeU16());
  Check(!joints.empty() && joints.size() <= Skeleton::kMostJoints,
        "'{}' has {} joints of at most {}", name, joints.size(), Skeleton::kMostJoints);
  SkipList(block);
  std::vector<JointPose> toJoint;
  for (std::size_t i = 0; i < joints.size(); ++i) {
    Joint& joint = joints[i];
    block.ReadLeU16();
    // The file counts joints from 1 and writes 0 for none, which becomes -1 here.
    joint.parent = block.ReadLeU16() - 1;
    joint.name = ReadName(block);
    Check(joint.parent < static_cast<int>(i), "joint '{}' stands before its parent", joint.name);
    toJoint.push_back(ReadPose(block));
    // The file's pose leads from the model to the joint, so its inverse is the joint's pose in the
    // model. The parent's own pose then makes it relative: with a parent at x = 2 and a joint at x
    // = 5 the file has -2 and -5, and -2 + 5 = 3. This needs the parent's entry in `toJoint`,
    // hence the check of the order.
    joint.bind = toJoint[i].inverse();
    if (joint.parent >= 0) joint.bind = toJoint[joint.parent] * joint.bind;
    SkipList(block);
    SkipList(block);
  }
  Last().skeleton = base::MakeRef<Skeleton>(std::move(name), std::move(joints));
}

void AwdReader::ReadPoses(std::uint32_t id, Bytes& block) {
  ReadName(block);
  const std::size_t joints = block.ReadLeU16();
  Check(joints <= Skeleton::kMostJoints, "{} joints of at most {}", joints, Skeleton::kMostJoints);
  SkipList(block);
  Check(poses_.size() < kMostFrames, "more than {} poses", kMostFrames);
  // A pose with an id that was there before replaces the old one, and assign() clears its joints.
  // A joint whose leading byte is 0 stays empty and gets its bind pose in MakeClip.
  Pose& pose = poses_[id];
  pose.assign(joints, std::nullopt);
  for (auto& joint : pose) {
    if (block.ReadU8()) joint = ReadPose(block);
  }
}

void AwdReader::ReadMovement(std::uint32_t, Bytes& block) {
  Movement movement{.name = ReadName(block), .steps = {}};
  const std::size_t steps = block.ReadLeU16();
  SkipList(block);
  Check(steps > 0, "'{}' has no frames", movement.name);
  // A step takes 6 bytes: four for the pose's id, two for its milliseconds.
  CheckLeft(block, steps, 6);
  for (std::size_t i = 0; i < steps; ++i) {
    const std::uint32_t pose = block.ReadLeU32();
    movement.steps.push_back({pose, FramesIn(block.ReadLeU16())});
    // Lay() rounds a movement's sum up at most to the next whole frame, so with the extra one
    // below this total is not less than the frames really made.
    frames_ += movement.steps.back().frames;
  }
  ++frames_;  // the shortest clip takes room, too
  Check(frames_ <= kMostFrames, "'{}' makes the clips longer than 10 minutes", movement.name);
  Last().movements.push_back(std::move(movement));
}

void AwdReader::ReadBlock(int kind, std::uint32_t id, Bytes& block) {
  // The name only tells an error where it happened. A kind that is not in the table falls through
  // the loop and its block is ignored.
  constexpr struct {
    int kind;
    const char* name;
    void (AwdReader::*read)(std::uint32_t id, Bytes& block);
  } kKinds[] = {{1, "geometry", &AwdReader::ReadGeometry},
                {23, "mesh", &AwdReader::ReadMesh},
                {101, "skeleton", &AwdReader::ReadSkeleton},
                {102, "pose", &AwdReader::ReadPoses},
                {103, "clip", &AwdReader::ReadMovement}};
  for (const auto& known : kKinds) {
    if (known.kind != kind) continue;
    ReadAt(fmt::format("{} {}", known.name, id), [&] { (this->*known.read)(id, block); });
  }
}

// MakeClip keeps the address of the result. That holds because the map no longer changes once
// clips are made.
const Pose& AwdReader::PoseOf(std::uint32_t id) const {
  const auto pose = poses_.find(id);
  Check(pose != poses_.end(), "pose {} is missing", id);
  return pose->second;
}

Ref<Clip> AwdReader::MakeClip(const Movement& movement, const Ref<Skeleton>& skeleton) const {
  std::vector<const Pose*> poses;
  // The skeleton decides how many tracks there are, and further joints of a pose are ignored.
  // Without one, the longest pose decides.
  std::size_t joints = skeleton ? skeleton->joints().size() : 0;
  for (const Movement::Step& step : movement.steps) {
    poses.push_back(&PoseOf(step.pose));
    if (!skeleton) joints = std::max(joints, poses.back()->size());
  }
  const std::vector<Clip::Moment> frames = Lay(movement.steps);
  std::vector<Clip::Track> tracks(joints);
  for (std::size_t joint = 0; joint < joints; ++joint) {
    // A joint that the pose leaves out takes its bind pose, or the default pose when there is no
    // skeleton.
    const auto at = [&](int step) {
      const Pose& pose = *poses[step];
      if (joint < pose.size() && pose[joint]) return *pose[joint];
      return skeleton ? skeleton->joints()[joint].bind : JointPose();
    };
    // Each track gets one entry per frame, as the clip's constructor demands.
    for (const Clip::Moment& frame : frames) {
      const JointPose from = at(frame.from), to = at(frame.to);
      tracks[joint].rotations.push_back(glm::slerp(from.rotation, to.rotation, frame.share));
      tracks[joint].positions.push_back(glm::mix(from.position, to.position, frame.share));
    }
  }
  return base::MakeRef<Clip>(movement.name, static_cast<int>(frames.size()), true,
                             std::move(tracks));
}

Model AwdReader::Read(Bytes& body) {
  while (body.left() > 0) {
    const std::uint32_t id = body.ReadLeU32();
    body.ReadU8();
    const int kind = body.ReadU8();
    body.ReadU8();
    // The block is cut out of the body, which then already stands at the next one. A reader may
    // leave bytes unread.
    Bytes block(body.ReadSpan(body.ReadLeU32()));
    ReadBlock(kind, id, block);
  }
  Model model;
  for (Figure& figure : figures_) {
    std::vector<Ref<Clip>> clips;
    for (const Movement& movement : figure.movements) {
      ReadAt("clip '" + movement.name + "'",
             [&] { clips.push_back(MakeClip(movement, figure.skeleton)); });
    }
    // A file without geometry has no part to carry its clips, so they go to the model itself.
    if (geometries_ == 0) {
      model.clips = std::move(clips);
      break;
    }
    model.parts.push_back(
        MakePart(std::move(figure.name), std::move(figure.shape), figure.skeleton));
    model.parts.back().clips = std::move(clips);
  }
  return model;
}

// The rest of the file, unpacked.
Ref<Bytes> ReadBody(Bytes& file) {
  constexpr std::size_t kMark = 3;
  constexpr int kLongNumbers = 0b1110;
  file.SetPosition(kMark);
  const int major = file.ReadU8();
  file.ReadU8();
  Check(major == 2, "version {} instead of 2", major);
  Check((file.ReadLeU16() & kLongNumbers) == 0, "numbers of 64 bits are not supported");
  const int packing = file.ReadU8();
  Check(packing <= 2, "unknown packing {}", packing);
  constexpr std::uint32_t kUnknown = 0xFFFFFFFF;  // the writer sent it off before its end
  const std::uint32_t length = file.ReadLeU32();
  const auto body = base::MakeRef<Bytes>(file.ReadSpan(length == kUnknown ? file.left() : length));
  // With packing 0 the check below is satisfied before Inflate is called, so the name chosen here
  // for it has no effect.
  const char* const method = packing == 1 ? "zlib" : "lzma";
  Check(packing == 0 || base::Inflate(*body, method, kLongestBody), "damaged or cut off");
  return body;
}

}  // namespace

Model ReadAwd(std::span<const std::uint8_t> bytes) {
  return ReadAt("awd", [&] {
    Bytes file(bytes);
    return AwdReader().Read(*ReadBody(file));
  });
}

}  // namespace platform::draw3d
