/*
 * Checks that DecodeModel brings back models from awd, 3ds and md5mesh bytes and refuses broken
 * ones. The tests take a model from MakeFigure or build one by hand, turn it into a file with the
 * writers of foreign_files.h, and compare what Decode returns with the source or with numbers
 * worked out beforehand. Faulty files go through ErrorOf, which turns a DataError into its text.
 * Writers and readers are held against each other, so a change to a layout on one side needs the
 * same change on the other.
 */
#include <gtest/gtest.h>

#include "base/codec/codec.h"
#include "base/text/text.h"
#include "tests/platform/draw3d/figure.h"
#include "tests/platform/draw3d/foreign_files.h"

namespace platform::draw3d {
namespace {

Model Decode(const std::string& file) { return DecodeModel(base::Bytes(file).span()); }

using base::ReplaceFirst;

// An empty text means the file was read. Other exceptions pass through and fail the test, so bad
// input has to end in a DataError.
std::string ErrorOf(const std::string& file) {
  try {
    Decode(file);
    return "";
  } catch (const base::DataError& error) {
    return error.what();
  }
}

// Keeps the first 7 bytes of the head, sets the packing byte to 1 and writes the packed size in
// place of the plain one. Deflate works on `body` in place, so it must run before the size is
// taken.
std::string Compressed(const std::string& file) {
  constexpr std::size_t kPacking = 7, kHead = 12;
  base::Bytes body(file.substr(kHead));
  base::Deflate(body);
  return file.substr(0, kPacking) + Line().U8(1).U32(body.size()).text() + std::string(body.view());
}

// Corner by corner: a format may number the vertices as it likes.
void ExpectSameShape(const Shape& is, const Shape& wanted) {
  ASSERT_EQ(is.indices.size(), wanted.indices.size());
  for (std::size_t i = 0; i < is.indices.size(); ++i) {
    const Vertex& vertex = is.vertices[is.indices[i]];
    const Vertex& wantedVertex = wanted.vertices[wanted.indices[i]];
    ASSERT_LT(glm::distance(vertex.position, wantedVertex.position), 0.001f) << i;
    ASSERT_LT(glm::distance(vertex.normal, wantedVertex.normal), 0.001f) << i;
    ASSERT_LT(glm::distance(vertex.uv, wantedVertex.uv), 0.001f) << i;
    // The count comes from the shape that was read, so a format without joints skips this. A
    // weight may be off by 1, having gone through a float and back.
    for (int k = 0; k < is.jointsPerVertex; ++k) {
      ASSERT_EQ(vertex.joints[k], wantedVertex.joints[k]) << i;
      ASSERT_NEAR(vertex.weights[k], wantedVertex.weights[k], 1) << i;
    }
  }
}

void ExpectSameSkeleton(const Skeleton& is, const Skeleton& wanted) {
  ASSERT_EQ(is.joints().size(), wanted.joints().size());
  for (std::size_t i = 0; i < is.joints().size(); ++i) {
    const Joint &joint = is.joints()[i], &other = wanted.joints()[i];
    EXPECT_EQ(joint.name, other.name);
    EXPECT_EQ(joint.parent, other.parent);
    EXPECT_LT(glm::distance(joint.bind.position, other.bind.position), 0.001f) << joint.name;
    // A quaternion and its negative are the same turn, hence the absolute value. The dot product
    // is the cosine of half the angle between the two, so 0.9999 lets about 1.6 degrees pass.
    EXPECT_GT(std::abs(glm::dot(joint.bind.rotation, other.bind.rotation)), 0.9999f) << joint.name;
  }
}

// Whether the clip loops is not compared, since AwdClip writes nothing about it.
void ExpectSameClip(const Clip& is, const Clip& wanted) {
  EXPECT_EQ(is.name, wanted.name);
  ASSERT_EQ(is.frames, wanted.frames);
  ASSERT_EQ(is.tracks().size(), wanted.tracks().size());
  for (std::size_t joint = 0; joint < is.tracks().size(); ++joint) {
    for (int frame = 0; frame < is.frames; ++frame) {
      const Clip::Moment moment{frame, frame, 0};
      const JointPose pose = is.PoseOf(joint, moment), other = wanted.PoseOf(joint, moment);
      ASSERT_LT(glm::distance(pose.position, other.position), 0.001f) << joint << " at " << frame;
      ASSERT_GT(std::abs(glm::dot(pose.rotation, other.rotation)), 0.9999f) << joint;
    }
  }
}

TEST(Formats, AreReadAsTheyWereWritten) {
  Model figure = MakeFigure();
  const ModelPart& wanted = figure.parts[0];
  std::vector<Joint> joints = wanted.skeleton->joints();
  // Turned about three axes, so that a swapped axis or a wrong sign in a reader shows. `wanted`
  // refers to the part itself and therefore sees the new skeleton.
  for (Joint& joint : joints) joint.bind.rotation = TurnOf({20, 30, -50});
  figure.parts[0].skeleton = base::MakeRef<Skeleton>("turned", joints);
  const struct {
    const char* name;
    std::string file;
    std::size_t clips = 0;
    bool moves = true;
    std::size_t subMeshes = 2;
  } cases[] = {
      {"awd", WriteAwd(figure), 2},
      {"packed awd", Compressed(WriteAwd(figure)), 2},
      {"3ds", Write3ds(figure), 0, false},
      {"md5mesh", WriteMd5(figure), 0, true, 1},
      {"md5mesh with its triangles the other way", WriteMd5(figure, {0, 2, 1}), 0, true, 1},
  };
  for (const auto& [name, file, clips, moves, subMeshes] : cases) {
    SCOPED_TRACE(name);
    const Model read = Decode(file);
    ASSERT_EQ(read.parts.size(), 1u);
    const ModelPart& is = read.parts[0];
    EXPECT_EQ(is.name, wanted.name);
    ExpectSameShape(is.geometry->shape(), wanted.geometry->shape());
    ASSERT_EQ(is.geometry->shape().subMeshes.size(), subMeshes);
    for (std::size_t i = 1; i < subMeshes; ++i) {
      EXPECT_EQ(is.geometry->shape().subMeshes[i].first,
                wanted.geometry->shape().subMeshes[i].first);
    }
    EXPECT_EQ(is.geometry->shape().jointsPerVertex, moves ? 2 : 0);
    ASSERT_EQ(is.skeleton != nullptr, moves);
    if (moves) ExpectSameSkeleton(*is.skeleton, *wanted.skeleton);
    ASSERT_EQ(is.clips.size(), clips);
    for (std::size_t i = 0; i < clips; ++i) ExpectSameClip(*is.clips[i], *wanted.clips[i]);
    // Makes up to about 99 cuts, from the empty file on; the 1 keeps the step above 0 for short
    // files. A file of 10000 bytes is cut in steps of 102.
    for (std::size_t length = 0; length < file.size(); length += 1 + file.size() / 99) {
      EXPECT_NE(ErrorOf(file.substr(0, length)), "") << length;
    }
  }
}

TEST(Formats, ClipsOfAwdAreLaidOnOurFrames) {
  // Ten poses of 50 ms last 500 ms, which makes 15 frames of 33.3 ms. Frame 3 lies at 100 ms, on
  // pose 2, so the root stands at 3 / 1.5 = 2.
  const Ref<Clip> fall = MakeClip("fall", {}, false);  // 10 poses, one unit higher each
  const Model read = Decode(AwdFile(AwdClip(*fall, 1, 50)));
  EXPECT_TRUE(read.parts.empty());
  ASSERT_EQ(read.clips.size(), 1u);
  ASSERT_EQ(read.clips[0]->frames, 15);
  for (const int frame : {0, 3, 7}) {
    EXPECT_NEAR(read.clips[0]->tracks()[0].positions[frame].y, frame / 1.5f, 0.001f);
  }
}

// A skeleton belongs to the geometry before it, and one that comes first to the first; whoever has
// none is rigid.
TEST(Formats, SkeletonsOfAwdFindTheirMesh) {
  const ModelPart part = MakeFigure().parts[0];
  const std::string shape = AwdGeometry(part.geometry->shape()),
                    joints = AwdSkeleton(*part.skeleton);
  // Skeleton 1 waits for geometry 2, skeleton 5 goes to geometry 4, and geometry 3 gets none.
  // Parts keep the order of the geometries, not of the meshes that name them. Mesh "c" points to
  // block 8, which is no geometry, so geometry 4 keeps its own name.
  const Model read =
      Decode(AwdFile(AwdBlock(1, 101, joints) + AwdBlock(2, 1, shape) + AwdBlock(3, 1, shape) +
                     AwdBlock(4, 1, shape) + AwdBlock(5, 101, joints) +
                     AwdBlock(6, 23, AwdMesh("b", 3)) + AwdBlock(7, 23, AwdMesh("a", 2)) +
                     AwdBlock(8, 200, "new") + AwdBlock(9, 23, AwdMesh("c", 8))));
  ASSERT_EQ(read.parts.size(), 3u);
  const char* const names[] = {"a", "b", "shape"};
  for (const int i : {0, 1, 2}) {
    EXPECT_EQ(read.parts[i].name, names[i]);
    EXPECT_EQ(read.parts[i].skeleton != nullptr, i != 1);
    EXPECT_EQ(read.parts[i].geometry->skinned(), i != 1);
  }
}

// Five joints pull, and the weakest lets go; the normals are missing.
TEST(Formats, VerticesOfAwdAreCompleted) {
  Line places, indices, joints, weights;
  for (const Vec3 place : {Vec3(0, 0, 0), Vec3(0, 1, 0), Vec3(1, 0, 0)}) {
    places.All(place);
    for (const int joint : {0, 1, 2, 3, 4}) joints.U16(joint);
    for (const float weight : {0.1f, 0.4f, 0.2f, 0.05f, 0.25f}) weights.F32(weight);
  }
  indices.U16(0).U16(1).U16(2);
  const std::string geometry = AwdName("one") + Line().U16(1).text() + kNoList +
                               AwdPart({{1, &places}, {2, &indices}, {6, &joints}, {7, &weights}}) +
                               kNoList;
  const Model read = Decode(AwdFile(
      AwdBlock(1, 1, geometry) + AwdBlock(2, 101, AwdSkeleton(*MakeFigure().parts[0].skeleton))));
  const Vertex& vertex = read.parts[0].geometry->shape().vertices[1];
  // The weights 0.4, 0.25, 0.2 and 0.1 stay, strongest first, and joint 3 with 0.05 goes. The rest
  // is divided by its sum of 0.95 and must make exactly 255; merely cut to whole numbers it would
  // give 107 + 67 + 53 + 26 = 253.
  EXPECT_EQ(vertex.joints, (std::array<std::uint8_t, 4>{1, 4, 2, 0}));
  EXPECT_EQ(vertex.weights[0] + vertex.weights[1] + vertex.weights[2] + vertex.weights[3], 255);
  EXPECT_NEAR(vertex.weights[1], 255 * 0.25 / 0.95, 1);
  EXPECT_LT(glm::distance(vertex.normal, Vec3(0, 0, -1)), 0.001f);
}

// Two triangles of a fold have two corners in common.
TEST(Formats, SurfacesOf3dsAreRoundWithinTheirGroups) {
  Shape fold;
  for (const Vec3 place : {Vec3(0, 0, 0), Vec3(0, 1, 0), Vec3(1, 0, 0), Vec3(0, 0, 1)}) {
    fold.vertices.push_back({.position = place});
  }
  fold.indices = {0, 1, 2, 0, 3, 1};
  // Corners 0 and 1 lie on the fold. Triangles with a group in common share them, which leaves 4
  // vertices. Groups 1 and 2 have no bit in common and 0 is no group, so there the two corners are
  // doubled: 4 + 2 = 6. Only then does a normal stay that of its flat triangle.
  const struct {
    std::vector<int> smoothing;
    std::size_t vertices;
  } cases[] = {{{}, 4}, {{3, 3}, 4}, {{1, 2}, 6}, {{0, 0}, 6}};
  for (const auto& [smoothing, vertices] : cases) {
    const Model read = Decode(File3ds(Object3ds("lamp", {}) + Object3ds("fold", fold, smoothing)));
    ASSERT_EQ(read.parts.size(), 1u);
    const Shape& shape = read.parts[0].geometry->shape();
    EXPECT_EQ(shape.vertices.size(), vertices);
    const Vec3 flat(0, 0, -1), normal = shape.vertices[0].normal;
    EXPECT_EQ(glm::distance(normal, flat) < 0.001f, vertices == 6) << normal.x << ' ' << normal.z;
  }
}

TEST(Formats, ErrorsNamePlaceAndReason) {
  const Model figure = MakeFigure();
  const Clip& bend = *figure.parts[0].clips[0];
  Model large = figure;
  Shape shape = figure.parts[0].geometry->shape();
  shape.vertices[0].joints[0] = 9;
  large.parts[0].geometry = base::MakeRef<Geometry>(shape);
  Shape torn = shape;
  torn.indices[4] = 812;
  // "bend" has its ten poses on ids 1 to 10, so the clip is 11, and 10 times 65 s is 650 s, more
  // than 10 minutes. With "numweights 2" the third weight stands where the mesh should end.
  const std::pair<std::string, std::string> cases[] = {
      {"BM", "不支持的模型格式，现在只支持3ds,md5,awd."},
      {"AWD\x03", "awd: the data ends too early"},
      {Line().Text("AWD").U8(2).U8(1).U16(2).text(), "awd: numbers of 64 bits are not supported"},
      {WriteAwd(large), "awd: mesh 'body': a vertex on joint 9 of 5"},
      {AwdFile(AwdBlock(7, 1, "\x09")), "awd: geometry 7: the data ends too early"},
      {File3ds(Object3ds("hut", torn)), "3ds: object 'hut': a corner at place 812 of 120"},
      {"MD5Version 11", "md5mesh: '11' instead of '10'"},
      {ReplaceFirst(WriteMd5(figure), "tri 2 ", "tri x "),
       "md5mesh: mesh 0: 'x' instead of a number"},
      {ReplaceFirst(WriteMd5(figure), "numweights 240", "numweights 2"),
       "md5mesh: mesh 0: 'weight' is unknown"},
      {AwdFile(AwdClip(bend, 1, 65000)),
       "awd: clip 11: 'bend' makes the clips longer than 10 minutes"},
  };
  for (const auto& [file, error] : cases) EXPECT_EQ(ErrorOf(file), error);
}

}  // namespace
}  // namespace platform::draw3d
