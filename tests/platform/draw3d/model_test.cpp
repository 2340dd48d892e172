/*
 * Writes models with WriteAd3 and reads them back with ReadAd3, packed and plain, then gives the
 * reader altered, cut and contradictory files. ErrorOf turns the DataError of a failed read into
 * text. The fixture at the end is for ReadModel, which reads on the workers of a Time and answers
 * through a callback; its test starts the reads, lets the workers settle and only then compares
 * the answers.
 */
#include <gtest/gtest.h>

#include <cstring>

#include "base/codec/codec.h"
#include "base/text/bytes.h"
#include "platform/draw3d/model/ad3.h"
#include "tests/platform/draw3d/figure.h"

namespace platform::draw3d {
namespace {

std::string ErrorOf(std::span<const std::uint8_t> bytes) {
  try {
    ReadAd3(bytes);
    return "";
  } catch (const base::DataError& error) {
    return error.what();
  }
}

TEST(Ad3, ReadsWhatItWrote) {
  const Model wrote = MakeFigure();
  for (const Packed packed : {Packed::Yes, Packed::No}) {
    const Model read = ReadAd3(WriteAd3(wrote, packed));
    ASSERT_EQ(read.parts.size(), 1u);
    const ModelPart& is = read.parts[0];
    const ModelPart& wanted = wrote.parts[0];
    EXPECT_EQ(is.name, "body");
    const Shape &shape = is.geometry->shape(), &wantedShape = wanted.geometry->shape();
    EXPECT_EQ(shape.indices, wantedShape.indices);
    EXPECT_EQ(shape.jointsPerVertex, 2);
    ASSERT_EQ(shape.subMeshes.size(), 2u);
    EXPECT_EQ(shape.subMeshes[1].name, "upper");
    EXPECT_EQ(shape.subMeshes[1].first, wantedShape.subMeshes[1].first);
    ASSERT_EQ(shape.vertices.size(), wantedShape.vertices.size());
    for (std::size_t i = 0; i < shape.vertices.size(); ++i) {
      const Vertex &vertex = shape.vertices[i], &wantedVertex = wantedShape.vertices[i];
      EXPECT_LT(glm::distance(vertex.position, wantedVertex.position), 0.001f);
      EXPECT_LT(glm::distance(vertex.normal, wantedVertex.normal), 0.001f);
      EXPECT_LT(glm::distance(vertex.uv, wantedVertex.uv), 0.001f);
      EXPECT_EQ(vertex.joints, wantedVertex.joints);
      EXPECT_EQ(vertex.weights, wantedVertex.weights);
    }
    ASSERT_EQ(is.skeleton->joints().size(), 5u);
    EXPECT_EQ(is.skeleton->Find("joint3"), 3);
    EXPECT_EQ(is.skeleton->joints()[3].parent, 2);
    ASSERT_EQ(is.clips.size(), 2u);
    EXPECT_TRUE(is.clips[0]->looping);
    EXPECT_FALSE(is.clips[1]->looping);
    // The clip turns 3 degrees a frame, so frame 9 stands at 27.
    const Quat turn = is.clips[0]->tracks()[1].rotations[9];
    EXPECT_GT(std::abs(glm::dot(turn, TurnOf({0, 0, 27}))), 0.99999f);
    EXPECT_NEAR(is.clips[1]->tracks()[0].positions[7].y, 7, 0.001f);
  }
}

TEST(Ad3, ClipsMayStandAlone) {
  Model animation;
  animation.clips.push_back(MakeClip("wave", {}, true));
  const Model read = ReadAd3(WriteAd3(animation));
  EXPECT_TRUE(read.parts.empty());
  ASSERT_EQ(read.clips.size(), 1u);
  EXPECT_EQ(read.clips[0]->name, "wave");
}

// A file of clips may hold more than them, and chunks that this version does not know.
TEST(Ad3, WhatIsOfNoUseIsSkipped) {
  std::vector<std::uint8_t> file = WriteAd3(MakeFigure(), Packed::No);
  constexpr std::size_t kSum = 12, kBody = 16;
  std::copy_n("NOTE", 4, file.begin() + kBody);  // was MESH
  // The sum covers the bytes from kBody on and must be made anew, or it would no longer match the
  // changed body. The file is written unpacked so that the name can be overwritten, and NOTE is as
  // long as MESH, so nothing behind it shifts.
  const std::uint32_t sum = base::Crc32(std::span(file).subspan(kBody));
  std::memcpy(&file[kSum], &sum, sizeof sum);
  const Model read = ReadAd3(file);
  EXPECT_TRUE(read.parts.empty());
  EXPECT_EQ(read.clips.size(), 2u);
}

TEST(Ad3, AnyLengthCutOffIsAnError) {
  for (const Packed packed : {Packed::Yes, Packed::No}) {
    // A small figure, since one more byte in the file means one more read.
    const std::vector<std::uint8_t> file = WriteAd3(MakeFigure({2, 1, 2}), packed);
    for (std::size_t length = 0; length < file.size(); ++length) {
      EXPECT_NE(ErrorOf(std::span(file).first(length)), "") << length;
    }
  }
}

TEST(Ad3, ErrorsNamePlaceAndReason) {
  // WriteAd3 runs before ErrorOf is entered, so it must write a wrong model without throwing;
  // finding the fault is left to ReadAd3.
  Model wrong = MakeFigure();
  Shape shape = wrong.parts[0].geometry->shape();
  shape.indices[4] = 812;
  wrong.parts[0].geometry = base::MakeRef<Geometry>(shape);
  EXPECT_EQ(ErrorOf(WriteAd3(wrong)), "ad3: MESH 'body': index 812 of 120 vertices");

  // Starts from a fresh shape, so that the bad index of the case above is gone.
  shape = MakeFigure().parts[0].geometry->shape();
  shape.vertices[0].joints[0] = 9;
  wrong.parts[0].geometry = base::MakeRef<Geometry>(shape);
  EXPECT_EQ(ErrorOf(WriteAd3(wrong)), "ad3: SKEL 'figure': a vertex on joint 9 of 5");

  wrong = MakeFigure();
  wrong.parts[0].skeleton.reset();
  EXPECT_EQ(ErrorOf(WriteAd3(wrong)), "ad3: MESH 'body': joints without a skeleton");
}

class ReadModelTest : public ::testing::Test {
 protected:
  static Ref<base::Bytes> File(int boxes) {
    return base::MakeRef<base::Bytes>(WriteAd3(MakeFigure({5, boxes, 10})));
  }
  // The callback holds its own copy of the name but points to the fixture, so `answers` must still
  // exist when it runs.
  base::Handle<> Read(Ref<base::Bytes> bytes, const std::string& name) {
    return ReadModel(time, std::move(bytes), [this, name](const ModelAnswer& answer) {
      answers.push_back(answer.error.empty() ? name : name + ": " + answer.error);
    });
  }

  base::ManualClock clock;
  base::Time time{clock};
  std::vector<std::string> answers;
};

TEST_F(ReadModelTest, AnswersOnceInTheOrderOfTheCalls) {
  // The big file has 2000 boxes of 24 vertices, 48000 together, which 16-bit indices can still
  // number. It has the most to read and yet must be answered first. Its handle is thrown away at
  // once, and the answer is still expected.
  Read(File(2000), "big");
  Read(File(1), "small");
  base::Handle<> dropped = Read(File(1), "dropped");
  Read(base::MakeRef<base::Bytes>(std::string_view("BM")), "foreign");
  dropped.Cancel();
  // Nothing is answered from within ReadModel, not even the file that cannot be read.
  EXPECT_TRUE(answers.empty());
  time.workers.Settle();
  const std::vector<std::string> wanted = {
      "big", "small", "foreign: 不支持的模型格式，现在只支持3ds,md5,awd."};
  EXPECT_EQ(answers, wanted);
}

}  // namespace
}  // namespace platform::draw3d
